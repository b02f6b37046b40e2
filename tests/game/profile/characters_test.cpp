// What runners learn for gold, and what opens with the player's level, on the content that ships.
#include "game/foundation/language_string_identifier.h"
#include "game/profile/characters/character_ability_levels.h"
#include "game/profile/inventory/prize_box_manager.h"
#include "game/profile/progression/feature_unlock_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/store/vendor.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using enum CharacterDefines::Type;
const ProfileValues& Profile() { return PlayerState::Instance()->Values(); }

TEST(CharactersTest, AbilitiesGrowLevelByLevelAndEvolvingBringsExperience)
{
    GameStart game;
    game.UntilMenu("landing");
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) { writer.PlayerState().AddRings(1'000'000); });
    auto& abilities = *CharacterAbilityLevels::Instance();
    auto& ladder = *ProgressLadderManager::Instance();
    int last = abilities.GetNumUpgradeLevels(Jorrin) - 1;
    ASSERT_EQ(last, 14);
    std::map<int, int> experience = {{4, ladder.CharacterFirstEvolveXP()},
                                     {9, ladder.CharacterSecondEvolveXP()},
                                     {last, ladder.CharacterFinalEvolveXP()}};
    for (int level = 1; level <= last + 1; ++level) {
        SCOPED_TRACE(level);
        int gold = Profile().Rings, xp = Profile().XP, cost = abilities.CalcNextAbilityLevelCost(Jorrin);
        float before = abilities.GetUpgradableMultiplier(Jorrin, ScoreCriteria::DistanceCovered);
        abilities.UpgradeAbility(Jorrin, Jorrin, nullptr);
        game.loop.Frames(5);
        DialogSystem::Instance().CloseAllPages();
        bool grows = level <= last;
        EXPECT_EQ(abilities.GetUpgradableLevel(Jorrin), std::min(level, last));
        EXPECT_EQ(gold - Profile().Rings, grows ? cost : 0);
        EXPECT_EQ(Profile().XP - xp, experience[level]);
        EXPECT_EQ(abilities.GetUpgradableMultiplier(Jorrin, ScoreCriteria::DistanceCovered) > before, grows);
    }
    EXPECT_EQ(PlayerStats::Instance()->GetStat(PlayerStat::CharactersFullyUpgraded_TotalProfile), 1);
    EXPECT_EQ(abilities.GetUpgradableLevel(Korvo), 0);
}

TEST(CharactersTest, BoxesHoldCompanionsFromTheLevelThatOpensThem)
{
    GameStart game;
    game.UntilMenu("landing");
    auto& features = *FeatureUnlockManager::Instance();
    int opens = features.FeatureUnlockedLevel(LanguageStringIdentifier::FEATURE_UNLOCK_SPRITES);
    EXPECT_EQ(opens, features.GetFeatureUnlockLevelByName("Sprites"));
    EXPECT_EQ(features.GetFeatureUnlockLevelByName("Events"), -1) << "not in this edition";
    ASSERT_GT(opens, 0);
    for (int level : {opens - 1, opens}) {
        WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
            writer.PlayerState().SetXP(ProgressLadderManager::GetXpForLevel(level - 1));
            PrizeBoxManager::Instance()->AwardPrizeBox("SpriteBox", AnalyticsReason::Debug, writer, 30, false);
        });
        EXPECT_EQ(PlayerState::Instance()->GetXPLevel(), level);
        EXPECT_EQ(Profile().SpriteInventoryState.empty(), level < opens);
    }
}

} // namespace
} // namespace Krell
