// The mines that a boss throws. They fly to a place above their lane, wait there, fall onto their marker and lie on the
// track as a hazard. A runner who rolls, jumps or lunges into one kind, or has a shield, knocks it back, and it hits
// the boss; the other kind can only be smashed, by a lunge or a shield.
//
// They stand below the BossLoader's projectiles holder. A mine moves along with the boss until it lies.
#pragma once
#include "engine/maths/curve.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/run/boss/boss_effects.h"
#include "game/track/track_piece.h"
#include "game/util/lightweight_transform.h"
#include "game/util/visitor.h"

namespace Krell {

class BossVorbaldBehaviour;

// How they fly; the same for all of a boss. Times are seconds.
struct MineFlight {
    float m_firingDuration = 1; // from the boss to the place where it waits
    float m_stagingYOffset = 1; // the height of that place above the marker
    float m_fallToGroundDuration = 0.5f;
    float m_timeToDodgeMine = 1;        // how far ahead of the runner it waits
    Vector3 m_firingRotations{0, 1, 0}; // degrees, from which its spin starts
    float m_rotationTime = 1;
    Curve m_rotationCurve, m_rotationCurve2; // each mine spins by its own blend of the two
    Vector3 m_queueOffset;                   // from one waiting mine to the next
    float m_queueOffsetSmoothing = 0;        // of its way up in the queue
};
RECORD(MineFlight, m_firingDuration, m_stagingYOffset, m_fallToGroundDuration, m_timeToDodgeMine, m_firingRotations,
       m_rotationTime, m_rotationCurve, m_rotationCurve2, m_queueOffset, m_queueOffsetSmoothing)

class BossMineController : public Component, public Visitable {
    TYPE(BossMineController)
public:
    using EffectsReferences = BossEffects;

    // Set by whoever throws it, before StartFiring.
    Ref<SceneObject> SourceBoss; // the bone that it leaves from
    Vector3 SourceBossOffset;
    LightweightTransform MineDestination; // the marker's place
    Ref<BossVorbaldBehaviour> BossBehaviour;
    TrackPiece::Lane Lane = TrackPiece::Lane::Middle;

    void StartFiring(const MineFlight& flight);
    void OnHitCharacter(); // it has hurt the runner
    void DestroyAfter(float seconds);

    void EnableCollider() { SwitchCollider(true); }
    void DisableCollider() { SwitchCollider(false); }
    void SetShadowEnabled(bool enabled);
    void TriggerEffects(const EffectsReferences& effects) const { effects.Play(); }
    void Accept(Visitor&) override {}

    void OnCreate() override;

protected:
    void Hide();
    void Leave(float delay); // the boss forgets it at once
    Vector3 m_returning;     // on its straight way back to the boss

private:
    Routine StartFiringCoroutine();
    Routine StartRotation();
    Routine DestroyLater(float seconds);
    Vector3 WaitingPlace();
    float BossZ() const;
    bool IsTimeToFall(Vector3 place) const;
    void Fall(float progress);
    void SwitchCollider(bool on);
    void Event_ResetToOrigin(Matrix4 reset);

    MineFlight m_flight;
    Vector3 m_start, m_staging; // z counts from the boss's place on the track
    Vector3 m_currentQueueOffset, m_queueVelocity;
    Vector3 m_shadowScale; // authored

    Ref<Collider> m_collider; // off until it lies
    EffectsReferences m_onCreate, m_onLower, m_onLand, m_onExpire;
    Ref<SceneObject> m_renderableSceneObject;
    Ref<Renderer> m_shadow;   // seen while it falls and lies
    float ShadowZOffset = 0;  // above the marker
    Curve m_shadowScaleCurve; // over the fall, 0 to 1
};

class BossPermanentMineController : public BossMineController {
    TYPE(BossPermanentMineController)
public:
    void OnAttackedByCharacter(); // it bursts
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

private:
    EffectsReferences m_burstEffects;
};

class BossInteractableMineController : public BossMineController {
    TYPE(BossInteractableMineController)
public:
    void OnAttackedByCharacter(); // it flies back
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

private:
    Routine ReturnToBoss();
    bool m_isReturning = false;
    float m_returnSpeed = 10, m_returnArcHeight = 1;
    float m_distanceFromBossToExplode = 1;
    EffectsReferences m_explosionEffects;
};

} // namespace Krell
