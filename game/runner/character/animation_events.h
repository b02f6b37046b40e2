// What authored animations of the runners tell the game: events of clips call these functions by name, hooks of
// animator states change the runner's shape.
#pragma once
#include "engine/animation/animator.h"
#include "game/runner/namespaces.h"

namespace Velox::Player {

// Beside the Animator of a body.
class CharacterAnimationEvents : public Component {
    TYPE(CharacterAnimationEvents)
public:
    void OnEnable() override { ShowBall(false); } // he may have gone to sleep in the middle of a roll
    void SwitchToBall() { ShowBall(true); }
    void SwitchToSkeleton() { ShowBall(false); }
    void ForceSwitchToBall() { ShowBall(true); }
    void ForceSwitchToSkeleton() { ShowBall(false); }
    void FreezeFrame(); // the team may load the next stage
    void FinishedTransitionAnim();
    void Step(); // a foot comes down; heard of the one who runs

private:
    void ShowBall(bool ball);
    Ref<SceneObject> m_ballObject, m_skeletonObject, m_faceObject; // ball and face may be missing
};

// Beside the player of the animation that follows the choice of a runner.
class CharacterSwitchEvents : public Component {
    TYPE(CharacterSwitchEvents)
public:
    void StartLoadingNextZone();
};

// On a state of a runner's animator.
class SMBCharacterHelper : public StateHook {
    TYPE(SMBCharacterHelper)
public:
    enum class Operation { None, SwitchToBall, SwitchToSkeleton };
    void OnStateEnter(Animator&) override { Carry(m_onEnterOperation); }
    void OnStateExit(Animator&) override { Carry(m_onExitOperation); }

private:
    static void Carry(Operation operation);
    Operation m_onEnterOperation = Operation::None, m_onExitOperation = Operation::None;
};
ENUM(SMBCharacterHelper::Operation, None, SwitchToBall, SwitchToSkeleton)

} // namespace Velox::Player
