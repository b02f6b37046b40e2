#include "engine/window/display_end.h"
#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h> // brings in Xlib with its macros
#include <csignal>

namespace engine {

void EndWithDisplay(SDL_Window* window)
{
    SDL_SysWMinfo system;
    SDL_VERSION(&system.version);
    if (!SDL_GetWindowWMInfo(window, &system) || system.subsystem != SDL_SYSWM_X11) return;
    static bool s_hasEnded = false; // it is told again whenever somebody still asks the display for something
    XSetIOErrorHandler([](Display*) {
        return std::exchange(s_hasEnded, true) ? 0 : std::raise(SIGTERM); // which SDL takes for a closed window
    });
    auto goOn = [](Display*, void*) {};
    XSetIOErrorExitHandler(system.info.x11.display, goOn, nullptr);
}

} // namespace engine
