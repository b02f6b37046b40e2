// What a run has brought, as the player reads it.
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/progression/end_run.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state_manager.h"
#include "game/run/pause_system.h"
#include "game/run/scoring.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_registry.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

int64_t Shown(const char* path)
{
    std::string digits = MenuSystem::Instance().CurrentPage()->Owner().FindChild(path)->Get<Text>()->text;
    std::erase(digits, ',');
    return std::stoll(digits);
}

ptrdiff_t DistancePrizes()
{
    auto& inbox = (*PlayerState::Instance())->LocalInboxItems;
    return std::ranges::count(inbox, AnalyticsReason::DistancePrizeBox, &InboxItem::Reason);
}

TEST(ResultsPageTest, ATapEndsTheCountingAndEverythingAddsUp)
{
    RunStart run;
    int rings = (*PlayerState::Instance())->Rings;
    auto& scoring = *Scoring::Instance();
    for (auto [what, count] : {std::pair{ScoreCriteria::RingsCollected, 37},
                               {ScoreCriteria::EnemiesDestroyed, 2},
                               {ScoreCriteria::SpringHit, 1}})
        scoring.AddScore(what, float(count));
    PlayerStats::Instance()->IncreaseStatBy(PlayerStats::GenericStat::DistanceRun, 1000);
    run.loop.Frames(30);
    PauseSystem::Instance()->RequestPause(true);
    int held = scoring.CurrentHeldRings(); // with those on the way
    ASSERT_TRUE(run.UntilMenu("pause"));
    PauseSystem::Instance()->RequestQuit();
    ASSERT_TRUE(run.UntilMenu("results"));
    EXPECT_EQ(DistancePrizes(), 1) << "the one for the first kilometre doesn't wait for its bar";

    run.loop.Frames(6);
    EXPECT_LT(Shown("Content/Column/Score"), scoring.GetTotalScore());
    MenuSystem::Instance().CurrentPage()->Owner().FindChild("Content")->Get<Button>()->Press();
    run.loop.Frames(20);
    int64_t sum = 0;
    for (auto* row : {"Distance", "Combos", "Smashes", "Rest"})
        sum += Shown(("Content/Column/Panel/" + std::string(row) + "/Value").c_str());
    EXPECT_EQ(sum, scoring.GetTotalScore());
    EXPECT_EQ(Shown("Content/Column/Score"), sum);
    EXPECT_GE(held, 37);
    EXPECT_EQ(Shown("Content/Column/Rings/Banked"), held);
    EXPECT_EQ(Shown("Content/Column/Rings/Purse/Amount"), rings + held);
    EXPECT_EQ(DistancePrizes(), 1);
}

// With a boss a run brings several times as much: no free run would ever be the best one again.
TEST(ResultsPageTest, AnEventsRunLeavesTheBestScoreAlone)
{
    RunStart run;
    auto& scoring = *Scoring::Instance();
    auto bring = [&](int kills) { // whether the run itself cheered
        scoring.AddScore(ScoreCriteria::EnemiesDestroyed, float(kills));
        run.loop.Frames(20);
        auto hud = GuiPageRegistry::GetGuiPageIfLoaded(int32_t(OverlayPageIdentifier::ingameHUD));
        bool isCheered = hud->Owner().FindChild("Content/Best")->LocalScale().x > 0.5f;
        EndRun("Test", "Completed");
        EXPECT_TRUE(run.UntilMenu("results"));
        return isCheered;
    };
    auto showsBest = [] {
        return MenuSystem::Instance().CurrentPage()->Owner().FindChild("Content/Column/Best")->IsActive();
    };
    bring(10);
    int64_t best = scoring.GetTotalScore();

    auto event = std::make_shared<Event>();
    EventsController::Instance()->StartEventRun(*event);
    GameFlow::Instance()->GameStartSelected(RunType::Event, event);
    run.Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
    EXPECT_FALSE(bring(60));
    EXPECT_FALSE(showsBest());
    EXPECT_EQ(scoring.BestScore(), best);
    EXPECT_FALSE(PlayerStateManager::Instance()->PlayerStateDataTransactions().back().HiScore) << "his friends' table";

    run.StartFreeRun();
    EXPECT_TRUE(bring(20));
    EXPECT_TRUE(showsBest());
    EXPECT_TRUE(scoring.NewBestScore());
}

// Killed while it was paused, and run by somebody of an event's own line-up: whoever has come so far has his prize.
TEST(ResultsPageTest, ADistanceIsPaidWhateverBecomesOfItsRun)
{
    using enum CharacterDefines::Type;
    TemporaryFolder folder, killed;
    auto on = [](const TemporaryFolder& place) {
        return [&place](EngineOptions& options) { options.persistent = place.Path(); };
    };
    {
        RunStart run({None, Korvo, None}, on(folder));
        PlayerStats::Instance()->IncreaseStatBy(PlayerStats::GenericStat::DistanceRun, 1100);
        run.loop.engine->Post({HostEvent::Pause});
        run.loop.Frames(1);
        std::filesystem::copy(folder.Path(), killed.Path(), std::filesystem::copy_options::recursive);
    }
    RunStart run({None, Korvo, None}, on(killed));
    SaveTeam({None, Jorrin, None}); // the results show his bar
    EndRun("Test", "Completed");
    EXPECT_EQ(DistancePrizes(), 1) << "it doesn't wait for the results";
    ASSERT_TRUE(run.UntilMenu("results"));
    EXPECT_EQ(DistancePrizes(), 1);
}

TEST(ResultsPageTest, ARunnerWhoChangesHisPlaceEarnsNothingAgain)
{
    using enum CharacterDefines::Type;
    RunStart run({Korvo, Jorrin, None});
    PlayerStats::Instance()->IncreaseStatBy(PlayerStats::GenericStat::DistanceRun, 1000);
    EndRun("Test", "Completed");
    ASSERT_TRUE(run.UntilMenu("results"));
    EXPECT_EQ(DistancePrizes(), 1);
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::characterselect);
    ASSERT_TRUE(run.UntilMenu("characterselect"));
    MenuSystem::Instance().MoveToPreviousPage(); // this saves the team of the page
    SaveTeam({Jorrin, Korvo, None});
    ASSERT_TRUE(run.UntilMenu("results"));
    EXPECT_EQ(DistancePrizes(), 1);
}

} // namespace
} // namespace Krell
