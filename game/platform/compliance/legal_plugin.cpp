#include "game/platform/compliance/legal_plugin.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

DESCRIBE(LungeLegalPlugin, SingletonComponent) {}

void LungeLegalPlugin::RequestComplianceManagerAccess() { StartRoutine(Grant()); }
Routine LungeLegalPlugin::Grant()
{
    co_await NextFrame();
    QXEventDispatch::GenerateEvent("LegalAccessGranted");
}

} // namespace Krell
