#include "engine/physics/shape.h"
#include <algorithm>
#include <cmath>

namespace engine {

static Shape Turned(Vector3 centre, const Quaternion& rotation)
{
    Shape shape;
    shape.centre = centre;
    for (Vector3& axis : shape.axes) axis = rotation * axis;
    return shape;
}
Shape Shape::Sphere(Vector3 centre, float radius)
{
    Shape shape;
    shape.centre = centre;
    shape.radius = radius;
    return shape;
}
Shape Shape::Capsule(Vector3 centre, const Quaternion& rotation, float radius, float height)
{
    Shape shape = Turned(centre, rotation);
    shape.half.y = std::max(0.f, height / 2 - radius);
    shape.radius = radius;
    return shape;
}
Shape Shape::Box(Vector3 centre, const Quaternion& rotation, Vector3 size)
{
    Shape shape = Turned(centre, rotation);
    shape.half = {std::abs(size.x) / 2, std::abs(size.y) / 2, std::abs(size.z) / 2};
    shape.isBox = true;
    return shape;
}

static Vector3 Absolute(Vector3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }

Vector3 Shape::Reach() const
{
    return Absolute(axes[0]) * half.x + Absolute(axes[1]) * half.y + Absolute(axes[2]) * half.z +
           Vector3(radius, radius, radius);
}

// --- overlap ---------------------------------------------------------------------------------------------------------

namespace {
Vector3 SeenFrom(const Shape& shape, Vector3 direction)
{
    return {Dot(direction, shape.axes[0]), Dot(direction, shape.axes[1]), Dot(direction, shape.axes[2])};
}

// Squared distance between p + s*d and q + t*e, s and t in 0..1.
float SegmentToSegment(Vector3 p, Vector3 d, Vector3 q, Vector3 e)
{
    Vector3 r = p - q;
    float a = Dot(d, d), b = Dot(d, e), c = Dot(d, r), f = Dot(e, r), g = Dot(e, e), below = a * g - b * b;
    float s = below > a * g * 1e-7f ? Clamp01((b * f - c * g) / below) : 0;
    float t = g > 0 ? (b * s + f) / g : 0;
    if (t < 0 || t > 1 || g <= 0) {
        t = Clamp01(t);
        s = a > 0 ? Clamp01((b * t - c) / a) : 0;
    }
    return (r + d * s - e * t).SquaredLength();
}

// Squared distance between p + t*d, t in 0..1, and the upright box of half size h around 0. It is convex in t and its
// slope is made of straight pieces, so the least value lies where the slope crosses 0 between two planes of the box.
float SegmentToBox(Vector3 p, Vector3 d, Vector3 h)
{
    auto outside = [&](float t) {
        Vector3 x = p + d * t;
        for (int i = 0; i < 3; ++i) x[i] -= std::clamp(x[i], -h[i], h[i]);
        return x;
    };
    auto slope = [&](float t) { return Dot(outside(t), d); };
    float low = 0, high = 1, slopeLow = slope(0), slopeHigh = slope(1), t = 0;
    if (slopeHigh <= 0)
        t = 1;
    else if (slopeLow < 0) {
        for (int i = 0; i < 3; ++i)
            for (float side : {-h[i], h[i]}) {
                if (d[i] == 0) continue;
                float at = (side - p[i]) / d[i];
                if (at <= low || at >= high) continue;
                float there = slope(at);
                (there < 0 ? low : high) = at;
                (there < 0 ? slopeLow : slopeHigh) = there;
            }
        t = slopeHigh > slopeLow ? low - slopeLow * (high - low) / (slopeHigh - slopeLow) : low;
    }
    return outside(t).SquaredLength();
}

// Two boxes are apart when some axis of either, or a cross product of two, shows a gap.
bool BoxesOverlap(const Shape& a, const Shape& b)
{
    Vector3 t = SeenFrom(a, b.centre - a.centre);
    Vector3 m[3], n[3]; // b's axes as a sees them, and their sizes
    for (int j = 0; j < 3; ++j) {
        m[j] = SeenFrom(a, b.axes[j]);
        n[j] = Absolute(m[j]) + Vector3(1e-6f, 1e-6f, 1e-6f); // parallel edges have no cross product
    }
    for (int i = 0; i < 3; ++i)
        if (std::abs(t[i]) > a.half[i] + n[0][i] * b.half.x + n[1][i] * b.half.y + n[2][i] * b.half.z) return false;
    for (int j = 0; j < 3; ++j)
        if (std::abs(Dot(t, m[j])) > b.half[j] + Dot(n[j], a.half)) return false;
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j) {
            int i1 = (i + 1) % 3, i2 = (i + 2) % 3, j1 = (j + 1) % 3, j2 = (j + 2) % 3;
            if (std::abs(t[i2] * m[j][i1] - t[i1] * m[j][i2]) >
                a.half[i1] * n[j][i2] + a.half[i2] * n[j][i1] + b.half[j1] * n[j2][i] + b.half[j2] * n[j1][i])
                return false;
        }
    return true;
}
} // namespace

bool Overlap(const Shape& a, const Shape& b)
{
    if (a.isBox && b.isBox) return BoxesOverlap(a, b);
    if (a.isBox) return Overlap(b, a);
    Vector3 line = a.axes[1] * a.half.y, start = a.centre - line;
    float reach = a.radius + b.radius;
    if (b.isBox) return SegmentToBox(SeenFrom(b, start - b.centre), SeenFrom(b, line * 2), b.half) <= reach * reach;
    Vector3 other = b.axes[1] * b.half.y;
    return SegmentToSegment(start, line * 2, b.centre - other, other * 2) <= reach * reach;
}

// --- rays ------------------------------------------------------------------------------------------------------------

namespace {
std::optional<float> ToBall(Vector3 from, Vector3 direction, float radius)
{
    float a = direction.SquaredLength(), b = Dot(from, direction), c = from.SquaredLength() - radius * radius;
    if (c <= 0) return 0;
    float root = b * b - a * c;
    if (root < 0 || b >= 0) return {};
    return (-b - std::sqrt(root)) / a;
}
std::optional<float> ToBox(Vector3 from, Vector3 direction, Vector3 half)
{
    float enters = 0, leaves = std::numeric_limits<float>::infinity();
    for (int i = 0; i < 3; ++i) {
        if (direction[i] == 0) {
            if (std::abs(from[i]) > half[i]) return {};
            continue;
        }
        float a = (-half[i] - from[i]) / direction[i], b = (half[i] - from[i]) / direction[i];
        enters = std::max(enters, std::min(a, b));
        leaves = std::min(leaves, std::max(a, b));
    }
    if (enters > leaves) return {};
    return enters;
}
// A capsule is two balls and the wall between them.
std::optional<float> ToCapsule(Vector3 from, Vector3 direction, float half, float radius)
{
    std::optional<float> nearest;
    auto take = [&](std::optional<float> distance) {
        if (distance && (!nearest || *distance < *nearest)) nearest = distance;
    };
    take(ToBall(from - Vector3(0, half, 0), direction, radius));
    take(ToBall(from + Vector3(0, half, 0), direction, radius));
    auto wall = ToBall({from.x, 0, from.z}, {direction.x, 0, direction.z}, radius);
    if (wall && std::abs(from.y + direction.y * *wall) <= half) take(wall);
    return nearest;
}
} // namespace

std::optional<float> Distance(const Ray& ray, const Shape& shape, float length)
{
    Vector3 from = SeenFrom(shape, ray.origin - shape.centre), direction = SeenFrom(shape, ray.direction);
    auto distance = shape.isBox        ? ToBox(from, direction, shape.half)
                    : shape.half.y > 0 ? ToCapsule(from, direction, shape.half.y, shape.radius)
                                       : ToBall(from, direction, shape.radius);
    if (distance && *distance > length) return {};
    return distance;
}

} // namespace engine
