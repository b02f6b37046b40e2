#include "game/runner/rider.h"
#include "engine/animation/clip_player.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/objects/ring_streak.h"
#include "game/runner/ride.h"
#include "game/track/track_section.h"
#include "game/track/tracks_manager.h"

namespace Krell {

DESCRIBE(Rider, Component)
{
    MEMBERS(m_laneChange)
    READONLY(trackType, TrackType)
    READONLY(isInTheAir, IsInTheAir)
    PRIVATE_MEMBERS(Event_ResetToOrigin)
}

void Rider::OnCreate()
{
    RunnerView::SetCurrent(this);
    QXEventDispatch::RegisterInterest("ResetToOrigin", this, QXEventDispatch::Priority::High);
}
void Rider::OnDestroy() { QXEventDispatch::UnregisterAllInterests(this); }

void Rider::StartRun()
{
    auto tracks = TracksManager::Instance();
    auto main = tracks->GetTrack(Track::Type::Main);
    m_runner = std::make_unique<TrackRunner>(*main, Lane::Middle, main->Owner().Position(),
                                             TrackResourcesManager::Instance()->GetSpeedDescriptor(), m_laneChange,
                                             m_laneChange);
    m_airTime = m_hopHeight = m_hopSpeed = 0;
    if (auto figure = GetBelow<ClipPlayer>()) figure->Play();
    Owner().SetPositionAndRotation(m_runner->Position, m_runner->Orientation);
}

std::optional<TrackPiece::Lane> Rider::CurrentLane() const
{
    return m_runner ? std::optional(m_runner->GetCurrentLane()) : std::nullopt;
}

void Rider::OnStep()
{
    auto team = RideTeam::Instance();
    if (!m_runner || !TracksManager::Instance()->IsRunning() || (team && team->IsRunnerPaused())) return;
    m_airTime = std::max(0.f, m_airTime - Time::Delta());
    m_runner->Update(m_runner->Position);
    if (!IsInTheAir()) {
        TakeEntrances();
        LeaveEndedTrack();
    }
    Steer();
    Hop();
    TakeRings();
    float left = m_airTime / m_flightTime, eased = left * left * (3 - 2 * left);
    float hanging = isOnGrapnel() ? GrapnelHangingDistance() : 0;
    Vector3 place = m_runner->Position + m_flightStart * eased + m_runner->Up * (m_hopHeight - hanging * (1 - eased));
    Owner().SetPositionAndRotation(place, m_runner->Orientation);
}

void Rider::Event_ResetToOrigin(Matrix4 reset)
{
    if (!m_runner) return;
    m_runner->RecalculatePosition(reset.MultiplyPoint(m_runner->Position));
    m_flightStart = reset.MultiplyVector(m_flightStart);
    Owner().SetPositionAndRotation(reset.MultiplyPoint(Owner().Position()), m_runner->Orientation);
}

// --- from track to track ---------------------------------------------------------------------------------------------

void Rider::TakeEntrances()
{
    if (!IsOn(Track::Type::Main) || !CurrentSegment()) return;
    for (auto type : {Track::Type::Rails, Track::Type::Grapnel}) {
        auto entrance = CurrentSegment()->FindEntranceTo(type);
        auto track = TracksManager::Instance()->GetTrack(type);
        if (!entrance || !entrance->Owner().IsActive() || !track->GetFirstSegment()) continue;
        Vector3 way = entrance->Owner().Position() - m_runner->Position;
        if (way.Length() > 1.5f) continue;
        entrance->Banish();
        FlyTo(*track, track->Owner().Position(), kPullTime);
        if (type == Track::Type::Grapnel) TracksManager::Instance()->RemovePlaceablesNearEndOfGrapnel();
        return;
    }
}

void Rider::LeaveEndedTrack()
{
    if (IsOn(Track::Type::Main) || m_runner->LaneValid()) return;
    FlyTo(*TracksManager::Instance()->GetTrack(Track::Type::Main), Owner().Position(), 0.8f);
}

void Rider::FlyTo(Track& track, Vector3 place, float seconds)
{
    m_runner->RecalculatePosition(track, place, Lane::Any);
    m_flightStart = Owner().Position() - m_runner->Position;
    m_airTime = m_flightTime = seconds;
}

// --- on the lanes ----------------------------------------------------------------------------------------------------

void Rider::Steer()
{
    if (!CurrentSegment() || m_runner->ChangingLanes()) return;
    auto wanted = WantedLane(), lane = m_runner->GetCurrentLane();
    if (wanted != lane && wanted != Lane::Any)
        m_runner->SwitchLanes(wanted > lane ? TrackRunner::Direction::Right : TrackRunner::Direction::Left, false);
}

static bool HasToBeAvoided(const TrackObstacle& obstacle)
{
    return obstacle.m_type != TrackObstacle::Type::Low && obstacle.m_type < TrackObstacle::Type::DecorationNormalToRail;
}

TrackPiece::Lane Rider::WantedLane() const
{
    auto track = CurrentTrack();
    auto segment = CurrentSegment();
    auto lane = m_runner->GetCurrentLane();
    for (auto& ahead : {segment, track->GetNextSegment(segment)}) {
        if (!ahead || !IsOn(Track::Type::Main)) continue;
        if (ahead->IsFork()) return ahead->SegmentNumber % 2 ? Lane::Left : Lane::Right; // into a tunnel, or past it
        for (auto type : {Track::Type::Rails, Track::Type::Grapnel})
            if (auto entrance = ahead->FindEntranceTo(type))
                if (entrance->Owner().IsActive() && entrance->Owner().Position().z > CurrentPosition().z) return entrance->m_lane;
    }
    static Session<std::vector<Ref<TrackObstacle>>> s_near;
    track->GetObstaclesNear(segment, m_runner->Position, 16, Lane::Any, true, false, *s_near);
    auto isFree = [&](Lane wanted) {
        return std::ranges::none_of(*s_near, [&](auto& obstacle) {
            return HasToBeAvoided(*obstacle) && obstacle->Owner().IsActive() && obstacle->BlocksLane(wanted);
        });
    };
    for (auto wanted : {lane, Lane::Middle, Lane::Left, Lane::Right})
        if (m_runner->IsLaneValid(wanted) && isFree(wanted)) return wanted;
    return lane;
}

void Rider::Hop()
{
    float closest;
    BitFlags32 low;
    low.Set(int(TrackObstacle::Type::Low), true);
    bool hasToJump = m_runner->IsGap() || CurrentTrack()->GetNearestObstacle(CurrentSegment(), m_runner->Position, 5,
                                                                               m_runner->GetCurrentLane(), low, closest);
    if (hasToJump && m_hopHeight <= 0 && !IsInTheAir()) m_hopSpeed = 9;
    m_hopHeight += m_hopSpeed * Time::Delta();
    m_hopSpeed -= 26 * Time::Delta();
    if (m_hopHeight <= 0) m_hopHeight = m_hopSpeed = 0;
}

void Rider::TakeRings()
{
    auto segment = CurrentSegment();
    if (!segment || !segment->Section) return;
    for (auto& object : segment->Section->m_objects)
        if (auto streak = object ? object->Get<LightWeightRingStreak>() : nullptr)
            for (auto& ring : streak->m_ringPoints)
                if ((ring.m_position - CurrentPosition()).SquaredLength() < 1.2f) ring.m_active = false;
}

} // namespace Krell
