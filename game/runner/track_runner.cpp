#include "game/runner/track_runner.h"
#include "engine/render/frame_picture.h"
#include "game/profile/progression/player_stats.h"
#include "game/util/vector_extensions.h"

namespace Krell {

using Lane = TrackPiece::Lane;
using Ostrel::Vector3Extensions::UnitOrZero;
static constexpr std::array kLanes{Lane::Left, Lane::Middle, Lane::Right};

static Vector3 Along(Vector3 way, Vector3 axis)
{
    float squared = axis.SquaredLength();
    return squared < std::numeric_limits<float>::min() ? Vector3() : axis * (Dot(way, axis) / squared);
}

// --- set-up ----------------------------------------------------------------------------------------------------------

static CurveRunner SwitchPattern(const Curve& curve)
{
    return curve.Keys().empty() ? CurveRunner() : CurveRunner(curve, 1);
}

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

    auto& active = ActiveTracker();
    active.FindNextSpline(*m_parentTrack); // in every step: behind a fork the track is taken away and built anew
    float way = std::abs(CurrentModifiedSpeed) * Time::Delta();
    bool crossed = active.Valid() && AdvanceActiveTracker(way);
    bool straightOn = !active.Valid();
    if (straightOn) MoveStraightOn(way);
    for (auto& tracker : m_splineTrackers)
        if (&tracker != &active) PlaceSideLane(tracker);
    if (!crossed || !TakeMiddleLane()) UpdateTransform();

    if (straightOn && HasPassedNextStart()) {
        MoveOntoNextSegment();
        TakeMiddleLane();
    }
    m_laneValid = ActiveTracker().Valid();
    m_trackValid = m_laneValid || Position.y > getLowestTrackerPosition().y;
    m_isGap = ActiveTracker().IsGap();
}

// True when he has come onto the next segment's lane. Where there is none, `way` is what is left of this step.
bool TrackRunner::AdvanceActiveTracker(float& way)
{
    auto& active = ActiveTracker();
    Vector3 before = active.m_position;
    bool hasNext = bool(active.NextSpline());
    bool ended = active.Advance(std::abs(CurrentModifiedSpeed));
    active.m_lastKnownDirection = active.m_position - before;
    if (!ended) return false;
    if (!hasNext) { // on the way that the lane was going at its end
        way = std::max(0.f, way - active.m_lastKnownDirection.Length());
        active.m_lastKnownDirection = active.m_orientation * Vector3(0, 0, CurrentModifiedSpeed < 0 ? -1.f : 1.f);
    }
    MoveOntoNextSegment();
    return hasNext;
}

void TrackRunner::MoveOntoNextSegment()
{
    for (auto& tracker : m_splineTrackers) tracker.MoveOntoNextSegment(*m_parentTrack);
}

void TrackRunner::MoveStraightOn(float way)
{
    auto& active = ActiveTracker();
    active.m_lastKnownDirection = UnitOrZero(active.m_lastKnownDirection);
    active.m_position += active.m_lastKnownDirection * way;
}

void TrackRunner::PlaceSideLane(LaneTracker& side)
{
    auto& active = ActiveTracker();
    if (side.Valid()) {
        Vector3 ahead = UnitOrZero({Forward.x, 0, Forward.z}); // level with him, also where one of them climbs
        auto beside = side.CurrentSpline()->FindAdjacentPointOnSpline(active.m_position, ahead);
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

float TrackRunner::ShareAcross() const
{
    auto& pattern = *m_currentLaneChangingPattern;
    return pattern.m_pattern ? pattern.Evaluate() : 1;
}

void TrackRunner::BlendAcross()
{
    auto& pattern = *m_currentLaneChangingPattern;
    pattern.Update();
    Vector3 from = ActiveTracker().m_position, across = Along(TargetTracker().m_position - from, Right);
    Vector3 wanted = from + across * ShareAcross();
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
bool TrackRunner::HasPassedNextStart() const
{
    auto& active = ActiveTracker();
    if (!active.NextSpline()) return false;
    Vector3 start = active.NextSpline()->Owner().Position(), at = active.m_position;
    auto goes = [&](Vector3 axis) { return (active.m_lastKnownDirection - axis).SquaredLength() < 1e-10f; };
    return (goes({0, 0, 1}) && at.z > start.z) || (goes({0, 0, -1}) && at.z < start.z) ||
           (goes({-1, 0, 0}) && at.x < start.x) || (goes({1, 0, 0}) && at.x > start.x);
}

void TrackRunner::RecalculatePosition(Track& track, Vector3 position, Lane lane)
{
    m_parentTrack = &track;
    if (!SetUpRunner(Lane::Middle)) return;
    struct Nearest {
        Ref<TrackSegment> segment;
        float distance = std::numeric_limits<float>::max();
    };
    std::array<Nearest, 3> nearest;
    for (auto& segment : track.m_segments)
        for (auto candidate : kLanes) {
            auto piece = segment->GetPiece(candidate);
            if (!piece || !piece->m_spline) continue;
            Vector3 point = piece->m_spline->FindNearestPointOnSpline(position).m_position;
            float distance = (point - position).SquaredLength();
            auto& best = nearest[size_t(candidate)];
            if (distance < best.distance) best = {segment, distance};
        }
    if (lane == Lane::Any || !nearest[size_t(lane)].segment)
        lane = kLanes[size_t(std::ranges::min_element(nearest, {}, &Nearest::distance) - nearest.begin())];
    m_currentLane = m_targetLane = lane;
    m_switchingLanes = m_repeatLaneSwitch = m_doingForcedChange = false; // he is there
    PlaceOn(nearest[size_t(lane)].segment, position);
    Position = ActiveTracker().m_position;
    Orientation = ActiveTracker().m_orientation;
}

void TrackRunner::PlaceOn(const Ref<TrackSegment>& segment, Vector3 position)
{
    for (auto& tracker : m_splineTrackers) {
        tracker.m_position = position;
        tracker.SetSegment(segment);
        if (tracker.Valid()) tracker.SetPosition(tracker.CurrentSpline()->FindNearestPointOnSpline(position));
    }
}

void TrackRunner::AdvanceCurrentLaneToNearestNonGap(Vector3 startPosition)
{
    RecalculatePosition(startPosition);
    auto& active = ActiveTracker();
    if (!active.IsGap()) return;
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
    // On that very knot: the nearest point might be the end of the gap before it.
    auto place = active.m_tracker.GetSplinePosition();
    PlaceOn(active.Segment(), place.m_position);
    if (active.Valid()) active.SetPosition(place);
    Position = active.m_position;
    Orientation = active.m_orientation;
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
    auto& pattern = piece && piece->m_isRail ? m_laneChangeRatioRails : m_laneChangeRatio;
    if (m_switchingLanes)
        TurnBack(pattern);
    else {
        m_currentLaneChangingPattern = &pattern;
        pattern.Reset();
        m_targetLane = target;
        m_lastSwitchDirection = direction;
        m_switchingLanes = true;
    }
    if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(GenericPlayerStat::ChangedLane, 1);
    return true;
}

Lane TrackRunner::GetWantedLane() const
{
    if (!m_repeatLaneSwitch) return m_targetLane;
    return m_lastSwitchDirection == Direction::Left ? Lane::Left : Lane::Right; // two lanes on is always the last one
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
    if (m_switchingLanes) TurnBack(*m_currentLaneChangingPattern);
}

void TrackRunner::TurnBack(CurveRunner& pattern)
{
    pattern.ResetToValue(1 - ShareAcross());
    m_currentLaneChangingPattern = &pattern;
    std::swap(m_currentLane, m_targetLane);
    m_lastSwitchDirection = m_lastSwitchDirection == Direction::Left ? Direction::Right : Direction::Left;
}

void TrackRunner::SendToLane(Lane lane)
{
    if (!m_switchingLanes) return ForceMoveToLane(lane);
    bool leadsAway = lane < m_targetLane ? m_currentLane < m_targetLane : m_currentLane > m_targetLane;
    if (lane != m_targetLane && leadsAway) CancelSwitch();
    m_repeatLaneSwitch = lane != m_targetLane;
    m_doingForcedChange = true;
}

bool TrackRunner::TakeMiddleLane()
{
    if (!std::exchange(SetToMiddleLaneOnNextSegment, false)) return false;
    SetToMiddleLane();
    return true;
}

void TrackRunner::SetToMiddleLane()
{
    if (!ActiveTracker().Segment()) return;
    m_currentLane = m_targetLane = Lane::Middle;
    Position = ActiveTracker().m_position;
    Orientation = ActiveTracker().m_orientation;
}

void TrackRunner::Draw() const
{
    constexpr Colour kRed{1, 0, 0}, kGreen{0, 1, 0}, kBlue{0, 0, 1}, kYellow{1, 1, 0};
    for (auto& tracker : m_splineTrackers)
        if (&tracker == &ActiveTracker())
            Drawing::AddSphere(tracker.m_position, 0.3f, kBlue);
        else
            Drawing::AddSphere(tracker.m_position, 0.2f, kYellow);
    Drawing::AddSphere(Position, 0.5f, m_switchingLanes ? kRed : kGreen);
    Vector3 middle = Position + Up * 0.25f;
    for (auto& [axis, colour] : {std::pair(Forward, kBlue), {Up, kGreen}, {Right, kRed}})
        Drawing::AddRay(middle, axis * 0.7f, colour);
}

// --- for what moves on the track by itself ---------------------------------------------------------------------------

static const bool s_provided = [] {
    LaneMover::SetMaker([](Track& track, Lane lane, Vector3 position, Ref<Velox::Utils::SpeedDescriptor> speed) {
        return std::unique_ptr<LaneMover>(std::make_unique<TrackRunner>(track, lane, position, speed));
    });
    return true;
}();

} // namespace Krell
