// What a player has earned at the offerwall comes to the inbox, and is spent once.
#include "app/played_server.h"
#include "engine/app/time.h"
#include "engine/bridge/bridge.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/menus/inbox/inbox_banner.h"
#include "game/platform/native/native_classes.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/state/player_state_manager.h"
#include "game/store/ads/offerwall.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using Place = OfferwallPlacementLocation;

struct Offerwall : GameStart {
    explicit Offerwall(const std::filesystem::path& folder = {}, bool tellsBalance = true)
        : GameStart(folder, [](EngineOptions& options) { options.settings["edition"] = "store"; })
    {
        if (!tellsBalance) Bridge::Reply(std::string(kOfferwall), "GetCurrencyBalance", nullptr);
        UntilMenu("landing");
        WithPlayerStateWriter("Test",
                              [](PlayerStateWriter& writer) { writer.PlayerState().SetCompletedFTUEPhases(0x3ff); });
        Until([] { return TapjoyOfferwallManager::OfferwallContentReadyToDisplay(Place::MainMenu); }, 60);
    }
    static int Waiting() // rings in the inbox
    {
        auto inbox = InboxManager::Instance();
        int index = inbox->FindItemByTitleId(Localisation::LanguageStringIdentifier::OFFER_WALL_REWARD_HEADER);
        return index < 0 ? 0 : inbox->GetItem(index).RewardInteger;
    }
    void Claim()
    {
        TapjoyOfferwallManager::ClaimReward(Waiting(), [this](bool success) { answers += success ? '+' : '-'; });
    }
    PlayedServer server;
    std::string answers;
};

TEST(OfferwallTest, TheInboxShowsTheBalanceOnTheLandingPageAlone)
{
    Offerwall game;
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::ringstore);
    game.UntilMenu("ringstore");
    TapjoyOfferwallManager::DisplayPlacement(Place::Store);
    game.loop.Frames(700);
    EXPECT_EQ(game.Waiting(), 0);
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing);
    game.Until([&] { return game.Waiting() == 5; });
    TapjoyOfferwallManager::DisplayPlacement(Place::Store);
    game.Until([&] { return game.Waiting() == 10; }, 12);
    game.Claim();
    game.Until([&] { return game.answers == "+"; });
}

TEST(OfferwallTest, ASilentServiceBlocksNobodyAndTakesNothingForNothing)
{
    Offerwall game;
    TapjoyOfferwallManager::DisplayPlacement(Place::MainMenu);
    game.Until([&] { return game.Waiting() == 5; }, 12);
    int rings = PlayerState::Instance()->GetGarnetRings();
    Bridge::Reply(std::string(kOfferwall), "SpendCurrency", nullptr);
    game.Claim();
    Time::SetScale(0);
    game.loop.Frames(9 * 60);
    EXPECT_EQ(game.answers, "");
    game.Claim();
    EXPECT_EQ(game.answers, "-") << "one at a time: the answers don't say which they are for";
    game.loop.Frames(2 * 60);
    EXPECT_EQ(game.answers, "--");
    Time::SetScale(1);
    Bridge::Post("Tapjoy", "OnSpendCurrencyResponse", "Garnet rings|0");
    game.loop.Frames(5);
    EXPECT_EQ(game.answers, "--");
    EXPECT_EQ(game.Waiting(), 0);
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), rings + 5) << "the service has taken them";
}

// A letter's link, or another account, may take the player elsewhere at any moment.
TEST(OfferwallTest, WhoIsTakenFromTheInboxKeepsWhatHeClaimed)
{
    for (double seconds : {0.1, 1.0}) { // before the service is asked, and before it answers
        SCOPED_TRACE(seconds);
        Offerwall game;
        TapjoyOfferwallManager::DisplayPlacement(Place::MainMenu);
        game.Until([&] { return game.Waiting() == 5; }, 12);
        Bridge::Reply(std::string(kOfferwall), "SpendCurrency", nullptr);
        int rings = PlayerState::Instance()->GetGarnetRings();
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::inbox);
        game.UntilMenu("inbox");
        for (auto& banner :
             MenuSystem::Instance().CurrentPage()->Owner().GetAllBelow<Velox::UI::Content::InboxBanner>())
            banner->ClaimPrize();
        game.loop.Frames(int(seconds * 60));
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing);
        game.UntilMenu("landing");
        game.loop.Frames(60);
        Bridge::Post("Tapjoy", "OnSpendCurrencyResponse", "Garnet rings|0");
        game.loop.Frames(60);
        EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), rings + 5);
        EXPECT_EQ(game.Waiting(), 0);
        EXPECT_FALSE(OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::purchase_blocker));
    }
}

TEST(OfferwallTest, WhatIsClaimedComesThoughItsItemHasGone)
{
    auto& profiles = PlayerStateManager::Instance;
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"another profile",
         [&] {
             profiles()->OnDownloadedNewState(profiles()->CurrentDictionary(), profiles()->GetInitialStateVersion());
         }},
        {"another balance", [] { Bridge::Post("Tapjoy", "OnGetCurrencyBalanceResponse", "Garnet rings|10"); }}};
    for (auto& [what, change] : changes) {
        SCOPED_TRACE(what);
        Offerwall game;
        TapjoyOfferwallManager::DisplayPlacement(Place::MainMenu);
        game.Until([&] { return game.Waiting() == 5; }, 12);
        for (auto* question : {"SpendCurrency", "GetCurrencyBalance"})
            Bridge::Reply(std::string(kOfferwall), question, nullptr);
        game.loop.Frames(6 * 60); // the balance is asked for
        int rings = PlayerState::Instance()->GetGarnetRings();
        game.Claim();
        change();
        game.loop.Frames(5);
        EXPECT_NE(game.Waiting(), 5);
        Bridge::Post("Tapjoy", "OnSpendCurrencyResponse", "Garnet rings|0");
        game.loop.Frames(5);
        EXPECT_EQ(game.answers, "+");
        EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), rings + 5);
        EXPECT_EQ(game.Waiting(), 0);
    }
}

TEST(OfferwallTest, AKilledGameFindsWhatTheServiceHasTaken)
{
    for (bool hasSpent : {true, false}) {
        SCOPED_TRACE(hasSpent);
        TemporaryFolder folder, killed;
        int rings = 0;
        {
            Offerwall game(folder.Path());
            TapjoyOfferwallManager::DisplayPlacement(Place::MainMenu);
            game.Until([&] { return game.Waiting() == 5; }, 12);
            rings = PlayerState::Instance()->GetGarnetRings();
            Bridge::Reply(std::string(kOfferwall), "SpendCurrency", nullptr);
            game.Claim();
            std::filesystem::copy(folder.Path(), killed.Path(), std::filesystem::copy_options::recursive);
        }
        for (int start = 0; start < 2; ++start) {
            Offerwall game(killed.Path(), false);
            game.loop.Frames(6 * 60);
            for (auto* answer : {"OnGetCurrencyBalanceResponseFailure", "OnGetCurrencyBalanceResponse"}) {
                Bridge::Post("Tapjoy", answer, hasSpent ? "Garnet rings|0" : "Garnet rings|5");
                game.loop.Frames(6 * 60);
            }
            EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), rings + (hasSpent ? 5 : 0));
            EXPECT_EQ(game.Waiting(), hasSpent ? 0 : 5);
        }
    }
}

TEST(OfferwallTest, ARefusedClaimIsOwedNothingAtTheNextStart)
{
    TemporaryFolder folder, killed;
    int rings = 0;
    {
        Offerwall game(folder.Path());
        TapjoyOfferwallManager::DisplayPlacement(Place::MainMenu);
        game.Until([&] { return game.Waiting() == 5; }, 12);
        rings = PlayerState::Instance()->GetGarnetRings();
        Bridge::Reply(std::string(kOfferwall), "SpendCurrency", nullptr);
        game.Claim();
        Bridge::Post("Tapjoy", "OnSpendCurrencyResponseFailure", "refused");
        game.Until([&] { return game.answers == "-"; });
        game.loop.ExpectError("refused");
        std::filesystem::copy(folder.Path(), killed.Path(), std::filesystem::copy_options::recursive);
    }
    Offerwall game(killed.Path(), false);
    game.loop.Frames(6 * 60);
    Bridge::Post("Tapjoy", "OnGetCurrencyBalanceResponse", "Garnet rings|0");
    game.loop.Frames(60);
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), rings);
}

class FailingListener : public Component {
    TYPE(FailingListener)
public:
    void OnStart() override { QXEventDispatch::RegisterInterest("OnInboxMessageClaimed", this); }
    void OnDestroy() override { QXEventDispatch::UnregisterAllInterests(this); }
    void Event_OnInboxMessageClaimed(bool) { throw std::runtime_error("on purpose"); }
};
DESCRIBE(FailingListener, Component) { MEMBERS(Event_OnInboxMessageClaimed) }

TEST(OfferwallTest, WhoeverFailsAtTheRewardKeepsNobodyWaiting)
{
    Offerwall game;
    SceneObject::Create("Listener").Add<FailingListener>();
    TapjoyOfferwallManager::DisplayPlacement(Place::MainMenu);
    game.Until([&] { return game.Waiting() == 5; }, 12);
    game.Claim();
    game.Until([&] { return game.answers == "+"; });
    EXPECT_EQ(std::exchange(game.loop.errors, {}).size(), 1u);
}

TEST(OfferwallTest, ABalanceThatWasNeverToldIsAskedForAgain)
{
    Offerwall game;
    Bridge::Reply(std::string(kOfferwall), "GetCurrencyBalance", nullptr);
    game.loop.Frames(6 * 60);
    Bridge::Script(std::string(kOfferwall), "GetCurrencyBalance", [](const NativeValue::List&) {
        Bridge::Post("Tapjoy", "OnGetCurrencyBalanceResponse", "Garnet rings|5");
        return NativeValue();
    });
    EXPECT_TRUE(game.Until([&] { return game.Waiting() == 5; }, 12));
}

TEST(OfferwallTest, TheServerSwitchesPlaces)
{
    Offerwall game;
    auto ready = [&](std::vector<VJVazTypes::PlayerStateDataPair> switches) {
        VJVazTypes::LoginResponse answer;
        answer.CustomParams = std::move(switches);
        OfferwallConfiguration::OnLogin(answer);
        game.loop.Frames(3);
        std::string places;
        for (auto place : {Place::MainMenu, Place::Store, Place::StoreBackout, Place::Shortfall})
            places += TapjoyOfferwallManager::OfferwallContentReadyToDisplay(place) ? '+' : '-';
        return places;
    };
    EXPECT_EQ(ready({{"another", "true"}}), "++++");
    EXPECT_EQ(ready({{"offerWallStoreEnable", "true"}}), "----") << "the whole wall was never switched on";
    EXPECT_EQ(ready({{"offerWallEnable", "true"}, {"offerWallStoreEnable", "True"}}), "+-++");
    EXPECT_EQ(ready({{"offerWallEnable", "TRUE"}}), "----");
}

} // namespace
} // namespace Krell
