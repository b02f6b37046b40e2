#include "game/profile/progression/character_ability_levels.h"
#include "engine/log/log.h"
#include "game/foundation/language.h"
#include "game/profile/state/player_state.h"
#include "game/views/run_view.h"

namespace Krell {

DESCRIBE(ScoreMultiplier, Component)
{
    MEMBERS(m_affectsCharacterType, m_affectsScoreModifier, m_multiplierValues, m_onlyActiveDuringLunge,
            m_abilityNameStringID, m_abilityNameShortStringID, m_abilityMultiplierStringID, m_abilityValuePrefix)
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

void ScoreMultiplier::UpdateStrings(const QXLanguageStrings& strings)
{
    auto resolve = [&](const std::string& name, std::string& text) {
        if (name.empty()) return;
        if (auto id = ValueOf<LanguageStringIdentifier>(name))
            text = strings.GetString(*id).value_or("");
        else
            Log::Error("Could not parse " + name + " as Enum: LanguageStringIdentifier");
    };
    resolve(m_abilityNameStringID, m_abilityName);
    resolve(m_abilityNameShortStringID, m_abilityNameShort);
}

void CharacterAbilityLevels::OnStart()
{
    auto strings = QXLanguage::Strings();
    for (auto& ability : Owner().GetAllBelow<ScoreMultiplier>(true)) {
        m_scoreMultipliers.push_back(ability);
        if (strings) ability->UpdateStrings(*strings);
    }
}

float CharacterAbilityLevels::GetUpgradableMultiplier(CharacterDefines::Type type, ScoreCriteria criteria) const
{
    float sum = 0;
    for (auto& ability : m_scoreMultipliers) {
        if (ability->m_affectsCharacterType != type || ability->m_affectsScoreModifier != criteria) continue;
        if (!ability->m_onlyActiveDuringLunge || RunView::Current().IsLungeing()) sum += ability->GetMultiplier();
    }
    return type == CharacterDefines::Type::None || sum == 0 ? 1 : sum;
}

} // namespace Krell
