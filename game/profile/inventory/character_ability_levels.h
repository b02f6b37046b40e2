// CharacterAbilityLevels: what the runners' abilities are worth at the level that the player has brought them to.
// ScoreMultiplier: one such ability, for one kind of score. They stand on the same object or below.
//
// So far what the score asks; levels can't be bought yet.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/character_defines.h"
#include "game/views/score_criteria.h"

namespace Krell {

class ScoreMultiplier : public Component {
    TYPE(ScoreMultiplier)
public:
    CharacterDefines::Type m_affectsCharacterType{};
    ScoreCriteria m_affectsScoreModifier{};
    bool m_onlyActiveDuringLunge = false;

    int CurrentLevel() const; // from 0, of the character
    float GetMultiplier() const { return GetMultiplierAtLevel(CurrentLevel()); }
    float GetNextMultiplier() const { return GetMultiplierAtLevel(CurrentLevel() + 1); }
    float GetMultiplierAtLevel(int level) const; // the last value for all levels beyond
    int GetNumMultipliers() const { return int(m_multiplierValues.size()); }

private:
    std::vector<float> m_multiplierValues{1};
};

class CharacterAbilityLevels : public SceneSingleton<CharacterAbilityLevels> {
    TYPE(CharacterAbilityLevels)
public:
    int GetUpgradableLevel(CharacterDefines::Type character) const;
    bool ThisCriteriaAffectsScore(CharacterDefines::Type character, ScoreCriteria criteria) const;
    float GetUpgradableMultiplier(CharacterDefines::Type character,
                                  ScoreCriteria criteria) const; // 1 without an ability

    void OnStart() override;

private:
    std::vector<Ref<ScoreMultiplier>> m_scoreMultipliers;
};

} // namespace Krell
