// BossVorbaldBehaviour: what Vorbald does in a run. He appears beside the runner, taunts him, then flies ahead of him
// and throws mines until the run ends. A mine that comes back hits him: that scores, and he flies on.
#pragma once
#include "game/run/boss/boss_movement_controller.h"
#include "game/run/boss/boss_vorbald_animation_controller.h"
#include "game/run/boss/boss_vorbald_effects_controller.h"
#include "game/run/boss/boss_vorbald_weapon_controller.h"

namespace Krell {

class BossVorbaldBehaviour : public Component {
    TYPE(BossVorbaldBehaviour)
public:
    void StartBehaviour(); // once
    void SetRenderableEnabled(bool enabled);
    void OnMineHit(); // told by his mine-emitting bone

    void OnCreate() override;

    // Beside it.
    Ref<BossMovementController> m_movementController;
    Ref<BossVorbaldAnimationController> m_animationController;
    Ref<BossVorbaldWeaponController> m_weaponController;
    Ref<BossVorbaldEffectsController> m_effectsController;

private:
    Routine PerformBehaviour();
    Routine PerformIntro();
    void Event_StartRunning() { StartBehaviour(); }

    RoutineHandle m_behaviour;
    Vector3 m_offsetFromTrack;               // while he flies ahead
    float m_splineOffsetFromCharacter = 5;   // units ahead of the runner
    float m_movementSpeed = 10;              // towards where he wants to be, besides the runner's own
    Ref<SceneObject> m_vorbaldRenderable;    // all that is seen of him
    Vector3 m_introStartOffset{-10, 0, -10}; // from the runner's place on the track: where he appears
    Vector3 m_introTauntOffset{-10, 0, -10}; // and where he taunts
    float m_introInitialPause = 2;           // seconds
};

} // namespace Krell
