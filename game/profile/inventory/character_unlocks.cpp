#include "game/profile/inventory/character_unlocks.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

DESCRIBE(CharacterUnLocks, SingletonComponent) { MEMBERS(Event_PlayerStateCreated) }

void CharacterUnLocks::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateCreated", this); }
void CharacterUnLocks::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

bool CharacterUnLocks::GetIsUnlocked(CharacterDefines::Type character) const
{
    auto profile = PlayerState::Instance();
    return profile && character != CharacterDefines::Type::None &&
           profile->Values().CharacterUnlocks >> CharacterDefines::GetCharacterID(character) & 1;
}

void CharacterUnLocks::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    using Type = CharacterDefines::Type;
    const Type team[] = {Type::None, Type::Jorrin, Type::None};
    writer->PlayerState().SetCharacterUnlocks(1);
    writer->PlayerState().SetCharacterSlots(team);
}

} // namespace Krell
