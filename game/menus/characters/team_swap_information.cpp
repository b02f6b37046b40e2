#include "game/menus/characters/team_swap_information.h"
#include "engine/app/session.h"
#include "game/runner/team/character_loader.h"

namespace Krell {

DESCRIBE(TeamSwapInformation, Component)
{
    READONLY(Slot0_Character, Slot0_Character)
    READONLY(Slot1_Character, Slot1_Character)
    READONLY(Slot2_Character, Slot2_Character)
    READONLY(Selected_Character, Selected_Character)
}

static const bool s_provided = [] {
    CharacterLoader::SetDisplay(&TeamSwapInformation::UpdateTeam);
    return true;
}();

static Session<std::array<CharacterDefines::Type, 3>> s_chars;
static Session<int> s_selectedSlot;

void TeamSwapInformation::UpdateTeam(int slot, CharacterDefines::Type character)
{
    s_chars->at(size_t(slot)) = character;
}
void TeamSwapInformation::SelectedSlot(int slot) { s_selectedSlot = slot; }
CharacterDefines::Type TeamSwapInformation::Character(int slot) { return s_chars->at(size_t(slot)); }
CharacterDefines::Type TeamSwapInformation::Selected_Character() const { return Character(*s_selectedSlot); }

} // namespace Krell
