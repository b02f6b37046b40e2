// What a run earns: scores, combos, the lunge, and the multiplier that a video brings.
#include "game/profile/progression/player_stats.h"
#include "game/run/combo.h"
#include "game/run/lungeing.h"
#include "game/run/scoring.h"
#include "game/run/turbo_charger.h"
#include "game/store/ads/advertisement.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

using enum CharacterDefines::Type;

TEST(ScoringTest, QuickSuccessionsMakeACombo)
{
    RunStart run({None, Jorrin});
    auto& scoring = *Scoring::Instance();
    auto& combo = *Combo::Instance();
    std::vector<std::string> told;
    auto start = combo.OnComboStart.Add([&](ScoreCriteria, int score) { told.push_back("start " + std::to_string(score)); });
    auto end = combo.OnComboEnd.Add([&] { told.push_back("end"); });
    auto level = combo.OnComboLevelIncrease.Add([&](int now) { told.push_back("level " + std::to_string(now)); });
    for (int i = 0; i < 6; ++i) {
        if (i > 0) run.loop.Frames(20);
        scoring.AddScore(ScoreCriteria::EnemiesDestroyed, 1);
        EXPECT_EQ(combo.ComboLevel(), i < 4 ? 0 : 1);
    }
    EXPECT_EQ(scoring.GetTotalScoreFromCriteria(ScoreCriteria::EnemiesDestroyed), 600);
    EXPECT_EQ(scoring.GetTotalScoreFromCriteria(ScoreCriteria::Combo), 5 * 20 + 25);
    run.loop.Frames(66);
    scoring.AddScore(ScoreCriteria::EnemiesDestroyed, 1);
    run.loop.Frames(1);
    EXPECT_EQ(combo.ComboCount(), 1);
    EXPECT_EQ(told, (std::vector<std::string>{"start 20", "level 1", "end", "start 20"}));
}

TEST(ScoringTest, WhatMultipliesAScore)
{
    struct Case {
        const char* what;
        LineUp team;
        ScoreCriteria criteria;
        bool doubler;
        int64_t expected; // for ten units
    };
    for (auto& c : {Case{"nobody is good at it", {None, Brund, None}, ScoreCriteria::Hoop, false, 1000},
                    {"doubled", {None, Brund, None}, ScoreCriteria::Hoop, true, 2000},
                    {"the runner's own", {None, Brund, None}, ScoreCriteria::EnemiesDestroyed, false, 1100},
                    {"two of the team", {Graff, Brund, None}, ScoreCriteria::EnemiesDestroyed, false, 1200},
                    {"smashed obstacles", {None, Jorrin, None}, ScoreCriteria::Smash, false, 500}}) {
        SCOPED_TRACE(c.what);
        RunStart run(c.team);
        auto& scoring = *Scoring::Instance();
        if (c.doubler) run.Runner().SetScoreDoublerMode(true);
        auto kept = c.criteria == ScoreCriteria::Smash ? ScoreCriteria::ObstacleDestroyed : c.criteria;
        int64_t before = scoring.GetTotalScoreFromCriteria(kept);
        scoring.AddScore(c.criteria, 10);
        EXPECT_EQ(scoring.GetTotalScoreFromCriteria(kept) - before, c.expected);
    }
}

TEST(ScoringTest, HeldRingsAreBankedByStageAndPaidOnce)
{
    RunStart run({None, Jorrin});
    auto& scoring = *Scoring::Instance();
    auto rings = [] { return PlayerState::Instance()->Values().Rings; };
    int before = rings();
    scoring.AddScore(ScoreCriteria::RingsCollected, 40);
    QXEventDispatch::GenerateEvent("ExitTunnel"); // the second stage
    QXEventDispatch::GenerateEvent("StartBankRings");
    EXPECT_EQ(scoring.CurrentHeldRings(), 0);
    scoring.AddScore(ScoreCriteria::RingsCollected, 7);
    run.Runner().KillPlayer();
    run.Runner().KillPlayer();
    EXPECT_EQ(rings() - before, 87);
    int64_t score = scoring.GetTotalScore();
    scoring.AddScore(ScoreCriteria::EnemiesDestroyed, 5); // too late
    EXPECT_EQ(scoring.GetTotalScore(), score);
    EXPECT_EQ(scoring.BestScore(), score);
    EXPECT_TRUE(scoring.NewBestScore());
}

TEST(ScoringTest, AVideoBringsAMultiplierForAnHour)
{
    GameStart game({}, [](EngineOptions& options) { options.settings["edition"] = "store"; });
    game.UntilMenu("landing");
    auto& charger = *TurboCharger::Instance();
    QXAdvertisement::RewardedVideoAvailable = true;
    for (float prize : {3.f, 2.f, 5.f}) {
        charger.WatchAdForTurboCharge();
        game.loop.Frames(2);
        QXAdvertisement::OnRewardedVideoResult->Fire(true);
        game.loop.Frames(5);
        EXPECT_EQ(charger.GetCurrentTurboChargeAdditionalMultiplier(), prize);
    }
    EXPECT_GT(charger.GetRemainingTurboChargeTime(), TimeSpan::FromMinutes(59));
}

} // namespace
} // namespace Krell
