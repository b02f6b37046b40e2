#include "game/track/tracks_manager.h"
#include "game/foundation/event_dispatch.h"

namespace Velox::Track {

DESCRIBE(TracksManager, SingletonComponent) { PRIVATE_MEMBERS(Event_StartRunning, Event_EndRunning) }

void TracksManager::OnStart()
{
    QXEventDispatch::RegisterInterest("StartRunning", this, QXEventDispatch::Priority::Highest);
    QXEventDispatch::RegisterInterest("EndRunning", this, QXEventDispatch::Priority::Highest);
}
void TracksManager::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

} // namespace Velox::Track
