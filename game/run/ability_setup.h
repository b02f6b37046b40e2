// AbilitySetup: one row in the tables that say which characters have a special ability. Each ability adds its own values.
#pragma once
#include "game/foundation/character_defines.h"
#include "game/foundation/language.h"

namespace Krell {

struct AbilitySetup {
    bool m_enabled = true;
    CharacterDefines::Type m_character = CharacterDefines::Type::None;
    std::string m_abilityNameStringID; // name of a LanguageStringIdentifier, may be empty
    std::string m_abilityName;

    bool GetName(std::string& name) const; // in the current language; empty without a text
    // Again once the language has changed.
    void UpdateString(const QXLanguageStrings& strings, bool tellUnknown);
};

// The first row of a character, or of those that are enabled; -1 without.
template<class Setups> int FindSetup(const Setups& setups, CharacterDefines::Type character, bool onlyEnabled = false)
{
    for (size_t i = 0; i < setups.size(); ++i)
        if (setups[i].m_character == character && (setups[i].m_enabled || !onlyEnabled)) return int(i);
    return -1;
}

RECORD(AbilitySetup, m_enabled, m_character, m_abilityNameStringID)

} // namespace Krell
