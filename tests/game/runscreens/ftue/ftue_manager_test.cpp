// The way through the tutorial: on the content that ships, over restarts, and for profiles from elsewhere.
#include "game/foundation/property_store.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/progression/end_run.h"
#include "game/runscreens/ftue/ftue_manager.h"
#include "game/vaz/server_dispatch.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

using enum TutorialView::Phase;
using LessonPhase = TutorialView::Phase;

constexpr int kLessons = 0x7f00000, kNoServer = int(FTUE_Events) | int(FTUE_TurboCharger);

void WithLessons(EngineOptions& options) { options.settings.erase("lessons"); }
FTUEManager& Tutorial() { return *FTUEManager::Instance(); }
const PlayerState& Profile() { return *PlayerState::Instance(); }
void Complete(LessonPhase phase) { Tutorial().CompletePhase(phase, false); }

TEST(FTUEManagerTest, LeadsFromTheFirstRunToTheSecondCharacterOverRestarts)
{
    TemporaryFolder folder;
    struct Step {
        LessonPhase completes;
        LessonPhase follows;
        int garnetRings;
    };
    const Step steps[] = {{FTUE_Start, FTUE_Inbox_First_Prize, 5},
                          {FTUE_Inbox_First_Prize, FTUE_Character_Purchase, 30},
                          {FTUE_Character_Purchase, FTUE_Run_With_Second_Character, 30}};
    int active = kLessons | int(FTUE_Start), completed = kNoServer, garnetRings = 5;
    auto expect = [&](const char* when) {
        EXPECT_EQ(Profile()->ActiveFTUEPhases, active) << when;
        EXPECT_EQ(Profile()->CompletedFTUEPhases, completed) << when;
        EXPECT_EQ(Profile().GetGarnetRings(), garnetRings) << when;
    };
    for (auto& step : steps) {
        SCOPED_TRACE(int(step.completes));
        GameStart game(folder.Path(), WithLessons);
        game.UntilMenu("landing");
        expect("after the restart");
        Complete(step.follows); // not its turn yet
        expect("out of turn");
        Complete(step.completes);
        active = (active & ~int(step.completes)) | int(step.follows);
        completed |= int(step.completes);
        garnetRings = step.garnetRings;
        expect("completed");
        Complete(step.completes);
        expect("completed twice");
    }
}

TEST(FTUEManagerTest, TheFirstPrizeWaitsUntilItIsClaimedAndComesOnce)
{
    GameStart game;
    game.UntilMenu("landing");
    Complete(FTUE_Start);
    game.loop.Frames(5);
    size_t prizes = Profile()->LocalInboxItems.size();
    EXPECT_GT(prizes, 0u);
    for (; prizes > 0; --prizes) {
        EXPECT_TRUE(Tutorial().IsPhaseActive(FTUE_Inbox_First_Prize));
        InboxManager::Instance()->ClaimPrize(Profile()->LocalInboxItems.front());
        game.loop.Frames(5);
        EXPECT_EQ(Profile()->LocalInboxItems.size(), prizes - 1);
    }
    EXPECT_TRUE(Tutorial().IsPhaseActive(FTUE_Character_Purchase));
    EXPECT_EQ(Profile().GetGarnetRings(), 30);
}

TEST(FTUEManagerTest, OtherPrizesDontHoldUpTheSecondCharacter)
{
    GameStart game;
    game.UntilMenu("landing");
    Complete(FTUE_Start);
    auto& inbox = *InboxManager::Instance();
    inbox.AddItem({}, {}, "SilverBox", 1, AnalyticsReason::DistancePrizeBox);
    inbox.AddItem({}, {}, "GarnetRing", 25, AnalyticsReason::MissionPrizeBox);
    inbox.ClaimPrize(inbox.GetItem(1));
    EXPECT_TRUE(Tutorial().IsPhaseActive(FTUE_Character_Purchase));
    EXPECT_EQ(Profile().GetGarnetRings(), 30);
}

TEST(FTUEManagerTest, TheRingsForTheSecondCharacterComeOnce)
{
    RunStart run;
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        Tutorial().ActivatePhases(int(FTUE_Character_Purchase), writer);
        EXPECT_EQ(Profile().GetGarnetRings(), 30);
        writer.PlayerState().SpendGarnetRings(25);
        Tutorial().ActivatePhases(int(Tutorial_Boss), writer);
    });
    EndRun("Test", "Test");
    QXPropertyStore::Save();
    QXPropertyStore::Load();
    EXPECT_EQ(Profile().GetGarnetRings(), 5) << "a runner costs what is left of them";
    EXPECT_EQ(CharacterUnLocks::GetCharacterCost(CharacterDefines::Type::Korvo), 5);
    EXPECT_EQ(CharacterUnLocks::GetCharacterCost(CharacterDefines::Type::Lira), 60);
    CharacterUnLocks::Instance()->PurchaseCharacter(CharacterDefines::Type::Korvo, true);
    run.loop.Frames(3);
    EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(CharacterDefines::Type::Korvo));
    EXPECT_EQ(Profile().GetGarnetRings(), 0);
}

TEST(FTUEManagerTest, WhoHasASecondCharacterNeedNotBuyAThird)
{
    GameStart game;
    game.UntilMenu("landing");
    CharacterUnLocks::UnLock(CharacterDefines::Type::Korvo, AnalyticsReason::Debug, nullptr);
    WithPlayerStateWriter(
        "Test", [](PlayerStateWriter& writer) { Tutorial().ActivatePhases(int(FTUE_Character_Purchase), writer); });
    EXPECT_TRUE(Tutorial().IsPhaseComplete(FTUE_Character_Purchase));
    EXPECT_TRUE(Tutorial().IsPhaseActive(FTUE_Run_With_Second_Character));
    EXPECT_EQ(Profile().GetGarnetRings(), 5);
}

TEST(FTUEManagerTest, WhatARunCompletesIsStoredAtItsEnd)
{
    RunStart run({CharacterDefines::Type::None, CharacterDefines::Type::Jorrin}, WithLessons);
    EXPECT_TRUE(Tutorial().JumpDisabled);
    int before = Profile()->CompletedFTUEPhases;
    Complete(Tutorial_Grapnel);
    EXPECT_TRUE(Tutorial().IsPhaseComplete(Tutorial_Grapnel));
    EXPECT_FALSE(Tutorial().IsPhaseComplete(LessonPhase(int(Tutorial_Grapnel) | int(FTUE_Events))))
        << "one of each mask";
    EXPECT_TRUE(Tutorial().IsPhaseActive(Tutorial_Grapnel)) << "offline";
    EXPECT_FALSE(Tutorial().ShowGrapnelTutorial());
    *ServerDispatch::s_isOnline = true;
    EXPECT_FALSE(Tutorial().IsPhaseActive(Tutorial_Grapnel));
    EXPECT_EQ(Profile()->CompletedFTUEPhases, before);
    EndRun("Test", "Test");
    EXPECT_EQ(Profile()->CompletedFTUEPhases, before | int(Tutorial_Grapnel));
    EXPECT_FALSE(Tutorial().JumpDisabled);
}

TEST(FTUEManagerTest, ActivatingAPhaseOfflineKeepsThoseThatWaitForTheServer)
{
    GameStart game;
    game.UntilMenu("landing");
    ASSERT_TRUE(Tutorial().GetType().FindField("m_phasesThatRequireServer")->Set(Tutorial(), FTUE_Start));
    EXPECT_FALSE(Tutorial().IsPhaseActive(FTUE_Start));
    NonCriticalPlayerStateWriter writer;
    EXPECT_TRUE(Tutorial().ActivatePhase(writer, FTUE_Sprite_Get_First_Drop));
    EXPECT_FALSE(Tutorial().ActivatePhase(writer, FTUE_Sprite_Get_First_Drop));
    EXPECT_EQ(Profile()->ActiveFTUEPhases, int(FTUE_Start) | int(FTUE_Sprite_Get_First_Drop));
}

TEST(FTUEManagerTest, EachLessonOfTheFirstRunIsTold)
{
    RunStart run({CharacterDefines::Type::None, CharacterDefines::Type::Jorrin}, &WithLessons);
    run.SteerByItself();
    run.loop.Frames(60 * 60);
    for (auto* step : {"lesson_left", "lesson_right", "lesson_jump", "lesson_roll", "lesson_lunge", "mission_0"})
        EXPECT_TRUE(Tutorial().HasTelemetryEventBeenSent(step)) << step;
}

TEST(FTUEManagerTest, AWrongCountInTheSavedGameIsNoReasonToWait)
{
    GameStart game;
    game.UntilMenu("landing");
    QXPropertyList list;
    list.AddProperty("FTUEEventListCount", 2147483647); // looked for one by one they take minutes
    auto begun = std::chrono::steady_clock::now();
    QXEventDispatch::GenerateEvent("OnPropertyStoreLoad", &list);
    EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(10));
}

} // namespace
} // namespace Krell
