/*
 * Draws an arrow for one frame as a shaft and two head strokes, which HeadStroke turns back from
 * the tip.
 */
#include "game/devtools/debug_drawing.h"
#include "engine/maths/quaternion.h"
#include "engine/render/frame_picture.h"

namespace Krell {

Vector3 DebugArrow::HeadStroke(Vector3 direction, float length, float angle)
{
    // A zero direction has no heading, so the strokes then use the unturned axes.
    auto look = direction == Vector3() ? Quaternion() : Quaternion::Look(direction);
    return look * Quaternion::Euler({0, angle + 180, 0}) * Vector3(0, 0, length);
}

void DebugArrow::DrawDebugRay(Vector3 position, Vector3 direction, Colour colour, float arrowHeadLength,
                              float arrowHeadAngle)
{
    Vector3 tip = position + direction;
    Drawing::AddLine(position, tip, colour);
    for (float angle : {arrowHeadAngle, -arrowHeadAngle})
        Drawing::AddLine(tip, tip + HeadStroke(direction, arrowHeadLength, angle), colour);
}

} // namespace Krell
