/*
 * Carries out the arithmetic of scalars, vectors, rotations and matrices, and reads colours from
 * text. Angles go in and out in degrees. Matrices act on column vectors, so the right-hand factor
 * of a product applies first and the position stands in the last column. Input without a direction
 * or an inverse mostly gives a default value instead of a division by zero. Looking along positive
 * z is the convention that Look and both projections share.
 */
#include "engine/maths/colour.h"
#include "engine/maths/matrix.h"
#include "engine/maths/scalar.h"
#include <algorithm>
#include <climits>

namespace engine {

// --- scalars ---------------------------------------------------------------------------------------------------------

static int32_t Narrow(double whole)
{
    // A value that is not a number fails both comparisons and so gives INT32_MIN, as one out of
    // range does; casting either would be undefined.
    return whole >= double(INT32_MIN) && whole <= double(INT32_MAX) ? int32_t(whole) : INT32_MIN;
}
// Halves go to the even neighbour: 2.5 gives 2, 3.5 gives 4 and -2.5 gives -2.
int32_t RoundEven(double value)
{
    double below = std::floor(value), rest = value - below;
    if (rest > 0.5 || (rest == 0.5 && std::fmod(below, 2) != 0)) below += 1;
    return Narrow(below);
}
int32_t Truncate(double value) { return Narrow(std::trunc(value)); }
// Halves go up, also below zero: -2.5 gives -2, where RoundAwayFromZero gives -3.
int32_t RoundHalfUp(double value) { return Narrow(std::floor(value + 0.5)); }
int32_t RoundAwayFromZero(double value) { return Narrow(std::round(value)); }
int32_t FloorToInt(double value) { return Narrow(std::floor(value)); }
int32_t CeilToInt(double value) { return Narrow(std::ceil(value)); }

// Also wraps negative values: Repeat(-30, 360) is 330. The length must be positive. The clamp
// catches rounding, so the result can be exactly the length.
float Repeat(float value, float length) { return std::clamp(value - std::floor(value / length) * length, 0.f, length); }
float DeltaAngle(float from, float to)
{
    // The shorter way round, above -180 and up to 180: from 350 to 10 is 20, from 10 to 350 is
    // -20.
    float delta = Repeat(to - from, 360);
    return delta > 180 ? delta - 360 : delta;
}

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float seconds)
{
    // Without this, a step of no time would clear the velocity whenever current equals target.
    if (seconds == 0) return current;
    // Keeps the division below finite when the smooth time is 0 or negative.
    smoothTime = std::max(0.0001f, smoothTime);
    float omega = 2 / smoothTime, x = omega * seconds;
    float factor = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    float change = current - target;
    float temp = (velocity + omega * change) * seconds;
    velocity = (velocity - omega * temp) * factor;
    float output = target + (change + temp) * factor;
    if ((target - current > 0) == (output > target)) { // would overshoot
        // Stopping dead on the target keeps the motion from swinging back across it.
        output = target;
        velocity = 0;
    }
    return output;
}
float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float seconds)
{
    // The target is moved to the turn nearest to current: from 350 towards 10 it aims at 370, so
    // the result can leave 0 to 360.
    return SmoothDamp(current, current + DeltaAngle(current, target), velocity, smoothTime, seconds);
}

// --- vectors ---------------------------------------------------------------------------------------------------------

float MoveTowards(float from, float to, float step)
{
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}
Vector3 MoveTowards(Vector3 from, Vector3 to, float step)
{
    Vector3 way = to - from;
    float length = way.Length();
    // A negative step moves away from the target; the test for 0 then prevents a division by zero.
    return length <= step || length == 0 ? to : from + way * (step / length);
}
Vector3 Project(Vector3 v, Vector3 axis)
{
    float square = axis.SquaredLength();
    // Dividing by the square lets the axis have any length. One that is almost 0 gives no
    // projection, and ProjectOnPlane then returns v unchanged.
    return square < 1e-10f ? Vector3() : axis * (Dot(v, axis) / square);
}
Vector3 ProjectOnPlane(Vector3 v, Vector3 normal) { return v - Project(v, normal); }
float Angle(Vector3 a, Vector3 b)
{
    float lengths = std::sqrt(a.SquaredLength() * b.SquaredLength());
    // Rounding can push the cosine just past 1, where acos gives no number.
    return lengths < 1e-15f ? 0 : std::acos(std::clamp(Dot(a, b) / lengths, -1.f, 1.f)) * kDegrees;
}
// Direction and length are blended apart: halfway from (1, 0, 0) to (0, 3, 0) points at 45 degrees
// and is 2 long.
Vector3 Slerp(Vector3 a, Vector3 b, float t)
{
    t = Clamp01(t);
    float la = a.Length(), lb = b.Length();
    if (la < 1e-5f || lb < 1e-5f) return Lerp(a, b, t);
    float angle = Angle(a, b);
    // Almost parallel vectors have too short a cross product to give a reliable axis, and a
    // straight blend hardly differs.
    if (angle < 0.01f) return Lerp(a, b, t);
    Vector3 axis = Cross(a, b);
    if (axis.SquaredLength() < 1e-12f) // opposite: any axis across will do
        axis = Cross(a, std::abs(a.x) < 0.9f * la ? Vector3(1, 0, 0) : Vector3(0, 1, 0));
    return Quaternion::AngleAxis(angle * t, axis) * (a / la) * LerpUnclamped(la, lb, t);
}

// --- rotations -------------------------------------------------------------------------------------------------------

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis)
{
    axis = axis.Normalised();
    if (axis == Vector3()) return {};
    // A quaternion holds the half angle, as it acts on a vector from both sides.
    float half = degrees * kRadians * 0.5f, s = std::sin(half);
    return {axis.x * s, axis.y * s, axis.z * s, std::cos(half)};
}
Quaternion Quaternion::Euler(Vector3 degrees)
{
    // Turns about z first, then x, then y. EulerAngles takes rotations apart in this same order,
    // so the two must change together.
    return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) * AngleAxis(degrees.z, {0, 0, 1});
}
Quaternion Quaternion::FromTo(Vector3 from, Vector3 to)
{
    from = from.Normalised();
    to = to.Normalised();
    float cosine = Dot(from, to);
    // For opposite directions the cross product and 1 + cosine both vanish, so a half turn about
    // some axis across is made directly.
    if (cosine < -0.99999f) {
        Vector3 axis = Cross(std::abs(from.x) < 0.9f ? Vector3(1, 0, 0) : Vector3(0, 1, 0), from);
        return AngleAxis(180, axis);
    }
    Vector3 axis = Cross(from, to);
    // Normalising this sum halves the angle without trigonometry: at 90 degrees the axis part and
    // w are both 1 and become 0.707, the sine and cosine of 45.
    return Quaternion(axis.x, axis.y, axis.z, 1 + cosine).Normalised();
}
Quaternion Quaternion::Look(Vector3 forward, Vector3 up)
{
    Vector3 z = forward.Normalised();
    if (z == Vector3()) return {};
    Vector3 x = Cross(up, z);
    // An up along forward, or of no length, gives no sideways axis; another helper is taken that
    // cannot be parallel to z.
    if (x.SquaredLength() < 1e-10f) x = Cross(std::abs(z.y) < 0.9f ? Vector3(0, 1, 0) : Vector3(0, 0, -1), z);
    x = x.Normalised();
    Vector3 y = Cross(z, x);
    Matrix4 m;
    for (int row = 0; row < 3; ++row) {
        m.m[row][0] = x[row];
        m.m[row][1] = y[row];
        m.m[row][2] = z[row];
    }
    return m.Rotation();
}
Quaternion Quaternion::Normalised() const
{
    float length = std::sqrt(Dot(*this, *this));
    return length < 1e-12f ? Quaternion() : Quaternion(x / length, y / length, z / length, w / length);
}
Quaternion Quaternion::Inverse() const
{
    float square = Dot(*this, *this);
    // Dividing by the square makes this right for quaternions that are not of length 1 as well.
    return square < 1e-20f ? Quaternion() : Quaternion(-x / square, -y / square, -z / square, w / square);
}
Vector3 Quaternion::EulerAngles() const
{
    // Columns of the matrix, for q = Y * X * Z.
    float sinX = 2 * (w * x - y * z);
    float rollSin = 2 * (w * z + x * y), rollCos = 1 - 2 * (x * x + z * z); // both times the cosine of x
    // The squares of sine and cosine of the roll add up to 1, which leaves the size of the cosine
    // of x. With it atan2 stays exact near 90 degrees, where asin would be poor.
    float cosX = std::hypot(rollSin, rollCos);
    Vector3 angles;
    if (cosX < 0.001f) { // straight up or down: yaw and roll are one turn, told as yaw
        angles = {std::copysign(90.f, sinX), std::atan2(2 * (w * y - x * z), 1 - 2 * (y * y + z * z)) * kDegrees, 0};
    } else {
        angles = {std::atan2(sinX, cosX) * kDegrees,
                  std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)) * kDegrees,
                  std::atan2(rollSin, rollCos) * kDegrees};
    }
    for (int i = 0; i < 3; ++i) {
        angles[i] = Repeat(angles[i], 360);
        // Repeat can return 360 itself; this and tiny remainders become 0, so that an unturned
        // axis reads as 0.
        if (angles[i] >= 360 || angles[i] < 1e-5f) angles[i] = 0;
    }
    return angles;
}
void Quaternion::ToAngleAxis(float& degrees, Vector3& axis) const
{
    Vector3 part(x, y, z);
    float s = part.Length();
    // atan2 needs no unit length; the angle runs from 0 to 360, above 180 when w is negative.
    degrees = 2 * std::atan2(s, w) * kDegrees;
    axis = s < 1e-5f ? Vector3(1, 0, 0) : part / s;
}
float Angle(const Quaternion& a, const Quaternion& b)
{
    // A quaternion and its negative are the same rotation, hence the absolute value. Rotations
    // less than about 0.16 degrees apart count as equal.
    float cosine = std::min(std::abs(Dot(a, b)), 1.f);
    return cosine > 0.999999f ? 0 : 2 * std::acos(cosine) * kDegrees;
}
static Quaternion Blend(const Quaternion& a, float fa, const Quaternion& b, float fb)
{
    return Quaternion(a.x * fa + b.x * fb, a.y * fa + b.y * fb, a.z * fa + b.z * fb, a.w * fa + b.w * fb).Normalised();
}
Quaternion Lerp(const Quaternion& a, const Quaternion& b, float t)
{
    t = Clamp01(t);
    // Turning the sign of b takes the shorter way round; Blend normalises, so the weights need not
    // add up to 1.
    return Blend(a, 1 - t, b, Dot(a, b) < 0 ? -t : t);
}
Quaternion SlerpUnclamped(const Quaternion& a, const Quaternion& b, float t)
{
    float cosine = Dot(a, b), sign = cosine < 0 ? -1.f : 1.f;
    cosine = std::abs(cosine);
    // Close together, the sine below nears 0 and the division would magnify rounding errors; a
    // plain blend is close enough.
    if (cosine > 0.9995f) return Blend(a, 1 - t, b, t * sign);
    float angle = std::acos(cosine), s = std::sin(angle);
    return Blend(a, std::sin((1 - t) * angle) / s, b, std::sin(t * angle) / s * sign);
}
Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t) { return SlerpUnclamped(a, b, Clamp01(t)); }
Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float maximumDegrees)
{
    float angle = Angle(from, to);
    // The angle of 0 must not be divided by. At 90 degrees apart and a maximum of 30, t is a
    // third; the limit of 1 prevents overshooting.
    return angle == 0 ? to : SlerpUnclamped(from, to, std::min(1.f, maximumDegrees / angle));
}

// --- matrices --------------------------------------------------------------------------------------------------------

Matrix4 Matrix4::TRS(Vector3 p, const Quaternion& q, Vector3 s)
{
    // Scales first, then turns, then moves: each column of the rotation takes one component of s.
    // q must have length 1, and the last row is left as a new Matrix4 has it, which must be 0 0 0
    // 1.
    Matrix4 r;
    float xx = q.x * q.x, yy = q.y * q.y, zz = q.z * q.z, xy = q.x * q.y, xz = q.x * q.z, yz = q.y * q.z;
    float wx = q.w * q.x, wy = q.w * q.y, wz = q.w * q.z;
    r.m[0][0] = (1 - 2 * (yy + zz)) * s.x;
    r.m[0][1] = 2 * (xy - wz) * s.y;
    r.m[0][2] = 2 * (xz + wy) * s.z;
    r.m[1][0] = 2 * (xy + wz) * s.x;
    r.m[1][1] = (1 - 2 * (xx + zz)) * s.y;
    r.m[1][2] = 2 * (yz - wx) * s.z;
    r.m[2][0] = 2 * (xz - wy) * s.x;
    r.m[2][1] = 2 * (yz + wx) * s.y;
    r.m[2][2] = (1 - 2 * (xx + yy)) * s.z;
    r.m[0][3] = p.x;
    r.m[1][3] = p.y;
    r.m[2][3] = p.z;
    return r;
}
Matrix4 Matrix4::Perspective(float verticalDegrees, float aspect, float near, float far)
{
    Matrix4 r;
    float f = 1 / std::tan(verticalDegrees * kRadians / 2);
    r.m[0][0] = f / aspect;
    r.m[1][1] = f;
    // After the division by w, near lands on -1 and far on 1: for 1 and 3 the entries are 2 and
    // -3, so z = 3 gives (6 - 3) / 3 = 1. near and far must differ.
    r.m[2][2] = (far + near) / (far - near);
    r.m[2][3] = -2 * far * near / (far - near);
    // Puts the depth z into w, so that dividing by it shrinks what is far away.
    r.m[3][2] = 1;
    r.m[3][3] = 0;
    return r;
}
Matrix4 Matrix4::Orthographic(float left, float right, float bottom, float top, float near, float far)
{
    Matrix4 r;
    r.m[0][0] = 2 / (right - left);
    r.m[1][1] = 2 / (top - bottom);
    r.m[2][2] = 2 / (far - near);
    // Moves the middle of the range to 0: for 0 to 4, x becomes x / 2 - 1, which runs from -1 to
    // 1.
    r.m[0][3] = -(right + left) / (right - left);
    r.m[1][3] = -(top + bottom) / (top - bottom);
    r.m[2][3] = -(far + near) / (far - near);
    return r;
}
Matrix4 Matrix4::operator*(const Matrix4& o) const
{
    Matrix4 r;
    for (int i = 0; i < 4; ++i)
        for (int j = 0; j < 4; ++j)
            r.m[i][j] = m[i][0] * o.m[0][j] + m[i][1] * o.m[1][j] + m[i][2] * o.m[2][j] + m[i][3] * o.m[3][j];
    return r;
}
Vector4 Matrix4::Multiply(Vector4 v) const
{
    float r[4];
    // The result is not divided by w; after a perspective matrix the caller has to do so.
    for (int i = 0; i < 4; ++i) r[i] = m[i][0] * v.x + m[i][1] * v.y + m[i][2] * v.z + m[i][3] * v.w;
    return {r[0], r[1], r[2], r[3]};
}
Quaternion Matrix4::Rotation() const
{
    Vector3 c[3];
    // Normalising the columns takes the scale out, leaving only the turn.
    for (int i = 0; i < 3; ++i) c[i] = Vector3(m[0][i], m[1][i], m[2][i]).Normalised();
    float trace = c[0].x + c[1].y + c[2].z;
    Quaternion q;
    // Each branch finds a different component first, one that is sure to be large. For a true
    // rotation s is then at least 2, and dividing by it is harmless.
    if (trace > 0) {
        float s = std::sqrt(trace + 1) * 2;
        q = {(c[1].z - c[2].y) / s, (c[2].x - c[0].z) / s, (c[0].y - c[1].x) / s, s / 4};
    } else if (c[0].x > c[1].y && c[0].x > c[2].z) {
        float s = std::sqrt(1 + c[0].x - c[1].y - c[2].z) * 2;
        q = {s / 4, (c[1].x + c[0].y) / s, (c[2].x + c[0].z) / s, (c[1].z - c[2].y) / s};
    } else if (c[1].y > c[2].z) {
        float s = std::sqrt(1 + c[1].y - c[0].x - c[2].z) * 2;
        q = {(c[1].x + c[0].y) / s, s / 4, (c[2].y + c[1].z) / s, (c[2].x - c[0].z) / s};
    } else {
        float s = std::sqrt(1 + c[2].z - c[0].x - c[1].y) * 2;
        q = {(c[2].x + c[0].z) / s, (c[2].y + c[1].z) / s, s / 4, (c[0].y - c[1].x) / s};
    }
    return q.Normalised();
}
// The determinant of the 3 x 3 block left without this row and column. Worked in double, as
// differences of nearly equal products lose digits in float.
static float Minor(const Matrix4& a, int row, int column)
{
    int r[3], c[3];
    for (int i = 0, n = 0; i < 4; ++i)
        if (i != row) r[n++] = i;
    for (int i = 0, n = 0; i < 4; ++i)
        if (i != column) c[n++] = i;
    auto e = [&](int i, int j) { return double(a.m[r[i]][c[j]]); };
    return float(e(0, 0) * (e(1, 1) * e(2, 2) - e(1, 2) * e(2, 1)) - e(0, 1) * (e(1, 0) * e(2, 2) - e(1, 2) * e(2, 0)) +
                 e(0, 2) * (e(1, 0) * e(2, 1) - e(1, 1) * e(2, 0)));
}
float Matrix4::Determinant() const
{
    float sum = 0;
    for (int i = 0; i < 4; ++i) sum += m[0][i] * Minor(*this, 0, i) * (i % 2 ? -1 : 1);
    return sum;
}
Matrix4 Matrix4::Inverse() const
{
    if (m[3][0] == 0 && m[3][1] == 0 && m[3][2] == 0 && m[3][3] == 1) { // a placement: only a 3 x 3 block to turn round
        Vector3 x(m[0][0], m[1][0], m[2][0]), y(m[0][1], m[1][1], m[2][1]), z(m[0][2], m[1][2], m[2][2]);
        // Each row is at right angles to two of the columns, so after the division by the
        // determinant, rows times columns give the identity.
        Vector3 rows[] = {Cross(y, z), Cross(z, x), Cross(x, y)};
        float determinant = Dot(x, rows[0]);
        // A flattened matrix has no inverse; the caller gets a default Matrix4 and no other sign
        // of it.
        if (determinant == 0) return {};
        Matrix4 r;
        for (int i = 0; i < 3; ++i) {
            Vector3 row = rows[i] / determinant;
            r.m[i][0] = row.x;
            r.m[i][1] = row.y;
            r.m[i][2] = row.z;
            // The inverse has to undo the move after the turn, so the position itself goes through
            // the inverted block, negated.
            r.m[i][3] = -Dot(row, Position());
        }
        return r;
    }
    float determinant = Determinant();
    if (determinant == 0) return {};
    Matrix4 r;
    // The signed minors are stored with row and column exchanged, as the inverse requires.
    for (int i = 0; i < 4; ++i)
        for (int j = 0; j < 4; ++j) r.m[j][i] = Minor(*this, i, j) * ((i + j) % 2 ? -1 : 1) / determinant;
    return r;
}

std::optional<Colour> Colour::Parse(std::string_view text)
{
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
    uint32_t value = text.size() == 7 ? 0xff : 0;
    uint32_t digits = 0;
    for (char c : text.substr(1)) {
        // Setting bit 32 makes capital letters small, so both cases are read.
        int digit = c >= '0' && c <= '9' ? c - '0' : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10 : -1;
        if (digit < 0) return std::nullopt;
        digits = digits << 4 | uint32_t(digit);
    }
    // Six digits are shifted up to make room for full alpha: "#ff8000" becomes ff8000ff, read as
    // 255, 128, 0, 255. Eight digits fill the 32 bits by themselves.
    value = text.size() == 7 ? digits << 8 | value : digits;
    return Colour32(uint8_t(value >> 24), uint8_t(value >> 16), uint8_t(value >> 8), uint8_t(value));
}

} // namespace engine
