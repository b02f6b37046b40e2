// The missions' page after a run: what was completed is paid once, and the chains go on.
#include "game/foundation/language_string_identifier.h"
#include "game/menus/missions/mission_prize.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/progression/mission_manager.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using namespace Velox::UI::Content;

struct MissionsPageTest : testing::Test {
    MissionsPageTest()
    {
        game.UntilMenu("landing");
        WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
            writer.PlayerState().SetCompletedFTUEPhases(-1);
            writer.PlayerState().SetFTUEMission(-1);
            writer.PlayerState().AddFreeGarnetRings(100);
        });
        Missions().UpdateIndicies(MissionManager::BothChains);
    }
    static MissionManager& Missions() { return *MissionManager::Instance(); }
    static PlayerState& Profile() { return *PlayerState::Instance(); }

    // A run that completes chain A's mission, and the page that follows.
    void CompleteMission()
    {
        Missions().StartMissions();
        auto mission = Missions().GetCurrentMission(true);
        mission->SetComplete(false);
        Missions().Completed(*mission);
        WithPlayerStateWriter("Run", [](PlayerStateWriter& writer) { Missions().EndMissions(writer); });
        ASSERT_TRUE(Missions().PrepareForResults());
        Open();
    }
    void Open()
    {
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::mission_prize);
        game.UntilMenu("mission_prize");
        auto boxes = Page().GetAllBelow<MissionBox>();
        ASSERT_EQ(boxes.size(), 2u);
        a = boxes[0];
        b = boxes[1];
    }
    static SceneObject& Page() { return MenuSystem::Instance().CurrentPage()->Owner(); }
    static bool MayGoOn()
    {
        return Page().Get<MissionPrize>()->CurrentState() == MissionPrize::State::WaitForButtonPress;
    }
    void UntilPrize()
    {
        game.Until([&] { return a->Owner().FindChild("Prize")->IsActive(); });
    }
    size_t Shown() const { return a->Owner().GetAllBelow<InboxPrizeIcon>().size(); }

    GameStart game;
    Ref<MissionBox> a, b;
};

TEST_F(MissionsPageTest, PaysOnceAndShowsTheNextMission)
{
    CompleteMission();
    auto first = a->GetMission();
    EXPECT_TRUE(b->Finished) << "nothing happened to the other one";
    double before = Time::Elapsed();
    UntilPrize();
    EXPECT_NEAR(Time::Elapsed() - before, 2, 0.25) << "time to see that it is complete";
    EXPECT_NE(a->GetMission(), first) << "behind the prize the chain has gone on";
    EXPECT_FALSE(MayGoOn());

    int xp = Profile()->XP;
    a->ClaimInboxPrize();
    int paid = Profile()->XP - xp;
    EXPECT_GT(paid, 0);
    a->ClaimInboxPrize(); // a second tap
    EXPECT_EQ(Profile()->XP, xp + paid);
    EXPECT_TRUE(Profile()->LocalInboxItems.empty());
    before = Time::Elapsed();
    game.Until([&] { return Shown() == 1; });
    EXPECT_NEAR(Time::Elapsed() - before, 1, 0.05);
    game.Until(MayGoOn);
    EXPECT_EQ(Shown(), 0u);
    EXPECT_FALSE(a->IsCompleted());
    EXPECT_EQ(Profile()->ChainAMission, 1);
    EXPECT_FALSE(Missions().IsActive());
}

TEST_F(MissionsPageTest, BehindTheLastLevelExperienceIsPaidInGold)
{
    CompleteMission();
    WithPlayerStateWriter(
        "Test", [](PlayerStateWriter& writer) { writer.PlayerState().SetXP(ProgressLadderManager::GetMaxXP()); });
    UntilPrize();
    int gold = Profile()->Rings;
    a->ClaimInboxPrize();
    EXPECT_GT(Profile()->Rings, gold);
}

TEST_F(MissionsPageTest, WhatIsNotClaimedWaitsInTheInbox)
{
    CompleteMission();
    size_t prizes = Profile()->LocalInboxItems.size();
    EXPECT_GT(prizes, 0u);
    UntilPrize();
    InboxManager::Instance()->ClaimPrize(Profile()->LocalInboxItems.front()); // meanwhile, somewhere else
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing, true);
    game.UntilMenu("landing");
    EXPECT_EQ(Profile()->LocalInboxItems.size(), prizes - 1);
}

// The same mission's prizes of the last time still wait there, and the new ones join them.
TEST_F(MissionsPageTest, ACrowdedInboxHidesNoPrize)
{
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        for (int day = 0; day < 200; ++day)
            InboxManager::Instance()->AddItem(LanguageStringIdentifier::INBOX_DEFAULT_TITLE, "Day " + ToText(day),
                                              "GoldRing", 1, writer, AnalyticsReason::Debug);
    });
    for (int time = 0; time < 2; ++time) {
        WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) { writer.PlayerState().SetChainAMission(0); });
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing, true);
        game.UntilMenu("landing");
        CompleteMission();
    }
    UntilPrize();
    int xp = Profile()->XP;
    a->ClaimInboxPrize();
    EXPECT_GT(Profile()->XP, xp);
    EXPECT_EQ(Profile()->LocalInboxItems.size(), 200u);
}

TEST_F(MissionsPageTest, AMissionCanBeBoughtOff)
{
    Open();
    game.Until(MayGoOn);
    auto skip = b->Owner().FindChild("Button_Skip");
    ASSERT_TRUE(skip->IsActive());
    int garnets = Profile().GetGarnetRings();
    b->OnSkipMission();
    b->OnSkipMission(); // a second tap
    game.UntilDialog("general_information");
    EXPECT_EQ(Profile().GetGarnetRings(), garnets) << "he is asked first";
    game.PressInDialog("Button_okay");
    game.Until([&] { return b->Owner().FindChild("Prize")->IsActive(); });
    EXPECT_EQ(Profile().GetGarnetRings(), garnets - 8);
    EXPECT_EQ(Profile()->ChainBMission, 1);
    EXPECT_EQ(Profile()->ChainAMission, 0);
    b->ClaimInboxPrize();
    EXPECT_TRUE(Profile()->LocalInboxItems.empty());
    game.Until([&] { return skip->IsActive(); });
    EXPECT_EQ(b->GetMission(), Missions().GetCurrentMission(false));
}

// The version before asked for more.
TEST_F(MissionsPageTest, WhatIsDoneAlreadyIsPaidAndNotSold)
{
    constexpr int kMuch = 1'000'000;
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetChainAMissionProgress(kMuch);
        writer.PlayerState().SetChainBMissionProgress(kMuch);
    });
    auto missionA = Missions().GetCurrentMission(true), missionB = Missions().GetCurrentMission(false);
    for (auto& mission : {missionA, missionB}) mission->GetProgressFromPlayerState();
    Open();
    for (auto& box : {a, b}) EXPECT_FALSE(box->Owner().FindChild("Button_Skip")->IsActive());
    for (auto& box : {a, b}) {
        game.Until([&] { return box->Owner().FindChild("Prize")->IsActive(); });
        box->ClaimInboxPrize();
    }
    game.Until(MayGoOn);
    EXPECT_TRUE(Profile()->LocalInboxItems.empty());
    EXPECT_EQ(Profile()->ChainAMission, 1);
    EXPECT_EQ(Profile()->ChainBMission, 1);
    EXPECT_EQ(Profile()->ChainAMissionProgress, 0);
    Open();
    game.Until(MayGoOn);
    EXPECT_EQ(Profile()->ChainAMission, 1) << "once";
}

// With the second chain's box still to come: a beginner has no second mission.
TEST_F(MissionsPageTest, ABeginnersProfileThatArrivesHoldsNobodyHere)
{
    Open();
    Page().Get<MissionPrize>()->ScreenActive();
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) { writer.PlayerState().SetFTUEMission(0); });
    Missions().UpdateIndicies(MissionManager::BothChains);
    game.Until(MayGoOn);
}

// Else a player gets everything without a run.
TEST_F(MissionsPageTest, BuyingMissionsOffCostsMoreThanTheyPay)
{
    int price = 0, prizes = 0;
    for (auto& mission : Objects::FindAll<Mission>(true)) {
        if (mission->IsFTUEMission()) continue;
        price += Vendor::Instance()->GetProduct(mission->m_skipProductID)->CalculateCost(0).amount;
        for (auto& reward : mission->Owner().GetAll<Reward>())
            prizes += reward->ProductID() == "GarnetRing" ? reward->RewardInteger()
                      : reward->ProductID() == "XP"       ? 0
                                                          : 3; // what a box or gold is worth, generously
    }
    EXPECT_GT(price, 2 * prizes);
}

TEST_F(MissionsPageTest, WhatWasClaimedElsewhereIsNoPrizeAgain)
{
    CompleteMission();
    auto inbox = InboxManager::Instance();
    while (inbox->NumItems() > 0) inbox->ClaimPrize(inbox->GetItem(0));
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::inbox);
    game.UntilMenu("inbox");
    Open();
    game.Until([&] {
        EXPECT_FALSE(a->Owner().FindChild("Prize")->IsActive());
        return MayGoOn();
    });
    EXPECT_EQ(a->GetMission(), Missions().GetCurrentMission(true));
    EXPECT_FALSE(a->IsCompleted());
}

TEST_F(MissionsPageTest, TheBarFillsUpOnASlowComputer)
{
    CompleteMission();
    for (bool active : {false, true}) a->Owner().SetActive(active);
    game.loop.Frames(4, 0.29);
    EXPECT_TRUE(a->Owner().FindChild("Done")->IsActive());
}

TEST_F(MissionsPageTest, WithoutTheRingsTheMissionStays)
{
    WithPlayerStateWriter(
        "Test", [](PlayerStateWriter& writer) { writer.PlayerState().SpendGarnetRings(Profile().GetGarnetRings()); });
    Open();
    for (int tries = 0; tries < 2; ++tries) {
        b->OnSkipMission();
        game.UntilDialog("general_information");
        game.PressInDialog("Button_okay");
        ASSERT_TRUE(game.UntilDialog("currency_shortfall"));
        DialogSystem::Instance().CloseCurrentPage();
        game.Until([] { return DialogSystem::Instance().Empty(); });
        game.loop.Frames(5);
    }
    EXPECT_FALSE(b->IsCompleted());
}

} // namespace
} // namespace Krell
