/*
 * Looks an ability's name up by its string ID, with the stored m_abilityName as the fallback when
 * there is no ID or no language is loaded.
 */
#include "game/run/ability_setup.h"
#include "game/profile/characters/ability_texts.h"

namespace Krell {

bool AbilitySetup::GetName(std::string& name) const
{
    auto strings = QXLanguage::Strings();
    name = strings && !m_abilityNameStringID.empty() ? TextNamed(m_abilityNameStringID, *strings, false) : m_abilityName;
    return true;
}

void AbilitySetup::UpdateString(const QXLanguageStrings& strings, bool tellUnknown)
{
    if (!m_abilityNameStringID.empty()) m_abilityName = TextNamed(m_abilityNameStringID, strings, tellUnknown);
}

} // namespace Krell
