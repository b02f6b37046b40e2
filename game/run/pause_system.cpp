#include "game/run/pause_system.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/time_scaler.h"
#include "game/foundation/waiting.h"
#include "game/profile/progression/end_run.h"
#include "game/run/game_flow.h"
#include "game/run/presentation/common_audio.h"
#include "game/track/run_events.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Krell {

DESCRIBE(PauseSystem, SingletonComponent)
{
    MEMBERS(m_unpauseDuration, RequestPause, RequestUnpause, RequestQuit)
    PRIVATE_MEMBERS(Event_StartRunning, Event_EndRunning)
    READONLY(IsPaused, IsPaused)
    READONLY(IsUnpausing, IsUnpausing)
    READONLY(ShowQuitButton, ShowQuitButton)
}

void PauseSystem::OnCreate()
{
    SceneSingleton::OnCreate();
    QXEventDispatch::RegisterInterest("StartRunning", this, QXEventDispatch::Priority::Highest);
    QXEventDispatch::RegisterInterest("EndRunning", this, QXEventDispatch::Priority::Lowest);
}

static bool IsRunInProgress() { return FlowView::Current().IsRunInProgress(); }
// The runner lies on the track and the player is asked whether he goes on.
static bool IsReviveOffered() { return DialogSystem::Instance().IsPageOpen(DialogPageIdentifier::revive); }

void PauseSystem::RequestPause(bool showQuitOption)
{
    if (!IsRunInProgress() || IsReviveOffered() || (m_isPaused && !m_isUnpausing)) return;
    StopCountdown();
    m_isPaused = true;
    m_showQuitButton = showQuitOption;
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::pause);
    TellRun("OnGamePause");
    TimeScaler::SetPause(0);
}

// --- back into play --------------------------------------------------------------------------------------------------

void PauseSystem::RequestUnpause()
{
    if (m_isPaused && !m_isUnpausing) StartCountdown();
}
void PauseSystem::ForceUnpauseCountdown()
{
    StopCountdown();
    TimeScaler::SetPause(0);
    StartCountdown();
}

void PauseSystem::StartCountdown() { m_unpausing = StartRoutine(CountDown()); }
void PauseSystem::StopCountdown()
{
    if (!m_unpausing) return;
    Routines::Stop(m_unpausing);
    m_isUnpausing = false;
    OverlaySystem::Instance().HidePage(OverlayPageIdentifier::ingame_countdown);
}

// A message may still be open, of a pack that was bought to pay for the revive: nobody runs on behind it.
static Routine UntilTrackIsSeen()
{
    auto isSeen = [] { return DialogSystem::Instance().Empty() || IsReviveOffered(); };
    Waiting waiting("the player to close what hides the track", Waiting::For::Player);
    co_await Until(isSeen);
}

Routine PauseSystem::CountDown()
{
    m_isUnpausing = true;
    if (!MenuSystem::Instance().Empty()) MenuSystem::Instance().CloseAllPages();
    co_await UntilTrackIsSeen();
    Waiting waiting("the countdown back into play");
    OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::ingame_countdown);
    CommonAudio::Play(CommonAudio::AudioType::Countdown);
    co_await RealSeconds(m_unpauseDuration);
    OverlaySystem::Instance().HidePage(OverlayPageIdentifier::ingame_countdown);
    if (m_isPaused) CommonAudio::Play(CommonAudio::AudioType::Resume); // a revive has its own sound
    TimeScaler::SetPause(1);
    m_isPaused = m_isUnpausing = false;
    TellRun("OnGameUnpause");
}

// --- the player looks elsewhere --------------------------------------------------------------------------------------

void PauseSystem::OnPause(bool paused)
{
    if (paused) return PauseForAbsence();
    if (!m_isUnpausing) return;
    StopCountdown(); // it went on while nobody looked, where a page was just closing
    StartCountdown();
}
void PauseSystem::OnFocus(bool focused)
{
    m_isUnwatched = !focused;
    if (!focused) PauseForAbsence();
}
// He may have looked away before the run began. And a page that is asked for again while it still closes doesn't come.
void PauseSystem::OnFrame()
{
    if (m_isUnwatched && !m_isPaused) PauseForAbsence();
    if (m_isPaused && !m_isUnpausing && IsRunInProgress() && MenuSystem::Instance().Empty())
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::pause);
}
void PauseSystem::PauseForAbsence()
{
    if (IsRunInProgress() && MenuSystem::Instance().Empty() && DialogSystem::Instance().Empty()) RequestPause(false);
}

// --- the end ---------------------------------------------------------------------------------------------------------

void PauseSystem::RequestQuit()
{
    if (m_isUnpausing || !IsRunInProgress()) return;
    EndRun("Quit Run", "Cancelled");
    EndPause();
}
void PauseSystem::EndPause()
{
    if (std::exchange(m_isPaused, false)) TellRun("OnGameUnpause");
}

void PauseSystem::Event_EndRunning(const Value&, const Value&)
{
    StopCountdown();
    MenuSystem::Instance().ForgetPage(int32_t(MenuPageIdentifier::pause)); // it could do nothing any more
    m_restoring = StartRoutine(RestoreTime());
}
// Nothing moves while the run makes way for its results.
Routine PauseSystem::RestoreTime()
{
    co_await NextFrame();
    EndPause(); // it may have ended by other ways than the pause page
    co_await RealSeconds(0.5);
    TimeScaler::SetPause(1);
}

void PauseSystem::Event_StartRunning()
{
    Routines::Stop(m_restoring);
    m_isPaused = false;
    TimeScaler::SetPause(1);
}

} // namespace Krell
