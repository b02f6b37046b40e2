// CameraStateMachine: the director. It decides which proxy the camera follows, by what happens to the runner.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/state_machine.h"

namespace Velox::Cameras {
REFLECTED_NAMESPACE("Velox.Cameras")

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
    void SetState(CameraStates state) { m_state = state; } // from the next frame on
    bool IsInState(CameraStates state) const { return m_state == state; }
    void SetIntroCutsceneState(Ref<CameraProxy>) { SetState(CameraStates::IntroCutscene); }

private:
    CameraStates m_state = CameraStates::Off;
};

} // namespace Velox::Cameras

namespace Krell {
using Velox::Cameras::CameraStateMachine;
using Velox::Cameras::CameraStates;
} // namespace Krell
