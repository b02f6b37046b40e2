// CameraStateMachine: the director. It decides which proxy the camera follows, by what happens to the runner.
//
// Each state has a list of proxies, of which the first that is meant for the runner's character counts. Among the
// transitions on its object the first that may follow on the last state eases the change.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/state_machine.h"
#include "game/runner/namespaces.h"
#include "game/util/curve_runner.h"

namespace Velox::Cameras {
class CameraProxy;

enum class CameraStates {
    Off,
    IntroCutscene,
    Following,
    TeamSwapping,
    GrapnelFollowing,
    Lungeing,
    FollowingOnHighRails,
    SpringJumping
};
ENUM(CameraStates, Off, IntroCutscene, Following, TeamSwapping, GrapnelFollowing, Lungeing, FollowingOnHighRails,
     SpringJumping)

class CameraStateMachine : public SceneSingleton<CameraStateMachine> {
    TYPE(CameraStateMachine)
public:
    enum class Transitions { None, ToTeamSwap, FromTeamSwap };

    void SetState(CameraStates state) { m_statemachine->SetState(state); } // from the next frame on
    bool IsInState(CameraStates state) const { return m_statemachine->State() == state; }
    void SetIntroCutsceneState(Ref<CameraProxy> proxy);

    void OnCreate() override;
    void OnFrame() override;

private:
    using Proxies = std::vector<Ref<CameraProxy>>;
    static Ref<CameraProxy> Choose(const Proxies& proxies);
    bool Follow(const Ref<CameraProxy>& proxy); // false: there is none, all stays as it is
    void BlendUnderObstacles();
    float DistanceToObstacle(float farthest);

    void Enter_Off();
    void Exit_Off();
    void Enter_IntroCutscene() { Follow(m_externalProxy); }
    void Enter_Following();
    void Update_Following();
    void Enter_FollowingOnHighRails();
    void Update_FollowingOnHighRails();
    void Enter_TeamSwapping();
    void Update_TeamSwapping();
    void Enter_GrapnelFollowing() { Follow(m_grapnelCamera); }
    void Update_GrapnelFollowing();
    void Enter_Lungeing() { Follow(Choose(m_lungeCameras)); }
    void Enter_SpringJumping();
    void Update_SpringJumping();
    void Event_EndRunning(const Value&, const Value&) { SetState(CameraStates::Off); }

    Proxies m_followCameras, m_highRailsFollowCameras, m_lungeCameras;
    Proxies m_followUnderObstaclesCameras; // blended in while he rolls up to something
    Curve m_followUnderLerpCurve;          // how little, over the distance; its end is how far ahead it looks
    Ref<CameraProxy> m_teamSwapCamera, m_grapnelCamera;
    Ref<CameraProxy> m_springJumpCamera; // blended in by the curve
    Curve m_springJumpCameraWeightCurve;

    std::unique_ptr<StateMachine<CameraStates>> m_statemachine;
    bool m_eventTrggered = false; // the transition's end was told
    std::optional<Vector3> m_closestRollUnderObstaclePosition;
    Ref<CameraProxy> m_externalProxy;
    CurveRunner m_springJumpCameraWeightPattern;
};
ENUM(CameraStateMachine::Transitions, None, ToTeamSwap, FromTeamSwap)

} // namespace Velox::Cameras

namespace Krell {
using Velox::Cameras::CameraStateMachine;
using Velox::Cameras::CameraStates;
} // namespace Krell
