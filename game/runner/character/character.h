// Character: the root of a loaded runner. It owns everything that moves, hurts and shows him, hands each frame and each
// physics step on to the parts, and answers where he is and what he is doing. Up to three stand in a Team; the one in
// the middle slot runs, the others hibernate.
//
//     auto runner = Team::Instance()->CurrentCharacter(); // none before a line-up is loaded
//     if (runner && runner->IsInShieldMode()) runner->BreakShield();
//     runner->m_animationController.TriggerStumble();
//     runner->m_MainTrackMovementController->TriggerFalling();
//
// He runs on the tracks by his movement machine or hangs below the beam by his GrapnelController; while both are off,
// questions about his place are answered by none.
#pragma once
#include "game/run/magnetizer.h"
#include "game/runner/character/character_base.h"
#include "game/runner/character/invincibility.h"
#include "game/runner/character/track_collision_controller.h"
#include "game/runner/namespaces.h"
#include "game/track/runner_view.h"
#include "game/track/track.h"
#include "game/track/track_obstacle.h"
#include "game/util/bit_flags32.h"

namespace Krell {
class Enemy;
class TrackRunner;
} // namespace Krell

namespace Velox::Player {

class Character : public CharacterBase, public RunnerView {
    TYPE(Character)
public:
    using Lane = TrackPiece::Lane;
    enum Flags { SmashMode = 2, MagnetMode = 4, ShieldMode = 8, ScoreDoublerMode = 16 };

    Character();
    ~Character() override;

    bool IsAlive = false; // from the start of a run until this runner has ended it

    // --- place
    Ref<Krell::Track> CurrentTrack() const override;
    Ref<TrackSegment> CurrentSegment() const override;
    Ref<TrackSegment> LastKnownSegment() const; // also while neither machine moves him
    Ref<TrackPiece> CurrentPiece() const override;
    Ref<TrackPiece> TargetPiece() const; // of the lane that he changes to
    std::optional<Lane> CurrentLane() const override;
    float CurrentSegmentProgression() const override;
    Vector3 CurrentPosition() const override { return Owner().Position(); }
    Vector3 BodyPosition() const;                                   // without what is shown between two physics steps
    Vector3 LanePosition() const;                                   // on his track, level with what is shown of him
    Vector3 PreviousPosition() const { return m_previousPosition; } // one frame ago; jumps with him when he is put down
    Krell::TrackRunner* TrackRunner() const;                        // for the statement at hand: each run has a new one
    bool GetGrapnelTransform(Vector3& position, Quaternion& rotation) const; // of the beam above him, as shown

    // --- movement
    float CurrentBaseSpeed() const override; // of the speed profile, units a second
    float CurrentActualSpeed() const;
    float GetMovementSpeedMultiplier() const override;
    float JumpTimeLength() const override;
    float JumpHeight() const;
    float SpringJumpHeight() const;
    std::string StateText() const;
    std::string StepsText() const; // of the last second; see MovementTrace
    bool isInAir() const;
    bool isOnRails() const;     // on any rail
    bool isOnHighRails() const; // on those of the rails track
    bool isOnGrapnel() const override;
    bool isOverGap() const;
    bool IsDead() const override;
    bool IsFalling() const override;
    bool IsSpringJumping() const override;
    bool IsChangingLanes() const override;
    bool IsJumpingToGrapnel() const override;
    void SetToMiddleLaneOnNextSegment() override;
    void FindNextSpline() override;

    // --- parameters
    const CharacterParameters& Parameters() const { return *m_parameters; }
    float LungeingChargePerRing() const { return m_parameters->m_lungeingChargePerRing; }
    float LungeDuration() const { return m_parameters->m_lungeDuration; }
    float LungeingSpeedMultiplier() const { return m_parameters->m_lungeingSpeedMultiplier; }
    int MaxNumAdRevives() const { return m_parameters->m_numAdRevives; }
    float CooldownTimeBetweenNearMisses() const { return m_parameters->m_cooldownTimeBetweenNearMisses; }
    float VariableGapProportionOfTotalJumpDistance() const override
    {
        return m_parameters->m_variableGapProportionOfTotalJumpDistance;
    }
    bool IsDebugInvincible() const { return m_parameters->m_debugInvincible; }
    float GrapnelHangingDistance() const override;
    float GrapnelLaunchTime() const;
    float GrapnelInitialPullTime() const;
    float GrapnelPullTime() const override { return GrapnelLaunchTime() + GrapnelInitialPullTime(); }
    float GrapnelMaxAngle() const override;
    int CalcGrapnelTrackLength() const override;
    int MaxNumRevives() const;          // paid ones in a run, as the store sells them
    int GetReviveCost(int index) const; // 0 for those that aren't sold

    // --- modes of power-ups
    bool IsInSmashMode() const { return m_flags.IsSet(SmashMode); }
    bool IsInMagnetMode() const { return m_flags.IsSet(MagnetMode); }
    bool IsInShieldMode() const { return m_flags.IsSet(ShieldMode); }
    bool IsInScoreDoublerMode() const { return m_flags.IsSet(ScoreDoublerMode); }
    float ScoreDoublerModeRemaining() const
    {
        return m_scoreDoublerModeMaxTimeInverse * m_scoreDoublerModeTimer;
    } // 1 to 0
    float MagnetModeTimeLeft() const { return m_magnetModeTimer; } // seconds, while the mode is on
    float ShieldModeTimeLeft() const { return m_shieldModeTimer; }
    void SetMagnetMode(bool activate, Magnetizer::MagneticObject kind);
    void SetShieldMode(bool activate);
    void SetScoreDoublerMode(bool activate);
    void SetShieldActive(bool active); // only what is seen of it
    void BreakShield();                // soon over

    // --- hits, death, revival
    void TakeSoftHit(bool tripForwardIfDeath);
    void DoStumble();
    void BreakCombo(bool isDead);
    void KillPlayer(); // ends the run
    void GenerateOnPlayerDeathEvent();
    void Revive();
    void ClearPlaceablesAfterLunge();
    void ClearPlaceablesAfterRevive();
    void ClearPlaceablesBeforeBeam(); // nobody steers him until it has him
    Ref<SceneObject> GetRingExplosionPosition() const { return m_skeletonRoot; }
    // No character has an ability that protects him.
    bool ProtectedAgainst(TrackObstacle::Type) const { return false; }
    bool ProtectedAgainst(const Enemy&) const { return false; }
    bool ProtectedAgainstStingard() const { return false; }

    // --- who moves him
    void SetActive(bool active); // by a team swap
    void MoveToBeam();           // the jump to the beam has come to its end
    void GrapnelFinished();      // so has the beam
    void EnterHighRails();
    void EnableBeamController();
    void DisableBeamController();
    void RemoveMainTrackMovementController(Krell::Track::Type destination);
    void SplinePoolTraversalFinished();
    void DirectionalSpringTraversalFinished();

    void OnCreate() override;
    void OnInput() override;
    void OnFrame() override;
    void OnStep() override;
    void OnAfterFrame() override;
    void OnContactBegin(Collider& other) override;
    void OnDestroy() override;

    // --- parts
    const std::unique_ptr<GrapnelController> m_beamController;
    TrackCollisionController m_trackCollision;
    Invincibility m_invincibility;

    // --- objects of the model, authored; any may be missing
    Ref<SceneObject> m_renderableSceneObject; // all that is seen of him
    Ref<SceneObject> m_headBone, m_handBone, m_skeletonRoot;
    Ref<SceneObject> m_shadow, m_shieldObject;
    Ref<SceneObject> m_spriteTargetCenter, m_spriteTargetLeft, m_spriteTargetRight; // where companions fly
    Ref<NearMissController> m_nearMissDetector;
    Ref<JumpDetectionController> m_jumpDetector;
    Colour m_grapnelWhipColour;

private:
    void Event_StartRunning();
    void Event_EndRunning(const Value& writer, const Value& reason);
    void Event_ResetRunning();
    void Event_ResetToOrigin(Matrix4 reset);
    void Event_EnterTunnel() { m_animationController.EnterTunnel(); }
    void Event_ExitTunnel() { m_animationController.ExitTunnel(); }
    void Event_CutsceneFinished();
    void Event_TeamSwapCharacterSelected();
    void Event_EndTeamSwap();

    void ShowOrHide();
    void NotePosition();
    void SettleAnew();
    void AdvanceModes(float seconds);
    void ExpireModes(); // they end with the next frame in which time goes on
    void EndModes();
    void ClearPlaceables(float distance, TrackPiece::Lane lane = TrackPiece::Lane::Any);
    void ShowAbilityLevel();
    void WatchFor(Routine watch); // one at a time
    Routine WatchHighRails();
    Routine WatchTouchdown();

    ParametersOf<CharacterParameters> m_parameters;
    RoutineHandle m_touchdownWatch;
    Vector3 m_previousPosition, m_positionThisFrame;
    int m_stepsToSettle = 0; // until he stands where he was put
    bool m_hasSettled = false;
    BitFlags32 m_flags;
    float m_magnetModeTimer = 0, m_shieldModeTimer = 0, m_scoreDoublerModeTimer = 0; // seconds left
    float m_scoreDoublerModeMaxTimeInverse = 0;
};

} // namespace Velox::Player

namespace Krell {
using Velox::Player::Character;
}
