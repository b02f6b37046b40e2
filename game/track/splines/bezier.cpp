#include "game/track/splines/bezier.h"

namespace Krell::Bezier {

// --- points ----------------------------------------------------------------------------------------------------------

Vector3 PointAlongBezier(float t, const BezierControls& c)
{
    float s = 1 - t;
    return c.controlPt0 * (s * s * s) + c.controlPt1 * (3 * s * s * t) + c.controlPt2 * (3 * s * t * t) +
           c.controlPt3 * (t * t * t);
}

// A third of the derivative, and as good as it for a direction.
static Vector3 RawTangent(float t, const BezierControls& c)
{
    float s = 1 - t;
    return (c.controlPt1 - c.controlPt0) * (s * s) + (c.controlPt2 - c.controlPt1) * (2 * s * t) +
           (c.controlPt3 - c.controlPt2) * (t * t);
}
Vector3 TangentAlongBezier(float t, const BezierControls& controls) { return RawTangent(t, controls).Normalised(); }

float PointAndTangentAlongBezier(Vector3& point, Vector3& tangent, float t, const BezierControls& controls)
{
    point = PointAlongBezier(t, controls);
    Vector3 raw = RawTangent(t, controls);
    tangent = raw.Normalised();
    return raw.Length();
}

Vector3 DerivativeAlongBezier(float t, const BezierControls& controls) { return RawTangent(t, controls) * 3; }
Vector3 SecondDerivativeAlongBezier(float t, const BezierControls& c)
{
    return (c.controlPt2 - c.controlPt1 * 2 + c.controlPt0) * (6 * (1 - t)) +
           (c.controlPt3 - c.controlPt2 * 2 + c.controlPt1) * (6 * t);
}

// --- searches --------------------------------------------------------------------------------------------------------

float FindNearestPointOnSpline(Vector3 point, const BezierControls& controls, float epsilon)
{
    auto distance = [&](float t) { return (PointAlongBezier(t, controls) - point).SquaredLength(); };
    float t = 0.5f, reach = 0.5f;
    for (int i = 0; i < 1000 && reach > epsilon; ++i) {
        float here = distance(t);
        reach /= 2;
        float left = distance(t - reach), right = distance(t + reach);
        if (here > left || here > right) t += left < right ? -reach : reach;
    }
    return t;
}

float FindAdjacentPointOnSegment(Vector3 forward, Vector3 position, const BezierControls& controls)
{
    constexpr float kCloseEnough = 0.01f;
    // A curve that runs against `forward` is searched the other way round.
    float side = Dot(forward, position - controls.controlPt0) < 0 ? -1.f : 1.f;
    auto ahead = [&](float t) { return Dot(forward, position - PointAlongBezier(t, controls)) * side; };
    float t = 0.5f;
    for (float reach = 0.5f; reach > 0.0000001f; reach /= 2) {
        float rest = ahead(t);
        if (std::abs(rest) <= kCloseEnough) return t;
        if (std::abs(ahead(t - reach)) <= kCloseEnough) return t - reach;
        if (std::abs(ahead(t + reach)) <= kCloseEnough) return t + reach;
        t += rest <= 0 ? -reach / 2 : reach / 2;
    }
    return t;
}

// --- lengths ---------------------------------------------------------------------------------------------------------

float CalculateLength(const BezierControls& controls) { return CalculateSegmentLengthRecursive(0, 1, controls); }

float CalculateSegmentLengthRecursive(float start, float end, const BezierControls& controls)
{
    float half = (start + end) / 2;
    Vector3 from = PointAlongBezier(start, controls), middle = PointAlongBezier(half, controls),
            to = PointAlongBezier(end, controls);
    float length = Distance(from, middle) + Distance(middle, to);
    if (length <= 0.1f || !std::isfinite(length)) return length;
    if (std::abs(Distance(from, to) - length) <= 0.000001f) return length;
    return CalculateSegmentLengthRecursive(start, half, controls) +
           CalculateSegmentLengthRecursive(half, end, controls);
}

float CalculateLengthBruteForce(const BezierControls& controls, int iterations)
{
    float length = 0;
    for (int i = 0; i < iterations; ++i)
        length += Distance(PointAlongBezier(float(i) / float(iterations), controls),
                           PointAlongBezier(float(i + 1) / float(iterations), controls));
    return length;
}

float MeasureCurve(const BezierControls& controls, std::vector<float>& table)
{
    constexpr int kChords = 1024;
    float behind[kChords + 1] = {};
    Vector3 last = controls.controlPt0;
    for (int i = 1; i <= kChords; ++i) {
        Vector3 next = PointAlongBezier(float(i) / kChords, controls);
        behind[i] = behind[i - 1] + Distance(last, next);
        last = next;
    }
    float length = behind[kChords];

    table.resize(kTableDivisions + 1);
    int chord = 0;
    for (int i = 1; i < kTableDivisions; ++i) {
        float wanted = length * float(i) / kTableDivisions;
        while (chord < kChords - 1 && behind[chord + 1] < wanted) ++chord;
        float size = behind[chord + 1] - behind[chord];
        table[size_t(i)] = (float(chord) + (size > 0 ? (wanted - behind[chord]) / size : 0)) / kChords;
    }
    table.front() = 0;
    table.back() = 1;
    return length;
}

float EvenParameter(const std::vector<float>& table, float ratio)
{
    float place = ratio > 0 ? std::min(ratio, 1.f) * kTableDivisions : 0;
    int below = int(place);
    return Lerp(ReadTable(table, below), ReadTable(table, below + 1), place - float(below));
}

// --- cutting and joining ---------------------------------------------------------------------------------------------

void SplitSpline(BezierControls& spline0, BezierControls& spline1, const BezierControls& c, float ratio)
{
    Vector3 a = LerpUnclamped(c.controlPt0, c.controlPt1, ratio), b = LerpUnclamped(c.controlPt1, c.controlPt2, ratio),
            d = LerpUnclamped(c.controlPt2, c.controlPt3, ratio);
    Vector3 ab = LerpUnclamped(a, b, ratio), bd = LerpUnclamped(b, d, ratio);
    Vector3 cut = LerpUnclamped(ab, bd, ratio), first = c.controlPt0, last = c.controlPt3;
    spline0 = {first, a, ab, cut};
    spline1 = {cut, bd, d, last};
}

BezierControls CombineSplines(const BezierControls& a, const BezierControls& b)
{
    Vector3 middle = PointAlongBezier(0.5f, {a.controlPt0, a.controlPt1, b.controlPt2, b.controlPt3});
    Vector3 f1 = middle + (middle - (a.controlPt1 + b.controlPt2) / 2) / 0.33333334f;
    Vector3 f2 = f1 + (a.controlPt3 - f1) * 1.3333334f;
    Vector3 quarter = (a.controlPt1 - a.controlPt0) / 4;
    auto reach = [&](Vector3 end, Vector3 towards) { return end + (f2 + (towards - f2) * 2 - end) * 2; };
    return {a.controlPt0, reach(a.controlPt0, a.controlPt3 - quarter), reach(b.controlPt3, a.controlPt3 + quarter),
            b.controlPt3};
}

// --- bounds ----------------------------------------------------------------------------------------------------------

static float FindTurningPoint(float start, int axis, const BezierControls& controls)
{
    float t = start;
    for (int i = 0; i < 11; ++i) {
        float next = t - DerivativeAlongBezier(t, controls)[axis] / SecondDerivativeAlongBezier(t, controls)[axis];
        if (std::abs(next - t) < 0.001f) return t;
        t = next;
    }
    return 0;
}
float NewtonRaphsonIterationX(float startPoint, const BezierControls& c) { return FindTurningPoint(startPoint, 0, c); }
float NewtonRaphsonIterationZ(float startPoint, const BezierControls& c) { return FindTurningPoint(startPoint, 2, c); }

void CalculateBoundsAxisAligned(Vector3& min, Vector3& max, int numSteps, const BezierControls& controls)
{
    std::array<float, 16> found;
    size_t count = 0;
    auto keep = [&](float t) {
        if (!(t > 0 && t < 1) || count == found.size()) return;
        for (size_t i = 0; i < count; ++i)
            if (std::abs(found[i] - t) <= 0.001f) return;
        found[count++] = t;
    };
    for (int step = 0; step <= numSteps; ++step) {
        float start = numSteps > 0 ? float(step) / float(numSteps) : 0;
        keep(NewtonRaphsonIterationX(start, controls));
        keep(NewtonRaphsonIterationZ(start, controls));
    }

    min = max = controls.controlPt0;
    auto widen = [&](Vector3 point) {
        for (int i = 0; i < 3; ++i) {
            min[i] = std::min(min[i], point[i]);
            max[i] = std::max(max[i], point[i]);
        }
    };
    widen(controls.controlPt3);
    for (size_t i = 0; i < count; ++i) widen(PointAlongBezier(found[i], controls));
}

void CalculateBounds(std::array<Vector3, 8>& box, int numSteps, const BezierControls& c)
{
    Vector3 origin = c.controlPt0;
    Quaternion turn = Quaternion::FromTo(c.controlPt3 - origin, {0, 0, 1});
    auto turned = [&](Vector3 point) { return turn * (point - origin); };
    Vector3 m, n;
    CalculateBoundsAxisAligned(
        m, n, numSteps, {turned(c.controlPt0), turned(c.controlPt1), turned(c.controlPt2), turned(c.controlPt3)});
    box = {Vector3(m.x, m.y, m.z), {m.x, m.y, n.z}, {n.x, m.y, n.z}, {n.x, m.y, m.z},
           {m.x, n.y, m.z},        {m.x, n.y, n.z}, {n.x, n.y, n.z}, {n.x, n.y, m.z}};
    Quaternion back = turn.Inverse();
    for (Vector3& corner : box) corner = back * corner + origin;
}

} // namespace Krell::Bezier
