#include "game/profile/companions/sprite_drop_manager.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

DESCRIBE(SpriteDropManager, SingletonComponent) { MEMBERS(Event_PlayerStateCreated) }

void SpriteDropManager::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateCreated", this); }
void SpriteDropManager::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

void SpriteDropManager::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    writer->PlayerState().SetLastSpriteDropRefresh(QXTime::GetCurrentTime());
}

} // namespace Krell
