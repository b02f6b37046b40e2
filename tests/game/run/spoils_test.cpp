// What a run brings home: in one piece, whatever happens to the game afterwards.
#include "game/profile/progression/mission_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state_manager.h"
#include "game/run/scoring.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

using Pairs = std::map<std::string, std::string, std::less<>>;

// All that the profile holds, but for the seconds that pass by themselves.
Pairs Holdings()
{
    Pairs pairs;
    for (auto& [key, value] : PlayerStateManager::Instance()->CurrentDictionary().getDictionary())
        if (key.find("TimeGameOpen") == key.npos) pairs[key] = value;
    return pairs;
}

TEST(SpoilsTest, ARunComesHomeInOneTransactionThatAKillCantSplit)
{
    TemporaryFolder folder, killed;
    Pairs left;
    {
        RunStart run({CharacterDefines::Type::Korvo, CharacterDefines::Type::Jorrin}, [&](EngineOptions& options) {
            options.persistent = folder.Path();
        });
        run.SteerByItself();
        auto counted = [](PlayerStat stat) { return PlayerStats::Instance()->GetStat(stat); };
        ASSERT_TRUE(run.Until([&] { return Scoring::Instance()->CurrentHeldRings() > 20; }, 120));
        auto before = PlayerStateManager::Instance()->PlayerStateDataTransactions().size();
        auto& profile = *PlayerState::Instance();
        int gold = profile->Rings;
        run.Runner().KillPlayer();
        ASSERT_TRUE(run.UntilMenu("results"));

        auto pending = PlayerStateManager::Instance()->PlayerStateDataTransactions();
        ASSERT_EQ(pending.size(), before + 1);
        EXPECT_EQ(pending.back().GoldRingsDelta, counted(PlayerStat::RingsBanked_Run));
        EXPECT_EQ(profile->Rings - gold, counted(PlayerStat::RingsBanked_Run));
        EXPECT_GT(profile->Rings, gold + 20);
        EXPECT_EQ(pending.back().HiScore->Score, Scoring::Instance()->GetTotalScore());
        EXPECT_EQ(profile->BestScore, Scoring::Instance()->GetTotalScore());
        EXPECT_EQ(profile->Stats.at("DistanceRun_TotalProfile"), counted(PlayerStat::DistanceRun_Run));
        EXPECT_EQ(profile->Stats.at("Jorrin_DistanceRun_TotalProfile"), counted(PlayerStat::DistanceRun_Run));
        left = Holdings();
        // What a kill leaves on the disk: nobody says good-bye.
        std::filesystem::copy(folder.Path(), killed.Path(), std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
    }
    GameStart again(killed.Path());
    again.UntilMenu("landing");
    for (auto& [key, value] : Holdings()) EXPECT_EQ(left[key], value) << key;
    EXPECT_EQ(Holdings().size(), left.size());
}

} // namespace
} // namespace Krell
