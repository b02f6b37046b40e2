/*
 * Does the vector and rotation work that takes more than a line: matrices taken apart, angles with
 * a sign, steps and smoothing for each axis, and text in brackets. Vectors and rotations share
 * ParseNumbers and WriteNumbers, so both have the same text form. The functions keep no state of
 * their own; the smoothing ones leave theirs in the caller's velocity, which has to be handed in
 * again on the next call.
 */
#include "game/util/vector_extensions.h"
#include "engine/app/time.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/maths/scalar.h"
#include "game/util/math_utilities.h"

namespace Krell {

// "(1, 2, 3)": as many numbers as there is room for, all or none.
static bool ParseNumbers(std::string_view text, std::span<float> numbers)
{
    // The size is tested first because front and back are undefined on an empty text.
    if (text.size() < 2 || text.front() != '(' || text.back() != ')') return false;
    auto pieces = Split(text.substr(1, text.size() - 2), ",");
    if (pieces.size() != numbers.size()) return false;
    for (size_t i = 0; i < pieces.size(); ++i) {
        auto number = Parse<float>(pieces[i]);
        if (!number) return false;
        // Numbers ahead of a bad piece are already stored when this fails: "(1, x, 3)" has written
        // the 1. Callers therefore pass a local array and copy it only on success.
        numbers[i] = *number;
    }
    return true;
}
static std::string WriteNumbers(std::initializer_list<float> numbers, int decimals)
{
    std::string text = "(";
    // Before the first number the text is just the bracket, so a size above 1 means that a comma
    // is due.
    for (float number : numbers) (text += text.size() > 1 ? ", " : "") += ToFixed(number, decimals);
    return text + ")";
}

namespace Vector2Extensions {
Vector2Int CeilToInt(Vector2 v) { return {engine::CeilToInt(v.x), engine::CeilToInt(v.y)}; }
Vector2Int RoundToInt(Vector2 v) { return {RoundEven(v.x), RoundEven(v.y)}; }
Vector2Int FloorToInt(Vector2 v) { return {Truncate(v.x), Truncate(v.y)}; }
} // namespace Vector2Extensions

namespace QuaternionExtensions {

Quaternion ExtractRotationFromMatrix(const Matrix4& matrix)
{
    // These columns are where the matrix takes the y and z axes; the two directions are enough to
    // settle a rotation.
    Vector4 forward = matrix.Column(2), up = matrix.Column(1);
    return Quaternion::Look({forward.x, forward.y, forward.z}, {up.x, up.y, up.z});
}

float SignedAngle(const Quaternion& a, const Quaternion& b, Vector3 axis)
{
    float angle;
    Vector3 turnedAbout;
    (b * a.Inverse()).ToAngleAxis(angle, turnedAbout);
    // The product above is the turn that leads from a to b. If its axis lies more than 90 degrees
    // from the given one, it describes the turn from the other side, so the angle changes its
    // sign. DeltaAngle then wraps it: 270 becomes -90.
    return DeltaAngle(0, Angle(axis, turnedAbout) > 90 ? -angle : angle);
}

bool TryParse(std::string_view text, Quaternion& result)
{
    float numbers[4];
    if (!ParseNumbers(text, numbers)) return false;
    result = {numbers[0], numbers[1], numbers[2], numbers[3]};
    return true;
}
std::string ToDebugString(const Quaternion& q, int numDecimalPlaces)
{
    return WriteNumbers({q.x, q.y, q.z, q.w}, numDecimalPlaces);
}
bool IsValid(const Quaternion& q)
{
    return std::isfinite(q.x) && std::isfinite(q.y) && std::isfinite(q.z) && std::isfinite(q.w);
}

} // namespace QuaternionExtensions

} // namespace Krell

namespace Ostrel::Vector3Extensions {

Vector3 ClampToZero(Vector3 v, float zeroTolerance)
{
    for (int i = 0; i < 3; ++i) v[i] = Krell::MathUtilities::ClampToZero(v[i], zeroTolerance);
    return v;
}
Vector3 ClampToInt(Vector3 v, float zeroTolerance)
{
    for (int i = 0; i < 3; ++i) v[i] = Krell::MathUtilities::ClampToInt(v[i], zeroTolerance);
    return v;
}

Vector3 MoveTowards(Vector3 from, Vector3 to, Vector3 amount)
{
    for (int i = 0; i < 3; ++i) {
        float way = to[i] - from[i];
        // Within one step the target itself is taken, so an axis can't overshoot: from 1 to 3, a
        // step of 0.5 gives 1.5 and a step of 5 gives 3. A negative amount leads away from the
        // target.
        from[i] = std::abs(way) <= amount[i] ? to[i] : from[i] + (way >= 0 ? amount[i] : -amount[i]);
    }
    return from;
}

Vector3 SmoothDampIndependentAxis(Vector3 current, Vector3 target, Vector3& currentVelocity, Vector3 smoothTime)
{
    // The step is the length of the current frame, so a value is to be smoothed once a frame.
    for (int i = 0; i < 3; ++i)
        if (current[i] != target[i])
            current[i] = SmoothDamp(current[i], target[i], currentVelocity[i], smoothTime[i], Time::Delta());
    return current;
}
Vector3 SmoothDampAngleIndependentAxis(Vector3 current, Vector3 target, Vector3& currentVelocity, Vector3 smoothTime)
{
    return SmoothDampAngleIndependentAxis(current, target, currentVelocity, smoothTime, Time::Delta());
}
Vector3 SmoothDampAngleIndependentAxis(Vector3 current, Vector3 target, Vector3& currentVelocity, Vector3 smoothTime,
                                       float deltaTime)
{
    // The comparison is exact and knows nothing of full turns: 0 and 360 differ and still go
    // through SmoothDampAngle.
    for (int i = 0; i < 3; ++i)
        if (current[i] != target[i])
            current[i] = SmoothDampAngle(current[i], target[i], currentVelocity[i], smoothTime[i], deltaTime);
    return current;
}

Vector3 ExtractScale(const Matrix4& matrix)
{
    Vector3 scale;
    // A column's length is the scale of its axis. A root is never negative, so mirroring is lost
    // here and ExtractScaleNegativeX has to find it separately.
    for (int i = 0; i < 3; ++i) scale[i] = std::sqrt(Dot(matrix.Column(i), matrix.Column(i)));
    return scale;
}
Vector3 ExtractScaleNegativeX(const Matrix4& matrix)
{
    Vector3 scale = ExtractScale(matrix);
    auto axis = [&](Vector3 direction) { return matrix.MultiplyVector(direction); };
    // This triple product has the sign of the determinant, which is negative when the matrix
    // mirrors. A scale of (2, 3, -4) gives -24 and comes out as (-2, 3, 4): the sign goes to x,
    // whichever axis was flipped.
    bool isMirrored = Dot(axis({1, 0, 0}), Cross(axis({0, 1, 0}), axis({0, 0, 1}))) < 0;
    return isMirrored ? Vector3(-scale.x, scale.y, scale.z) : scale;
}

float SignOfAngle(Vector3 referenceVector, Vector3 otherVector, Vector3 normal)
{
    // A cross product of zero counts as 1, so that SignedVectorAngle gives 180 for opposite
    // vectors and not 0.
    return Dot(normal, Cross(referenceVector, otherVector)) >= 0 ? 1 : -1;
}
float SignedVectorAngle(Vector3 referenceVector, Vector3 otherVector, Vector3 normal)
{
    return Angle(referenceVector, otherVector) * SignOfAngle(referenceVector, otherVector, normal);
}

bool ProjectPointOnLine(Vector3 vA, Vector3 vB, Vector3& vPoint, float lineLength)
{
    Vector3 way = vB - vA;
    if (lineLength == 0) lineLength = way.Length();
    Vector3 direction = way / lineLength;
    float along = Dot(vPoint - vA, direction);
    // The point is written only after this test, so a false result leaves it where it was.
    if (along < 0 || along > lineLength) return false;
    vPoint = vA + direction * along;
    return true;
}
Vector3 PointOnCircleWithFixedY(Vector3 centre, float angleInRadians, float distance, float fixedY)
{
    return {centre.x + std::cos(angleInRadians) * distance, fixedY, centre.z + std::sin(angleInRadians) * distance};
}
Vector3 PointOnCircleWithFixedYLHS(Vector3 centre, float angleInRadians, float distance, float fixedY)
{
    // Sine and cosine trade places against the function above, so the angle grows from +z towards
    // +x: a quarter turn at distance 2 lands at centre.x + 2.
    return {centre.x + std::sin(angleInRadians) * distance, fixedY, centre.z + std::cos(angleInRadians) * distance};
}

bool TryParse(std::string_view text, Vector3& result)
{
    float numbers[3];
    if (!Krell::ParseNumbers(text, numbers)) return false;
    result = {numbers[0], numbers[1], numbers[2]};
    return true;
}
std::string ToDebugString(Vector3 v, int numDecimalPlaces)
{
    return Krell::WriteNumbers({v.x, v.y, v.z}, numDecimalPlaces);
}

} // namespace Ostrel::Vector3Extensions
