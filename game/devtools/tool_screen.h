// The screen as the developers' windows see it: they are written for one of 480 x 800 and grow with it.
#pragma once
#include "engine/device/device.h"
#include "engine/maths/vector.h"

namespace Krell {

inline float ToolScale(Vector2 reference = {480, 800})
{
    auto& device = engine::Device();
    return (float(device.screenWidth) / reference.x + float(device.screenHeight) / reference.y) / 2;
}
inline engine::Rect SafeScreen() // in pixels, y downwards
{
    auto& device = engine::Device();
    return {device.safeLeft, device.safeTop, float(device.screenWidth) - device.safeLeft - device.safeRight,
            float(device.screenHeight) - device.safeTop - device.safeBottom};
}

} // namespace Krell
