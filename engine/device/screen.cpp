#include "engine/device/screen.h"
#include "engine/app/session.h"
#include "engine/device/device.h"

namespace engine {

namespace {
struct ScreenState {
    ScreenOrientation ordered = ScreenOrientation::AutoRotation, current = Device().orientation;
    uint32_t refused = 0; // one bit for each orientation
};
Session<ScreenState> s_screen;
} // namespace

namespace Screen {
ScreenOrientation Orientation()
{
    auto& state = *s_screen;
    auto held = Device().orientation;
    if (state.ordered != ScreenOrientation::AutoRotation)
        state.current = state.ordered;
    else if (IsAutoRotationAllowed(held))
        state.current = held;
    return state.current;
}
void Order(ScreenOrientation orientation)
{
    Orientation(); // what it is now stays until the device may turn it
    s_screen->ordered = orientation;
}
ScreenOrientation Ordered() { return s_screen->ordered; }
void AllowAutoRotation(ScreenOrientation orientation, bool allowed)
{
    uint32_t bit = 1u << int(orientation);
    s_screen->refused = allowed ? s_screen->refused & ~bit : s_screen->refused | bit;
}
bool IsAutoRotationAllowed(ScreenOrientation orientation) { return !(s_screen->refused & 1u << int(orientation)); }
} // namespace Screen

} // namespace engine
