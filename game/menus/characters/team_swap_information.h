// TeamSwapInformation: the team's three slots and the selected one, for widgets below it. All copies show the same.
//
// So far only the characters themselves, as others set them.
#pragma once
#include "game/foundation/character_defines.h"

namespace Krell {

class TeamSwapInformation : public Component {
    TYPE(TeamSwapInformation)
public:
    static void UpdateTeam(int slot, CharacterDefines::Type character); // widgets learn of it by "OnCharacterChange"
    static void SelectedSlot(int slot);

    CharacterDefines::Type Slot0_Character() const { return Character(0); }
    CharacterDefines::Type Slot1_Character() const { return Character(1); }
    CharacterDefines::Type Slot2_Character() const { return Character(2); }
    CharacterDefines::Type Selected_Character() const;

private:
    static CharacterDefines::Type Character(int slot);
};

} // namespace Krell
