// Rotations. `a * b` turns by b first. A positive turn about +y carries +z towards +x; about +x it carries +z towards
// -y; about +z it carries +x towards +y.
#pragma once
#include "engine/maths/vector.h"

namespace engine {

struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;
    constexpr Quaternion() = default;
    constexpr Quaternion(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}

    // Degrees; applied about z, then x, then y.
    static Quaternion Euler(Vector3 degrees);
    static Quaternion Euler(float x, float y, float z) { return Euler(Vector3(x, y, z)); }
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    static Quaternion FromTo(Vector3 from, Vector3 to); // the shortest turn between two directions
    // +z along forward, +y as near to up as that allows. A forward shorter than 1e-5 gives no rotation.
    static Quaternion Look(Vector3 forward, Vector3 up = {0, 1, 0});

    constexpr Quaternion operator*(const Quaternion& o) const
    {
        return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
                w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
    }
    constexpr Vector3 operator*(Vector3 v) const
    {
        Vector3 u(x, y, z), t = Cross(u, v) * 2.f;
        return v + t * w + Cross(u, t);
    }
    constexpr bool operator==(const Quaternion&) const = default;
    Quaternion Inverse() const;
    Quaternion Normalised() const;
    Vector3 EulerAngles() const; // degrees in [0, 360), in the order of Euler
    void ToAngleAxis(float& degrees, Vector3& axis) const;
};

constexpr float Dot(const Quaternion& a, const Quaternion& b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
float Angle(const Quaternion& a, const Quaternion& b); // degrees between two rotations
Quaternion Lerp(const Quaternion& a, const Quaternion& b, float t); // normalised, weight clamped, the shorter way
Quaternion SlerpUnclamped(const Quaternion& a, const Quaternion& b, float t);
Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t);
Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float maximumDegrees);

} // namespace engine
