// What happens when the display server ends before the game does, as at a logout.
#pragma once

struct SDL_Window;

namespace engine {

// The game quits in order, as when its window is closed. Xlib would end the process on the spot.
void EndWithDisplay(SDL_Window* window);

} // namespace engine
