#include "game/runner/ride.h"
#include "engine/objects/scenes.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/time_scaler.h"
#include "game/runner/rider.h"
#include "game/track/reset_to_origin.h"
#include "game/track/tracks_manager.h"

namespace Krell {

DESCRIBE(Ride, Component) { MEMBERS(m_scenes) }
DESCRIBE(RideTeam, SingletonComponent) { PRIVATE_MEMBERS(Event_StartTeamSwap) }
DESCRIBE(RideCamera, Component)
{
    MEMBERS(m_offset, m_lookAt, m_offsetBelowBeam, m_turnTime)
    PRIVATE_MEMBERS(Event_ResetToOrigin)
}

Routine Ride::Start()
{
    for (size_t i = 0; i < m_scenes.size(); ++i) {
        Scenes::Load(m_scenes[i]);
        co_await NextFrame();
    }
    co_await NextFrame();
    QXEventDispatch::GenerateEvent("InitialGameLoadComplete");
    auto isReady = [] { return TracksManager::Instance()->IsReadyForRun(); };
    co_await Until(isReady);
    auto rider = Owner().GetBelow<Rider>(true);
    rider->StartRun();
    QXEventDispatch::GenerateEvent("StartRunning");
}

// --- team ------------------------------------------------------------------------------------------------------------

void RideTeam::OnCreate()
{
    SceneSingleton::OnCreate();
    RunView::SetCurrent(this);
    QXEventDispatch::RegisterInterest("StartTeamSwap", this);
}
void RideTeam::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

Routine RideTeam::SwapTeam()
{
    auto runsStraight = [] { return !RunnerView::Current()->IsChangingLanes(); };
    co_await Until(runsStraight);
    co_await Seconds(2);
    m_runnerPaused = true;
    TimeScaler::Instance()->FreezeGame();
    QXEventDispatch::GenerateEvent("ChangeZone");
    co_await RealSeconds(1);
    auto isLoaded = [] { return !TracksManager::Instance()->IsLoading(); };
    co_await Until(isLoaded);
    TimeScaler::Instance()->UnfreezeGame();
    TracksManager::Instance()->GenerateTunnelExit(RunnerView::Current()->CurrentSegment(), CharacterDefines::Type::None);
    co_await NextFrame();
    m_runnerPaused = false;
    QXEventDispatch::GenerateEvent("TeamSwapCharacterSelected");
    co_await Seconds(1);
    QXEventDispatch::GenerateEvent("EndTeamSwap");
}

// --- camera ----------------------------------------------------------------------------------------------------------

void RideCamera::OnCreate()
{
    m_currentOffset = m_offset;
    QXEventDispatch::RegisterInterest("ResetToOrigin", this, QXEventDispatch::Priority::Lowest);
}
void RideCamera::OnDestroy() { QXEventDispatch::UnregisterAllInterests(this); }

void RideCamera::Event_ResetToOrigin(Matrix4 reset)
{
    m_heading = QuaternionExtensions::ExtractRotationFromMatrix(reset) * m_heading;
    OnAfterFrame();
}

void RideCamera::OnAfterFrame()
{
    auto runner = RunnerView::Current();
    if (!runner) return;
    auto segment = runner->CurrentSegment();
    auto piece = runner->CurrentPiece();
    Quaternion heading = piece && segment ? segment->EndPoint(*runner->CurrentLane()).m_orientation : m_heading;
    float share = 1 - std::exp(-Time::Delta() / m_turnTime);
    m_heading = Slerp(m_heading, heading, share);
    m_currentOffset = Lerp(m_currentOffset, runner->isOnGrapnel() ? m_offsetBelowBeam : m_offset, share);
    Vector3 place = runner->CurrentPosition();
    Vector3 at = place + m_heading * m_currentOffset;
    Owner().SetPositionAndRotation(at, Quaternion::Look(place + m_heading * m_lookAt - at));
}

} // namespace Krell
