#include "game/runner/track_runner.h"
#include "game/profile/progression/player_stats.h"

namespace Krell {

using Lane = TrackPiece::Lane;
static constexpr std::array kLanes{Lane::Left, Lane::Middle, Lane::Right};

static Vector3 UnitOrZero(Vector3 way) { return way.Length() <= 0.00001f ? Vector3() : way.Normalised(); }
static Vector3 Along(Vector3 way, Vector3 axis)
{
    float squared = axis.SquaredLength();
    return squared < std::numeric_limits<float>::min() ? Vector3() : axis * (Dot(way, axis) / squared);
}

// --- one lane --------------------------------------------------------------------------------------------------------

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
    if (m_spline) SetPosition(m_spline->FindNearestPointOnSpline(m_position));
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

// --- set-up ----------------------------------------------------------------------------------------------------------

static CurveRunner SwitchPattern(const Curve& curve) { return curve.Keys().empty() ? CurveRunner() : CurveRunner(curve, 1); }

TrackRunner::TrackRunner(Track& track, Lane lane, Vector3 position, Ref<Velox::Utils::SpeedDescriptor> speed,
                         const Curve& laneChange, const Curve& laneChangeRails, float acceptableHeightLimit)
    : Position(position), m_parentTrack(&track), m_laneChangeRatio(SwitchPattern(laneChange)),
      m_laneChangeRatioRails(SwitchPattern(laneChangeRails)), m_movementSpeedDescriptor(speed),
      m_laneChangeAcceptableHightLimit(acceptableHeightLimit)
{
    SetUpRunner(lane);
}

bool TrackRunner::SetUpRunner(Lane startLane)
{
    if (m_initialised) return true;
    auto segment = m_parentTrack->FindNearestSegment(Position);
    if (!segment) return false;
    for (auto lane : kLanes) TrackerOf(lane) = LaneTracker(Position, lane, segment);
    m_currentLane = m_targetLane = startLane == Lane::Any ? Lane::Middle : startLane;
    Position = ActiveTracker().m_position;
    Orientation = ActiveTracker().m_orientation;
    return m_initialised = true;
}

void TrackRunner::Reset()
{
    m_laneChangeRatio.Reset();
    m_laneChangeRatioRails.Reset();
    m_initialised = m_switchingLanes = m_switchingLanesComplete = m_repeatLaneSwitch = false;
    m_trackValid = m_laneValid = m_isGap = m_doingForcedChange = false;
    IncreaseSpeed = true;
}

Ref<TrackPiece> TrackRunner::PieceOf(Lane lane) const
{
    auto segment = GetCurrentSegment();
    return segment ? segment->GetPiece(lane) : nullptr;
}

Vector3 TrackRunner::getLowestTrackerPosition() const
{
    Vector3 lowest = m_splineTrackers[0].m_position;
    for (auto& tracker : m_splineTrackers)
        if (tracker.m_position.y <= lowest.y) lowest = tracker.m_position;
    return lowest;
}

// --- movement --------------------------------------------------------------------------------------------------------

void TrackRunner::Update(Vector3, float speedMultiplier)
{
    m_switchingLanesComplete = m_trackValid = m_laneValid = m_isGap = false;
    CurrentSpeed = m_movementSpeedDescriptor ? m_movementSpeedDescriptor->GetSpeed() : 0;
    CurrentModifiedSpeed = CurrentSpeed * speedMultiplier;
    if (!SetUpRunner(m_currentLane)) return;
    for (auto& tracker : m_splineTrackers) tracker.SetReverse(CurrentModifiedSpeed < 0);
    if (!ActiveTracker().NextSpline()) ActiveTracker().FindNextSpline(*m_parentTrack);

    auto& active = ActiveTracker();
    bool crossed = active.Valid() && AdvanceActiveTracker();
    bool straightOn = !active.Valid();
    if (straightOn) MoveStraightOn();
    for (auto& tracker : m_splineTrackers)
        if (&tracker != &active) PlaceSideLane(tracker);
    if (crossed && SetToMiddleLaneOnNextSegment) {
        SetToMiddleLane();
        SetToMiddleLaneOnNextSegment = false;
    } else
        UpdateTransform();

    if (straightOn && ActiveTracker().NextSpline() && HasPassed(*ActiveTracker().NextSpline())) MoveOntoNextSegment();
    m_laneValid = ActiveTracker().Valid();
    m_trackValid = m_laneValid || Position.y > getLowestTrackerPosition().y;
    m_isGap = ActiveTracker().IsGap();
}

// True when he has come onto the next segment.
bool TrackRunner::AdvanceActiveTracker()
{
    auto& active = ActiveTracker();
    Vector3 before = active.m_position;
    auto next = active.NextSpline();
    bool crossed = active.m_tracker.AdvanceAlongSpline(std::abs(CurrentModifiedSpeed), next.Get());
    active.m_tracker.GetTransform(active.m_position, active.m_orientation);
    active.m_lastKnownDirection = active.m_position - before;
    if (crossed) MoveOntoNextSegment(); // each stays where it is: the nearest point is its own
    return crossed;
}

void TrackRunner::MoveOntoNextSegment()
{
    for (auto& tracker : m_splineTrackers) tracker.MoveOntoNextSegment(*m_parentTrack);
}

void TrackRunner::MoveStraightOn()
{
    auto& active = ActiveTracker();
    active.m_lastKnownDirection = UnitOrZero(active.m_lastKnownDirection);
    active.m_position += active.m_lastKnownDirection * std::abs(CurrentModifiedSpeed) * Time::Delta();
}

void TrackRunner::PlaceSideLane(LaneTracker& side)
{
    auto& active = ActiveTracker();
    if (side.Valid()) {
        auto beside = side.CurrentSpline()->FindAdjacentPointOnSpline(active.m_position, Forward);
        if (!beside.m_valid) return;
        Vector3 before = side.m_position;
        side.SetPosition(beside);
        side.m_lastKnownDirection = UnitOrZero(side.m_position - before);
        return;
    }
    int lanes = int(side.GetLane()) - int(m_currentLane);
    if (std::abs(lanes) == 1) side.m_position = active.m_position + Right * (TrackPiece::Width * float(lanes));
    side.m_orientation = active.m_orientation;
}

void TrackRunner::UpdateTransform()
{
    auto &active = TrackerOf(m_currentLane), &target = TrackerOf(m_targetLane);
    auto& higher = target.m_position.y > active.m_position.y ? target : active;
    Orientation = higher.m_orientation;
    Up = Orientation * Vector3(0, 1, 0);
    Forward = Orientation * Vector3(0, 0, 1);
    Right = Orientation * Vector3(1, 0, 0);
    Vector3 way = higher.m_position - Position;
    Position += m_switchingLanes ? way - Along(way, Right) : way;
    if (m_switchingLanes) BlendAcross();
}

void TrackRunner::BlendAcross()
{
    auto& pattern = *m_currentLaneChangingPattern;
    pattern.Update();
    Vector3 from = ActiveTracker().m_position, across = Along(TargetTracker().m_position - from, Right);
    Vector3 wanted = from + across * (pattern.m_pattern.Keys().empty() ? 1 : pattern.Evaluate());
    Position += Along(wanted - Position, Right);
    if (!pattern.Finished()) return;

    m_switchingLanes = m_doingForcedChange = false;
    m_switchingLanesComplete = true;
    m_currentLane = m_targetLane;
    Position = ActiveTracker().m_position;
    Orientation = ActiveTracker().m_orientation;
    if (std::exchange(m_repeatLaneSwitch, false)) SwitchLanes(m_lastSwitchDirection, false);
}

// Only along the world's axes: there the track may go on behind a hole.
bool TrackRunner::HasPassed(const BaseSpline& next) const
{
    auto& active = ActiveTracker();
    Vector3 start = next.Owner().Position(), at = active.m_position;
    auto goes = [&](Vector3 axis) { return (active.m_lastKnownDirection - axis).SquaredLength() < 1e-10f; };
    return (goes({0, 0, 1}) && at.z > start.z) || (goes({0, 0, -1}) && at.z < start.z) ||
           (goes({-1, 0, 0}) && at.x < start.x) || (goes({1, 0, 0}) && at.x > start.x);
}

void TrackRunner::RecalculatePosition(Track& track, Vector3 position, Lane lane)
{
    m_parentTrack = &track;
    if (!SetUpRunner(Lane::Middle)) return;
    struct Nearest {
        BaseSpline::SplinePosition point;
        Ref<TrackSegment> segment;
        float distance = std::numeric_limits<float>::max();
    };
    std::array<Nearest, 3> nearest;
    for (auto& segment : track.m_segments)
        for (auto candidate : kLanes) {
            auto piece = segment->GetPiece(candidate);
            if (!piece || !piece->m_spline) continue;
            auto point = piece->m_spline->FindNearestPointOnSpline(position);
            float distance = (point.m_position - position).SquaredLength();
            auto& best = nearest[size_t(candidate)];
            if (distance < best.distance) best = {point, segment, distance};
        }
    if (lane == Lane::Any) lane = kLanes[size_t(std::ranges::min_element(nearest, {}, &Nearest::distance) - nearest.begin())];
    m_currentLane = m_targetLane = lane;
    for (auto each : kLanes) {
        auto& tracker = TrackerOf(each);
        tracker.SetSegment(nearest[size_t(lane)].segment);
        if (tracker.Valid()) tracker.SetPosition(nearest[size_t(each)].point);
    }
    Position = ActiveTracker().m_position;
    Orientation = ActiveTracker().m_orientation;
}

void TrackRunner::AdvanceCurrentLaneToNearestNonGap(Vector3 startPosition)
{
    RecalculatePosition(startPosition);
    auto& active = ActiveTracker();
    while (active.IsGap()) {
        active.FindNextSpline(*m_parentTrack);
        int knot = active.m_tracker.KnotIndex();
        auto next = active.NextSpline();
        if (active.m_tracker.AdvanceToNextKnot(next.Get())) {
            active.m_position = next->GetKnotTransform(0).m_location;
            active.MoveOntoNextSegment(*m_parentTrack);
        } else if (active.m_tracker.KnotIndex() == knot)
            break; // the track ends here
    }
    if (active.m_tracker.GetSpline()) RecalculatePosition(active.m_tracker.GetSplinePosition().m_position);
}

// --- lanes -----------------------------------------------------------------------------------------------------------

static bool TurnsAway(const Ref<TrackPiece>& piece)
{
    return piece && (piece->m_type == TrackPiece::Type::TurnLeft || piece->m_type == TrackPiece::Type::TurnRight);
}

bool TrackRunner::SwitchLanes(Direction direction, bool forced, float acceptableHeightDelta)
{
    m_repeatLaneSwitch = false;
    if (TurnsAway(ActiveTracker().Piece())) return false;
    if (m_switchingLanes && direction == m_lastSwitchDirection) {
        m_repeatLaneSwitch = true;
        return false;
    }
    if (forced) m_doingForcedChange = true;
    if (m_switchingLanes && m_doingForcedChange) return false;

    int wanted = int(m_targetLane) + (direction == Direction::Right ? 1 : -1);
    if (wanted < 0 || wanted >= int(kLanes.size())) return false;
    auto target = Lane(wanted);
    if (TurnsAway(TrackerOf(target).Piece()) || !IsTargetLaneValid(target, acceptableHeightDelta)) return false;

    auto piece = GetCurrentPiece();
    m_currentLaneChangingPattern = piece && piece->m_isRail ? &m_laneChangeRatioRails : &m_laneChangeRatio;
    for (auto* pattern : {&m_laneChangeRatio, &m_laneChangeRatioRails})
        m_switchingLanes ? pattern->Invert() : pattern->Reset();
    if (m_switchingLanes) m_currentLane = m_targetLane; // back from where he is
    m_switchingLanes = true;
    m_targetLane = target;
    m_lastSwitchDirection = direction;
    if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(GenericPlayerStat::ChangedLane, 1);
    return true;
}

bool TrackRunner::IsTargetLaneValid(Lane target, float acceptableHeightDelta) const
{
    auto& lane = TrackerOf(target);
    if (!lane.Valid() && !ActiveTracker().Valid()) return false;
    float above = Dot(lane.m_position - Position, Up);
    return above <= m_laneChangeAcceptableHightLimit + acceptableHeightDelta ||
           (*s_fallUnderTrack && above > m_laneChangeUnderneathHeightValue + acceptableHeightDelta);
}

void TrackRunner::ForceMoveToLane(Lane lane)
{
    if (lane == m_currentLane) return;
    bool right = lane == Lane::Right || (lane == Lane::Middle && m_currentLane == Lane::Left);
    SwitchLanes(right ? Direction::Right : Direction::Left, true);
}

void TrackRunner::CancelSwitch()
{
    if (!m_switchingLanes) return;
    std::swap(m_currentLane, m_targetLane);
    m_laneChangeRatio.Invert();
    m_laneChangeRatioRails.Invert();
}

void TrackRunner::SetToMiddleLane()
{
    if (!ActiveTracker().Segment()) return;
    m_currentLane = m_targetLane = Lane::Middle;
    Position = ActiveTracker().m_position;
    Orientation = ActiveTracker().m_orientation;
}

// --- for what moves on the track by itself ---------------------------------------------------------------------------

static const bool s_provided = [] {
    LaneMover::SetMaker([](Track& track, Lane lane, Vector3 position, Ref<Velox::Utils::SpeedDescriptor> speed) {
        return std::unique_ptr<LaneMover>(std::make_unique<TrackRunner>(track, lane, position, speed));
    });
    return true;
}();

} // namespace Krell
