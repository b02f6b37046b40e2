#include "game/menus/characters/sprite_slots.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

DESCRIBE(SpriteSlots, SingletonComponent) { MEMBERS(m_initialSlot, Event_PlayerStateCreated) }

void SpriteSlots::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateCreated", this); }

void SpriteSlots::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    writer->PlayerState().SetSpriteSlotUnlocked(m_initialSlot, true);
}

} // namespace Krell
