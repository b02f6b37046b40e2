/*
 * Moves a position along a spline and on to the next one. Reset sets the start, AdvanceAlongSpline
 * adds the frame's distance, and HandleEndOfSplineSegment carries what is left over a joint.
 * Distance within the current curve is the working value, from which the length ratio and the
 * curve's t are derived. GetTransform reads the curve cached by UpdateCurveControls, which depends
 * on the current spline and knot.
 */
#include "game/track/splines/tracker.h"
#include "engine/app/time.h"

namespace Krell {

void Tracker::Reset(const BaseSpline::SplinePosition& position)
{
    m_position = position;
    m_reverse = false;
    // Cleared first, so that a tracker without a spline has defined values too.
    m_position.m_segmentRatio = m_segmentDistance = 0;
    auto spline = GetSpline();
    if (!spline) return;
    // The given t is turned into a share of the length; AdvanceAlongSpline goes the other way with
    // FindParameter.
    m_position.m_segmentRatio = spline->FindRatio(KnotIndex(), T());
    m_segmentDistance = GetCurrentSplineSegmentLength() * m_position.m_segmentRatio;
    UpdateCurveControls();
}

void Tracker::UpdateCurveControls() { m_curveControls = GetSpline()->CurveFrom(KnotIndex()); }

bool Tracker::AdvanceAlongSpline(float speed, BaseSpline* nextSpline)
{
    if (!GetSpline()) return false;
    float distance = speed * Time::Delta();
    m_position.m_splineDistance += distance;
    m_position.m_splineRatio = LengthRatio(m_position.m_splineDistance, GetSpline()->TotalLength());
    m_segmentDistance += m_reverse ? -distance : distance;

    bool end = false;
    // Has to come before the ratio: it may change knot, spline and segment distance, and returns
    // the length of the curve then current.
    float length = HandleEndOfSplineSegment(end, nextSpline);
    float ratio = LengthRatio(m_segmentDistance, length);
    m_position.m_segmentRatio = ratio;
    m_position.m_t = ratio > 0 && ratio < 1 ? GetSpline()->FindParameter(KnotIndex(), ratio) : Clamp01(ratio);
    return end;
}

float Tracker::HandleEndOfSplineSegment(bool& end, BaseSpline* nextSpline)
{
    BaseSpline& spline = *GetSpline();
    float length = GetCurrentSplineSegmentLength();
    bool isBefore = m_segmentDistance<0, isBehind = m_segmentDistance> length;
    if (!isBefore && !isBehind) return length;

    // At 12 on a curve of 10, 2 are left for the next curve.
    if (isBehind) m_segmentDistance -= length;
    // The last curve starts at the last knot but one, hence the 2.
    end = isBefore ? KnotIndex() == 0 : KnotIndex() >= spline.KnotCount() - 2;
    if (!end) {
        m_position.m_knotIndex += isBefore ? -1 : 1;
        UpdateCurveControls();
        length = GetCurrentSplineSegmentLength();
        // Going back, the distance is negative: -3 before a curve of 10 becomes 7.
        if (isBefore) m_segmentDistance += length;
        return length;
    }
    if (!nextSpline) {
        if (isBehind) m_segmentDistance = length; // waits at the end
        return length;
    }
    float overshoot = std::abs(m_segmentDistance);
    // A reversed tracker enters the next spline from its far end, so the overshoot is taken off
    // the last curve's length.
    if (m_reverse) {
        int last = std::max(0, nextSpline->KnotCount() - 2);
        MoveOnto(*nextSpline, last, nextSpline->GetKnotLength(last) - overshoot);
    } else
        MoveOnto(*nextSpline, 0, overshoot);
    return GetCurrentSplineSegmentLength();
}

void Tracker::MoveOnto(BaseSpline& spline, int knot, float segmentDistance)
{
    m_position.m_spline = &spline;
    m_position.m_knotIndex = knot;
    m_segmentDistance = m_position.m_splineDistance = segmentDistance;
    m_position.m_splineRatio = LengthRatio(segmentDistance, spline.TotalLength());
    UpdateCurveControls();
}

bool Tracker::AdvanceToNextKnot(BaseSpline* nextSpline)
{
    if (!GetSpline()) return false;
    bool isInside = KnotIndex() < GetSpline()->KnotCount() - 2, isOntoNext = !isInside && nextSpline;
    if (isInside) {
        ++m_position.m_knotIndex;
        UpdateCurveControls();
        m_position.m_splineDistance = 0;
        // With lengths 10, 30 and 20, knot 2 lies at 40.
        for (int i = 0; i < KnotIndex(); ++i) m_position.m_splineDistance += GetSpline()->GetKnotLength(i);
    } else if (isOntoNext) {
        m_position.m_spline = nextSpline;
        m_position.m_knotIndex = 0;
        m_position.m_splineDistance = 0;
        m_reverse = false;
    }
    m_position.m_splineRatio = LengthRatio(m_position.m_splineDistance, GetSpline()->TotalLength());
    m_segmentDistance = m_position.m_segmentRatio = m_position.m_t = 0;
    m_position.m_position = GetSpline()->GetKnotTransform(KnotIndex()).m_location;
    return isOntoNext;
}

void Tracker::GetTransform(Vector3& position, Quaternion& rotation) const
{
    const BaseSpline& spline = *GetSpline();
    Vector3 tangent;
    bool isAtLastKnot = KnotIndex() + 1 >= spline.KnotCount(); // stands for the end of the curve before
    Bezier::PointAndTangentAlongBezier(position, tangent, isAtLastKnot ? 1 : T(), m_curveControls);
    // The tangent is not turned for a reversed tracker, so the rotation faces along the knot order
    // either way.
    rotation = Quaternion::Look(tangent, spline.UpBetweenKnots(KnotIndex(), CurrentPositionRatio()));
}

// --- order -----------------------------------------------------------------------------------------------------------

bool Tracker::IsInFront(const Tracker& tracker0, const Tracker& tracker1)
{
    return IsInFront(tracker0, nullptr, tracker1.KnotIndex(), tracker1.T(), false);
}
bool Tracker::IsInFront(const Tracker& tracker0, const BaseSpline*, int knotIndex1, float t1, bool)
{
    // Pairs compare the knot first and t only on a tie: (2, 0.1) is ahead of (1, 0.9). The spline
    // is not compared, so both positions must be on the same one. Equal positions give false.
    auto first = std::pair(tracker0.KnotIndex(), tracker0.T()), second = std::pair(knotIndex1, t1);
    return tracker0.IsReverse() ? first < second : first > second;
}

} // namespace Krell
