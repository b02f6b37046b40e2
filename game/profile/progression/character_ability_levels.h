// CharacterAbilityLevels: what a character's upgrades do for a run.
//
// So far only how they multiply scores.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/character_defines.h"
#include "game/foundation/language.h"
#include "game/views/score_criteria.h"

namespace Krell {

// One character scores more for one thing, by his level. Stands below the CharacterAbilityLevels.
class ScoreMultiplier : public Component {
    TYPE(ScoreMultiplier)
public:
    int CurrentLevel() const; // of the character, in the profile
    float GetMultiplier() const { return GetMultiplierAtLevel(CurrentLevel()); }
    float GetNextMultiplier() const { return GetMultiplierAtLevel(CurrentLevel() + 1); }
    float GetMultiplierAtLevel(int level) const; // the last one counts for all above
    int GetNumMultipliers() const { return int(m_multiplierValues.size()); }
    void UpdateStrings(const QXLanguageStrings& strings);

    CharacterDefines::Type m_affectsCharacterType{};
    ScoreCriteria m_affectsScoreModifier{};
    bool m_onlyActiveDuringLunge = false;
    std::string m_abilityName, m_abilityNameShort; // in the player's language
    std::string m_abilityNameStringID, m_abilityNameShortStringID, m_abilityMultiplierStringID, m_abilityValuePrefix;

private:
    std::vector<float> m_multiplierValues{1};
};

class CharacterAbilityLevels : public SceneSingleton<CharacterAbilityLevels> {
    TYPE(CharacterAbilityLevels)
public:
    // The sum of all that the character has for it; 1 when there is none.
    float GetUpgradableMultiplier(CharacterDefines::Type type, ScoreCriteria criteria) const;
    void OnStart() override;

private:
    std::vector<Ref<ScoreMultiplier>> m_scoreMultipliers;
};

} // namespace Krell
