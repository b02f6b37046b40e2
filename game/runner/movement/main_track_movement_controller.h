// MainTrackMovementController: moves the active runner on the main track and the rails.
//
// So far only what others call and ask; it keeps him standing.
#pragma once
#include "game/runner/character/track_collision_controller.h"
#include "game/runner/namespaces.h"
#include "game/runner/track_runner.h"

namespace Velox::Player::Components {

class MainTrackMovementController : public Object {
    TYPE(MainTrackMovementController)
public:
    // clang-format off
    enum class State {
        Running, Jumping, Slamming, Rolling, Falling, DeathRebounding, DeathTrip, DeathLayingOnTrack, DeathFalling,
        RailGrinding, RailGrindingLaneChanging, JumpingToRails, SpringJump, DecideResurrection, Resurrecting,
        AnimatedResurrecting, LungeFixedJump, JumpingToGrapnel, PerformingIntro, LungePadding, RunIntoGap
    };
    // clang-format on

    void Initialise(Character&, Ref<Utils::SpeedDescriptor>) {}
    void Reset(Vector3 /*closestPosition*/, TrackPiece::Lane, Ref<Utils::SpeedDescriptor>) {}
    void UpdateInput(float /*seconds*/) {} // each frame
    void Update(float /*seconds*/) {}      // each physics step
    void ResetToOrigin(const Matrix4&) {}

    bool Enabled = false, TrackerPaused = false, IsRolling = false;
    float SpeedMultiplier = 0;

    // --- questions
    Krell::TrackRunner* TrackRunner() const { return nullptr; }
    State CurrentState() const { return State::Running; }
    std::string StateName() const { return "none"; }
    bool IsJumping() const { return false; }
    bool IsSpringJumping() const { return false; }
    bool IsSpringJumpingToRails() const { return false; }
    bool IsRailHopping() const { return false; }
    bool IsFallingState() const { return false; }
    bool IsDeadState() const { return false; }
    bool IsResurrecting() const { return false; }
    bool IsJumpingToGrapnel() const { return false; }
    bool IsSlamming() const { return false; }
    bool isAbleToResurrect() const { return false; }
    bool isVulnerabletoEnemies() const { return true; }
    float JumpTimeLength() const { return 0; }
    float JumpHeight() const { return 0; }
    float SpringJumpHeight() const { return 0; }

    // --- requests; they count from the next physics step
    void RejoinTrack(Vector3 /*position*/, TrackPiece::Lane) {}
    void SetReviveCountDown() {}
    void Resurrect() {}
    void ResurrectNoDialog() {}
    void TriggerIntro(bool /*shortVersion*/) {}
    void TriggerLeaveIntro() {}
    void TriggerFalling() {}
    void TriggerDeathState(bool /*tripForward*/) {}
    void TriggerRailGrinding() {}
    void TriggerSpringJump() {}
    void TriggerJumpToRails() {}
    void TriggerJumpToGrapnel() {}
    void TriggerLungepadding() {}
    void OnImpactEnter(const TrackCollisionController::CollisionData&) {}
};

} // namespace Velox::Player::Components
