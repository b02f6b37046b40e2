#include "game/platform/plugin_controller.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

DESCRIBE(QXPluginController, SingletonComponent) {}

static Session<Signal<>> s_quit;

Signal<>& QXPluginController::OnGameApplicationQuit() { return *s_quit; }

void PluginSystem::StartAll()
{
    for (auto* system = s_first; system; system = system->m_next) system->m_start();
}
void PluginSystem::PauseAll(bool paused)
{
    for (auto* system = s_first; system; system = system->m_next) system->m_pause(paused);
}

void QXPluginController::OnStart()
{
    PluginSystem::StartAll();
    QXEventDispatch::GenerateEvent("OstrelPlugIns_InitialisedOnBoot");
    ProcessManager::ProcessSystemAction(SystemAction::AppInitialise);
    ProcessManager::ProcessSystemAction(SystemAction::Initialise);
}
void QXPluginController::OnFrame() { ProcessManager::ProcessSystemAction(SystemAction::Update); }

void QXPluginController::OnPause(bool paused) { PluginSystem::PauseAll(paused); }

void QXPluginController::OnQuit()
{
    s_quit->Fire();
    ProcessManager::ProcessSystemAction(SystemAction::Shutdown);
    ProcessManager::ProcessSystemAction(SystemAction::AppShutdown);
}

} // namespace Krell
