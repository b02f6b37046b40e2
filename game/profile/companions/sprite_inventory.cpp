#include "game/profile/companions/sprite_inventory.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

DESCRIBE(SpriteInventory, SingletonComponent) { MEMBERS(m_numInitialUnlockedSlots, Event_PlayerStateCreated) }

void SpriteInventory::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateCreated", this); }
void SpriteInventory::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

void SpriteInventory::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    const int none[] = {-1, -1, -1};
    writer->PlayerState().SetNumUnlockedSpriteInventorySlots(m_numInitialUnlockedSlots);
    writer->PlayerState().SetSpriteInventory({}, none);
}

} // namespace Krell
