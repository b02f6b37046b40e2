#include "game/runner/lane_tracker.h"

namespace Krell {

LaneTracker::LaneTracker(Vector3 position, Lane lane, Ref<TrackSegment> segment) : m_position(position), m_lane(lane)
{
    SetSegment(segment);
}

void LaneTracker::SetSegment(Ref<TrackSegment> segment)
{
    if (m_segment) m_lastSegment = m_segment;
    m_segment = segment;
    m_piece = segment ? segment->GetPiece(m_lane) : nullptr;
    m_spline = m_piece ? m_piece->m_spline : nullptr;
    m_nextSpline = nullptr;
    bool isThere = m_tracker.GetSpline() == m_spline; // it came by itself, and knows its place better than a search
    if (m_spline && !isThere) SetPosition(m_spline->FindNearestPointOnSpline(m_position));
}

bool LaneTracker::Advance(float speed)
{
    bool ended = m_tracker.AdvanceAlongSpline(speed, m_nextSpline.Get());
    m_tracker.GetTransform(m_position, m_orientation);
    return ended;
}

void LaneTracker::SetPosition(const BaseSpline::SplinePosition& splinePosition)
{
    auto place = splinePosition;
    // The queries don't tell how far along the spline a point lies; the progress along the segment goes by it.
    place.m_splineDistance = m_spline->DistanceTo(place.m_knotIndex, place.m_t);
    place.m_splineRatio = LengthRatio(place.m_splineDistance, m_spline->TotalLength());
    m_tracker.Reset(place);
    m_tracker.SetReverse(m_reverse);
    m_tracker.GetTransform(m_position, m_orientation);
}

void LaneTracker::SetReverse(bool reverse)
{
    m_reverse = reverse;
    m_tracker.SetReverse(reverse);
}

// Behind the end of the track it still knows where it came from: the track may go on later.
Ref<TrackSegment> LaneTracker::NextSegment(const Track& track) const
{
    auto& from = m_segment ? m_segment : m_lastSegment;
    return !from ? nullptr : m_reverse ? track.GetPreviousSegment(from) : track.GetNextSegment(from);
}
void LaneTracker::MoveOntoNextSegment(const Track& track) { SetSegment(NextSegment(track)); }

void LaneTracker::FindNextSpline(const Track& track)
{
    auto next = NextSegment(track);
    auto piece = next ? next->GetPiece(m_lane) : nullptr;
    m_nextSpline = piece ? piece->m_spline : nullptr;
}

KnotTrackType::Type LaneTracker::LastKnotTrackType() const
{
    int knot = m_tracker.KnotIndex();
    auto at = [&](int index) { return m_spline->GetKnotTransform(index).m_location; };
    if (knot + 1 < m_spline->KnotCount() && (at(knot) - at(knot + 1)).SquaredLength() < 1e-10f) ++knot;
    return m_spline->GetKnotType(knot);
}

} // namespace Krell
