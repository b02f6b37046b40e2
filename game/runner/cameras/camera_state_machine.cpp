#include "game/runner/cameras/camera_state_machine.h"
#include "engine/maths/scalar.h"
#include "game/foundation/event_dispatch.h"
#include "game/runner/cameras/camera_controller.h"
#include "game/runner/cameras/camera_transitions.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/current_runner.h"
#include "game/runner/team/team.h"
#include "game/track/run_events.h"

namespace Velox::Cameras {

DESCRIBE(CameraStateMachine, SingletonComponent)
{
    MEMBERS(m_followCameras, m_highRailsFollowCameras, m_followUnderObstaclesCameras, m_followUnderLerpCurve,
            m_teamSwapCamera, m_lungeCameras, m_grapnelCamera, m_springJumpCamera, m_springJumpCameraWeightCurve)
    PRIVATE_MEMBERS(Enter_Off, Exit_Off, Enter_IntroCutscene, Enter_Following, Update_Following,
                    Enter_FollowingOnHighRails, Update_FollowingOnHighRails, Enter_TeamSwapping, Update_TeamSwapping,
                    Enter_GrapnelFollowing, Update_GrapnelFollowing, Enter_Lungeing, Enter_SpringJumping,
                    Update_SpringJumping, Event_EndRunning)
}

void CameraStateMachine::OnCreate()
{
    SceneSingleton::OnCreate();
    m_statemachine = std::make_unique<StateMachine<CameraStates>>(*this);
    if (m_springJumpCameraWeightCurve) m_springJumpCameraWeightPattern = CurveRunner(m_springJumpCameraWeightCurve);
    if (Instance() == this) QXEventDispatch::RegisterInterest("EndRunning", this);
}

void CameraStateMachine::OnFrame()
{
    m_statemachine->UpdateStateChanges(true); // also while the game stands still
    if (Time::Delta() > 0) m_statemachine->Update();
}

// --- choice ----------------------------------------------------------------------------------------------------------

static const Krell::TrackRunner* Lanes()
{
    auto runner = CurrentRunner();
    return runner ? runner->TrackRunner() : nullptr;
}

Ref<CameraProxy> CameraStateMachine::Choose(const Proxies& proxies)
{
    auto team = Player::Team::Instance();
    if (!team) return nullptr;
    auto found = std::ranges::find_if(
        proxies, [&](auto& proxy) { return proxy && proxy->isCharacterSupported(team->CurrentCharacterType()); });
    return found == proxies.end() ? nullptr : *found;
}

bool CameraStateMachine::Follow(const Ref<CameraProxy>& proxy)
{
    auto controller = CameraController::Instance();
    if (!proxy || !controller) return false;
    auto left = CameraStates(m_statemachine->getPreviousState());
    Ref<CameraTransition> transition;
    proxy->Owner().VisitBelow<CameraTransition>(true, [&](CameraTransition& candidate) {
        if (&candidate.Owner() == &proxy->Owner() && candidate.IsValidForTransitionFrom(left)) transition = &candidate;
        return !transition;
    });
    controller->setProxy(proxy, transition);
    return true;
}

void CameraStateMachine::SetIntroCutsceneState(Ref<CameraProxy> proxy)
{
    m_externalProxy = proxy;
    SetState(CameraStates::IntroCutscene);
}

// --- states ----------------------------------------------------------------------------------------------------------

static void EnableCamera(bool on)
{
    if (auto controller = CameraController::Instance()) controller->CameraEnabled = on;
}
void CameraStateMachine::Enter_Off() { EnableCamera(false); }
void CameraStateMachine::Exit_Off() { EnableCamera(true); }

void CameraStateMachine::Enter_Following()
{
    m_eventTrggered = false;
    if (Follow(Choose(m_followCameras)))
        CameraController::Instance()->setSecondaryProxy(Choose(m_followUnderObstaclesCameras), 0);
}
void CameraStateMachine::Update_Following()
{
    BlendUnderObstacles();
    if (auto* lanes = Lanes(); lanes && lanes->TrackType() == Krell::Track::Type::Rails)
        SetState(CameraStates::FollowingOnHighRails);
}

void CameraStateMachine::Enter_FollowingOnHighRails()
{
    m_eventTrggered = false;
    Follow(Choose(m_highRailsFollowCameras));
}
void CameraStateMachine::Update_FollowingOnHighRails()
{
    if (auto* lanes = Lanes(); lanes && lanes->TrackType() == Krell::Track::Type::Main)
        SetState(CameraStates::Following);
}

void CameraStateMachine::Enter_TeamSwapping()
{
    m_eventTrggered = false;
    Follow(m_teamSwapCamera);
}
void CameraStateMachine::Update_TeamSwapping()
{
    auto controller = CameraController::Instance();
    if (m_eventTrggered || !controller || controller->isCameraTransitioning()) return;
    m_eventTrggered = true;
    TellRun("CameraTransitionComplete", Transitions::ToTeamSwap);
}

// On his way down, too, until something else carries him.
void CameraStateMachine::Update_GrapnelFollowing()
{
    auto runner = CurrentRunner();
    if (!runner || runner->isOnGrapnel() || runner->IsJumpingToGrapnel() || runner->IsFalling()) return;
    if (!runner->m_MainTrackMovementController->IsSlamming()) SetState(CameraStates::Following);
}

void CameraStateMachine::Enter_SpringJumping()
{
    if (Follow(Choose(m_followCameras)) && m_springJumpCamera)
        CameraController::Instance()->setSecondaryProxy(m_springJumpCamera, 0);
    m_springJumpCameraWeightPattern.Reset();
}
void CameraStateMachine::Update_SpringJumping()
{
    m_springJumpCameraWeightPattern.Update();
    if (auto controller = CameraController::Instance())
        controller->setSecondaryProxyWeight(m_springJumpCameraWeightPattern.Evaluate());
    if (m_springJumpCameraWeightPattern.Finished()) SetState(CameraStates::Following);
}

// --- below obstacles -------------------------------------------------------------------------------------------------

static float LevelDistance(Vector3 a, Vector3 b) { return std::hypot(a.x - b.x, a.z - b.z); }

void CameraStateMachine::BlendUnderObstacles()
{
    auto controller = CameraController::Instance();
    if (!m_followUnderLerpCurve || !controller || !controller->MainProxy() || !Lanes()) return;
    float farthest = m_followUnderLerpCurve.EndTime(), distance = DistanceToObstacle(farthest);
    if (distance >= farthest) m_closestRollUnderObstaclePosition.reset();
    float target = std::clamp(1 - m_followUnderLerpCurve.Evaluate(distance), 0.f, 1.f), velocity = 0;
    controller->setSecondaryProxyWeight(
        engine::SmoothDamp(controller->getSecondaryProxyWeight(), target, velocity, 0.05f, Time::Delta()));
}

float CameraStateMachine::DistanceToObstacle(float farthest)
{
    auto runner = CurrentRunner();
    auto& lanes = *runner->TrackRunner();
    if (runner->m_MainTrackMovementController->IsRolling) {
        auto kinds = TrackObstacle::KindsPassed(TrackObstacle::WayPast::Under);
        float closest;
        auto obstacle = lanes.GetCurrentTrack()->GetNearestObstacleInArc(
            lanes.GetCurrentSegment(), runner->CurrentPosition(), runner->Owner().Rotation() * Vector3(0, 0, 1), 90,
            farthest, lanes.GetCurrentLane(), kinds, closest);
        if (obstacle) {
            m_closestRollUnderObstaclePosition = obstacle->Owner().Position();
            return LevelDistance(obstacle->Owner().Position(),
                                 CameraController::Instance()->MainProxy()->Owner().Position());
        }
    }
    return m_closestRollUnderObstaclePosition ? LevelDistance(*m_closestRollUnderObstaclePosition, lanes.Position)
                                              : std::numeric_limits<float>::max();
}

} // namespace Velox::Cameras
