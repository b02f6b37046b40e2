// MainTrackMovementController: moves the active runner on the main track and the rails, in one of 21 states.
//
// Each frame the player's swipes become requests; each physics step carries out one change of state and then moves the
// body. Whatever is requested in between counts from the next step on, and the last one wins, except that no swipe
// takes back a death or something that has caught the runner.
//
// A state is a group of functions named after it: Enter_, Update_ and Exit_ are the state machine's; UpdateInput_,
// GetMovementMultiplier_, OnImpactEnter_ and isVulnerableToEnemies_ answer for it. They stand in
// moves_on_track.cpp, moves_in_air.cpp and deaths_and_revives.cpp; movement_input.cpp has what swipes may do.
//
// Numbers and curves: MainTrackMovementControllerParameters. What he did lately: Steps.
#pragma once
#include "game/foundation/state_machine.h"
#include "game/runner/character/character_parameters.h"
#include "game/runner/character/track_collision_controller.h"
#include "game/runner/movement/movement_trace.h"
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
    enum class CauseOfDeath { DeathNotDead, DeathFall, DeathOnTrack, DeathTallCollision };
    enum class FloorCheckResult { AboveTrack, OnTrack, BelowTrack, FallingIntoGap };
    using Direction = Krell::TrackRunner::Direction;
    using CollisionData = TrackCollisionController::CollisionData;

    void Initialise(Character& character, Ref<Utils::SpeedDescriptor> speed);
    void Reset(Vector3 closestPosition, TrackPiece::Lane lane, Ref<Utils::SpeedDescriptor> speed); // a run begins
    void UpdateInput(float seconds);                                                               // each frame
    void Update(float seconds);                                                                    // each physics step
    void ResetToOrigin(const Matrix4& reset);

    bool Enabled = false;       // off while he rests or hangs below the beam
    bool TrackerPaused = false; // he stands still
    bool IsRolling = false;
    float SpeedMultiplier = 0; // of the last step

    // --- questions
    Krell::TrackRunner* TrackRunner() const { return m_trackRunner.get(); } // each run has a new one
    const MainTrackMovementControllerParameters& Parameters() const { return *m_parameters; }
    State CurrentState() const { return m_stateMachine ? m_stateMachine->State() : State::Running; }
    std::string StateName() const; // its number; "none" before Initialise
    CauseOfDeath CauseOfDeathValue() const { return m_causeOfDeath; }
    bool IsJumping() const { return CurrentState() == State::Jumping; }
    bool IsSpringJumping() const { return CurrentState() == State::SpringJump; }
    bool IsSpringJumpingToRails() const { return CurrentState() == State::JumpingToRails; }
    bool IsRailHopping() const { return CurrentState() == State::RailGrindingLaneChanging; }
    bool IsFallingState() const { return CurrentState() == State::Falling; }
    bool IsDeadState() const;
    bool IsResurrecting() const;
    bool IsJumpingToGrapnel() const { return CurrentState() == State::JumpingToGrapnel; }
    bool IsAboutToChangeState() const { return m_stateMachine && m_stateMachine->HasPendingState(); }
    bool IsSlamming() const { return CurrentState() == State::Slamming; }
    bool isAbleToResurrect() const; // for an advert or a price
    bool isVulnerabletoEnemies() const;
    float JumpTimeLength() const { return m_parameters ? m_parameters->m_jumpingHeight.EndTime() : 0; }
    float JumpHeight() const { return m_parameters ? m_parameters->m_jumpHeight : 0; }
    float SpringJumpHeight() const { return m_parameters ? m_parameters->m_springJumpArcHeight : 0; }
    const MovementTrace& Steps() const { return m_trace; }

    // --- requests; they count from the next physics step
    void Resurrect() { Request(State::Resurrecting); }
    void ResurrectNoDialog() { Request(State::Resurrecting); }
    void TriggerIntro(bool shortVersion);
    void TriggerLeaveIntro();
    void TriggerFalling() { Request(State::Falling); }
    void TriggerDeathState(bool tripForward) { Request(tripForward ? State::DeathTrip : State::DeathRebounding); }
    void TriggerRailGrinding() { Request(State::RailGrinding); }
    void TriggerSpringJump() { Request(State::SpringJump); }
    void TriggerJumpToRails() { Request(State::JumpingToRails); }
    void TriggerJumpToGrapnel() { Request(State::JumpingToGrapnel); }
    void TriggerLungepadding() { Request(State::LungePadding, true); }
    void ForceDeath() { Request(State::DeathRebounding); }
    void ForceJump() { JumpIfPossible(); }
    void ForceRoll(); // without the rest that follows many rolls
    void ForceSlam() { SlamIfPossible(); }
    void OnImpactEnter(const CollisionData& collision); // he has run into something hard

    // --- at once
    void RejoinTrack(Vector3 position, TrackPiece::Lane lane); // the main track; he glides there
    void SetReviveCountDown();                                 // he is slow for a while
    void CancelLaneSwitch();
    std::optional<Direction> UpdateInputSwitchLanes(bool simulateSwipeLeft = false, bool simulateSwipeRight = false);

    // --- the floor
    // `distanceToTrack` is how high the position is above it. With landOnTrack he lands when he is on it.
    FloorCheckResult CheckForFloor(Vector3 position, float& distanceToTrack, bool landOnTrack);
    // Where he belongs. After a rejoin the way there takes a while.
    LightweightTransform CalculateVirtualTrackPosition() const;

private:
    using Lane = TrackPiece::Lane;

    void MakeTrackRunner(Ref<Utils::SpeedDescriptor> speed);
    void Request(State state, bool retrigger = false) { m_stateMachine->SetState(state, retrigger); }
    float CalculateSpeedMultiplier(float seconds);
    void WriteTrace();
    float GetMovementMultiplier();
    void HandleInvalidLane(float seconds);
    void UpdateAutoJump();
    bool FindGapToJump();
    void FindStepToJump();

    // --- input
    bool MayAct() const;
    bool JumpIfPossible();
    bool IsRollPossible() const;
    bool RollIfPossible();
    void ForgetRolls(); // he has rested from them
    bool SlamIfPossible();
    void Remember(State move);
    void RememberJump(); // when it is swiped for
    bool WantsToJump() const;
    void KeepSwipes(); // for the end of this state
    void KeepLaneSwipe();
    bool SwitchLanesAsKept();

    // --- helpers of the states
    Vector3 Place() const;         // of the body
    void MoveTo(Vector3 position); // by the end of the step
    void TurnTo(Quaternion rotation) const;
    void PutAt(Vector3 position); // at once
    bool IsOnRail() const;
    void SwitchJumpDetector(bool on) const;
    void Land();
    void FollowGround();
    float HopHeight() const; // above the rails, between two of them
    void HopIfChangingLanes();
    FloorCheckResult HandleGridingFloorCheck(Vector3& position);
    void EnterRolling(CurveRunner& pattern);
    void LeaveRolling();
    void UpdateLeaveRolling();
    Ref<SceneObject> GetClosestObjectToRollUnder(Vector3 direction, float angle) const;
    void HitInTheAir(const CollisionData& collision);
    void DieOnceFallen();
    void BeginDeath() const;
    void TellOfDeath() const;
    bool CanComeBack() const;
    void Decide();              // may he come back?
    Quaternion Heading() const; // along the track, but upright
    void ReturnToLife();

    // --- moves_on_track.cpp
    void Enter_Running();
    void Update_Running() { FollowGround(); }
    void UpdateInput_Running();
    void OnImpactEnter_Running(CollisionData) { ForceDeath(); }
    void Enter_Rolling();
    void Update_Rolling();
    void Exit_Rolling() { LeaveRolling(); }
    void UpdateInput_Rolling();
    float GetMovementMultiplier_Rolling() { return m_rollingPattern.Evaluate(); }
    void OnImpactEnter_Rolling(CollisionData) { ForceDeath(); }
    bool isVulnerableToEnemies_Rolling() { return false; }
    void Enter_LungePadding();
    void Update_LungePadding();
    void Exit_LungePadding() { LeaveRolling(); }
    void UpdateInput_LungePadding() { UpdateInput_Rolling(); }
    bool isVulnerableToEnemies_LungePadding() { return false; }
    void Enter_RailGrinding();
    void Update_RailGrinding();
    void Exit_RailGrinding();
    void UpdateInput_RailGrinding();
    void Enter_RailGrindingLaneChanging();
    void Update_RailGrindingLaneChanging();
    void Exit_RailGrindingLaneChanging();
    void UpdateInput_RailGrindingLaneChanging() { KeepSwipes(); }
    void Enter_PerformingIntro();
    void Update_PerformingIntro();
    void Exit_PerformingIntro() { SwitchLanesAsKept(); }
    void UpdateInput_PerformingIntro();
    float GetMovementMultiplier_PerformingIntro();
    void OnImpactEnter_PerformingIntro(CollisionData) { ForceDeath(); }

    // --- moves_in_air.cpp
    void Enter_Jumping();
    void Update_Jumping();
    void Exit_Jumping();
    void UpdateInput_Jumping();
    void OnImpactEnter_Jumping(CollisionData collision) { HitInTheAir(collision); }
    bool isVulnerableToEnemies_Jumping() { return false; }
    void Enter_Falling();
    void Update_Falling();
    void Exit_Falling();
    void UpdateInput_Falling() { UpdateInput_Jumping(); }
    void OnImpactEnter_Falling(CollisionData collision) { HitInTheAir(collision); }
    bool isVulnerableToEnemies_Falling() { return false; }
    void Enter_Slamming();
    void Update_Slamming();
    void Exit_Slamming();
    void UpdateInput_Slamming();
    void OnImpactEnter_Slamming(CollisionData) { ForceDeath(); }
    bool isVulnerableToEnemies_Slamming() { return false; }
    void Enter_SpringJump();
    void Update_SpringJump();
    void Exit_SpringJump();
    void UpdateInput_SpringJump();
    void Enter_JumpingToRails();
    void Update_JumpingToRails();
    void Exit_JumpingToRails();
    void UpdateInput_JumpingToRails() { UpdateInput_Slamming(); }
    float GetMovementMultiplier_JumpingToRails() { return 0; }
    void Enter_JumpingToGrapnel();
    void Update_JumpingToGrapnel();
    void Exit_JumpingToGrapnel();
    void Enter_LungeFixedJump();
    void Update_LungeFixedJump();
    void Exit_LungeFixedJump() { SwitchLanesAsKept(); }
    void UpdateInput_LungeFixedJump() { KeepSwipes(); }

    // --- deaths_and_revives.cpp
    void Enter_DeathRebounding();
    void Update_DeathRebounding();
    float GetMovementMultiplier_DeathRebounding() { return 0; }
    void Enter_DeathTrip();
    void Update_DeathTrip();
    float GetMovementMultiplier_DeathTrip() { return 0; }
    void Enter_DeathLayingOnTrack();
    void Update_DeathLayingOnTrack();
    float GetMovementMultiplier_DeathLayingOnTrack() { return 0; }
    void Enter_DeathFalling();
    void Update_DeathFalling();
    float GetMovementMultiplier_DeathFalling() { return 0; }
    void Enter_RunIntoGap();
    void Update_RunIntoGap();
    float GetMovementMultiplier_RunIntoGap() { return 0; }
    void Enter_DecideResurrection();
    float GetMovementMultiplier_DecideResurrection() { return 0; }
    void Enter_Resurrecting();
    void Exit_Resurrecting();
    float GetMovementMultiplier_Resurrecting() { return 0; }
    void Enter_AnimatedResurrecting();
    void Update_AnimatedResurrecting();
    void Exit_AnimatedResurrecting();
    float GetMovementMultiplier_AnimatedResurrecting() { return 0; }

    ParametersOf<MainTrackMovementControllerParameters> m_parameters;
    std::unique_ptr<StateMachine<State>> m_stateMachine;
    std::unique_ptr<Krell::TrackRunner> m_trackRunner;
    Ref<Character> m_character;
    MovementTrace m_trace;

    // --- his place on the track
    Vector3 m_previousPosition, m_reached; // of the body: when the last step began, and when it ended
    Vector3 m_lastMove;                    // of the body, in the step before
    LightweightTransform m_previousVirtualTransform;
    Vector3 m_accelerationStartDirection; // that he had at a rejoin
    float m_lerpToTargetPosition = 1;     // 0 to 1: how much of the way to the lane he takes at once
    float m_invalidLaneTime = 0;          // seconds without anything to run on

    // --- what plays
    CurveRunner m_jumpPattern, m_slamPattern, m_rollingPattern, m_lungepaddingPattern, m_accelerationCurve;
    CurveRunner m_deathReboundPatternY, m_deathTripPatternY;
    float m_reviveSpeedMultiplierCountdown = 0; // seconds
    bool m_speedingUpToFullRun = false, m_shortIntro = false;

    // --- in the air
    float m_previousJumpHeight = 0;
    Vector3 m_jumpDirection{0, 1, 0};
    float m_fallingVelocity = 0; // downwards is negative
    bool m_wasAboveTrack = false, m_hasSlammed = false;
    Vector3 m_flightStart;                  // of a jump to the rails or from a spring
    float m_verticalSpeed = 0;              // at its start to the rails, else at present
    float m_apexTime = 0, m_flightTime = 0; // seconds
    float m_lungeFixedJumpLength = 0, m_lungeFixedJumpHeight = 0;
    bool m_lungeSegmentChecked = false;

    // --- rolls and swipes
    int m_rollsInCurrentRollStreak = 0;
    float m_rollStreakCoolDownTimer = 0;              // seconds since the last streak
    float m_vulnerableToEnemysGracePeriodTimer = 0;   // seconds
    Ref<SceneObject> m_rollUnderAssistObstacle;       // the roll goes on until he has passed it
    std::optional<Direction> m_pendingInputDirection; // swiped while he could not change lanes
    State m_rememberedMove = State::Running;          // swiped for shortly before he could do it; Running: none
    float m_rememberedFor = 0;                        // seconds left

    // --- death
    CauseOfDeath m_causeOfDeath = CauseOfDeath::DeathNotDead;
    float m_deathFallTimer = 0;
    Vector3 m_sourceRevivePosition;
};
// clang-format off
ENUM(MainTrackMovementController::State, Running, Jumping, Slamming, Rolling, Falling, DeathRebounding, DeathTrip,
     DeathLayingOnTrack, DeathFalling, RailGrinding, RailGrindingLaneChanging, JumpingToRails, SpringJump,
     DecideResurrection, Resurrecting, AnimatedResurrecting, LungeFixedJump, JumpingToGrapnel, PerformingIntro,
     LungePadding, RunIntoGap)
// clang-format on
ENUM(MainTrackMovementController::CauseOfDeath, DeathNotDead, DeathFall, DeathOnTrack, DeathTallCollision)

} // namespace Velox::Player::Components
