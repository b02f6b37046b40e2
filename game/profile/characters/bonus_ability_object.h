// Abilities that a character may have on top of his own: each stands in the scene below the CharacterAbilityLevels, which
// files it by character. Nobody has one, and no rule of the run asks for them.
#pragma once
#include "game/foundation/character_defines.h"
#include "game/foundation/language.h"
#include "game/views/score_criteria.h"

namespace Krell {

class BonusAbilityObject : public Component {
    TYPE(BonusAbilityObject)
public:
    void UpdateStrings(const QXLanguageStrings& strings); // once the language has changed

    CharacterDefines::Type m_affectsCharacterType{};
    bool m_unlocked = false;
    std::string m_abilityNameStringID, m_abilityNameShortStringID; // names of LanguageStringIdentifiers
    std::string m_abilityName, m_abilityNameShort, m_abilityValuePrefix;
};

// Combos count more for one kind of score.
class ComboCountMultiplier : public BonusAbilityObject {
    TYPE(ComboCountMultiplier)
public:
    int Multiplier() const { return m_unlocked ? m_multiplier : 1; }
    ScoreCriteria m_affectsScoreModifier{};

private:
    int m_multiplier = 2;
};

class ProtectionAbility : public BonusAbilityObject {
    TYPE(ProtectionAbility)
public:
    enum class ThreatType { None, Pinchet, Rollik, Spike, Mine, Stingard };
    ThreatType ProtectsAgainst() const { return m_protectsAgainst; }

private:
    ThreatType m_protectsAgainst = ThreatType::None;
};
ENUM(ProtectionAbility::ThreatType, None, Pinchet, Rollik, Spike, Mine, Stingard)

} // namespace Krell
