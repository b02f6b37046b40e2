// What the player's swipes may do. Each frame the current state's UpdateInput_ function is asked.
//
// No swipe may look as if the game had missed it: one that comes a little too early, for a jump before the landing or a
// roll that is not yet possible, is kept for a moment. What is swiped during a hop between rails or a jump that a lunge
// makes by itself waits for its end.
#include "game/profile/progression/counting.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/input/simple_gesture_monitor.h"
#include "game/run/lungeing.h"
#include "game/runner/character/character.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/views/tutorial_view.h"

namespace Velox::Player::Components {

static const SimpleGestureMonitor& Gestures() { return SimpleGestureMonitor::Instance(); }

void MainTrackMovementController::UpdateInput(float seconds)
{
    m_rememberedFor = std::max(m_rememberedFor - seconds, 0.f);
    if (!m_character || !m_character->m_rigidBody || !m_trackRunner) return;
    if (!Enabled || TrackerPaused || !m_character->EnableInput()) return;
    m_stateMachine->CallExtendedMethod("UpdateInput");
}

// --- from lane to lane -----------------------------------------------------------------------------------------------

std::optional<MainTrackMovementController::Direction>
MainTrackMovementController::UpdateInputSwitchLanes(bool simulateSwipeLeft, bool simulateSwipeRight)
{
    auto& runner = *m_trackRunner;
    auto& tutorial = TutorialView::Current();
    int lane = int(runner.GetCurrentLane());
    float height = std::max(Place().y - runner.Position.y, 0.f); // what lies below him is no wall; rails may lie above
    auto isHole = [&](int side) {
        return side >= 0 && side < TrackPiece::kLanes && runner.IsTargetLaneCurrentPositionGap(Lane(side));
    };
    if ((simulateSwipeLeft || Gestures().SwipeLeftDetected()) && !tutorial.LeftDisabled) {
        if (Lungeing::IsUnderWay() && isHole(lane - 1)) return {};
        if (runner.SwitchLanes(Direction::Left, false, height)) return Direction::Left;
    }
    if ((simulateSwipeRight || Gestures().SwipeRightDetected()) && !tutorial.RightDisabled) {
        if (Lungeing::IsUnderWay() && isHole(lane + 1)) return {};
        if (runner.SwitchLanes(Direction::Right, false, height)) return Direction::Right;
    }
    return {};
}

// --- jumps and rolls -------------------------------------------------------------------------------------------------

// What has caught him in the last step, and death, stand above his wishes. He may still jump off the edge of a gap.
bool MainTrackMovementController::MayAct() const
{
    if (!m_stateMachine->HasPendingState()) return !IsDeadState() && !IsResurrecting();
    switch (State(m_stateMachine->GetPendingState())) {
    case State::Running:
    case State::Jumping:
    case State::Slamming:
    case State::Rolling:
    case State::Falling:
    case State::RailGrinding:
    case State::RailGrindingLaneChanging:
    case State::RunIntoGap: return true;
    default: return false;
    }
}

bool MainTrackMovementController::JumpIfPossible()
{
    if (!MayAct() || Lungeing::IsUnderWay() || TutorialView::Current().JumpDisabled) return false;
    m_rememberedFor = 0;
    Request(State::Jumping);
    Count(GenericPlayerStat::JumpedInTheAir);
    return true;
}

bool MainTrackMovementController::IsRollPossible() const
{
    return MayAct() && !Lungeing::IsUnderWay() && m_rollsInCurrentRollStreak < m_parameters->m_numRollsPerRollStreak &&
           m_rollStreakCoolDownTimer > m_parameters->m_minTimeBetweenRollStreaks &&
           !TutorialView::Current().RollDisabled;
}

bool MainTrackMovementController::RollIfPossible()
{
    if (!IsRollPossible()) return false;
    if (m_rememberedMove == State::Rolling) m_rememberedFor = 0;
    Request(State::Rolling, true);
    Count(GenericPlayerStat::UsedRoll);
    return true;
}

void MainTrackMovementController::ForgetRolls()
{
    m_rollsInCurrentRollStreak = 0;
    m_rollStreakCoolDownTimer = m_parameters->m_minTimeBetweenRollStreaks + 1;
}

// What a lesson does for the player must carry him past its danger.
void MainTrackMovementController::ForceRoll()
{
    ForgetRolls();
    RollIfPossible();
}

bool MainTrackMovementController::SlamIfPossible()
{
    if (!MayAct() || Lungeing::IsUnderWay() || TutorialView::Current().RollDisabled) return false;
    m_rememberedFor = 0;
    Request(State::Slamming);
    return true;
}

// What a lesson forbids isn't done after it, either.
void MainTrackMovementController::Remember(State move)
{
    auto& tutorial = TutorialView::Current();
    if (move == State::Jumping ? tutorial.JumpDisabled : tutorial.RollDisabled) return;
    m_rememberedMove = move;
    m_rememberedFor = m_parameters->m_swipeMemory;
}
void MainTrackMovementController::RememberJump()
{
    if (Gestures().SwipeUpDetected()) Remember(State::Jumping);
}
bool MainTrackMovementController::WantsToJump() const
{
    return Gestures().SwipeUpDetected() || (m_rememberedFor > 0 && m_rememberedMove == State::Jumping);
}

void MainTrackMovementController::KeepLaneSwipe()
{
    if (Gestures().SwipeLeftDetected()) m_pendingInputDirection = Direction::Left;
    if (Gestures().SwipeRightDetected()) m_pendingInputDirection = Direction::Right;
}
void MainTrackMovementController::KeepSwipes()
{
    KeepLaneSwipe();
    RememberJump();
    if (m_rememberedFor > 0) Remember(m_rememberedMove);
}
bool MainTrackMovementController::SwitchLanesAsKept()
{
    auto swiped = std::exchange(m_pendingInputDirection, std::nullopt);
    return swiped && MayAct() && UpdateInputSwitchLanes(swiped == Direction::Left, swiped == Direction::Right);
}

// --- by state --------------------------------------------------------------------------------------------------------

void MainTrackMovementController::UpdateInput_Running()
{
    UpdateInputSwitchLanes();
    bool up = Gestures().SwipeUpDetected(), down = Gestures().SwipeDownDetected();
    if (!up && !down && m_rememberedFor > 0) (m_rememberedMove == State::Jumping ? up : down) = true;
    if (up) {
        if (!JumpIfPossible()) RememberJump();
    } else if (down && !RollIfPossible() && Gestures().SwipeDownDetected())
        Remember(State::Rolling);
}

void MainTrackMovementController::UpdateInput_Rolling()
{
    UpdateInputSwitchLanes();
    if (WantsToJump())
        JumpIfPossible();
    else if (Gestures().SwipeDownDetected() && IsRollPossible()) {
        Count(GenericPlayerStat::UsedRoll);
        Enter_Rolling();
    }
}

void MainTrackMovementController::UpdateInput_RailGrinding()
{
    bool isFalling = m_stateMachine->GetPendingState() == int(State::Falling); // there is no rail to hop to
    if (UpdateInputSwitchLanes() && MayAct() && !isFalling) Request(State::RailGrindingLaneChanging);
    if (WantsToJump()) JumpIfPossible();
}

// The scene at the start is over, and he is still speeding up: people think that they have him already.
void MainTrackMovementController::UpdateInput_PerformingIntro()
{
    if (!m_speedingUpToFullRun) return;
    KeepLaneSwipe();
    RememberJump();
}

void MainTrackMovementController::UpdateInput_Jumping()
{
    UpdateInputSwitchLanes();
    RememberJump();
    if (Gestures().SwipeDownDetected() && !IsOnRail()) SlamIfPossible();
}

void MainTrackMovementController::UpdateInput_Slamming()
{
    UpdateInputSwitchLanes();
    RememberJump();
    if (m_rememberedFor > 0) Remember(m_rememberedMove); // from a spring the ground is far away
}

void MainTrackMovementController::UpdateInput_SpringJump()
{
    UpdateInputSwitchLanes();
    RememberJump();
    if (Gestures().SwipeDownDetected()) SlamIfPossible();
}

} // namespace Velox::Player::Components
