// BaseSpline: a chain of cubic curves through ordered knots, the path of one lane.
//
// Two kinds: Spline follows knots that are scene objects; LightWeightSpline belongs to a pooled track piece. Who moves
// along a spline keeps a Tracker. The queries allocate nothing: every lane asks them in every physics step.
#pragma once
#include "game/track/splines/bezier.h"
#include "game/track/splines/knot_track_type.h"
#include "game/util/lightweight_transform.h"

namespace Krell {

class BaseSpline : public Component {
    TYPE(BaseSpline)
public:
    // A point on a spline.
    struct SplinePosition {
        bool m_valid = false; // false: nothing was found, all else is zero
        Vector3 m_position;   // in the world
        Vector3 m_offset;     // in the frame of the spline's object, added by GetTransform
        Ref<BaseSpline> m_spline;
        int m_knotIndex = 0;        // where the curve that holds the point starts
        float m_t = 0;              // on that curve; the queries below fill in the fields down to this one
        float m_segmentRatio = 0;   // part of that curve's length up to the point
        float m_splineDistance = 0; // from the spline's start
        float m_splineRatio = 0;    // the same as a part of the total length
    };

    virtual int KnotCount() const = 0;
    virtual float TotalLength() const = 0;
    virtual LightweightTransform GetKnotTransform(int index) const = 0; // std::out_of_range without such a knot
    virtual KnotTrackType::Type GetKnotType(int index) const = 0;
    virtual float GetKnotLength(int knotIndex) const = 0; // of the curve from this knot to the next
    // The t on the curve of that knot behind which lutIndex/128 of its length lie.
    float GetKnotLUTValue(int knotIndex, int lutIndex) const
    {
        return Bezier::ReadTable(LengthTable(knotIndex), lutIndex);
    }
    virtual Bezier::BezierControls GetBezierControlsForKnots(int knot0Index, int knot1Index) const = 0;
    // To be called whenever a pooled piece was placed or the world has moved.
    virtual void RecalulatePositions() = 0;

    LightweightTransform GetTailKnot() const; // the last one; all zero without knots

    // The curve that starts at the knot. None starts at the last knot: it stands for the end of the curve before.
    Bezier::BezierControls CurveFrom(int knot) const;
    // The tangent has length 1; the result is the length it had. Like CurveFrom for the last knot.
    float PointAndTangentAlongSpline(Vector3& point, Vector3& tangent, int knot, float t) const;
    Vector3 UpBetweenKnots(int knot, float ratio) const;

    SplinePosition FindNearestPointOnSpline(Vector3 position);
    // Where the plane through the position across `forward` cuts the spline; not valid when it does not.
    SplinePosition FindAdjacentPointOnSpline(Vector3 position, Vector3 forward);
    // The part of the curve's length up to t; and the t at such a part.
    float FindRatio(int knot, float t) const;
    float DistanceTo(int knot, float t) const; // along the whole spline
    float FindParameter(int knot, float ratio) const { return Bezier::EvenParameter(LengthTable(knot), ratio); }
    Vector3 PointOnSegmentUsingLinearTime(int segmentStartKnot, const Bezier::BezierControls& curveControls,
                                          float t) const
    {
        return Bezier::PointAlongBezier(FindParameter(segmentStartKnot, t), curveControls);
    }

    // The place in the world, looking along the spline or, in reverse, back.
    static void GetTransform(Vector3& position, Quaternion& rotation, const SplinePosition& splinePosition,
                             bool reverse);

protected:
    virtual const std::vector<float>& LengthTable(int knotIndex) const = 0; // empty when there is none
};

// A part of a length. What has no length has been passed as a whole.
inline float LengthRatio(float part, float whole) { return whole > 0 ? part / whole : 1; }

} // namespace Krell
