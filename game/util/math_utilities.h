// Tolerances, ranges, angles, rounding and some shapes.
#pragma once
#include "engine/maths/vector.h"
#include "game/namespaces.h"
#include <optional>

namespace Krell::MathUtilities {

inline constexpr float ZeroTolerance = 0.0001f;
inline constexpr int DegreesInCircle = 360, DegreesInSemiCircle = 180;
inline constexpr float RadiansInCircle = 6.2831855f, RadiansInSemiCircle = 3.1415927f;

// Both bounds excluded.
constexpr bool WithinTolerance(double value, double target, double tolerance)
{
    return target - tolerance < value && value < target + tolerance;
}
// Both bounds included; they may be given in either order.
constexpr bool WithinRangeWithTolerance(double value, double min, double max, double tolerance)
{
    double lower = min < max ? min : max, upper = min < max ? max : min;
    return lower - tolerance <= value && value <= upper + tolerance;
}
constexpr bool WithinRange(double value, double min, double max)
{
    return WithinRangeWithTolerance(value, min, max, 0);
}

inline float ClampToZero(float value, float zeroTolerance) { return std::abs(value) < zeroTolerance ? 0 : value; }
float ClampToInt(float value, float zeroTolerance); // values below -0.5 never snap
// True when the value had to be changed.
bool TryClamp(float& value, float min, float max);
bool TryClamp(int& value, int min, int max);

float ShortestAngle(float angle); // the same direction in (-180, 180]
constexpr float NormalisedToPercent(float value) { return value * 100; }
constexpr float PercentToNormalised(float value) { return value * 0.01f; }
int RoundToMultipleOf(float number, int multiple); // halves to the even multiple

// Blends in 32-bit floats with a weight cut to 0 to 1. Whole numbers are rounded, halves to the even neighbour.
template<class T>
requires std::is_arithmetic_v<T> T Lerp(T a, T b, float t)
{
    float blended = engine::Lerp(float(a), float(b), t);
    if constexpr (std::is_floating_point_v<T>)
        return blended;
    else {
        double whole = std::nearbyint(blended), highest = double(std::numeric_limits<T>::max());
        return whole >= highest                                 ? std::numeric_limits<T>::max()
               : whole <= double(std::numeric_limits<T>::min()) ? std::numeric_limits<T>::min()
                                                                : T(whole);
    }
}
template<class T> std::optional<T> Lerp(const std::optional<T>& a, const std::optional<T>& b, float t) // none with none
{
    return a && b ? std::optional<T>(Lerp(*a, *b, t)) : std::nullopt;
}

// The curve x² * A + x * B + C through three points, as (A, B, C). Not finite when two of them share an x.
Vector3 QuadraticFromPoints(float x0, float y0, float x1, float y1, float x2, float y2);
constexpr float QuadraticEvaluate(float x, Vector3 coefficients)
{
    return coefficients.z + coefficients.y * x + coefficients.x * x * x;
}

Vector3 GetClosestPointOnLine(Vector3 origin, Vector3 direction, Vector3 point); // the direction has length 1
// Where the ray from the centre through the point leaves an ellipse with the half-axes rx along x and ry along y.
Vector2 ClosestPointOnEllipse(Vector2 point, float rx, float ry);
// On a ring in the xz plane, 0 degrees at +z, with a tube around it.
Vector3 CalculateTorusPosition(float circleAngle, float tubeAngle, float tubeRadius, Vector3 segmentRadius);

} // namespace Krell::MathUtilities
