// SoundDevice: the loudspeakers, through SDL. Whoever opens the window opens this, too, after SDL has been started.
// Without it, or on a machine that has none, everything plays in silence and ends at the same time as with it.
#pragma once

namespace engine::SoundDevice {

bool Open();  // false: there is none
void Close(); // the engine does it at its end
bool IsOpen();
void Pause(bool paused); // while the program is in the background

} // namespace engine::SoundDevice
