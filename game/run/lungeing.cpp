#include "game/run/lungeing.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/input/simple_gesture_monitor.h"
#include "game/run/pause_system.h"
#include "game/runner/cameras/camera_state_machine.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/current_runner.h"
#include "game/runner/team/team.h"
#include "game/track/run_events.h"
#include "game/track/runner_view.h"
#include "game/track/track.h"
#include "game/track/track_segment.h"
#include "game/track/tracks_manager.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(Lungeing, SingletonComponent)
{
    MEMBERS(m_gracePeriodTime, m_lowChargeRemainingWarningThreshold, m_progressOnTurnBeforePausingLunge,
            m_extraChargeAwardedWhenPaused, FillLungeMeter, RequestInstantLunge)
    PRIVATE_MEMBERS(Event_StartRunning, Event_EndRunning, Event_ExitTunnel, Event_StartTeamSwap,
                    Event_TeamSwapCharacterSelected, Event_OnRevive)
    READONLY(IsLungeing, IsLungeing)
    READONLY(ChargeProgress, GetChargeProgress)
}

static void LookAs(CameraStates state)
{
    if (auto cameras = CameraStateMachine::Instance()) cameras->SetState(state);
}

void Lungeing::OnCreate()
{
    SceneSingleton::OnCreate();
    for (auto* event :
         {"StartRunning", "EndRunning", "ExitTunnel", "StartTeamSwap", "TeamSwapCharacterSelected", "OnRevive"})
        QXEventDispatch::RegisterInterest(event, this);
}

bool Lungeing::CanLunge() const
{
    auto runner = RunnerView::Current();
    auto pause = PauseSystem::Instance();
    auto character = CurrentRunner();
    return runner && !runner->IsDead() && !runner->IsFalling() && !runner->IsJumpingToGrapnel() &&
           !(character && character->m_MainTrackMovementController->IsSlamming()) && !(pause && pause->IsPaused());
}

float Lungeing::IncreaseCharge(float amount)
{
    if (m_state != State::Filling) return m_lungeCharge;
    Ref<SpriteInstance> companion;
    auto ability = SpriteInventory::GetEquippedBehaviour<LungeBarFillBehaviour>(companion);
    if (ability) amount *= ability->GetFillMultiplier(*companion);
    bool isLesson = TutorialView::Current().GameplayTutorialInProgress();
    if (isLesson) amount *= TutorialView::Current().GetLungeMultiplier();
    float charge = m_lungeCharge + amount + m_surplus;
    m_surplus = isLesson ? 0 : std::max(charge - ChargeLimit, 0.f);
    return m_lungeCharge = std::min(charge, ChargeLimit);
}
void Lungeing::FillLungeMeter()
{
    m_state = State::Filling;
    m_lungeCharge = ChargeLimit;
}

void Lungeing::DepleteLungeMeter()
{
    m_lungeCharge = 0;
    if (m_state != State::Charged) return;
    m_state = State::Filling;
    m_lungeRequested = false;
}

static void ShowDurationCompanion(bool active)
{
    Ref<SpriteInstance> companion;
    SpriteInventory::GetEquippedBehaviour<LungeDurationBehaviour>(companion);
    if (companion) companion->SetEffectActive(active);
}

void Lungeing::ResetState()
{
    ShowDurationCompanion(false);
    m_lungeCharge = m_surplus = m_lungePausedAt = 0;
    m_state = State::Filling;
    m_lungeRequested = m_instantLungeRequested = m_doFinalLunge = m_doHeadStart = false;
}

// --- each frame ------------------------------------------------------------------------------------------------------

void Lungeing::OnFrame()
{
    // There is no track below him while a swap changes the zone.
    bool isOnTrack = RunnerView::Current() && RunnerView::Current()->CurrentPiece();
    if (m_lungePausedAt != 0 && isOnTrack && !IsForcedStopNeeded()) SetPaused(false);
    if (m_instantLungeRequested) {
        m_instantLungeRequested = false;
        m_state = State::Charged;
        m_lungeCharge = ChargeLimit;
        m_lungeRequested = true;
        m_lungePausedAt = 0;
    }
    if (m_state == State::Filling && m_lungeCharge == ChargeLimit) {
        TellRun("OnLungeFilled");
        m_state = State::Charged;
    } else if (m_state == State::Charged)
        TryToStart();
    else if (m_state == State::Lungeing) {
        Drain();
        TryToEnd();
    }
}

void Lungeing::TryToStart()
{
    if (!m_lungeRequested) {
        m_lungeRequested = SimpleGestureMonitor::Instance().DoubleTapDetected() && CanLunge();
        return;
    }
    if (!CanStartLungeingAndClearRequestIfNeeded()) return;
    if (auto tracks = TracksManager::Instance()) tracks->GetTrack(Track::Type::Main)->HideObjectsWhenLungeing(false);
    TellRun("OnLungeActivated");
    if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(PlayerStats::GenericStat::UsedLunge, 1);
    m_lungeRequested = false;
    m_state = State::Lungeing;
    if (!IsGivenLunge()) ShowDurationCompanion(true);
    if (auto character = CurrentRunner()) character->m_animationController.TriggerEnterLungeing();
    LookAs(CameraStates::Lungeing);
}

void Lungeing::Drain()
{
    auto runner = RunnerView::Current();
    if (m_lungeCharge <= 0 || m_lungePausedAt != 0 || !runner || runner->IsFalling()) return;
    auto character = CurrentRunner();
    float duration = character ? character->LungeDuration() : 5;
    Ref<SpriteInstance> companion;
    auto ability = SpriteInventory::GetEquippedBehaviour<LungeDurationBehaviour>(companion);
    if (ability && !IsGivenLunge()) duration += ability->GetExtraDuration(*companion);
    if (runner->IsDead()) m_lungeCharge = 0;
    m_lungeCharge -= ChargeLimit / duration * Time::Delta();
    if (character && m_lungeCharge <= m_lowChargeRemainingWarningThreshold)
        character->m_animationController.EndingLungeing();
    if (IsForcedStopNeeded()) SetPaused(true);
    m_lungeCharge = std::max(m_lungeCharge, 0.f);
}

void Lungeing::SetPaused(bool paused)
{
    if (paused)
        m_lungeCharge = m_lungePausedAt = std::min(m_lungeCharge + m_extraChargeAwardedWhenPaused, ChargeLimit);
    else
        m_lungePausedAt = 0;
    LookAs(paused ? CameraStates::Following : CameraStates::Lungeing);
}

void Lungeing::TryToEnd()
{
    if (m_lungeCharge == 0 && IsSafeToStopLungeing()) End();
}

void Lungeing::Cancel()
{
    End();
    ResetState();
}

void Lungeing::End()
{
    if (auto tracks = TracksManager::Instance()) tracks->GetTrack(Track::Type::Main)->HideObjectsWhenLungeing(true);
    TellRun("OnLungeEnded");
    if (auto character = CurrentRunner()) {
        character->m_animationController.TriggerExitLungeing();
        character->ClearPlaceablesAfterLunge();
    }
    LookAs(CameraStates::Following);
    ShowDurationCompanion(false);
    m_state = State::Filling;
    m_doHeadStart = m_instantLungeRequested = m_doFinalLunge = false;
}

// --- the track ahead -------------------------------------------------------------------------------------------------

static bool IsTurn(const TrackPiece& piece)
{
    return piece.m_type == TrackPiece::Type::TurnLeft || piece.m_type == TrackPiece::Type::TurnRight;
}

bool Lungeing::IsForcedStopNeeded() const
{
    auto runner = RunnerView::Current();
    auto piece = runner ? runner->CurrentPiece() : nullptr;
    if (!piece) return false;
    if (piece->m_type == TrackPiece::Type::Tunnel) return true;
    return IsTurn(*piece) && runner->CurrentSegmentProgression() >= m_progressOnTurnBeforePausingLunge;
}

// Before a turn or a tunnel, and for a dead runner, the wish is forgotten; on the grapple beam it waits, and until he
// has got up.
bool Lungeing::CanStartLungeingAndClearRequestIfNeeded()
{
    auto runner = RunnerView::Current();
    auto piece = runner ? runner->CurrentPiece() : nullptr;
    if (!piece) return false;
    bool isTooNarrow = IsTurn(*piece) || piece->m_type == TrackPiece::Type::Tunnel;
    auto character = CurrentRunner();
    bool isGettingUp = character && character->m_MainTrackMovementController->IsResurrecting();
    if (!isTooNarrow && (runner->isOnGrapnel() || runner->IsJumpingToGrapnel() || isGettingUp)) return false;
    if (isTooNarrow || runner->IsDead()) m_lungeRequested = false;
    return m_lungeRequested;
}

bool Lungeing::IsSafeToStopLungeing() const
{
    auto runner = RunnerView::Current();
    auto lane = runner ? runner->CurrentLane() : std::nullopt;
    auto track = runner ? runner->CurrentTrack() : nullptr;
    auto segment = runner ? runner->CurrentSegment() : nullptr;
    if (!lane || !track || !segment) return false;
    auto next = track->GetNextSegment(segment);
    auto afterNext = next ? track->GetNextSegment(next) : nullptr;
    auto piece = segment->GetPiece(*lane);
    if (!next || !afterNext || !piece) return false;

    auto isStep = [&](TrackSegment& to, TrackSegment& from) { // a drop to fall down, or a wall
        return to.DiffLevelWithPrevious(from, int(*lane)).value_or(0) != 0;
    };
    auto nextPiece = next->GetPiece(*lane);
    if (!nextPiece || piece->m_type == TrackPiece::Type::Gap || isStep(*next, *segment)) return false;
    float reach = runner->CurrentBaseSpeed() * runner->GetMovementSpeedMultiplier() * m_gracePeriodTime;
    if ((nextPiece->Owner().Position() - runner->CurrentPosition()).SquaredLength() >= reach * reach) return true;
    return nextPiece->m_type != TrackPiece::Type::Gap && !isStep(*afterNext, *next);
}

// --- events ----------------------------------------------------------------------------------------------------------

void Lungeing::Event_ExitTunnel()
{
    if (m_lungePausedAt != 0) SetPaused(false);
}
void Lungeing::Event_StartTeamSwap()
{
    if (auto character = CurrentRunner(); character && IsLungeing())
        character->m_animationController.TriggerExitLungeing();
}
void Lungeing::Event_TeamSwapCharacterSelected()
{
    if (auto character = CurrentRunner(); character && m_lungePausedAt != 0)
        character->m_animationController.TriggerEnterLungeing();
}
void Lungeing::Event_OnRevive()
{
    if (!m_doFinalLunge) return;
    ResetState();
    m_doFinalLunge = m_instantLungeRequested = true;
}

void Lungeing::Event_StartRunning()
{
    m_running = true;
    ResetState();
}
void Lungeing::Event_EndRunning(const Value&, const Value&)
{
    m_running = false;
    ResetState();
}

} // namespace Krell
