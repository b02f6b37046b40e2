#include "engine/window/gl_context.h"
#include <cstdlib>
#include <epoxy/gl.h>

namespace engine {

GlContext::GlContext()
{
    if (SDL_VideoInit("offscreen") != 0)
        throw WindowError(std::string("No picture can be drawn here: ") + SDL_GetError() + ".");
    Open("", 16, 16, SDL_WINDOW_HIDDEN);
}

GlContext::GlContext(const std::string& title, int width, int height)
{
    SDL_SetHint(SDL_HINT_VIDEO_MINIMIZE_ON_FOCUS_LOSS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");            // whoever plays keeps it away
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0"); // the desktop keeps its effects
    const char* driver = nullptr;
    // Without any of these SDL would only complain in its own words.
    bool mayExist = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY") || std::getenv("SDL_VIDEODRIVER");
    if (mayExist && SDL_VideoInit(nullptr) == 0) driver = SDL_GetCurrentVideoDriver();
    if (!driver || std::string_view(driver) == "offscreen" || std::string_view(driver) == "dummy") {
        if (driver) SDL_VideoQuit();
        throw WindowError("There is no screen to open a window on.");
    }
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) == 0 && room.h > 100) {
        int fitting = std::min(std::max(height, room.h * 4 / 5), room.h - 60); // 60: for its title bar
        width = width * fitting / height;
        height = fitting;
    }
    Open(title, width, height, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
}

void GlContext::Open(const std::string& title, int width, int height, uint32_t flags)
{
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    m_window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                SDL_WINDOW_OPENGL | flags);
    if (m_window) m_context = SDL_GL_CreateContext(m_window);
    if (m_context) return;
    std::string reason = SDL_GetError();
    if (m_window) SDL_DestroyWindow(m_window);
    SDL_VideoQuit();
    throw WindowError("OpenGL 3.3 is needed and not to be had here: " + reason + ".");
}

bool GlContext::HasGraphicsCard() const
{
    auto* text = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    std::string_view name = text ? text : "";
    return name.find("llvmpipe") == name.npos && name.find("softpipe") == name.npos && name.find("SWR") == name.npos;
}

GlContext::~GlContext()
{
    SDL_GL_DeleteContext(m_context);
    SDL_DestroyWindow(m_window);
    SDL_VideoQuit();
}

} // namespace engine
