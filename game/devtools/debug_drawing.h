// Arrows in the world for whoever looks for a fault: drawn for one frame, in the picture of every camera.
#pragma once
#include "engine/maths/colour.h"
#include "engine/maths/vector.h"
#include "game/namespaces.h"
#include <concepts>

namespace Krell {

namespace DebugArrow {
inline constexpr float DefaultArrowHeadLength = 0.25f, DefaultArrowHeadAngle = 35; // degrees

// The direction also gives the length. There is no editor: both draw the same.
void DrawDebugRay(Vector3 position, Vector3 direction, Colour colour, float arrowHeadLength = DefaultArrowHeadLength,
                  float arrowHeadAngle = DefaultArrowHeadAngle);
inline void DrawGizmo(Vector3 position, Vector3 direction, Colour colour,
                      float arrowHeadLength = DefaultArrowHeadLength, float arrowHeadAngle = DefaultArrowHeadAngle)
{
    DrawDebugRay(position, direction, colour, arrowHeadLength, arrowHeadAngle);
}
Vector3 HeadStroke(Vector3 direction, float length, float angle); // from the tip
} // namespace DebugArrow

namespace DebugUtilities {
void ConditionalAction(bool condition, std::invocable auto&& action)
{
    if (condition) action();
}
} // namespace DebugUtilities

} // namespace Krell
