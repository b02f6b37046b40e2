/*
 * Number and geometry helpers that work on their arguments alone and keep no state between calls.
 */
#include "game/util/math_utilities.h"
#include "engine/maths/scalar.h"

namespace Krell::MathUtilities {

float ClampToInt(float value, float zeroTolerance)
{
    // Adding a half before cutting off the fraction finds the nearest whole number from -0.5 up:
    // 2.99996 becomes 3.49996, then 3, which lies within 0.0001 and is returned.
    int candidate = Truncate(value + 0.5f);
    return WithinTolerance(value, candidate, zeroTolerance) ? float(candidate) : value;
}

template<class T> static bool Clamp(T& value, T min, T max)
{
    if (value < min)
        value = min;
    else if (value > max)
        value = max;
    else
        return false;
    return true;
}
bool TryClamp(float& value, float min, float max) { return Clamp(value, min, max); }
bool TryClamp(int& value, int min, int max) { return Clamp(value, min, max); }

float ShortestAngle(float angle)
{
    angle = std::fmod(angle, 360.f); // exact, and not a number for what is not finite
    // The remainder lies between -360 and 360, so one turn is enough: 270 gives -90, and -180
    // gives 180.
    return angle > 180 ? angle - 360 : angle <= -180 ? angle + 360 : angle;
}

int RoundToMultipleOf(float number, int multiple)
{
    // The product is formed in 64 bits, so it can't overflow before the conversion. The multiple
    // must not be 0. With 10, 25 gives 2.5, then 2, then 20.
    return int(int64_t(RoundEven(number / float(multiple))) * multiple);
}

Vector3 QuadraticFromPoints(float x0, float y0, float x1, float y1, float x2, float y2)
{
    float squares2 = x2 * x2 - x0 * x0, squares1 = x1 * x1 - x0 * x0;
    // Subtracting the first point removes C, and combining the two differences removes A. For
    // (0,1), (1,4), (2,9): B = (3*4 - 1*8) / (-2 + 4) = 2, then A = 1 and C = 1.
    float b = ((y1 - y0) * squares2 - squares1 * (y2 - y0)) / (squares1 * (x0 - x2) - (x0 - x1) * squares2);
    // Points to either side of 0 at one distance say nothing about A: then the third one does.
    float a = squares1 != 0 ? (y1 - y0 + (x0 - x1) * b) / squares1 : (y2 - y0 + (x0 - x2) * b) / squares2;
    return {a, b, y0 - a * x0 * x0 - b * x0};
}

Vector3 GetClosestPointOnLine(Vector3 origin, Vector3 direction, Vector3 point)
{
    return origin + direction * Dot(point - origin, direction);
}

Vector2 ClosestPointOnEllipse(Vector2 point, float rx, float ry)
{
    if (point.x == 0) return point.y == 0 ? Vector2(rx, 0) : Vector2(0, std::copysign(ry, point.y));
    float slope = point.y / point.x;
    float x = std::copysign(rx * ry / std::sqrt(ry * ry + slope * slope * rx * rx), point.x);
    return {x, slope * x};
}

Vector3 CalculateTorusPosition(float circleAngle, float tubeAngle, float tubeRadius, Vector3 segmentRadius)
{
    float circle = circleAngle * kRadians, tube = tubeAngle * kRadians, reach = std::cos(tube) * tubeRadius;
    return {std::sin(circle) * (segmentRadius.x + reach), std::sin(tube) * segmentRadius.y,
            std::cos(circle) * (segmentRadius.z + reach)};
}

} // namespace Krell::MathUtilities
