// ScoreMultiplier: what one character's ability adds to one kind of score, by his level.
#pragma once
#include "game/foundation/character_defines.h"
#include "game/foundation/language.h"
#include "game/views/score_criteria.h"

namespace Krell {

class ScoreMultiplier : public Component {
    TYPE(ScoreMultiplier)
public:
    CharacterDefines::Type m_affectsCharacterType{};
    ScoreCriteria m_affectsScoreModifier{};
    bool m_onlyActiveDuringLunge = false;
    // Names of LanguageStringIdentifiers, and what they say.
    std::string m_abilityNameStringID, m_abilityNameShortStringID, m_abilityMultiplierStringID;
    std::string m_abilityName, m_abilityNameShort, m_abilityValuePrefix;

    int CurrentLevel() const; // from 0, of the character
    float GetMultiplier() const { return GetMultiplierAtLevel(CurrentLevel()); }
    float GetNextMultiplier() const { return GetMultiplierAtLevel(CurrentLevel() + 1); }
    float GetMultiplierAtLevel(int level) const; // the last value for all levels beyond
    int GetNumMultipliers() const { return int(m_multiplierValues.size()); }
    void UpdateStrings(const QXLanguageStrings& strings);

private:
    std::vector<float> m_multiplierValues{1};
};

} // namespace Krell
