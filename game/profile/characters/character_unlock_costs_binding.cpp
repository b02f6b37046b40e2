/*
 * Shows on a character's button the level that unlocks him and greys his picture while he is
 * locked. The text is written on each enable, the picture whenever IsLocked is set.
 */
#include "game/profile/characters/character_unlock_costs_binding.h"
#include "engine/base/format.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/characters/character_information.h"

namespace Krell {

DESCRIBE(CharacterUnlockCostsBinding, Component)
{
    MEMBERS(PurchaseCost, LevelUnlockedAt, PurchaseGroupEnable, m_character, m_unlocksText, m_charImage,
            m_defaultMaterial, m_greyscaleMaterial)
    PROPERTY(PurchaseCostText, GetPurchaseCostText, SetPurchaseCostText)
    PROPERTY(LevelUnlockedAtText, GetLevelUnlockedAtText, SetLevelUnlockedAtText)
    PROPERTY(IsLocked, GetIsLocked, SetIsLocked)
}

void CharacterUnlockCostsBinding::SetIsLocked(bool locked)
{
    m_isLocked = locked;
    // The flag is stored even without an image.
    if (m_charImage) m_charImage->material = locked ? m_greyscaleMaterial : m_defaultMaterial;
}

void CharacterUnlockCostsBinding::CharacterUnlockedAtLevel()
{
    auto record = CharacterDefines::GetCharacterInfo(m_character);
    auto strings = QXLanguage::Strings();
    // If anything is missing, the text stays as it is until the next enable.
    if (!m_unlocksText || !record || !strings) return;
    auto format = strings->GetString(LanguageStringIdentifier::CHARACTER_UNLOCK_REQUIREMENTS).value_or("");
    // Levels are stored from 0: 6 is shown as level 7.
    m_unlocksText->text = Format(format, record->m_unlocksAtLevel + 1);
}

} // namespace Krell
