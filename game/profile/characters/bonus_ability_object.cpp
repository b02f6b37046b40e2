/*
 * Describes the abilities' fields by name and turns the text names they hold into strings of the
 * current language.
 */
#include "game/profile/characters/bonus_ability_object.h"
#include "game/profile/characters/ability_texts.h"

namespace Krell {

DESCRIBE(BonusAbilityObject, Component)
{
    MEMBERS(m_affectsCharacterType, m_unlocked, m_abilityNameStringID, m_abilityNameShortStringID, m_abilityValuePrefix)
}
DESCRIBE(ComboCountMultiplier, BonusAbilityObject)
{
    MEMBERS(m_affectsScoreModifier)
    PRIVATE_MEMBERS(m_multiplier)
}
DESCRIBE(ProtectionAbility, BonusAbilityObject) { PRIVATE_MEMBERS(m_protectsAgainst) }

std::string TextNamed(const std::string& nameOfText, const QXLanguageStrings& strings, bool tellUnknown)
{
    auto text = ValueOf<LanguageStringIdentifier>(nameOfText);
    // A known identifier without a string gives an empty text silently; only an unknown name is
    // logged, and only if tellUnknown is set.
    if (text) return strings.GetString(*text).value_or("");
    if (tellUnknown) Log::Error("Could not parse " + nameOfText + " as Enum: LanguageStringIdentifier");
    return "";
}

void BonusAbilityObject::UpdateStrings(const QXLanguageStrings& strings)
{
    // The texts are stored copies, so they stay in the old language until this runs again.
    m_abilityName = TextNamed(m_abilityNameStringID, strings, true);
    m_abilityNameShort = TextNamed(m_abilityNameShortStringID, strings, true);
}

} // namespace Krell
