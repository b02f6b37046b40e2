#include "game/track/splines/base_spline.h"

namespace Krell {

DESCRIBE(BaseSpline, Component) {}
DESCRIBE(KnotTrackType, Component) { MEMBERS(m_type) }

LightweightTransform BaseSpline::GetTailKnot() const
{
    int count = KnotCount();
    return count > 0 ? GetKnotTransform(count - 1) : LightweightTransform();
}

// --- along the spline ------------------------------------------------------------------------------------------------

Bezier::BezierControls BaseSpline::CurveFrom(int knot) const
{
    int count = KnotCount();
    if (count < 2) {
        Vector3 only = GetTailKnot().m_location;
        return {only, only, only, only};
    }
    int start = std::min(knot, count - 2);
    return GetBezierControlsForKnots(start, start + 1);
}

float BaseSpline::PointAndTangentAlongSpline(Vector3& point, Vector3& tangent, int knot, float t) const
{
    return Bezier::PointAndTangentAlongBezier(point, tangent, knot + 1 < KnotCount() ? t : 1, CurveFrom(knot));
}

Vector3 BaseSpline::UpBetweenKnots(int knot, float ratio) const
{
    if (knot + 1 >= KnotCount()) return GetTailKnot().Up();
    return Lerp(GetKnotTransform(knot).Up(), GetKnotTransform(knot + 1).Up(), ratio);
}

void BaseSpline::GetTransform(Vector3& position, Quaternion& rotation, const SplinePosition& at, bool reverse)
{
    const BaseSpline& spline = *at.m_spline;
    Vector3 tangent;
    spline.PointAndTangentAlongSpline(position, tangent, at.m_knotIndex, at.m_t);
    position += spline.Owner().Rotation() * at.m_offset;
    rotation = Quaternion::Look(reverse ? -tangent : tangent, spline.UpBetweenKnots(at.m_knotIndex, at.m_segmentRatio));
}

// --- searches --------------------------------------------------------------------------------------------------------

float BaseSpline::FindRatio(int knot, float t) const
{
    const std::vector<float>& table = LengthTable(knot);
    auto holds = [&](int i) { return Bezier::ReadTable(table, i) <= t && t < Bezier::ReadTable(table, i + 1); };
    auto ratioFrom = [&](int i) { // or whoever is put there would jerk
        float below = Bezier::ReadTable(table, i), above = Bezier::ReadTable(table, i + 1);
        return (float(i) + (t - below) / (above - below)) / Bezier::kTableDivisions;
    };
    if (holds(0)) return ratioFrom(0);
    int index = Bezier::kTableDivisions / 2;
    for (int step = index / 2;; step /= 2) {
        if (holds(index)) return ratioFrom(index);
        if (step == 0) return 1;
        index += Bezier::ReadTable(table, index) < t ? step : -step;
    }
}

float BaseSpline::DistanceTo(int knot, float t) const
{
    float distance = GetKnotLength(knot) * FindRatio(knot, t);
    while (knot-- > 0) distance += GetKnotLength(knot);
    return distance;
}

BaseSpline::SplinePosition BaseSpline::FindNearestPointOnSpline(Vector3 position)
{
    SplinePosition nearest{.m_valid = true, .m_spline = this, .m_knotIndex = -1};
    float distance = std::numeric_limits<float>::max();
    for (int knot = 0; knot + 1 < KnotCount(); ++knot) {
        auto controls = GetBezierControlsForKnots(knot, knot + 1);
        float t = Bezier::FindNearestPointOnSpline(position, controls);
        Vector3 point = Bezier::PointAlongBezier(t, controls);
        float candidate = (point - position).SquaredLength();
        if (!(candidate < distance)) continue;
        distance = candidate;
        nearest.m_position = point;
        nearest.m_knotIndex = knot;
        nearest.m_t = t;
    }
    return nearest;
}

BaseSpline::SplinePosition BaseSpline::FindAdjacentPointOnSpline(Vector3 position, Vector3 forward)
{
    constexpr float kAtTheKnot = 0.01f;
    int count = KnotCount();
    if (count < 2) return {};
    auto at = [&](Vector3 point, int knot, float t, float distance) {
        return SplinePosition{.m_valid = true,
                              .m_position = point,
                              .m_spline = this,
                              .m_knotIndex = knot,
                              .m_t = t,
                              .m_splineDistance = distance};
    };
    Vector3 start = GetKnotTransform(0).m_location;
    for (int knot = 0; knot + 1 < count; ++knot) {
        Vector3 end = GetKnotTransform(knot + 1).m_location;
        float ahead0 = Dot(forward, position - start), ahead1 = Dot(forward, position - end);
        if (std::abs(ahead0) <= kAtTheKnot) return at(start, knot, 0, 0);
        if (std::abs(ahead1) <= kAtTheKnot) return at(end, knot + 1, 0, 0);
        if ((ahead0 >= 0) != (ahead1 >= 0)) {
            auto controls = GetBezierControlsForKnots(knot, knot + 1);
            float t = Bezier::FindAdjacentPointOnSegment(forward, position, controls);
            return at(Bezier::PointAlongBezier(t, controls), knot, t, Distance(position, end));
        }
        start = end;
    }
    return {};
}

} // namespace Krell
