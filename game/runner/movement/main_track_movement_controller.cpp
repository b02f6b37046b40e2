// The life of the movement machine: what it is made of, what one physics step does, and what others ask of it.
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/core/output.h"
#include "game/run/combo.h"
#include "game/run/lungeing.h"
#include "game/runner/character/character.h"
#include "game/runner/team/team.h"
#include "game/track/tracks_manager.h"
#include "game/util/vector_extensions.h"
#include "game/views/tutorial_view.h"

namespace Velox::Player::Components {

// clang-format off
DESCRIBE(MainTrackMovementController, Object)
{
    PRIVATE_MEMBERS(
        Enter_Running, Update_Running, UpdateInput_Running, OnImpactEnter_Running,
        Enter_Rolling, Update_Rolling, Exit_Rolling, UpdateInput_Rolling, GetMovementMultiplier_Rolling,
        OnImpactEnter_Rolling, isVulnerableToEnemies_Rolling,
        Enter_LungePadding, Update_LungePadding, Exit_LungePadding, UpdateInput_LungePadding,
        isVulnerableToEnemies_LungePadding,
        Enter_RailGrinding, Update_RailGrinding, Exit_RailGrinding, UpdateInput_RailGrinding,
        Enter_RailGrindingLaneChanging, Update_RailGrindingLaneChanging, Exit_RailGrindingLaneChanging,
        UpdateInput_RailGrindingLaneChanging,
        Enter_PerformingIntro, Update_PerformingIntro, Exit_PerformingIntro, UpdateInput_PerformingIntro,
        GetMovementMultiplier_PerformingIntro, OnImpactEnter_PerformingIntro)
    PRIVATE_MEMBERS(
        Enter_Jumping, Update_Jumping, Exit_Jumping, UpdateInput_Jumping, OnImpactEnter_Jumping,
        isVulnerableToEnemies_Jumping,
        Enter_Falling, Update_Falling, Exit_Falling, UpdateInput_Falling, OnImpactEnter_Falling,
        isVulnerableToEnemies_Falling,
        Enter_Slamming, Update_Slamming, Exit_Slamming, UpdateInput_Slamming, OnImpactEnter_Slamming,
        isVulnerableToEnemies_Slamming,
        Enter_SpringJump, Update_SpringJump, Exit_SpringJump, UpdateInput_SpringJump,
        Enter_JumpingToRails, Update_JumpingToRails, Exit_JumpingToRails, UpdateInput_JumpingToRails,
        GetMovementMultiplier_JumpingToRails,
        Enter_JumpingToGrapnel, Update_JumpingToGrapnel, Exit_JumpingToGrapnel,
        Enter_LungeFixedJump, Update_LungeFixedJump, Exit_LungeFixedJump, UpdateInput_LungeFixedJump)
    PRIVATE_MEMBERS(
        Enter_DeathRebounding, Update_DeathRebounding, GetMovementMultiplier_DeathRebounding,
        Enter_DeathTrip, Update_DeathTrip, GetMovementMultiplier_DeathTrip,
        Enter_DeathLayingOnTrack, Update_DeathLayingOnTrack, GetMovementMultiplier_DeathLayingOnTrack,
        Enter_DeathFalling, Update_DeathFalling, GetMovementMultiplier_DeathFalling,
        Enter_RunIntoGap, Update_RunIntoGap, GetMovementMultiplier_RunIntoGap,
        Enter_DecideResurrection, GetMovementMultiplier_DecideResurrection,
        Enter_Resurrecting, Exit_Resurrecting, GetMovementMultiplier_Resurrecting,
        Enter_AnimatedResurrecting, Update_AnimatedResurrecting, Exit_AnimatedResurrecting,
        GetMovementMultiplier_AnimatedResurrecting)
}
// clang-format on

// --- set-up ----------------------------------------------------------------------------------------------------------

void MainTrackMovementController::Initialise(Character& character, Ref<Utils::SpeedDescriptor> speed)
{
    m_character = &character;
    m_parameters = ParametersOf<MainTrackMovementControllerParameters>(character.Owner());
    auto& p = *m_parameters;
    m_jumpPattern = p.m_jumpingHeight ? CurveRunner(p.m_jumpingHeight, 0, 1) : CurveRunner();
    m_slamPattern = CurveRunner(p.m_slamSpeed);
    m_rollingPattern = CurveRunner(p.m_rollingSpeedMultiplier);
    m_lungepaddingPattern = CurveRunner(p.m_lungepaddingSpeedMultiplier);
    m_accelerationCurve = p.m_postEventAcceleration ? CurveRunner(p.m_postEventAcceleration, 0, 1) : CurveRunner();
    m_deathReboundPatternY = CurveRunner(p.m_deathReboundVelocityY);
    m_deathTripPatternY = CurveRunner(p.m_deathTripVelocityY);
    for (auto* pattern : {&m_lungepaddingPattern, &m_accelerationCurve}) pattern->Reset(pattern->GetDuration());
    ForgetRolls(); // who comes out of a tunnel may roll at once

    m_stateMachine = std::make_unique<StateMachine<State>>(*this);
    for (auto* operation : {"UpdateInput", "GetMovementMultiplier", "OnImpactEnter", "isVulnerableToEnemies"})
        m_stateMachine->RegisterExtendedMethod(operation);
    MakeTrackRunner(speed);
    m_previousPosition = character.Owner().Position(); // he may be chosen before his first step
    SpeedMultiplier = 0;
    m_causeOfDeath = CauseOfDeath::DeathNotDead;
}

void MainTrackMovementController::MakeTrackRunner(Ref<Utils::SpeedDescriptor> speed)
{
    auto tracks = TracksManager::Instance();
    auto main = tracks ? tracks->GetTrack(Krell::Track::Type::Main) : nullptr;
    if (!main) return; // the next run makes one
    auto& p = *m_parameters;
    m_trackRunner = std::make_unique<Krell::TrackRunner>(*main, Lane::Any, m_character->Owner().Position(), speed,
                                                         p.m_laneChangeRatio, p.m_laneChangeRatioRails,
                                                         p.m_laneChangeAcceptableHightLimit);
}

void MainTrackMovementController::Reset(Vector3, TrackPiece::Lane, Ref<Utils::SpeedDescriptor> speed)
{
    MakeTrackRunner(speed);
    if (!m_trackRunner || !m_character->m_rigidBody) return;
    m_character->m_rigidBody->SetPosition(m_trackRunner->Position);
    m_character->m_rigidBody->SetRotation(m_trackRunner->Orientation);
    m_previousPosition = m_trackRunner->Position;
    m_lastMove = {};
    m_trackRunner->Reset();
    Request(State::Running);
    for (auto* pattern : {&m_jumpPattern, &m_slamPattern, &m_rollingPattern, &m_accelerationCurve}) pattern->Reset();
    m_lungepaddingPattern.Reset(m_lungepaddingPattern.GetDuration());
    m_reviveSpeedMultiplierCountdown = m_vulnerableToEnemysGracePeriodTimer = m_rememberedFor = m_invalidLaneTime = 0;
    m_pendingInputDirection.reset();
    ForgetRolls();
    m_causeOfDeath = CauseOfDeath::DeathNotDead;
    m_accelerationStartDirection = {};
    m_lerpToTargetPosition = 1;
    m_previousVirtualTransform = CalculateVirtualTrackPosition();
    Enabled = true;
    TrackerPaused = false; // a team swap may have been cut short
}

// --- one step --------------------------------------------------------------------------------------------------------

void MainTrackMovementController::Update(float seconds)
{
    m_rollStreakCoolDownTimer += seconds;
    if (!m_character || !m_character->m_rigidBody) return;
    m_lastMove = Place() - m_previousPosition;
    m_previousPosition = m_reached = Place();
    if (!Enabled || !m_trackRunner) return;
    m_stateMachine->UpdateStateChanges(false);
    m_accelerationCurve.Update();
    m_vulnerableToEnemysGracePeriodTimer = std::max(m_vulnerableToEnemysGracePeriodTimer - seconds, 0.f);
    SpeedMultiplier = CalculateSpeedMultiplier(seconds);
    m_trackRunner->Update(Place(), SpeedMultiplier);
    m_lerpToTargetPosition = std::min(m_lerpToTargetPosition + seconds * 0.5f, 1.f);
    m_stateMachine->Update();
    m_previousVirtualTransform = CalculateVirtualTrackPosition();
    if (m_trackRunner->LaneValid())
        m_invalidLaneTime = 0;
    else
        HandleInvalidLane(seconds);
    UpdateAutoJump();
    WriteTrace();
}

float MainTrackMovementController::CalculateSpeedMultiplier(float seconds)
{
    if (TrackerPaused) return 0;
    float multiplier = GetMovementMultiplier() * (IsOnRail() ? m_parameters->m_railsSpeedMultiplier : 1);
    if (m_reviveSpeedMultiplierCountdown <= 0) return multiplier;
    m_reviveSpeedMultiplierCountdown = std::max(m_reviveSpeedMultiplierCountdown - seconds, 0.f);
    auto& ramp = m_parameters->m_speedMultiplierOnRevive;
    float progress = (ramp.m_Duration - m_reviveSpeedMultiplierCountdown) / ramp.m_Duration;
    float share = std::clamp(ramp.m_ProgressCurve.Evaluate(progress), 0.f, 1.f);
    return multiplier * (ramp.m_minSpeed + share * (ramp.m_MaxSpeed - ramp.m_minSpeed));
}

// The boost of a lunge pad outlasts the state of that name.
float MainTrackMovementController::GetMovementMultiplier()
{
    bool hasOwn = false;
    float multiplier = m_stateMachine->CallExtendedMethod<float>("GetMovementMultiplier", hasOwn);
    if (!hasOwn) multiplier = 1;
    m_lungepaddingPattern.Update();
    if (IsSpringJumping()) return multiplier;
    if (Lungeing::IsUnderWay()) return multiplier * m_character->LungeingSpeedMultiplier();
    return m_lungepaddingPattern.Finished() ? multiplier : multiplier * m_lungepaddingPattern.Evaluate();
}

void MainTrackMovementController::SetReviveCountDown()
{
    m_reviveSpeedMultiplierCountdown = m_parameters->m_speedMultiplierOnRevive.m_Duration;
    if (auto combo = Combo::Instance()) combo->ResumeTimer(m_reviveSpeedMultiplierCountdown);
}

// --- where there is nothing to run on --------------------------------------------------------------------------------

void MainTrackMovementController::RejoinTrack(Vector3 position, TrackPiece::Lane lane)
{
    if (!m_trackRunner || !m_character->m_rigidBody) return;
    auto& runner = *m_trackRunner;
    runner.RecalculatePosition(*TracksManager::Instance()->GetTrack(Krell::Track::Type::Main), position, lane);
    Vector3 move = Time::InStep() ? m_lastMove : Place() - m_previousPosition;
    move.y = std::min(move.y, 0.f);
    if (Time::InStep()) { // who hands him over has not moved him
        position = Place() + move;
        MoveTo(position);
    }
    runner.RecalculatePosition({position.x, runner.Position.y, position.z}); // on slopes the nearest is not below him
    m_lerpToTargetPosition = 0;
    m_accelerationStartDirection = move;
    m_previousVirtualTransform = CalculateVirtualTrackPosition();
}

void MainTrackMovementController::HandleInvalidLane(float seconds)
{
    constexpr float longest = 0.5f; // seconds in which the track may still grow
    if (IsDeadState() || IsResurrecting()) return;
    if (m_trackRunner->TrackType() != Krell::Track::Type::Main) {
        RejoinTrack(Place(), Lane::Any);
        TriggerFalling();
        return;
    }
    if (m_invalidLaneTime == 0)
        QXOutput::LogError("Main track has invalid track. This should never happen. Killing player.");
    m_invalidLaneTime += seconds;
    auto state = CurrentState();
    bool isOnGround = state == State::Running || state == State::Rolling || state == State::LungePadding;
    if (m_invalidLaneTime > longest && isOnGround) Request(State::DeathFalling);
}

void MainTrackMovementController::ResetToOrigin(const Matrix4& reset)
{
    for (auto* place :
         {&m_previousPosition, &m_previousVirtualTransform.m_location, &m_flightStart, &m_sourceRevivePosition})
        *place = reset.MultiplyPoint(*place);
    for (auto* way : {&m_accelerationStartDirection, &m_jumpDirection, &m_lastMove}) *way = reset.MultiplyVector(*way);
    auto& orientation = m_previousVirtualTransform.m_orientation;
    orientation = QuaternionExtensions::ExtractRotationFromMatrix(reset) * orientation;
}

// --- jumps that a lunge makes by itself ------------------------------------------------------------------------------

void MainTrackMovementController::UpdateAutoJump()
{
    if (m_trackRunner->CurrentModifiedSpeed == 0) return;
    if (!Lungeing::IsUnderWay() && !m_character->m_invincibility.JustRespawned) return;
    if (FindGapToJump()) Request(State::LungeFixedJump);
    FindStepToJump();
}

bool MainTrackMovementController::FindGapToJump()
{
    auto& runner = *m_trackRunner;
    auto state = CurrentState();
    bool isOnRails = state == State::RailGrinding || state == State::RailGrindingLaneChanging;
    bool isFree = state == State::Running || isOnRails || state == State::Rolling || state == State::LungePadding ||
                  state == State::Slamming || state == State::Falling; // nothing carries him already
    auto piece = runner.GetCurrentPiece();
    float progress = runner.SplineProgress();
    Ref<TrackPiece> landing;
    if (piece && piece->m_type == TrackPiece::Type::Gap && (progress > 0.25f || runner.IsGap()) && progress < 0.5f &&
        (state == State::Running || isOnRails))
        landing = piece;
    else if (isFree && runner.IsTargetLaneCurrentPositionGap(runner.GetTargetLane()))
        landing = runner.GetTargetPiece();
    auto segment = runner.GetCurrentSegment();
    if (!landing || !landing->m_spline || landing->m_spline->KnotCount() < 3 || !segment) return false;
    Vector3 way = landing->m_spline->GetKnotTransform(2).m_location - Place();
    m_lungeFixedJumpLength = (segment->Owner().Rotation().Inverse() * way).z;
    m_lungeFixedJumpHeight = 0;
    return m_lungeFixedJumpLength > 0;
}

void MainTrackMovementController::FindStepToJump()
{
    auto& runner = *m_trackRunner;
    if (runner.SplineProgress() < 0.25f) m_lungeSegmentChecked = false;
    if (runner.SplineProgress() <= 0.25f || m_lungeSegmentChecked || CurrentState() != State::Running) return;
    m_lungeSegmentChecked = true;
    auto segment = runner.GetCurrentSegment();
    auto next = segment ? runner.GetCurrentTrack()->GetNextSegment(segment) : nullptr;
    auto piece = next ? next->GetPiece(runner.GetCurrentLane()) : nullptr;
    if (!piece || next->m_obstacles.empty()) return;
    if (next->DiffLevelWithPrevious(*segment, int(runner.GetCurrentLane())).value_or(0) >= 0) return;
    Vector3 way = next->Owner().Rotation().Inverse() * (piece->Owner().Position() - Place());
    m_lungeFixedJumpLength = way.z;
    m_lungeFixedJumpHeight = way.y;
    Request(State::LungeFixedJump);
}

// --- questions -------------------------------------------------------------------------------------------------------

std::string MainTrackMovementController::StateName() const
{
    return m_stateMachine ? std::to_string(m_stateMachine->getState()) : "none";
}
bool MainTrackMovementController::IsDeadState() const
{
    auto state = CurrentState();
    return (state >= State::DeathRebounding && state <= State::DeathFalling) || state == State::DecideResurrection ||
           state == State::RunIntoGap;
}
bool MainTrackMovementController::IsResurrecting() const
{
    return CurrentState() == State::Resurrecting || CurrentState() == State::AnimatedResurrecting;
}
bool MainTrackMovementController::isAbleToResurrect() const
{
    auto team = Team::Instance();
    return team && (team->CanRevive(true) || team->CanRevive(false));
}

bool MainTrackMovementController::isVulnerabletoEnemies() const
{
    if (TutorialView::Current().GameplayTutorialInProgress() || m_vulnerableToEnemysGracePeriodTimer > 0) return false;
    bool hasOwn = false;
    bool isVulnerable = m_stateMachine && m_stateMachine->CallExtendedMethod<bool>("isVulnerableToEnemies", hasOwn);
    return !hasOwn || isVulnerable;
}

void MainTrackMovementController::WriteTrace()
{
    auto& runner = *m_trackRunner;
    m_trace.Add({.frame = Time::Frame(),
                 .state = NameOf(CurrentState()),
                 .position = m_reached,
                 .height = m_reached.y - runner.Position.y,
                 .speed = runner.CurrentModifiedSpeed,
                 .lane = int(runner.GetCurrentLane()),
                 .target = int(runner.GetTargetLane()),
                 .changingLanes = runner.ChangingLanes(),
                 .overGap = runner.IsGap(),
                 .laneValid = runner.LaneValid(),
                 .rolling = IsRolling});
}

// --- what befalls him ------------------------------------------------------------------------------------------------

void MainTrackMovementController::TriggerIntro(bool shortVersion)
{
    m_shortIntro = shortVersion;
    Request(State::PerformingIntro);
}
void MainTrackMovementController::TriggerLeaveIntro()
{
    m_accelerationCurve.Reset();
    m_speedingUpToFullRun = true;
}

void MainTrackMovementController::OnImpactEnter(const CollisionData& collision)
{
    auto& collider = collision.m_collider;
    auto obstacle = collider && collider->Owner().Parent() ? collider->GetAbove<TrackObstacle>() : nullptr;
    if (collision.m_result == TrackCollisionController::Result::Hard && obstacle &&
        (obstacle->m_type == TrackObstacle::Type::HeightGapBlocker ||
         obstacle->m_type == TrackObstacle::Type::HalfHeightGapBlocker))
        m_causeOfDeath = CauseOfDeath::DeathTallCollision;
    m_stateMachine->CallExtendedMethod("OnImpactEnter", collision);
}

void MainTrackMovementController::CancelLaneSwitch()
{
    if (m_trackRunner) m_trackRunner->CancelSwitch();
}

// --- the body --------------------------------------------------------------------------------------------------------

Vector3 MainTrackMovementController::Place() const { return m_character->m_rigidBody->Position(); }
void MainTrackMovementController::MoveTo(Vector3 position)
{
    m_character->m_rigidBody->Move(position);
    m_reached = position;
}
void MainTrackMovementController::TurnTo(Quaternion rotation) const { m_character->m_rigidBody->Turn(rotation); }

// At once. Who is near gets there with this step: to be put down anew would show as a jolt.
void MainTrackMovementController::PutAt(Vector3 position)
{
    constexpr float kNear = 0.5f;
    if (Distance(Place(), position) > kNear) m_character->m_rigidBody->SetPosition(position);
    m_reached = position;
}

bool MainTrackMovementController::IsOnRail() const
{
    auto piece = m_trackRunner->GetCurrentPiece();
    return piece && piece->m_isRail;
}

LightweightTransform MainTrackMovementController::CalculateVirtualTrackPosition() const
{
    Vector3 lane = m_trackRunner->Position, start = Place() + m_accelerationStartDirection;
    start.y = std::max(start.y, lane.y);
    return {Lerp(start, lane, std::clamp(m_lerpToTargetPosition, 0.f, 1.f)), m_trackRunner->Orientation};
}

MainTrackMovementController::FloorCheckResult
MainTrackMovementController::CheckForFloor(Vector3 position, float& distanceToTrack, bool landOnTrack)
{
    auto& runner = *m_trackRunner;
    bool isMostlyAcross = runner.ChangingLanes() && runner.ChangingLaneProgress() > 0.5f;
    float track = isMostlyAcross ? runner.TargetTracker().m_position.y : runner.Position.y;
    bool isOverGap = m_character->isOverGap();
    float tolerance = isOverGap ? 0 : m_parameters->m_groundIntersectionTolerance;
    distanceToTrack = position.y - track;
    bool isOnTrack = distanceToTrack < 0 ? -distanceToTrack <= tolerance : distanceToTrack <= 0.01f;
    if (isOnTrack && !isOverGap) {
        if (landOnTrack) Land();
        return FloorCheckResult::OnTrack;
    }
    if (distanceToTrack >= -tolerance && !isOnTrack) return FloorCheckResult::AboveTrack;
    return isOverGap ? FloorCheckResult::FallingIntoGap : FloorCheckResult::BelowTrack;
}

void MainTrackMovementController::Land()
{
    Request(IsOnRail() ? State::RailGrinding : State::Running);
    m_character->m_animationController.TriggerLanding();
}

} // namespace Velox::Player::Components
