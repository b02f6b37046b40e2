#include "game/run/objects/checkpoints.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/time_scaler.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/input/simple_gesture_monitor.h"
#include "game/run/lungeing.h"
#include "game/run/objects/overlay_trigger.h"
#include "game/run/pause_system.h"
#include "game/runner/character/character.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/current_runner.h"
#include "game/runner/team/team.h"
#include "game/track/run_events.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"

namespace Krell {

DESCRIBE(SlowdownCheckpoint, Component)
{
    ORDER(-1) // before the runner, who shall not take the swipe that a lesson waits for
    MEMBERS(m_tutorialEndCheckpoint, m_DialogueBeforeSlowDownTime, m_slowDownTime, m_endOnLunge, m_endOnSwipeLeft,
            m_endOnSwipeRight, m_endOnSwipeUp, m_endOnSwipeDown, m_ignoreLane1, m_ignoreLane2, m_ignoreLane3,
            m_SetToMiddleLane, m_CancelLungeOnEnter, m_ignoreIfActionPerformedThisRun, m_rewindTextCyclers)
    PRIVATE_MEMBERS(Event_EndRunning)
}
DESCRIBE(RewindCheckpoint, Component) {}

static const ObjectKindOf<SlowdownCheckpoint> s_slowdownCheckpoint({.spawn = &SlowdownCheckpoint::Spawn});
static const ObjectKindOf<RewindCheckpoint> s_rewindCheckpoint({.spawn = &RewindCheckpoint::Spawn});

Ref<SlowdownCheckpoint> SlowdownCheckpoint::Spawn(SlowdownCheckpoint& source, const ObjectPlacement& placement)
{
    auto checkpoint = placement.SpawnLike(source, "SlowdownCheckpoint");
    if (checkpoint) checkpoint->m_ftueEvent = TutorialPlaces::CopyStep(source, *checkpoint);
    return checkpoint;
}

Ref<RewindCheckpoint> RewindCheckpoint::Spawn(RewindCheckpoint&, const ObjectPlacement& placement)
{
    return placement.Spawn<RewindCheckpoint>("RewindCheckpoint");
}

// --- the runner comes ------------------------------------------------------------------------------------------------

bool SlowdownCheckpoint::IsIgnored() const
{
    auto runner = CurrentRunner();
    using enum TrackPiece::Lane;
    auto lane = runner ? runner->CurrentLane().value_or(Any) : Any;
    if ((lane == Left && m_ignoreLane1) || (lane == Middle && m_ignoreLane2) || (lane == Right && m_ignoreLane3))
        return true;
    return m_ignoreIfActionPerformedThisRun && TimesDone() > m_doneBefore;
}

int64_t SlowdownCheckpoint::TimesDone() const
{
    auto stats = PlayerStats::Instance();
    auto times = [&](bool isTaught, PlayerStat stat) { return isTaught && stats ? stats->GetStat(stat) : 0; };
    using enum PlayerStat;
    return times(m_endOnLunge, UsedLunge_Run) + times(m_endOnSwipeLeft || m_endOnSwipeRight, ChangedLane_Run) +
           times(m_endOnSwipeUp, JumpedInTheAir_Run) + times(m_endOnSwipeDown, UsedRoll_Run);
}

void SlowdownCheckpoint::OnPlayerEnter()
{
    bool hasJustLearned = m_completedAt >= 0 && Time::Elapsed() < m_completedAt + 1;
    if (m_active || hasJustLearned || IsIgnored()) return;
    auto& tutorial = TutorialView::Current();
    if (m_tutorialEndCheckpoint) tutorial.TutorialCompletedThisRun();
    bool engaged = Engage();
    auto lunge = Lungeing::Instance();
    if (m_CancelLungeOnEnter && lunge && lunge->IsLungeing()) lunge->Cancel();
    if (m_rewindTextCyclers) TellRun("RewindTutorialMessage");
    if (!engaged) return;
    m_LeftDisabledBackup = tutorial.LeftDisabled;
    m_RightDisabledBackup = tutorial.RightDisabled;
    m_JumpDisabledBackup = tutorial.JumpDisabled;
    m_RollDisabledBackup = tutorial.RollDisabled;
    tutorial.LeftDisabled = m_endOnSwipeLeft; // not before its time
    tutorial.RightDisabled = m_endOnSwipeRight;
    QXEventDispatch::RegisterInterest("EndRunning", this);
}

bool SlowdownCheckpoint::Engage()
{
    auto lunge = Lungeing::Instance();
    if (m_endOnLunge && (!lunge || lunge->IsLungeing())) return false;
    if (m_endOnLunge) lunge->FillLungeMeter();
    m_active = true;
    m_timer = 0;
    m_ForceJumpNextFrame = m_ForceRollNextFrame = false;
    return true;
}

void SlowdownCheckpoint::Leave()
{
    m_active = false;
    QXEventDispatch::UnregisterInterest("EndRunning", this);
    TimeScaler::SetGame(1);
    CloseHints();
}

void SlowdownCheckpoint::RestoreLocks() const
{
    auto& tutorial = TutorialView::Current();
    tutorial.LeftDisabled = m_LeftDisabledBackup;
    tutorial.RightDisabled = m_RightDisabledBackup;
    tutorial.JumpDisabled = m_JumpDisabledBackup;
    tutorial.RollDisabled = m_RollDisabledBackup;
}

void SlowdownCheckpoint::GiveUp()
{
    if (!m_active) return;
    RestoreLocks();
    Leave();
}

// --- the lesson ------------------------------------------------------------------------------------------------------

void SlowdownCheckpoint::OnInput()
{
    auto pause = PauseSystem::Instance();
    if (!m_active || (pause && pause->IsPaused())) return;
    if (m_ForceJumpNextFrame) return ForceJump();
    if (m_ForceRollNextFrame) return ForceRoll();
    if (IsDone()) Complete();
}

// Behind the steps: he may have come in one of them, and a slow phone's next frame takes him far.
void SlowdownCheckpoint::OnFrame()
{
    constexpr float sinceText = 33; // units: he knows by now what to do
    auto runner = CurrentRunner();
    if (runner && Owner().Position().z - runner->BodyPosition().z > sinceText) m_doneBefore = TimesDone();
    auto pause = PauseSystem::Instance();
    if (!m_active) return;
    if (pause && pause->IsPaused()) return CloseHints(); // what they ask for is heard after the countdown
    if (m_ForceJumpNextFrame || m_ForceRollNextFrame) return;
    if (runner && runner->IsDead()) return GiveUp();
    if (!m_tutorialEndCheckpoint) SlowDown();
    auto lunge = Lungeing::Instance();
    if (TimeScaler::Game() <= 0 && m_endOnLunge && !(lunge && lunge->CanLunge())) return GiveUp();
    ShowHints();
}

void SlowdownCheckpoint::SlowDown()
{
    bool wasTalking = m_timer <= m_DialogueBeforeSlowDownTime;
    m_timer = std::clamp(m_timer + Time::UnscaledDelta(), 0.f, m_DialogueBeforeSlowDownTime + m_slowDownTime);
    if (m_timer <= m_DialogueBeforeSlowDownTime) return;
    if (wasTalking) {
        LockAllButLesson();
        if (m_SetToMiddleLane) TutorialPlaces::SendToMiddleLane();
    }
    TimeScaler::SetGame(1 - (m_timer - m_DialogueBeforeSlowDownTime) / m_slowDownTime);
}

void SlowdownCheckpoint::LockAllButLesson() const
{
    auto& tutorial = TutorialView::Current();
    tutorial.LeftDisabled = !m_endOnSwipeLeft;
    tutorial.RightDisabled = !m_endOnSwipeRight;
    tutorial.JumpDisabled = !m_endOnSwipeUp;
    tutorial.RollDisabled = !m_endOnSwipeDown;
}

void SlowdownCheckpoint::ShowHints() const
{
    using enum OverlayPageIdentifier;
    auto& overlays = OverlaySystem::Instance();
    if (m_endOnSwipeLeft) overlays.ShowPage(gesture_left);
    if (m_endOnSwipeRight) overlays.ShowPage(gesture_right);
    if (m_endOnSwipeUp) overlays.ShowPage(gesture_up);
    if (m_endOnSwipeDown) overlays.ShowPage(gesture_down);
    if (m_endOnLunge) overlays.ShowPage(ftue_text_box);
}

void SlowdownCheckpoint::CloseHints()
{
    using enum OverlayPageIdentifier;
    auto& overlays = OverlaySystem::Instance();
    for (auto page : {ftue_text_box, gesture_left, gesture_right, gesture_up, gesture_down})
        if (overlays.IsOpen(page)) overlays.HidePage(page);
}

bool SlowdownCheckpoint::IsDone() const
{
    auto lunge = Lungeing::Instance();
    auto& gestures = SimpleGestureMonitor::Instance();
    return (m_endOnLunge && lunge && lunge->IsLungeing()) || (m_endOnSwipeLeft && gestures.SwipeLeftDetected()) ||
           (m_endOnSwipeRight && gestures.SwipeRightDetected()) || (m_endOnSwipeUp && gestures.SwipeUpDetected()) ||
           (m_endOnSwipeDown && gestures.SwipeDownDetected());
}

// Jumps and rolls are done for the player in the next frame, when time goes on.
void SlowdownCheckpoint::Complete()
{
    auto& tutorial = TutorialView::Current();
    bool left = tutorial.LeftDisabled, right = tutorial.RightDisabled;
    RestoreLocks();
    tutorial.LeftDisabled &= left; // what has been taught stays free
    tutorial.RightDisabled &= right;
    m_ForceJumpNextFrame = m_endOnSwipeUp;
    m_ForceRollNextFrame = m_endOnSwipeDown && !m_endOnSwipeUp;
    tutorial.JumpDisabled |= m_ForceJumpNextFrame;
    tutorial.RollDisabled |= m_ForceRollNextFrame;
    Leave();
    m_completedAt = Time::Elapsed();
    m_active = m_ForceJumpNextFrame || m_ForceRollNextFrame;
    if (m_ftueEvent) m_ftueEvent->TriggerFTUEActionTelemetryEvent();
}

void SlowdownCheckpoint::ForceJump()
{
    auto& tutorial = TutorialView::Current();
    tutorial.JumpDisabled = false;
    auto runner = CurrentRunner();
    if (runner && !runner->m_MainTrackMovementController->IsJumping())
        runner->m_MainTrackMovementController->ForceJump();
    tutorial.JumpDisabled = m_JumpDisabledBackup;
    m_active = m_ForceJumpNextFrame = false;
}

void SlowdownCheckpoint::ForceRoll()
{
    auto& tutorial = TutorialView::Current();
    tutorial.RollDisabled = false;
    auto runner = CurrentRunner();
    if (runner && runner->isInAir()) {
        runner->m_MainTrackMovementController->ForceSlam();
        if (runner->m_characterDefineType == CharacterDefines::Type::Brund && tutorial.ShowBrundTutorial())
            OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::brund_slam);
    } else if (runner) // anew, if he rolls: the lesson has taken his swipe
        runner->m_MainTrackMovementController->ForceRoll();
    tutorial.RollDisabled = m_RollDisabledBackup;
    m_active = m_ForceRollNextFrame = false;
}

} // namespace Krell
