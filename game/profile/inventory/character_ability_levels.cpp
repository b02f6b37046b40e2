#include "game/profile/inventory/character_ability_levels.h"
#include "game/profile/state/player_state.h"
#include "game/views/run_view.h"

namespace Krell {

DESCRIBE(ScoreMultiplier, Component)
{
    MEMBERS(m_affectsCharacterType, m_affectsScoreModifier, m_onlyActiveDuringLunge, m_multiplierValues)
}
DESCRIBE(CharacterAbilityLevels, SingletonComponent) {}

int ScoreMultiplier::CurrentLevel() const
{
    auto profile = PlayerState::Instance();
    return profile ? profile->GetCharacterState(m_affectsCharacterType).UpgradableLevel : 0;
}
float ScoreMultiplier::GetMultiplierAtLevel(int level) const
{
    if (m_multiplierValues.empty()) return 1;
    return m_multiplierValues[size_t(std::clamp(level, 0, GetNumMultipliers() - 1))];
}

void CharacterAbilityLevels::OnStart() { m_scoreMultipliers = Owner().GetAllBelow<ScoreMultiplier>(); }

int CharacterAbilityLevels::GetUpgradableLevel(CharacterDefines::Type character) const
{
    auto profile = PlayerState::Instance();
    return profile && character != CharacterDefines::Type::None ? profile->GetCharacterState(character).UpgradableLevel
                                                                : 0;
}

bool CharacterAbilityLevels::ThisCriteriaAffectsScore(CharacterDefines::Type character, ScoreCriteria criteria) const
{
    return std::ranges::any_of(m_scoreMultipliers, [&](auto& ability) {
        return ability && ability->m_affectsCharacterType == character && ability->m_affectsScoreModifier == criteria;
    });
}

float CharacterAbilityLevels::GetUpgradableMultiplier(CharacterDefines::Type character, ScoreCriteria criteria) const
{
    float sum = 0;
    if (character == CharacterDefines::Type::None) return 1;
    for (auto& ability : m_scoreMultipliers) {
        if (!ability || ability->m_affectsCharacterType != character || ability->m_affectsScoreModifier != criteria)
            continue;
        if (!ability->m_onlyActiveDuringLunge || RunView::Current().IsLungeing()) sum += ability->GetMultiplier();
    }
    return sum == 0 ? 1 : sum;
}

} // namespace Krell
