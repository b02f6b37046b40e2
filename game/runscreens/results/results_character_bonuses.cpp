#include "game/runscreens/results/results_character_bonuses.h"
#include "game/foundation/text_of.h"
#include "game/profile/characters/character_ability_levels.h"
#include "game/profile/characters/character_information.h"
#include "game/runner/team/team.h"

namespace Krell {

#define SLOT(n)                                                                                                        \
    READONLY(Slot##n##_Active, Active<n>)                                                                              \
    READONLY(Slot##n##_ScoreBonus, ScoreBonus<n>)                                                                      \
    READONLY(Slot##n##_ScoreBonusAsPercentageString, Percentage<n>)                                                    \
    READONLY(Slot##n##_GradientStart, GradientStart<n>)                                                                \
    READONLY(Slot##n##_GradientEnd, GradientEnd<n>)
DESCRIBE(ResultsCharacterBonuses, Component)
{
    MEMBERS(m_criteriaLane, GatherInfoForBlocks)
    READONLY(OnlyOneCharacter, OnlyOneCharacter)
    SLOT(0)
    SLOT(1)
    SLOT(2)
}
#undef SLOT

void ResultsCharacterBonuses::GatherInfoForBlocks()
{
    m_numCharsThisLane = 0;
    auto team = Team::Instance();
    auto abilities = CharacterAbilityLevels::Instance();
    auto looks = Velox::Player::CharacterInformationController::Instance();
    for (int slot = 0; slot < int(m_infoBlocks.size()); ++slot) {
        auto& block = m_infoBlocks[size_t(slot)];
        block.m_active = false;
        block.m_scoreBonus = 0;
        auto character = team ? team->GetCharacterType(slot) : CharacterDefines::Type::None;
        if (character == CharacterDefines::Type::None || !abilities ||
            !abilities->ThisCriteriaAffectsScore(character, m_criteriaLane))
            continue;
        float bonus = abilities->GetUpgradableMultiplier(character, m_criteriaLane);
        if (bonus == 0) continue;
        ++m_numCharsThisLane;
        block.m_active = true;
        block.m_scoreBonus = bonus;
        auto look = looks ? looks->GetTeamSwapCharacterInformation(character) : nullptr;
        if (!look) continue;
        block.m_gradientStart = look->m_gradientStart;
        block.m_gradientEnd = look->m_gradientEnd;
    }
}

std::string ResultsCharacterBonuses::PercentageOf(const BonusBlockInfo& block)
{
    return BonusText(block.m_scoreBonus);
}

} // namespace Krell
