// OffScreen: takes pictures of the game without a window. It draws every frame while it is on.
//
//     OffScreen screen;            // WindowError when nothing can be drawn here
//     engine.Step(1 / 60.0);
//     screen.Save("picture.png");
#pragma once
#include "engine/window/gl_context.h"
#include "engine/window/gl_painter.h"
#include <filesystem>

namespace engine {

class OffScreen {
public:
    OffScreen() { SetOn(true); }
    ~OffScreen() { SetOn(false); }
    void SetOn(bool on) { Drawing::SetPainter(on ? &m_painter : nullptr); }

    Bytes Read(int& width, int& height) { return m_painter.Read(width, height); } // RGBA, rows from the top
    [[nodiscard]] bool Save(const std::filesystem::path& file, std::string* reason = nullptr);

private:
    GlContext m_context;
    GlPainter m_painter;
};

} // namespace engine
