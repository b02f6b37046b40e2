// Running, rolling, boosts, rails and the intro: all that keeps to the ground. See main_track_movement_controller.h.
#include "game/run/objects/enemy.h"
#include "game/runner/character/character.h"
#include "game/runner/character/detectors.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/track/run_events.h"
#include "game/track/track_settings.h"

namespace Velox::Player::Components {

// --- running ---------------------------------------------------------------------------------------------------------

void MainTrackMovementController::Enter_Running()
{
    auto& animation = m_character->m_animationController;
    animation.ExitJump();
    animation.SetFall(0);
    PutAt(CalculateVirtualTrackPosition().m_location);
    SwitchJumpDetector(false);
}

void MainTrackMovementController::SwitchJumpDetector(bool on) const
{
    if (auto& detector = m_character->m_jumpDetector) detector->Owner().SetActive(on);
}

void MainTrackMovementController::FollowGround()
{
    auto lane = CalculateVirtualTrackPosition();
    Vector3 place = lane.m_location;
    float height = Place().y, above = 0;
    place.y = m_trackRunner->Position.y; // who still glides onto his lane would hop down a slope
    if (std::abs(place.y - height) > 1 || m_stateMachine->HasPendingState()) place.y = height; // a step, not a slope
    TurnTo(lane.m_orientation);
    if (m_stateMachine->HasPendingState()) return MoveTo(place);
    switch (CheckForFloor(place, above, false)) {
    case FloorCheckResult::OnTrack:
    case FloorCheckResult::BelowTrack:
        if (m_trackRunner->LaneValid() && IsOnRail()) Request(State::RailGrinding);
        place.y -= above;
        break;
    case FloorCheckResult::FallingIntoGap: Request(State::RunIntoGap); break;
    case FloorCheckResult::AboveTrack: Request(State::Falling); place.y = height;
    }
    MoveTo(place);
}

// --- rolling and boosts ----------------------------------------------------------------------------------------------

void MainTrackMovementController::EnterRolling(CurveRunner& pattern)
{
    auto& animation = m_character->m_animationController;
    pattern.Reset();
    m_rollUnderAssistObstacle = nullptr;
    if (IsRolling)
        animation.TriggerRollPFX();
    else
        animation.EnterRoll();
    animation.SetFall(0);
    m_character->m_trackCollision.EnableRollingCollider();
    IsRolling = true;
    ++m_rollsInCurrentRollStreak;
}

void MainTrackMovementController::Enter_Rolling()
{
    EnterRolling(m_rollingPattern);
    TellRun("OnEnterRoll");
}
void MainTrackMovementController::Enter_LungePadding() { EnterRolling(m_lungepaddingPattern); }

void MainTrackMovementController::Update_Rolling()
{
    FollowGround();
    m_rollingPattern.Update();
    if (m_rollingPattern.Finished()) UpdateLeaveRolling();
}
void MainTrackMovementController::Update_LungePadding()
{
    FollowGround();
    if (m_lungepaddingPattern.Finished()) UpdateLeaveRolling();
}

void MainTrackMovementController::LeaveRolling()
{
    m_character->m_animationController.ExitRoll();
    m_character->m_trackCollision.EnableStandardCollider();
    IsRolling = false;
    if (m_rollsInCurrentRollStreak > 1) m_rollStreakCoolDownTimer = 0;
    m_rollsInCurrentRollStreak = 0;
    m_vulnerableToEnemysGracePeriodTimer = m_parameters->m_rollEnemyInvulnerabilityGraceTime;
}

// Nobody gets up below something that he has to roll under.
void MainTrackMovementController::UpdateLeaveRolling()
{
    if (m_stateMachine->HasPendingState()) return; // he has found no floor
    Vector3 forward = m_character->m_rigidBody->Rotation() * Vector3(0, 0, 1);
    if (!m_rollUnderAssistObstacle) {
        m_rollUnderAssistObstacle = GetClosestObjectToRollUnder(forward, 90);
        if (!m_rollUnderAssistObstacle) m_rollUnderAssistObstacle = GetClosestObjectToRollUnder(-forward, 90);
        if (!m_rollUnderAssistObstacle) Request(State::Running);
        return;
    }
    // Along the track: what spans all lanes stands in the middle one. He has to come out from below it, too.
    float ahead = Dot(forward, m_rollUnderAssistObstacle->Position() - Place());
    if (!m_rollUnderAssistObstacle->IsActive() || ahead < -TrackSettings::GridSize()) Request(State::Running);
}

Ref<SceneObject> MainTrackMovementController::GetClosestObjectToRollUnder(Vector3 direction, float angle) const
{
    auto& runner = *m_trackRunner;
    float range = runner.CurrentSpeed * m_parameters->m_rollUnderAssistTime;
    auto kinds = TrackObstacle::KindsPassed(TrackObstacle::WayPast::Under);
    float toObstacle = 0, toEnemy = 0;
    auto obstacle = runner.GetCurrentTrack()->GetNearestObstacleInArc(
        runner.GetCurrentSegment(), Place(), direction, 90, range, runner.GetCurrentLane(), kinds, toObstacle);
    auto enemy = Enemy::GetClosestEnemyOfTypeInArc(Place(), direction, angle, range, Enemy::Kind::Bee,
                                                   runner.GetCurrentLane(), toEnemy);
    if (enemy && (!obstacle || toEnemy < toObstacle)) return &enemy->Owner();
    return obstacle ? &obstacle->Owner() : nullptr;
}

// --- rails -----------------------------------------------------------------------------------------------------------

void MainTrackMovementController::Enter_RailGrinding()
{
    auto& animation = m_character->m_animationController;
    animation.EnterRailGlide();
    animation.ExitJump();
    animation.SetFall(0);
    PutAt(CalculateVirtualTrackPosition().m_location);
}
void MainTrackMovementController::Exit_RailGrinding()
{
    if (m_stateMachine->GetPendingState() != int(State::RailGrindingLaneChanging))
        m_character->m_animationController.ExitRailGlide();
}

void MainTrackMovementController::Update_RailGrinding()
{
    auto lane = CalculateVirtualTrackPosition();
    Vector3 place = lane.m_location;
    float height = Place().y, above = 0;
    bool isLeaving = m_stateMachine->HasPendingState();
    if (isLeaving || std::abs(place.y - height) > 1) place.y = height;
    if (!isLeaving && !m_trackRunner->ChangingLanes()) {
        auto floor = CheckForFloor(place, above, false);
        if (floor == FloorCheckResult::AboveTrack) {
            TriggerFalling();
            place.y = height;
        } else if (floor != FloorCheckResult::FallingIntoGap) {
            if (m_trackRunner->LaneValid() && !IsOnRail()) Request(State::Running);
            place.y -= above;
        }
    }
    MoveTo(place);
    TurnTo(lane.m_orientation);
}

void MainTrackMovementController::Enter_RailGrindingLaneChanging()
{
    auto& animation = m_character->m_animationController;
    animation.TriggerRailsHop();
    animation.ExitRailGlide();
    animation.SetFall(0); // he may have fallen onto them
    m_pendingInputDirection.reset();
}

float MainTrackMovementController::HopHeight() const
{
    return m_parameters->m_railsLaneChangeJumpHeight.Evaluate(m_trackRunner->ChangingLaneProgress());
}

void MainTrackMovementController::Update_RailGrindingLaneChanging()
{
    const auto& runner = *m_trackRunner;
    auto lane = CalculateVirtualTrackPosition();
    Vector3 place = lane.m_location;
    if (runner.ChangingLanes()) {
        float progress = std::clamp(runner.ChangingLaneProgress(), 0.f, 1.f);
        place = Lerp(runner.ActiveTracker().m_position, runner.TargetTracker().m_position, progress);
        place.y += HopHeight();
    } else
        HandleGridingFloorCheck(place);
    MoveTo(place);
    TurnTo(lane.m_orientation);
}

MainTrackMovementController::FloorCheckResult MainTrackMovementController::HandleGridingFloorCheck(Vector3& position)
{
    float above = 0;
    auto floor = CheckForFloor(position, above, true);
    if (floor == FloorCheckResult::AboveTrack) {
        TriggerFalling();
        position.y = Place().y;
    } else if (floor != FloorCheckResult::FallingIntoGap) {
        position.y -= above;
    }
    return floor;
}

void MainTrackMovementController::Exit_RailGrindingLaneChanging()
{
    bool staysOnRails = m_stateMachine->GetPendingState() == int(State::RailGrinding);
    if (SwitchLanesAsKept() && staysOnRails)
        Request(State::RailGrindingLaneChanging, true);
    else if (!staysOnRails)
        m_character->m_animationController.ExitRailGlide();
}

// --- intro -----------------------------------------------------------------------------------------------------------

void MainTrackMovementController::Enter_PerformingIntro()
{
    auto& animation = m_character->m_animationController;
    animation.ExitJump();
    animation.SetFall(0);
    animation.TriggerIntro(m_shortIntro);
    m_speedingUpToFullRun = false;
    m_pendingInputDirection.reset();
}

float MainTrackMovementController::GetMovementMultiplier_PerformingIntro()
{
    float start = m_parameters->m_introSpeedMultiplier;
    if (!m_speedingUpToFullRun) return start;
    return start + (1 - start) * std::clamp(m_accelerationCurve.Evaluate(), 0.f, 1.f);
}

void MainTrackMovementController::Update_PerformingIntro()
{
    auto lane = CalculateVirtualTrackPosition();
    MoveTo(lane.m_location);
    TurnTo(lane.m_orientation);
    if (m_speedingUpToFullRun && m_accelerationCurve.Finished()) Request(State::Running);
}

} // namespace Velox::Player::Components
