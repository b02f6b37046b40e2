// How the screen is held. The player turns the device; the game may order an orientation, or leave it to the device
// among those that it allows. The desktop's window stays as it is.
#pragma once
#include "engine/reflect/enumeration.h"

namespace engine {

enum class ScreenOrientation {
    Unknown = 0, // some devices report it; can't be ordered
    Portrait = 1,
    PortraitUpsideDown = 2,
    LandscapeLeft = 3,
    LandscapeRight = 4,
    AutoRotation = 5, // only as an order
};
inline constexpr EnumMember kScreenOrientations[] = {
    {"Unknown", 0, true}, {"Portrait", 1},       {"PortraitUpsideDown", 2}, {"Landscape", 3, true}, // older name
    {"LandscapeLeft", 3}, {"LandscapeRight", 4}, {"AutoRotation", 5}};
ENUM_TABLE(ScreenOrientation, kScreenOrientations)

namespace Screen {
ScreenOrientation Orientation(); // at present; never AutoRotation
void Order(ScreenOrientation orientation);
ScreenOrientation Ordered();                                         // AutoRotation unless one was ordered
void AllowAutoRotation(ScreenOrientation orientation, bool allowed); // one of the four; all are allowed at first
bool IsAutoRotationAllowed(ScreenOrientation orientation);
} // namespace Screen

} // namespace engine
