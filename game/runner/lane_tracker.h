// LaneTracker: a place on one lane of a track: a tracker on the spline of that lane's piece, and what follows behind
// it.
#pragma once
#include "game/track/splines/tracker.h"
#include "game/track/track_segment.h"

namespace Krell {

class LaneTracker {
public:
    using Lane = TrackPiece::Lane;

    LaneTracker() = default;
    LaneTracker(Vector3 position, Lane lane, Ref<TrackSegment> segment); // at the lane's point nearest to the position

    void SetSegment(Ref<TrackSegment> segment); // onto its lane's point that is nearest to the present place
    void MoveOntoNextSegment(const Track& track);
    void SetPosition(const BaseSpline::SplinePosition& splinePosition);
    void FindNextSpline(const Track& track);
    void SetReverse(bool reverse);
    // One step at that speed, a magnitude. True at the end of the lane: MoveOntoNextSegment has to follow.
    bool Advance(float speed);

    bool Valid() const { return m_piece && m_segment && m_spline; } // there is something to run on
    KnotTrackType::Type LastKnotTrackType() const;
    bool IsGap() const { return Valid() && LastKnotTrackType() == KnotTrackType::Type::Gap; }
    Lane GetLane() const { return m_lane; }
    const Ref<TrackSegment>& Segment() const { return m_segment; }
    const Ref<TrackPiece>& Piece() const { return m_piece; }
    const Ref<BaseSpline>& CurrentSpline() const { return m_spline; }
    const Ref<BaseSpline>& NextSpline() const { return m_nextSpline; }

    Vector3 m_position;
    Quaternion m_orientation;
    Vector3 m_lastKnownDirection;
    Tracker m_tracker;

private:
    Ref<TrackSegment> NextSegment(const Track& track) const;

    Lane m_lane = Lane::Middle;
    Ref<TrackSegment> m_segment, m_lastSegment;
    Ref<TrackPiece> m_piece;
    Ref<BaseSpline> m_spline, m_nextSpline;
    bool m_reverse = false;
};

} // namespace Krell
