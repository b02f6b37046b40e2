// Rectangles as the screen and the immediate-mode GUI count them: y grows downwards, so "top" is the least y.
#pragma once
#include "game/namespaces.h"

namespace Ostrel::RectExtensions {

constexpr Vector2 TopLeft(const Rect& r) { return {r.x, r.y}; }
constexpr Vector2 TopRight(const Rect& r) { return {r.XMax(), r.y}; }
constexpr Vector2 BtmLeft(const Rect& r) { return {r.x, r.YMax()}; }
constexpr Vector2 BtmRight(const Rect& r) { return {r.XMax(), r.YMax()}; }

// By the corners of b. The far edges of a don't belong to it: no rectangle contains itself.
constexpr bool Contains(const Rect& a, const Rect& b)
{
    return a.Contains(TopLeft(b)) && a.Contains(TopRight(b)) && a.Contains(BtmLeft(b)) && a.Contains(BtmRight(b));
}
constexpr bool ContainsPartial(const Rect& a, const Rect& b) // at least one corner
{
    return a.Contains(TopLeft(b)) || a.Contains(TopRight(b)) || a.Contains(BtmLeft(b)) || a.Contains(BtmRight(b));
}
void Clamp(Rect& rect, float minXVal, float maxXVal, float minYVal, float maxYVal); // each edge into the range

// About its centre: by a factor, or by so much in all.
constexpr Rect Scale(const Rect& r, float factor)
{
    Vector2 size = r.Size() * factor, centre = r.Centre();
    return {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y};
}
constexpr Rect Scale(const Rect& r, Vector2 increment)
{
    return {r.x - increment.x / 2, r.y - increment.y / 2, r.width + increment.x, r.height + increment.y};
}

Vector2 ClampToEdge(const Rect& rect, Vector2 v); // the nearest point that is not outside
// Where the line from a point inside leaves the rectangle; its end when it doesn't.
Vector2 ProjectToEdge(const Rect& rect, Vector2 vStart, Vector2 vEnd);
// Where the line crosses one edge: x = edge for index 0, y = edge for 1. Another index throws std::out_of_range.
Vector2 ProjectToEdge(float edge, Vector2 vStart, Vector2 vEnd, int index);

} // namespace Ostrel::RectExtensions
