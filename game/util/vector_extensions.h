// Small functions on numbers, vectors and rotations of the studio's library.
//
// Degrees unless a name says radians. What comes of a division by zero is not finite: IsValid tells.
#pragma once
#include "engine/maths/matrix.h"
#include "game/namespaces.h"

namespace Krell {

namespace NumericExtensions {
constexpr int CompareTo(float value, float other, float tolerance) // 0 within the tolerance, else 1 or -1
{
    float difference = value - other;
    return difference <= tolerance && -difference <= tolerance ? 0 : value > other ? 1 : -1;
}
inline bool IsValid(float value) { return std::isfinite(value); }
} // namespace NumericExtensions

namespace Vector2Extensions {
Vector2Int CeilToInt(Vector2 v);
Vector2Int RoundToInt(Vector2 v); // halves to the even neighbour
Vector2Int FloorToInt(Vector2 v); // towards zero: -1.5 gives -1. Callers rely on it.

constexpr Vector3 ToXZ(Vector2 v) { return {v.x, 0, v.y}; }
constexpr Vector2 Divide(Vector2 a, Vector2 b) { return {a.x / b.x, a.y / b.y}; }
constexpr Vector2 Min(Vector2 a, Vector2 b) { return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y}; }
constexpr Vector2 Max(Vector2 a, Vector2 b) { return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y}; }
constexpr Vector2 FlipX(Vector2 v) { return {-v.x, v.y}; }
constexpr Vector2 FlipY(Vector2 v) { return {v.x, -v.y}; }
inline Vector2 Abs(Vector2 v) { return {std::abs(v.x), std::abs(v.y)}; }
inline bool IsValid(Vector2 v) { return std::isfinite(v.x) && std::isfinite(v.y); }
} // namespace Vector2Extensions

namespace Vector2IntExtensions {
constexpr int MaxComponent(Vector2Int v) { return v.x > v.y ? v.x : v.y; }
} // namespace Vector2IntExtensions

namespace QuaternionExtensions {
// +z along the matrix's third column, +y towards its second; no rotation when the third is zero.
Quaternion ExtractRotationFromMatrix(const Matrix4& matrix);
// The turn from a to b in (-180, 180], negative when it goes against the axis.
float SignedAngle(const Quaternion& a, const Quaternion& b, Vector3 axis);
bool TryParse(std::string_view text, Quaternion& result); // "(0, 0, 0, 1)"; a failure leaves the result as it was
std::string ToDebugString(const Quaternion& q, int numDecimalPlaces);
bool IsValid(const Quaternion& q);
} // namespace QuaternionExtensions

} // namespace Krell

namespace Ostrel::Vector3Extensions {

constexpr Vector2 xy(Vector3 v) { return {v.x, v.y}; }
constexpr Vector2 xz(Vector3 v) { return {v.x, v.z}; }
constexpr Vector2 yz(Vector3 v) { return {v.y, v.z}; }
constexpr Vector2 yx(Vector3 v) { return {v.y, v.x}; }
constexpr Vector2 zx(Vector3 v) { return {v.z, v.x}; }
constexpr Vector2 zy(Vector3 v) { return {v.z, v.y}; }
constexpr Vector3 XZ(Vector3 v) { return {v.x, 0, v.z}; }

constexpr Vector3 Divide(Vector3 a, Vector3 b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }
constexpr Vector3 Min(Vector3 a, Vector3 b)
{
    return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y, a.z < b.z ? a.z : b.z};
}
constexpr Vector3 Max(Vector3 a, Vector3 b)
{
    return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y, a.z > b.z ? a.z : b.z};
}
inline Vector3 Abs(Vector3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }
inline Vector3 UnitOrZero(Vector3 v) { return v.Length() <= 0.00001f ? Vector3() : v.Normalised(); }
inline bool IsValid(Vector3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }
constexpr bool WithinTolerance(Vector3 a, Vector3 b, float tolerance)
{
    return (a - b).SquaredLength() < tolerance * tolerance;
}
Vector3 ClampToZero(Vector3 v, float zeroTolerance); // each component as MathUtilities has it
Vector3 ClampToInt(Vector3 v, float zeroTolerance);

constexpr Vector3 LerpUnclamped(Vector3 from, Vector3 to, float t) { return from + (to - from) * t; }
Vector3 MoveTowards(Vector3 from, Vector3 to, Vector3 amount); // each axis by its own step
// Blends on the sphere. An end that the weight leaves out is not even asked for.
template<class From, class To> Vector3 SlerpClamped(From&& fromFn, To&& toFn, float t)
{
    if (t <= 0) return fromFn();
    if (t >= 1) return toFn();
    Vector3 from = fromFn();
    return Slerp(from, toFn(), t);
}

// Critically damped smoothing, each axis with its own smoothing time. An axis that has arrived keeps its velocity.
Vector3 SmoothDampIndependentAxis(Vector3 current, Vector3 target, Vector3& currentVelocity, Vector3 smoothTime);
// The same for Euler angles, each turning the short way; the result is not wrapped.
Vector3 SmoothDampAngleIndependentAxis(Vector3 current, Vector3 target, Vector3& currentVelocity, Vector3 smoothTime);
Vector3 SmoothDampAngleIndependentAxis(Vector3 current, Vector3 target, Vector3& currentVelocity, Vector3 smoothTime,
                                       float deltaTime);

inline Vector3 ExtractTranslationFromMatrix(const Matrix4& matrix) { return matrix.Position(); }
Vector3 ExtractScale(const Matrix4& matrix);
Vector3 ExtractScaleNegativeX(const Matrix4& matrix); // x is negative when the matrix mirrors

float SignOfAngle(Vector3 referenceVector, Vector3 otherVector, Vector3 normal); // 1 or -1
float SignedVectorAngle(Vector3 referenceVector, Vector3 otherVector, Vector3 normal);
// Moves the point onto the line from vA to vB. False when it would leave that line's length (0: the distance of the
// two).
bool ProjectPointOnLine(Vector3 vA, Vector3 vB, Vector3& vPoint, float lineLength);
Vector3 PointOnCircleWithFixedY(Vector3 centre, float angleInRadians, float distance, float fixedY);    // 0 is +x
Vector3 PointOnCircleWithFixedYLHS(Vector3 centre, float angleInRadians, float distance, float fixedY); // 0 is +z

bool TryParse(std::string_view text, Vector3& result); // "(1, 2.5, -3)"; a failure leaves the result as it was
std::string ToDebugString(Vector3 v, int numDecimalPlaces);

} // namespace Ostrel::Vector3Extensions
