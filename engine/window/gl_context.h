// GlContext: a window with OpenGL 3.3, or the same without a screen, for pictures.
#pragma once
#include <SDL2/SDL.h>
#include <stdexcept>
#include <string>

namespace engine {

// One sentence for people: there is no display, or it has no OpenGL.
class WindowError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

class GlContext {
public:
    GlContext(); // off screen
    GlContext(const std::string& title, int width, int height);
    ~GlContext();
    GlContext(const GlContext&) = delete;

    SDL_Window* Window() const { return m_window; }
    bool HasGraphicsCard() const; // else the processor draws: a hundred times slower

private:
    void Open(const std::string& title, int width, int height, uint32_t flags);
    SDL_Window* m_window = nullptr;
    SDL_GLContext m_context = nullptr;
};

} // namespace engine
