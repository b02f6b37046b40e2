#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/ui/event_system.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/foundation/text_of.h"
#include "game/profile/progression/end_run.h"
#include "game/profile/progression/mission_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/pause_system.h"
#include "game/run/scoring.h"
#include "game/runscreens/pause/pause_button.h"
#include "game/runscreens/revive_dialog.h"
#include "game/store/ads/advertisement.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

// Nobody steers: he falls over whatever comes first.
struct Fall : RunStart {
    explicit Fall(const char* edition = "kids")
        : RunStart({CharacterDefines::Type::None, CharacterDefines::Type::Jorrin},
                   [=](EngineOptions& options) { options.settings["edition"] = edition; })
    {
        WithPlayerStateWriter("test", [](PlayerStateWriter& writer) { writer.PlayerState().AddFreeGarnetRings(4995); });
    }
    SceneObject* Dialog()
    {
        auto isThere = [] {
            auto page = DialogSystem::Instance().CurrentPage();
            return page && page->Identifier() == "revive" && page->IsShowing();
        };
        return Until(isThere, 60) ? &DialogSystem::Instance().CurrentPage()->Owner() : nullptr;
    }
};

TEST(ReviveDialogTest, EachRevivePaysItsPriceOnceAndTheLastFallEndsTheRun)
{
    Fall run;
    int balance = PlayerState::Instance()->GetGarnetRings();
    for (int price : {1, 2}) {
        ASSERT_TRUE(run.Dialog());
        auto page = run.Dialog()->Get<ReviveDialog>();
        run.loop.Frames(60);
        EXPECT_EQ(page->Owner().FindChild("Content/Panel/GRNBalance/Purse/Amount")->Get<Text>()->text,
                  NumberText(balance));
        run.PressInDialog("Button_ringrevive");
        page->Revive(false); // the finger was quick
        page->DontRevive();
        run.loop.Frames(10);
        EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), balance -= price);
        EXPECT_TRUE(run.Until([] { return !RunStart::Runner().IsDead(); }, 5));
    }
    ASSERT_TRUE(run.Dialog());
    run.PressInDialog("Decline");
    EXPECT_TRUE(run.UntilMenu("results"));
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), balance);
    EXPECT_EQ(PlayerStats::Instance()->GetStat(PlayerStat::PaidRevive_Run), 2);
}

TEST(ReviveDialogTest, AVideoBringsHimBack)
{
    Fall run("store");
    ASSERT_TRUE(run.Dialog());
    run.loop.Frames(240); // one has to be loaded
    int balance = PlayerState::Instance()->GetGarnetRings();
    run.PressInDialog("Button_freerevive");
    run.loop.Frames(30);
    Input::Feed(Key::Escape, true); // pauses the game behind it
    Input::Feed(Key::Escape, false);
    EXPECT_TRUE(run.Until([] { return !RunStart::Runner().IsDead(); }, 5));
    EXPECT_EQ(PlayerStats::Instance()->GetStat(PlayerStat::FreeVideoRevive_Run), 1);
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), balance);
}

TEST(ReviveDialogTest, NobodyWaitsForAVideoThatCantComeAnyMore)
{
    Fall run("store");
    for (bool hasPaid : {false, true}) {
        ASSERT_TRUE(run.Dialog());
        auto isShown = [&](const char* name) { return run.Dialog()->FindBelow(name)->IsActive(); };
        EXPECT_EQ(isShown("Button_freerevive") || isShown("Button_waiting"), !hasPaid);
        run.loop.Frames(30);
        run.PressInDialog("Button_ringrevive");
        run.Until([] { return !RunStart::Runner().IsDead(); }, 5);
    }
}

// It was given up, and the offer is back.
TEST(ReviveDialogTest, ALateVideoHelpsHimUpOrIsWorthThePriceOfARevive)
{
    const struct {
        void (*answer)(ReviveDialog& offer);
        bool isOver;
        int rings;
    } cases[] = {{[](auto&) {}, false, 0},
                 {[](auto& offer) { offer.DontRevive(); }, true, 1},
                 {[](auto& offer) { offer.Revive(false); }, false, 0}}; // he gets back what he has just paid
    for (auto& [answer, isOver, rings] : cases) {
        Fall run("store");
        ASSERT_TRUE(run.Dialog());
        run.loop.Frames(240);
        int balance = PlayerState::Instance()->GetGarnetRings();
        run.PressInDialog("Button_freerevive");
        run.loop.Frames(1);
        auto& adverts = ProcessManager::GetSystem<QXAdvertisement>()->AdCallback();
        adverts.OnReceivedReward.Fire(AdProviderType::IronSource, false);
        ASSERT_TRUE(run.Dialog());
        answer(*run.Dialog()->Get<ReviveDialog>());
        adverts.OnReceivedReward.Fire(AdProviderType::IronSource, true);
        run.loop.Frames(180);
        EXPECT_EQ(run.Runner().IsDead(), isOver);
        EXPECT_TRUE(DialogSystem::Instance().Empty());
        EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), balance + rings);
    }
}

// They are banked when he gives up.
TEST(ReviveDialogTest, RingsInHandCountForTheMissionToBankThem)
{
    GameStart run;
    run.UntilMenu("landing");
    auto& missions = *MissionManager::Instance();
    WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) { missions.SetFTUEMission(1, writer); });
    GameFlow::Instance()->StartFreeRun();
    run.Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
    auto mission = missions.GetCurrentMission(true);
    ASSERT_EQ(mission->PrimaryCriteria(), MissionCriteria::CriteriaType::CriteriaBankRings);
    Scoring::Instance()->AddScore(ScoreCriteria::RingsCollected, float(3 * mission->NumericalTarget()));
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::revive);
    run.UntilDialog("revive");
    run.loop.Frames(5);
    auto percent = DialogSystem::Instance().CurrentPage()->Owner().FindChild("Content/Panel/Stake/Progress/Percent");
    EXPECT_EQ(percent->Get<Text>()->text, "100%");
    EXPECT_FALSE(mission->IsComplete()) << "he may still lose them";
    EndRun("Test", "Died");
    run.loop.Frames(5);
    EXPECT_TRUE(mission->IsComplete());
}

// Krell Boost may end while he thinks it over, and videos run out.
TEST(ReviveDialogTest, AnOfferThatHasGoneTakesNothingAndShowsWhatThereIs)
{
    Fall run("store");
    WithPlayerStateWriter("test", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetVipSubscriptionDate(QXTime::GetCurrentTime().CurrentTime.AddSeconds(120 - 3600));
        writer.PlayerState().SetVipDurationHours(1);
    });
    ASSERT_TRUE(run.Dialog());
    int balance = PlayerState::Instance()->GetGarnetRings();
    run.loop.Frames(1300, 0.1);
    run.PressInDialog("VIPRevive");
    run.loop.Frames(60);
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), balance);
    auto isThere = [&](const char* path) { return run.Dialog()->FindChild(path)->IsActive(); };
    EXPECT_FALSE(isThere("Content/Panel/VIPRevive"));
    EXPECT_TRUE(isThere("Content/Panel/StandardRevive/Button_freerevive"));

    PlayerStats::Instance()->IncreaseStatBy(PlayerStats::GenericStat::FreeVideoRevive, 9); // none is left for this run
    run.PressInDialog("Button_freerevive");
    EXPECT_FALSE(isThere("Content/Panel/StandardRevive/Button_freerevive"));
}

// The back key is a swipe from the edge on many phones, and who falls is swiping.
TEST(ReviveDialogTest, ASlipEndsNoRunAndNobodyRunsOnBehindAMessage)
{
    Fall run;
    ASSERT_TRUE(run.Dialog());
    Input::Feed(Key::Escape, true);
    Input::Feed(Key::Escape, false);
    PauseSystem::Instance()->RequestPause(true);
    run.loop.Frames(60);
    EXPECT_TRUE(MenuSystem::Instance().Empty());
    ASSERT_TRUE(run.Dialog());

    // He had too few rings and bought a pack.
    auto& dialogs = DialogSystem::Instance();
    dialogs.CloseAllPages();
    ASSERT_TRUE(run.Until([&] { return dialogs.Empty(); }));
    dialogs.ShowPage(DialogPageIdentifier::purchase_confirmed);
    run.loop.Frames(20);
    run.Team().CompletePaidRevive(Velox::Player::Team::Currency::GarnetRings, 1);
    run.loop.Frames(180);
    EXPECT_TRUE(run.Runner().IsDead());
    run.PressInDialog("Button_okay");
    EXPECT_TRUE(run.Until([] { return !RunStart::Runner().IsDead(); }, 3));
    EXPECT_FALSE(PauseSystem::Instance()->IsPaused());
}

TEST(ReviveDialogTest, WhoIsStillTappingWhenItComesNeitherPaysNorGivesUp)
{
    for (auto* name : {"Content/Panel/StandardRevive/Button_ringrevive", "Content/Panel/Decline"}) {
        Fall run;
        int balance = PlayerState::Instance()->GetGarnetRings();
        auto place = [&]() -> std::optional<Vector2> {
            auto page = DialogSystem::Instance().CurrentPage();
            auto button = page ? page->Owner().FindChild(name) : nullptr;
            return button ? Pointers::CentreOf(*button) : std::nullopt;
        };
        ASSERT_TRUE(run.Until([&] { return place().has_value(); }, 60)) << name;
        for (int taps = 0; taps < 5; ++taps) {
            Input::Feed(TouchEvent{1, *place(), TouchPhase::Began});
            run.loop.Frames(3);
            Input::Feed(TouchEvent{1, *place(), TouchPhase::Ended});
            run.loop.Frames(2);
        }
        ASSERT_TRUE(run.Dialog()) << name;
        EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), balance);
    }
}

TEST(ReviveDialogTest, NothingCanBePausedUntilTheOfferIsAnswered)
{
    Fall run("store");
    auto isThere = [] { return bool(Objects::FindFirst<PauseButton>()); };
    ASSERT_TRUE(run.Dialog());
    EXPECT_FALSE(isThere());
    auto& profile = *PlayerState::Instance();
    WithPlayerStateWriter("test",
                          [&](auto& writer) { writer.PlayerState().SpendGarnetRings(profile.GetGarnetRings()); });
    run.PressInDialog("Button_ringrevive");
    ASSERT_TRUE(run.UntilDialog("currency_shortfall"));
    EXPECT_FALSE(isThere()) << "behind the message";
    run.PressInDialog("Button_cancel");
    ASSERT_TRUE(run.Dialog());
    EXPECT_FALSE(isThere());
    WithPlayerStateWriter("test", [](auto& writer) { writer.PlayerState().AddFreeGarnetRings(1); });
    run.PressInDialog("Button_ringrevive");
    ASSERT_TRUE(run.Until([] { return !RunStart::Runner().IsDead(); }, 5));
    EXPECT_TRUE(isThere());
}

TEST(ReviveDialogTest, EscapeOnAKeyboardRefuses)
{
    Fall run;
    DeviceFacts facts = Device();
    facts.hasKeyboard = true;
    SetDevice(facts);
    ASSERT_TRUE(run.Dialog());
    Input::Feed(Key::Escape, true);
    Input::Feed(Key::Escape, false);
    EXPECT_TRUE(run.UntilMenu("results"));
}

} // namespace
} // namespace Krell
