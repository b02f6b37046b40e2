#include "game/menus/characters/character_content.h"

namespace Krell {

DESCRIBE(CharacterSpecificContent, Component)
{
    MEMBERS(m_characterContent, m_characterContentLocked)
    PROPERTY(Character, GetCharacter, SetCharacter)
}
DESCRIBE(CharacterSlotSpecificContent, CharacterSpecificContent) { MEMBERS(m_slot) }

void CharacterSpecificContent::SetCharacter(CharacterDefines::Type character)
{
    m_character = character;
    RefreshContent();
}

void CharacterSpecificContent::RefreshContent()
{
    for (size_t i = 0; i < m_characterContent.size(); ++i)
        if (m_characterContent[i]) m_characterContent[i]->SetActive(i == size_t(m_character));
}

void CharacterSpecificContent::Lock(bool locked)
{
    if (m_characterContentLocked) m_characterContentLocked->SetActive(locked);
}

} // namespace Krell
