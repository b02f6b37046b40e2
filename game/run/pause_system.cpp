#include "game/run/pause_system.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/time_scaler.h"
#include "game/run/run_state.h"
#include "game/ui/page_systems.h"

namespace Krell {

DESCRIBE(PauseSystem, SingletonComponent)
{
    MEMBERS(RequestPause, RequestUnpause, Event_StartRunning, Event_EndRunning)
    READONLY(CanQuit, CanQuit)
}

void PauseSystem::OnStart()
{
    QXEventDispatch::RegisterInterest("StartRunning", this);
    QXEventDispatch::RegisterInterest("EndRunning", this, QXEventDispatch::Priority::Lowest);
}
void PauseSystem::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}
void PauseSystem::Event_StartRunning() { SetPaused(false); }
void PauseSystem::Event_EndRunning(const Value&, const Value&) { SetPaused(false); }

void PauseSystem::SetPaused(bool paused)
{
    if (m_paused == paused) return;
    m_paused = paused;
    TimeScaler::SetPause(paused ? 0.f : 1.f);
    QXEventDispatch::GenerateEvent(paused ? "OnGamePause" : "OnGameUnpause");
}

void PauseSystem::RequestPause(bool canQuit)
{
    if (m_paused || !RunState::IsRunning()) return;
    m_canQuit = canQuit;
    SetPaused(true);
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::pause);
}
void PauseSystem::RequestUnpause()
{
    if (!m_paused) return;
    MenuSystem::Instance().CloseAllPages();
    SetPaused(false);
}

} // namespace Krell
