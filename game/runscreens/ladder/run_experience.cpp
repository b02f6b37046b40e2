/*
 * Holds the experience bar from the end of a run until the gain has been shown. The end of the run
 * pauses it, Fly measures the gain and fires m_onFly, and Arrive releases the bar. Closing a page
 * or starting a run also leads to Arrive; m_holds makes sure that each pause is released just
 * once.
 */
#include "game/runscreens/ladder/run_experience.h"
#include "engine/base/format.h"
#include "game/foundation/event_dispatch.h"
#include "game/runscreens/ladder/xp_progress_manager.h"

namespace Krell {

DESCRIBE(RunExperience, Component)
{
    MEMBERS(m_onFly, Fly, Arrive)
    READONLY(Gained, Gained)
    READONLY(IsNewLevel, IsNewLevel)
    PRIVATE_MEMBERS(Event_EndRunning, Event_MenuSystemPageClosing, Event_StartRunning)
}

void RunExperience::OnCreate()
{
    for (auto* event : {"EndRunning", "MenuSystemPageClosing", "StartRunning"}) QXEventDispatch::RegisterInterest(event, this);
}
void RunExperience::OnDestroy() { QXEventDispatch::UnregisterAllInterests(this); }

int RunExperience::Waiting() const
{
    auto progress = XPProgressManager::Instance();
    auto profile = PlayerState::Instance();
    // Earned experience less what the bar shows: 1250 against 1000 leaves 250.
    return progress && profile ? (*profile)->XP - int(progress->ProgressBarCurrentExperience()) : 0;
}

void RunExperience::Event_EndRunning(const Value&, const Value&)
{
    m_gained = 0;
    // A second end of a run before the release sends no second pause.
    if (!std::exchange(m_holds, true)) QXEventDispatch::GenerateEvent("OnPauseXP", true);
}
// Only the results show it.
void RunExperience::Event_MenuSystemPageClosing(GuiPage*) { Arrive(); }

void RunExperience::Fly()
{
    if (!m_holds) return;
    m_gained = std::max(Waiting(), 0);
    // With nothing gained no stars fly that could call Arrive, so the bar is released at once.
    m_gained > 0 ? m_onFly.Fire() : Arrive();
}
void RunExperience::Arrive()
{
    if (std::exchange(m_holds, false)) QXEventDispatch::GenerateEvent("OnPauseXP", false);
}

bool RunExperience::IsNewLevel() const
{
    auto progress = XPProgressManager::Instance();
    return progress && progress->LevelUpPending();
}
std::string RunExperience::Gained() const { return m_gained > 0 ? Format("+{0}", m_gained) : ""; }

} // namespace Krell
