#include "game/util/rect_extensions.h"

namespace Ostrel::RectExtensions {

// The lower limit wins when the two are the wrong way round.
static float Into(float value, float min, float max) { return value < min ? min : value > max ? max : value; }

void Clamp(Rect& rect, float minXVal, float maxXVal, float minYVal, float maxYVal)
{
    // Moving one edge leaves the opposite one where it is.
    auto moveStart = [](float& start, float& length, float to) {
        length += start - to;
        start = to;
    };
    moveStart(rect.x, rect.width, Into(rect.x, minXVal, maxXVal));
    moveStart(rect.y, rect.height, Into(rect.y, minYVal, maxYVal));
    rect.width = Into(rect.XMax(), minXVal, maxXVal) - rect.x;
    rect.height = Into(rect.YMax(), minYVal, maxYVal) - rect.y;
}

Vector2 ClampToEdge(const Rect& rect, Vector2 v)
{
    return {std::min(std::max(v.x, rect.x), rect.XMax()), std::min(std::max(v.y, rect.y), rect.YMax())};
}

Vector2 ProjectToEdge(float edge, Vector2 vStart, Vector2 vEnd, int index)
{
    if (index != 0 && index != 1) throw std::out_of_range("Invalid Vector2 index!");
    float from = index == 0 ? vStart.x : vStart.y, to = index == 0 ? vEnd.x : vEnd.y;
    float t = (edge - from) / (to - from);
    return t > 0 && t < 1 ? vStart + (vEnd - vStart) * t : vEnd;
}
Vector2 ProjectToEdge(const Rect& rect, Vector2 vStart, Vector2 vEnd)
{
    vEnd = ProjectToEdge(rect.x, vStart, vEnd, 0);
    vEnd = ProjectToEdge(rect.XMax(), vStart, vEnd, 0);
    vEnd = ProjectToEdge(rect.y, vStart, vEnd, 1);
    return ProjectToEdge(rect.YMax(), vStart, vEnd, 1);
}

} // namespace Ostrel::RectExtensions
