/*
 * Finds the factor for a character's level, which is read from the player's state on each call and
 * not kept, and looks up the ability's texts.
 */
#include "game/profile/characters/score_multiplier.h"
#include "game/profile/characters/ability_texts.h"
#include "game/profile/state/player_state.h"

namespace Krell {

DESCRIBE(ScoreMultiplier, Component)
{
    MEMBERS(m_affectsCharacterType, m_affectsScoreModifier, m_onlyActiveDuringLunge, m_multiplierValues,
            m_abilityNameStringID, m_abilityNameShortStringID, m_abilityMultiplierStringID, m_abilityValuePrefix)
}

int ScoreMultiplier::CurrentLevel() const
{
    auto profile = PlayerState::Instance();
    return profile ? profile->GetCharacterState(m_affectsCharacterType).UpgradableLevel : 0;
}
float ScoreMultiplier::GetMultiplierAtLevel(int level) const
{
    if (m_multiplierValues.empty()) return 1;
    // Levels outside take the nearest value: with 3 values level 5 reads index 2. An empty list
    // must be gone by now, as the upper bound would be -1.
    return m_multiplierValues[size_t(std::clamp(level, 0, GetNumMultipliers() - 1))];
}
void ScoreMultiplier::UpdateStrings(const QXLanguageStrings& strings)
{
    m_abilityName = TextNamed(m_abilityNameStringID, strings, true);
    m_abilityNameShort = TextNamed(m_abilityNameShortStringID, strings, true);
}

} // namespace Krell
