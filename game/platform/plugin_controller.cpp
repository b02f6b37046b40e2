#include "game/platform/plugin_controller.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/property_store.h"

namespace Krell {

DESCRIBE(QXPluginController, SingletonComponent) {}

static Session<Signal<>> s_quit;

Signal<>& QXPluginController::OnGameApplicationQuit() { return *s_quit; }

void QXPluginController::OnStart()
{
    QXEventDispatch::GenerateEvent("OstrelPlugIns_InitialisedOnBoot");
    ProcessManager::ProcessSystemAction(SystemAction::AppInitialise);
    ProcessManager::ProcessSystemAction(SystemAction::Initialise);
}
void QXPluginController::OnFrame() { ProcessManager::ProcessSystemAction(SystemAction::Update); }

void QXPluginController::OnPause(bool paused)
{
    if (paused) QXPropertyStore::Save();
}

void QXPluginController::OnQuit()
{
    s_quit->Fire();
    ProcessManager::ProcessSystemAction(SystemAction::Shutdown);
    ProcessManager::ProcessSystemAction(SystemAction::AppShutdown);
}

} // namespace Krell
