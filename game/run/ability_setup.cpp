#include "game/run/ability_setup.h"
#include "engine/log/log.h"

namespace Krell {

std::string AbilitySetup::Resolve(const std::string& nameOfText, const QXLanguageStrings& strings, bool tellUnknown)
{
    auto text = ValueOf<LanguageStringIdentifier>(nameOfText);
    if (text) return strings.GetString(*text).value_or("");
    if (tellUnknown) Log::Error("Could not parse " + nameOfText + " as Enum: LanguageStringIdentifier");
    return "";
}

bool AbilitySetup::GetName(std::string& name) const
{
    auto strings = QXLanguage::Strings();
    name = strings && !m_abilityNameStringID.empty() ? Resolve(m_abilityNameStringID, *strings, false) : m_abilityName;
    return true;
}

void AbilitySetup::UpdateString(const QXLanguageStrings& strings, bool tellUnknown)
{
    if (!m_abilityNameStringID.empty()) m_abilityName = Resolve(m_abilityNameStringID, strings, tellUnknown);
}

} // namespace Krell
