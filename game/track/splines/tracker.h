// Tracker: a cursor that moves along a spline at an even speed, whatever the curves' own parameters do, and on to the
// next spline at the end.
#pragma once
#include "game/track/splines/base_spline.h"

namespace Krell {

class Tracker {
public:
    static constexpr float MaxLookAheadDistance = 90;
    static constexpr int c_invalidConectionIndex = -1, c_invalidLaneIndex = -100;

    Tracker() = default; // on no spline: it does not move
    Tracker(Vector3, bool /*sendMessages*/, bool isPlayer) : m_isPlayer(isPlayer) {}
    explicit Tracker(const BaseSpline::SplinePosition& position) { Reset(position); }

    // Puts the cursor there, facing forward. Distance and ratio along the whole spline are taken as they are given.
    void Reset(const BaseSpline::SplinePosition& position);
    // One step of speed times the step's time; the speed is a magnitude, SetReverse tells where to. True when the end
    // of the spline was reached. Crosses one knot at most.
    bool AdvanceAlongSpline(float speed, BaseSpline* nextSpline);
    // To the start of the next curve, or of the next spline behind the last one; true only for the latter. After that
    // the cursor has to be Reset before its place is asked for.
    bool AdvanceToNextKnot(BaseSpline* nextSpline);
    void GetTransform(Vector3& position, Quaternion& rotation) const; // looks forward in reverse, too

    int KnotIndex() const { return m_position.m_knotIndex; }
    float T() const { return m_position.m_t; }
    float SegmentDistance() const { return m_segmentDistance; } // from the current curve's start
    float CurrentPositionRatio() const { return m_position.m_segmentRatio; }
    float SplineDistance() const { return m_position.m_splineDistance; }
    float SplineRatio() const { return m_position.m_splineRatio; }
    float GetCurrentSplineSegmentLength() const { return GetSpline()->GetKnotLength(KnotIndex()); }
    Ref<BaseSpline> GetSpline() const { return m_position.m_spline; }
    const BaseSpline::SplinePosition& GetSplinePosition() const { return m_position; }
    bool IsReverse() const { return m_reverse; }
    void SetReverse(bool reverse) { m_reverse = reverse; }
    bool IsPlayer() const { return m_isPlayer; }

    // By knot and parameter, in the first one's direction; the splines are not compared.
    static bool IsInFront(const Tracker& tracker0, const Tracker& tracker1);
    static bool IsInFront(const Tracker& tracker0, const BaseSpline* spline1, int knotIndex1, float t1, bool reverse1);

    Ref<BaseSpline> PreviousSpline; // for callers to remember one

private:
    void UpdateCurveControls();
    void MoveOnto(BaseSpline& spline, int knot, float segmentDistance);
    float HandleEndOfSplineSegment(bool& end, BaseSpline* nextSpline); // gives the length of the curve it ends on

    BaseSpline::SplinePosition m_position;
    float m_segmentDistance = 0;
    bool m_reverse = false, m_isPlayer = false;
    Bezier::BezierControls m_curveControls; // of the current curve
};

} // namespace Krell
