// What a run tells of missions, and of the friends whose scores are near.
#include "engine/ui/text.h"
#include "game/profile/friends/leaderboard_controller.h"
#include "game/profile/progression/end_run.h"
#include "game/profile/progression/mission_manager.h"
#include "game/run/scoring.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_registry.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

using Page = OverlayPageIdentifier;

struct MissionsInRunTest : testing::Test {
    MissionsInRunTest()
    {
        WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
            writer.PlayerState().SetCompletedFTUEPhases(-1);
            writer.PlayerState().SetFTUEMission(-1);
        });
        MissionManager::Instance()->GetFTUEMission(0)->EndRun();
        MissionManager::Instance()->UpdateIndicies(MissionManager::BothChains);
        run.SteerByItself();
        OverlaySystem::Instance().HidePage(Page::ingame_mission);
        OverlaySystem::Instance().HidePage(Page::ingame_friend_score);
        run.loop.Frames(60);
    }
    static Ref<SceneObject> Part(Page page, std::string_view path)
    {
        auto loaded = GuiPageRegistry::GetGuiPageIfLoaded(int32_t(page));
        return loaded ? loaded->Owner().FindChild(path) : nullptr;
    }
    static bool IsShown(Page page, std::string_view path)
    {
        auto part = Part(page, path);
        return part && part->IsActive();
    }
    static int Banners()
    {
        return IsShown(Page::ingame_mission, "Content/Left") + IsShown(Page::ingame_mission, "Content/Right") +
               2 * IsShown(Page::ingame_mission, "Content/Single");
    }
    double SecondsUntil(const std::function<bool()>& condition)
    {
        double before = Time::Elapsed();
        run.Until(condition);
        return Time::Elapsed() - before;
    }
    RunStart run;
};

TEST_F(MissionsInRunTest, BothMissionsComeOneByOneAndLeaveTogether)
{
    OverlaySystem::Instance().ShowPage(Page::ingame_mission);
    run.Until([] { return Banners() == 1; });
    EXPECT_NEAR(SecondsUntil([] { return Banners() == 2; }), 1, 0.05);
    EXPECT_NEAR(SecondsUntil([] { return Banners() < 2; }), 2.25, 0.05);
    EXPECT_EQ(Banners(), 0);
    EXPECT_NEAR(SecondsUntil([] { return OverlaySystem::Instance().IsOpen(Page::ingame_friend_score); }), 1, 0.1);
}

TEST_F(MissionsInRunTest, TheEndOfTheRunTakesTheBannersAway)
{
    OverlaySystem::Instance().ShowPage(Page::ingame_mission);
    run.Until([] { return Banners() == 2; });
    EndRun("Test", "Completed");
    run.loop.Frames(1);
    EXPECT_EQ(Banners(), 0);
    run.loop.Frames(400);
    EXPECT_FALSE(OverlaySystem::Instance().IsOpen(Page::ingame_friend_score)) << "over the results";
}

TEST_F(MissionsInRunTest, TheComboMakesRoomForTheBanners)
{
    OverlaySystem::Instance().ShowPage(Page::combo);
    OverlaySystem::Instance().ShowPage(Page::ingame_mission);
    run.Until([] { return Banners() == 2; });
    run.loop.Frames(20);
    auto place = [] { return Part(Page::combo, "Content/Combo")->GetRect()->AnchoredPosition().x; };
    EXPECT_LT(place(), -200);
    run.Until([] { return Banners() == 0; });
    OverlaySystem::Instance().ShowPage(Page::combo); // the run may have ended it meanwhile
    run.loop.Frames(20);
    EXPECT_EQ(place(), 0);
}

// The HUD is hidden there. What stayed open would not open in the next run.
TEST_F(MissionsInRunTest, ARunGivenUpInATunnelLeavesNothingOpen)
{
    OverlaySystem::Instance().ShowPage(Page::ingame_mission);
    run.Until([] { return Banners() == 2; });
    OverlaySystem::Instance().HidePage(Page::ingameHUD);
    run.loop.Frames(20);
    EndRun("Test", "Cancelled");
    EXPECT_FALSE(OverlaySystem::Instance().IsOpen(Page::ingame_mission));
}

TEST_F(MissionsInRunTest, ASecondMissionTakesTheInfoBarOver)
{
    auto complete = [](bool chainA) {
        auto mission = MissionManager::Instance()->GetCurrentMission(chainA);
        QXEventDispatch::GenerateEvent("ShowMissionCompleted", mission.Get());
        EXPECT_EQ(Part(Page::ingameHUD, "Content/Achieved/Words")->Get<Text>()->text, mission->Description());
    };
    auto isShown = [] { return Part(Page::ingameHUD, "Content/Achieved")->LocalScale().x > 0.5f; };
    complete(true);
    run.loop.Frames(4 * 60);
    complete(false);
    run.loop.Frames(4 * 60);
    EXPECT_TRUE(isShown());
    EXPECT_NEAR(SecondsUntil([&] { return !isShown(); }), 1.2, 0.2);
}

TEST_F(MissionsInRunTest, WhatOneRunToldIsOldInTheNext)
{
    QXEventDispatch::GenerateEvent("ShowEventCompleted", std::string("Well done"), std::string("Old"));
    run.loop.Frames(30);
    ASSERT_TRUE(IsShown(Page::ingameHUD, "Content/Achieved"));
    EndRun("Test", "Completed");
    ASSERT_TRUE(run.UntilMenu("results"));
    run.StartFreeRun();
    EXPECT_FALSE(IsShown(Page::ingameHUD, "Content/Achieved"));
}

TEST_F(MissionsInRunTest, ShowsTheNextFriendAlsoWhenTheTableChanges)
{
    auto board = LeaderboardController::Instance()->ScoreLeaderboard();
    int64_t now = Scoring::Instance()->GetTotalScore();
    board->UpdateScore(77, now + 600, "Maximilian");
    board->UpdateScore(78, now + 100000, "Maximiliane");
    board->Sort();
    auto name = [] { return Part(Page::ingame_friend_score, "Content/Friend/Name")->Get<Text>()->text; };
    OverlaySystem::Instance().ShowPage(Page::ingame_friend_score);
    run.Until([&] { return name() == "Maximilian"; });
    board->UpdateScore(79, now + 200000, "Zed"); // everybody moves down by one
    board->Sort();
    run.loop.Frames(30);
    int64_t missing = board->GetUserScore(board->GetRanking(77) - 1) - Scoring::Instance()->GetTotalScore();
    EXPECT_NEAR(double(std::stoll(Part(Page::ingame_friend_score, "Content/Friend/Score")->Get<Text>()->text)),
                double(missing), 30);
    Scoring::Instance()->AddSpecificScoreBeforeMultipliers(ScoreCriteria::EnemiesDestroyed, 1, 1000);
    run.Until([&] { return name() != "Maximilian"; });
}

} // namespace
} // namespace Krell
