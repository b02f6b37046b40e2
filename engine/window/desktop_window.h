// DesktopWindow: shows the game and takes the player's input. The only place that knows the desktop.
//
// Does: a resizable window, sharp on dense screens; mouse as finger 0 and its wheel, touch screens; keys, typed and
// pasted text; focus, minimise and restore, close. The game's screen is as large as fits into the window with the shape
// of a phone held upright; what is left stays black. Leaves out: full screen, game pads.
#pragma once
#include "engine/app/engine.h"
#include "engine/window/gl_context.h"
#include "engine/window/gl_painter.h"

namespace engine {

class DesktopWindow final : public Host {
public:
    explicit DesktopWindow(const std::string& title); // WindowError when there is no screen
    ~DesktopWindow() override;
    void SetIcon(const std::filesystem::path& picture); // for task bars; stays without one if it can't be read

    void BeginFrame() override;
    void EndFrame() override;
    double ScreenRate() const override;
    // For the engine's start: what the computer says of itself, and the window's screen.
    static void DescribeComputer(DeviceFacts& device);
    void Describe(DeviceFacts& device) const;

private:
    struct Area {
        int x = 0, y = 0, width = 0, height = 0; // pixels from the upper left corner
    };
    Area Screen() const;
    Vector2 ToScreen(float x, float y) const; // from parts of the window
    void Handle(const SDL_Event& event);
    void HandleKey(const SDL_KeyboardEvent& event);
    void HandleFinger(const SDL_TouchFingerEvent& event);

    GlContext m_context;
    std::unique_ptr<GlPainter> m_painter;
    bool m_mouseDown = false;
    bool m_isCommand = false;            // Control is held: what is typed is no text
    std::vector<SDL_FingerID> m_fingers; // their place + 1 is their number; 0 is the mouse
};

} // namespace engine
