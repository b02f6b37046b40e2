// The session with the game's server: who logs in when, what becomes of the profile when answers fail, get lost or name
// somebody else.
#include "app/played_server.h"
#include "engine/device/device.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/property_store.h"
#include "game/menus/characters/character_content.h"
#include "game/newsletter/email_registration_plugin.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/plugin_controller.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/friends/friend_request_manager.h"
#include "game/profile/friends/leaderboard_controller.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/progression/session_tracker.h"
#include "game/profile/state/player_state_manager.h"
#include "game/run/game_flow.h"
#include "game/store/ads/krell_ad_settings.h"
#include "game/ui/general_information_helper.h"
#include "game/ui/page_identifiers.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_friends.h"
#include "game/vaz/server_dispatch_messages.h"
#include "game/views/tutorial_view.h"
#include "tests/game/game_start.h"
#include "tests/game/platform/notification_recorder.h"
#include "tests/game/store/app_store_answers.h"
#include <gmock/gmock.h>
#include <random>

namespace Krell {
namespace {

using enum SynchState;
using ConnectionState = ServerDispatch::ConnectionState;
using TextId = LanguageStringIdentifier;

struct ServerSession : GameStart {
    explicit ServerSession(const std::filesystem::path& folder = {}, const char* edition = "store")
        : GameStart(folder, [=](EngineOptions& options) { options.settings["edition"] = edition; })
    {}
    void UntilOnline()
    {
        UntilMenu("landing");
        Until([] { return ServerDispatch::IsServerOnline() && State() == Idle; });
    }
    static SynchState State() { return ServerDispatch::Instance()->GetSynchState(); }
    static PlayerStateManager& Profiles() { return *PlayerStateManager::Instance(); }
    static std::map<std::string, std::string> Profile()
    {
        auto dictionary = Profiles().CurrentDictionary().getDictionary();
        return {dictionary.begin(), dictionary.end()};
    }
    std::vector<size_t> Posts() const // how many changes each held
    {
        std::vector<size_t> sizes;
        for (auto& post : server.Bodies("PostPlayerState")) sizes.push_back(post["transactionList"].size());
        return sizes;
    }
    static int Rings() { return (*PlayerState::Instance())->Rings; }
    static void Earn(int rings, int times = 1)
    {
        for (int i = 0; i < times; ++i)
            WithPlayerStateWriter("Test", [=](PlayerStateWriter& writer) { writer.PlayerState().AddRings(rings); });
    }
    static void FinishTutorial()
    {
        using Phase = TutorialView::Phase;
        TutorialView::Current().CompletePhase(Phase::FTUE_Run_With_Second_Character, true);
    }
    // Whatever else the landing page has to say is closed.
    bool UntilTold(DialogPageIdentifier page)
    {
        return Until([=] {
            auto& dialogs = DialogSystem::Instance();
            if (dialogs.CurrentPageID() == int32_t(page)) return dialogs.IsOpen();
            if (dialogs.IsOpen()) dialogs.CloseAllPages();
            return false;
        });
    }
    void Wait(double seconds) { loop.Frames(int(seconds * 10), 0.1); }
    void Synchronise()
    {
        Wait(6);
        Until([] { return State() == Idle && !Profiles().HasTransactionsPending(); });
    }
    // Somebody plays on another device.
    void PlayElsewhere(int rings)
    {
        server.Mine().profile["Rings"] = ToText(rings);
        server.Mine().version += 2;
    }
    PlayedServer server;
};

TEST(SessionTest, TheServerKeepsTheSameProfile)
{
    TemporaryFolder folder;
    {
        ServerSession game(folder.Path());
        game.UntilOnline();
        EXPECT_EQ(ServerDispatch::GetConnectionState(), ConnectionState::Connected);
        game.Synchronise();
        game.Earn(1, 120);
        game.Wait(20);
        auto posts = game.Posts();
        EXPECT_EQ(game.server.Bodies("PostPlayerState")[0]["transactionList"][0]["transactionName"],
                  PlayerStateManager::StateCreationTransactionName);
        EXPECT_THAT(std::vector(posts.end() - 3, posts.end()), testing::ElementsAre(50u, 50u, 20u));
        SetDevice([] {
            auto device = Device();
            device.reachability = Reachability::Carrier;
            return device;
        }());
        game.Earn(1, 11);
        game.Synchronise();
        posts = game.Posts();
        EXPECT_THAT(std::vector(posts.end() - 2, posts.end()), testing::ElementsAre(10u, 1u));
        EXPECT_EQ(game.server.Mine().profile, game.Profile());
        EXPECT_EQ(game.Profiles().GetInitialStateVersion(), game.server.Mine().version);
    }
    // A second device takes it, and tells.
    ServerSession other;
    other.server.Mine().version = 3;
    other.server.Mine().profile = {
        {"ProfileAPIVersion", "8"}, {"ProfileDevelopmentVersion", "1"}, {"PlayersAge", "30"}, {"Rings", "77"}};
    other.server.failures["First"] = {QXVazInterfaceStatus::HTTPError};
    other.UntilMenu("landing");
    other.Earn(5); // he has just begun here, and isn't asked whether to give up the 77
    other.UntilDialog("account_found");
    EXPECT_EQ(other.Rings(), 77);
    EXPECT_EQ(ServerDispatch::SafeLocalPlayerID(), 7);
}

// A page would go on showing the old profile, and sell a companion of the new one. At home it comes before today's
// prize is offered: that would be a change of the old one, and he would have to choose between the two.
TEST(SessionTest, AnotherDevicesProfileWaitsUntilThePlayerIsHome)
{
    ServerSession game;
    game.UntilOnline();
    game.FinishTutorial();
    game.Synchronise();
    int rings = game.Rings();
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::sprite_select);
    game.UntilMenu("sprite_select");
    game.PlayElsewhere(rings + 500);
    ServerDispatch::Instance()->BeginAnew();
    game.Wait(30);
    EXPECT_EQ(game.Rings(), rings);
    game.PlayElsewhere(rings + 700);
    game.server.Mine().profile["CharacterSlots[1]"] = ToText(int(CharacterDefines::Type::Brund));
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing);
    game.UntilDialog("daily_login_bonus");
    EXPECT_EQ(game.Rings(), rings + 700);
    auto team = MenuSystem::Instance().CurrentPage()->Owner().GetAllBelow<CharacterSlotSpecificContent>();
    EXPECT_TRUE(std::ranges::count(team, CharacterDefines::Type::Brund, [](auto& one) { return one->GetCharacter(); }));
}

// He has added a friend while there was no connection, which no writer has recorded yet; or a prize waits in his inbox.
TEST(SessionTest, HeIsAskedWhenThisDeviceHoldsAWishOfHisOrAPrize)
{
    for (bool isPrize : {false, true}) {
        SCOPED_TRACE(isPrize);
        ServerSession game;
        game.UntilOnline();
        game.FinishTutorial();
        game.Synchronise();
        game.server.failures["PostCustomFriend"] = std::deque<int>(9, QXVazInterfaceStatus::HTTPError);
        if (!isPrize) FriendRequestManager::Instance()->AddRequest("ABC");
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
        game.UntilMenu("settings");
        if (isPrize) InboxManager::Instance()->AddItem({}, {}, "GarnetRing", 25, AnalyticsReason::Debug);
        game.PlayElsewhere(500);
        ServerDispatch::Instance()->BeginAnew();
        game.Wait(6);
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing);
        ASSERT_TRUE(game.UntilTold(DialogPageIdentifier::cloud_conflict));
        game.loop.Frames(20);
        auto& page = DialogSystem::Instance().CurrentPage()->Owner();
        page.FindChild("Content/Panel/Games/Cloud/Keep")->Get<Button>()->Press();
        game.UntilDialog("daily_login_bonus"); // what the game has to say comes afterwards
    }
}

// The first login has found another device's profile, and the second one, under the name of a social network, fails
// before that could be fetched.
TEST(SessionTest, TheGameSpeaksToThePlayerWhenTheServerIsGone)
{
    ServerSession game;
    game.UntilOnline();
    game.FinishTutorial();
    game.Synchronise();
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
    game.UntilMenu("settings");
    ServerDispatch::PlayerStateFetchRequired = true;
    game.server.failures["Login"] = {VJVaz::Status::ServerBusy};
    ServerDispatch::Instance()->BeginAnew();
    game.Until([] { return ServerSession::State() == InErrorLogin; });
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing);
    game.UntilDialog("daily_login_bonus");
}

TEST(SessionTest, TheGameSaysNothingOverARunThatBegins)
{
    ServerSession game;
    game.UntilOnline();
    game.FinishTutorial();
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings);
    game.UntilMenu("settings");
    *VJVaz::RequestRoad = [](std::string_view, auto, auto) {}; // no answer any more
    ServerDispatch::PlayerStateFetchRequired = true;
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing);
    game.UntilMenu("landing");
    GameFlow::Instance()->StartFreeRun();
    ServerDispatch::PlayerStateFetchRequired = false;
    game.loop.Frames(20);
    EXPECT_TRUE(DialogSystem::Instance().Empty());
}

TEST(SessionTest, EachFailureLeadsToItsOwnState)
{
    struct Case {
        const char* endpoint;
        int status;
        SynchState state;
        ConnectionState connection;
        int wait; // seconds to the next login
    } cases[] = {
        {"First", QXVazInterfaceStatus::HTTPError, InErrorLogin, ConnectionState::Connecting, 5},
        {"Login", VJVaz::Status::ServerBusy, InErrorLogin, ConnectionState::ServerBusy, 300},
        {"PostPlayerState", VJVaz::Status::ServerBusy, InError, ConnectionState::Connecting, 5},
        {"PostPlayerState", QXVazHTTPStatus::AuthorizationRequired, InErrorLogin, ConnectionState::Connecting, 5},
        {"KeepAlive", QXVazInterfaceStatus::JSONError, InError, ConnectionState::Connecting, 5},
        {"UpdateFriends", QXVazInterfaceStatus::HTTPError, InError, ConnectionState::Connecting, 5},
    };
    ServerSession game;
    game.UntilOnline();
    for (auto& c : cases) {
        SCOPED_TRACE(c.endpoint);
        game.Synchronise();
        game.Wait(130); // a new row of errors
        auto& server = *ServerDispatch::Instance();
        auto& friends = *ServerDispatchFriends::Instance();
        game.server.failures[c.endpoint] = {c.status};
        if (c.endpoint == std::string("First") || c.endpoint == std::string("Login")) server.BeginAnew();
        if (c.endpoint == std::string("KeepAlive")) ServerDispatch::ForceKeepAlive();
        if (c.endpoint == std::string("UpdateFriends")) {
            friends.UpdateAgain();
            friends.UpdateFriends({});
        } else
            game.Earn(5);
        game.Until([&] { return game.State() == c.state; });
        EXPECT_EQ(ServerDispatch::GetConnectionState(), c.connection);
        EXPECT_FALSE(ServerDispatch::IsServerOnline());
        EXPECT_FALSE(ServerDispatch::EnsureConnectionNotifyUser());
        auto* notice = DialogSystem::Instance().CurrentPagePair()->m_data.As<GeneralInformationProperties>();
        EXPECT_EQ(notice->m_titleID,
                  c.connection == ConnectionState::ServerBusy ? TextId::SERVER_BUSY_TITLE : TextId::NO_SERVER_TITLE);
        DialogSystem::Instance().CloseAllPages();
        EXPECT_EQ(server.GetErrorTimeout(), c.wait);
        long sent = game.server.Count(c.endpoint);
        game.Wait(c.wait + 7); // then all is made good
        EXPECT_TRUE(ServerDispatch::IsServerOnline());
        EXPECT_FALSE(game.Profiles().HasTransactionsPending());
        if (c.endpoint != std::string("KeepAlive")) {
            EXPECT_GT(game.server.Count(c.endpoint), sent);
        }
    }
    game.server.failures["Login"] = {VJVaz::Status::UnsupportedVersion};
    ServerDispatch::Instance()->BeginAnew();
    game.UntilDialog("update_game");
    auto sent = game.server.requests.size();
    game.Wait(400);
    EXPECT_EQ(game.server.requests.size(), sent);
    EXPECT_EQ(ServerDispatch::GetConnectionState(), ConnectionState::WrongVersion);
}

TEST(SessionTest, LoginsThatFailWaitLongerEachTime)
{
    ServerSession game;
    game.server.failures["First"] = std::deque<int>(6, QXVazInterfaceStatus::HTTPError);
    std::vector<int> waits; // whole seconds
    game.Until([&] { return game.server.Count("First") > 0; });
    double last = Time::Real();
    for (long seen = game.server.Count("First"); waits.size() < 6; game.Wait(0.1)) {
        ASSERT_LT(Time::Real() - last, 500);
        if (game.server.Count("First") == seen) continue;
        ++seen;
        waits.push_back(int(Time::Real() - last));
        last = Time::Real();
    }
    EXPECT_THAT(waits, testing::ElementsAre(5, 30, 60, 120, 120, 120));
}

TEST(SessionTest, WhomTheServerKnowsAsAPayerSeesNoAdverts)
{
    ServerSession game;
    game.UntilOnline();
    game.server.world.login["mopub"] = {{"phone", ""}, {"tablet", ""}};
    Trace::Start();
    for (bool hasJustPaid : {false, true}) {
        KrellAdSettings::HasUserPaid = false;
        if (hasJustPaid) Vendor::MarkPaidWithMoney();
        ServerDispatch::Instance()->BeginAnew();
        game.Wait(1);
        EXPECT_TRUE(KrellAdSettings::IsPayingUser());
        EXPECT_EQ(TimesRaised("OnRemoveAdsUpdated"), 1) << "who has just paid was told then";
    }
}

TEST(SessionTest, WhoHasPaidSeesNoAdvertsAtTheNextStartEither)
{
    for (bool isPosted : {false, true}) {
        SCOPED_TRACE(isPosted);
        TemporaryFolder folder;
        {
            ServerSession game(folder.Path());
            game.UntilOnline();
            game.Synchronise();
            if (!isPosted) game.server.failures["PostPlayerState"] = std::deque<int>(99, VJVaz::Status::ServerBusy);
            ProvideContent("garnetpacks", "paid");
            game.Wait(1);
            EXPECT_TRUE(KrellAdSettings::IsPayingUser());
            ServerDispatch::Instance()->BeginAnew(); // a login that may not know of it yet
            game.Wait(10);
            EXPECT_EQ(game.server.Mine().hasPaid, isPosted);
        }
        ServerSession game(folder.Path());
        *VJVaz::RequestRoad = [](auto, auto, auto answer) { answer(QXVazInterfaceStatus::HTTPError, nullptr); };
        game.UntilMenu("landing");
        EXPECT_TRUE(KrellAdSettings::IsPayingUser());
    }
}

TEST(SessionTest, ATokenIsRenewedInTime)
{
    ServerSession game;
    game.UntilOnline();
    game.Synchronise();
    auto logins = game.server.Count("Login");
    auto token = VJVaz::AuthenticationToken();
    game.server.world.SendMessage(game.server.Mine(),
                                  {{"giftProductId", "GarnetRing"}, {"giftQuantity", 1}, {"messageFlags", 1}});
    int letters = InboxManager::Instance()->NumItems();
    game.loop.Frames(41, 60); // a minute each
    EXPECT_EQ(game.server.Count("KeepAlive"), 1);
    EXPECT_EQ(InboxManager::Instance()->NumItems(), letters + 1) << "it tells of a gift that has come meanwhile";
    EXPECT_NE(VJVaz::AuthenticationToken(), token);
    EXPECT_EQ(game.server.Count("Login"), logins);
    game.loop.Frames(1, 56 * 60);
    game.Wait(1);
    EXPECT_EQ(game.server.Count("Login"), logins + 1);
}

TEST(SessionTest, APostWhoseAnswerIsLostCountsOnce)
{
    for (bool isKilled : {false, true}) {
        SCOPED_TRACE(isKilled);
        TemporaryFolder folder;
        auto game = std::make_unique<ServerSession>(folder.Path());
        game->UntilOnline();
        game->Synchronise();
        game->server.lostAnswers = 1;
        game->Earn(10, 3);
        game->Until([&] { return game->State() == InError; });
        EXPECT_EQ(ServerDispatch::PostedTransactions(), 3);
        game->Earn(1, 4);
        if (isKilled) {
            auto accounts = game->server.world.accounts;
            game.reset();
            game = std::make_unique<ServerSession>(folder.Path());
            game->server.world.accounts = accounts;
            game->UntilOnline();
        }
        game->Synchronise();
        EXPECT_EQ(game->Rings(), 34);
        EXPECT_EQ(game->server.Mine().profile["Rings"], "34");
        EXPECT_EQ(ServerDispatch::PostedTransactions(), 0);
    }
}

TEST(SessionTest, TwoDevicesThatBothPlayedSettleIt)
{
    struct Case {
        const char* name;
        bool isTutorialOver;
        const char* button; // none: nobody is asked
        int rings;
        std::function<void(ServerSession&)> change;
    } cases[] = {
        {"the cloud's", true, "Cloud/Keep", 250, {}},
        {"the device's", true, "Device/Keep", 110, {}},
        {"a beginner", false, "Cloud/Keep", 250, {}},
        {"a conflict without the copy", true, "Cloud/Keep", 250,
         [](ServerSession& game) {
             game.server.answers["PostPlayerState"] = [&server = game.server](auto& body) {
                 auto answer = server.Ask("PostPlayerState", body);
                 answer->members.erase("currentPlayerState");
                 return answer;
             };
         }},
        {"a debug reset", true, nullptr, 110,
         [](ServerSession&) { ServerDispatch::DebugAutoSelectDeviceInConflict = true; }},
        {"a server that has lost all", true, nullptr, 110,
         [](ServerSession& game) { game.server.Mine() = {.id = PlayedServer::Player}; }},
        {"a server restored from a backup", true, nullptr, 110,
         [](ServerSession& game) { game.server.Mine().version = 1; }},
        {"the same, but the other device was there first", true, "Cloud/Keep", 250,
         [](ServerSession& game) {
             game.server.Mine().version = 1;
             game.server.Mine().profile["Stats.Item[NumberOfRuns_TotalProfile]"] = "1000";
         }},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.name);
        ServerSession game;
        game.UntilOnline();
        if (c.isTutorialOver) game.FinishTutorial();
        game.Earn(100);
        game.Synchronise();
        game.PlayElsewhere(250);
        if (c.change) c.change(game);
        game.Earn(10);
        if (c.button) {
            ASSERT_TRUE(game.UntilTold(DialogPageIdentifier::cloud_conflict));
            game.loop.Frames(20);
            auto& page = DialogSystem::Instance().CurrentPage()->Owner();
            page.FindChild(std::string("Content/Panel/Games/") + c.button)->Get<Button>()->Press();
        }
        game.Synchronise();
        EXPECT_EQ(game.Rings(), c.rings);
        EXPECT_EQ(game.server.Mine().profile["Rings"], ToText(c.rings));
        EXPECT_EQ(game.server.Mine().profile, game.Profile());
    }
}

// His other device has a later version of the game. Here he plays as well, and at last keeps this device's copy.
TEST(SessionTest, WhatOnlyALaterVersionKnowsIsKept)
{
    TemporaryFolder folder;
    std::map<std::string, std::string> later = {{"Garden.Item[3].Flower", "rose"}, {"XP", "2000000000"}};
    auto companion = [&](int place, std::string kind, std::string name) {
        auto item = "SpriteInventoryState.Item[" + ToText(place) + "].";
        later[item + "Sprite.Type"] = kind;
        later[item + "Sprite.Name"] = name;
        later[item + "PackedData"] = "14";
    };
    companion(0, "0", "CompanionOfNextSummer");
    companion(1, "0", "MagnetDuration");
    companion(2, "7", "OfAnotherKind");
    later["SpriteInventoryState.Item[1].PackedData"] = "17"; // a level that this one doesn't know
    later["SpriteSlots[0]"] = "0";
    later["CharacterSlots[0]"] = "40";
    Standin::Account account;
    for (int start = 0; start < 3; ++start) {
        SCOPED_TRACE(start);
        ServerSession game(folder.Path());
        if (start > 0) game.server.Mine() = account;
        game.UntilOnline();
        game.FinishTutorial();
        game.Synchronise();
        auto change = [&] {
            for (auto& [key, value] : later) game.server.Mine().profile[key] = value;
            game.server.Mine().version += 2;
        };
        if (start == 0) {
            change();
            ServerDispatch::Instance()->BeginAnew();
            game.Until([] { return SpriteInventory::Instance()->GetNumSprites() == 3; });
        }
        if (start == 2) {
            later["Garden.Item[3].Flower"] = "tulip";
            change();
            ServerDispatch::DebugAutoSelectDeviceInConflict = true;
        }
        auto& inventory = *SpriteInventory::Instance();
        EXPECT_FALSE(inventory.GetSpriteInSlot(0));
        WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
            writer.PlayerState().AddRings(1);
            writer.PlayerState().AddXP(5);
            inventory.Remove(0, writer);
            inventory.SetSpriteSlots(std::array{-1, 1, -1}, writer);
            using enum CharacterDefines::Type;
            writer.PlayerState().SetCharacterSlots(std::array{None, Korvo, None});
        });
        game.Synchronise();
        account = game.server.Mine();
        EXPECT_EQ(account.profile, game.Profile());
        for (auto& [key, value] : later) EXPECT_EQ(account.profile[key], value) << key;
        EXPECT_EQ(account.profile["SpriteSlots[1]"], "1");
        EXPECT_EQ(account.profile["CharacterSlots[1]"], "2");
        EXPECT_EQ(game.Rings(), start + 1);
        game.loop.errors.clear(); // of each companion that it doesn't know
    }
}

// The login names player 8, whose profile can't be fetched at first: neither a save nor the next login may take the one
// that is here for his.
TEST(SessionTest, AnotherPlayerNeverGetsThisOnesProfile)
{
    for (int failures : {0, 1, 2}) {
        SCOPED_TRACE(failures);
        ServerSession game;
        game.UntilOnline();
        game.FinishTutorial();
        game.Earn(100);
        game.Synchronise();
        game.server.world.accounts[8] = game.server.Mine();
        game.server.world.accounts[8].profile["Rings"] = "5";
        game.server.TakeFor(8);
        SessionTracker::Instance().SessionID = 50;
        auto& newsletter = **QXPluginController::EmailRegistrationPlugin;
        newsletter.Email = "anna@example.org"; // which she has yet to confirm
        newsletter.SubscribePlayer({true, EmailRegistrationErrorCode::None, false});
        constexpr int kFriend = 42;
        LeaderboardController::Instance()->ScoreLeaderboard()->UpdateScore(kFriend, 5000, "Ann");
        game.server.failures["GetPlayerState"] = std::deque<int>(size_t(failures), QXVazInterfaceStatus::HTTPError);
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings); // he is told on the landing page alone
        game.UntilMenu("settings");
        ServerDispatch::Instance()->BeginAnew();
        game.Wait(1);
        game.Earn(1);
        EXPECT_EQ(QXPropertyStore::ActiveProperties().AsLong("ServerDispatch_LastUsedPlayerID"), 7);
        game.Wait(50);
        EXPECT_TRUE(*ServerDispatch::LoginPendingAccountChange);
        EXPECT_EQ(game.Rings(), 101);
        MenuSystem::Instance().MoveToPreviousPage();
        game.UntilDialog("account_changed"); // before today's prize: it would go to a profile that is about to leave
        DialogSystem::Instance().CloseAllPages();
        game.Earn(2);
        game.Synchronise();
        EXPECT_FALSE(*ServerDispatch::LoginPendingAccountChange);
        EXPECT_EQ(game.Rings(), 7);
        EXPECT_EQ(game.server.world.accounts[8].profile["Rings"], "7");
        EXPECT_EQ(game.server.world.accounts[7].profile["Rings"], "100");
        EXPECT_EQ(SessionTracker::Instance().SessionID, 1);
        EXPECT_FALSE(newsletter.IsSubscribed());
        EXPECT_EQ(newsletter.Email, "");
        EXPECT_EQ(LeaderboardController::Instance()->ScoreLeaderboard()->GetRanking(kFriend), 0);
        EXPECT_EQ(QXPropertyStore::ActiveProperties().AsLong("ServerDispatch_LastUsedPlayerID"), 8);
    }
}

// He signs in at a social network that knows him as somebody else. What he has paid for is there once, also when nobody
// has told him that his last post has arrived.
TEST(SessionTest, ChangesReachTheirPlayerBeforeAnotherLogsIn)
{
    for (int lostAnswers : {0, 1}) {
        SCOPED_TRACE(lostAnswers);
        ServerSession game;
        game.UntilOnline();
        game.Synchronise();
        game.server.world.accounts[8] = {.id = 8, .facebookId = "anna"};
        game.server.lostAnswers = lostAnswers;
        game.Earn(30);
        ProvideContent("garnetpacks", "of the first player");
        Bridge::Post("WQPluginSocial", "OnLoginSuccess", "fb\nanna\nAnna");
        ASSERT_TRUE(game.UntilTold(DialogPageIdentifier::account_changed));
        auto& first = game.server.Mine().profile;
        EXPECT_EQ(first["Rings"] + " " + first["GarnetRingsPurchased"], "30 25");
        EXPECT_EQ(game.Rings(), 0) << "a new player";
        EXPECT_EQ((*PlayerState::Instance())->GarnetRingsPurchased, 0);
        EXPECT_EQ(*ServerDispatch::LastUsedPlayerID, 8);
    }
}

// He has just signed in for the first time. The server may know that, and its answer be missing.
TEST(SessionTest, AfterAKillAnotherPlayerIsStillAnotherOne)
{
    for (bool isAnswered : {true, false}) {
        SCOPED_TRACE(isAnswered);
        TemporaryFolder folder, killed;
        auto game = std::make_unique<ServerSession>(folder.Path());
        game->UntilOnline();
        ProvideContent("garnetpacks", "of the first player");
        game->Synchronise();
        auto logins = game->server.Count("Login");
        game->server.answers["Login"] = [&](auto& body) {
            auto answer = game->server.Ask("Login", body);
            return isAnswered ? answer : nullptr;
        };
        Bridge::Post("WQPluginSocial", "OnLoginSuccess", "fb\nanna\nAnna");
        game->Until([&] { return game->server.Count("Login") > logins; });
        std::filesystem::copy(folder.Path(), killed.Path(), std::filesystem::copy_options::recursive);
        auto world = game->server.world;
        game.reset();
        game = std::make_unique<ServerSession>(killed.Path());
        game->server.world = world;
        game->UntilOnline();
        Bridge::Post("WQPluginSocial", "OnLoginSuccess", "fb\nben\nBen");
        ASSERT_TRUE(game->UntilTold(DialogPageIdentifier::account_changed));
        EXPECT_EQ((*PlayerState::Instance())->GarnetRingsPurchased, 0);
        EXPECT_EQ(game->server.Mine().profile["GarnetRingsPurchased"], "25");
    }
}

TEST(SessionTest, GiftsAreOnlyForThePlayerWhomTheServerMeant)
{
    using VJVazTypes::GetMessagesResponse;
    ServerSession game;
    game.UntilOnline();
    game.Synchronise();
    GetMessagesResponse gift{0, std::vector<VJVazTypes::MessageItem>(1), "token"};
    gift.Messages->front() = {501, 0, 7, 1, 1, "GoldRing", 1, "For you", "", 0};
    auto road = *VJVaz::RequestRoad;
    std::vector<VJVaz::Answer> late;
    *VJVaz::RequestRoad = [&](std::string_view endpoint, auto body, auto answer) {
        endpoint == "GetMessages" ? late.push_back(answer) : road(endpoint, body, answer);
    };
    ServerDispatchMessages::RefreshMessageInbox();
    ServerDispatchMessages::RefreshMessageInbox();
    auto& inbox = *InboxManager::Instance();
    int before = inbox.NumItems();
    late[0](0, ToObject(gift));
    game.Wait(0.1);
    EXPECT_EQ(inbox.NumItems(), before + 1);
    game.server.TakeFor(8);
    ServerDispatch::Instance()->BeginAnew();
    ASSERT_TRUE(game.UntilDialog("account_changed"));
    late[1](0, ToObject(gift));
    game.Wait(0.1);
    EXPECT_EQ(inbox.GetItem(inbox.NumItems() - 1).MessageID, 0);
}

// Lists of messages are read by the server at one time and arrive at another, in whatever order.
TEST(SessionTest, EachGiftIsPaidOnce)
{
    ServerSession game;
    game.UntilOnline();
    game.Synchronise();
    auto& inbox = *InboxManager::Instance();
    auto road = *VJVaz::RequestRoad;
    std::vector<std::function<void()>> onTheWay;
    std::minstd_rand chance(1);
    *VJVaz::RequestRoad = [&](std::string_view endpoint, auto body, VJVaz::Answer answer) {
        if (endpoint != "GetMessages") return road(endpoint, body, answer);
        onTheWay.push_back([&, answer] {
            auto list = game.server.Ask("GetMessages", nullptr);
            onTheWay.push_back([=] { answer(0, list); });
        });
    };
    auto claimOne = [&] {
        auto gift = inbox.GetItem(inbox.NumItems() - 1);
        if (gift.MessageID > 0) inbox.ClaimPrize(gift);
        return gift.MessageID > 0;
    };
    int gifts = 0, before = PlayerState::Instance()->GetGarnetRings();
    for (int step = 0; step < 500; ++step) {
        switch (chance() % 6) {
        case 0:
            game.server.world.SendMessage(game.server.Mine(),
                                          {{"giftProductId", "GarnetRing"}, {"giftQuantity", 1}, {"messageFlags", 1}});
            ++gifts;
            break;
        case 1: ServerDispatchMessages::RefreshMessageInbox(); break;
        case 2: claimOne(); break;
        case 3: game.Wait(6); break; // claims are posted
        default:
            if (onTheWay.empty()) break;
            auto any = onTheWay.begin() + ptrdiff_t(chance() % onTheWay.size());
            auto go = std::move(*any);
            onTheWay.erase(any);
            go();
        }
    }
    *VJVaz::RequestRoad = road;
    for (auto& go : std::exchange(onTheWay, {})) go();
    for (auto& go : std::exchange(onTheWay, {})) go();
    game.Synchronise();
    ServerDispatchMessages::RefreshMessageInbox();
    while (claimOne()) {
    }
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), before + gifts);
    game.Synchronise();
    EXPECT_TRUE(game.server.Mine().messages.empty());
}

// He claims it, and the game is closed before the server hears of that. The next start finds the gift listed, also when
// the server has taken the phone for another player's in between.
TEST(SessionTest, AClaimedGiftIsNotThereAgainAtTheNextStart)
{
    TemporaryFolder folder;
    Standin::World world;
    int rings = 0;
    for (int64_t player : {7, 7, 8, 7}) {
        ServerSession game(folder.Path());
        bool isFirst = world.accounts.empty();
        if (!isFirst) game.server.world = world;
        game.server.TakeFor(player);
        if (player == 8) game.server.failures["Login"] = {QXVazInterfaceStatus::HTTPError};
        auto road = *VJVaz::RequestRoad;
        *VJVaz::RequestRoad = [=](std::string_view endpoint, auto body, auto answer) {
            if (isFirst || endpoint != "PostPlayerState") road(endpoint, body, answer);
        };
        game.UntilMenu("landing");
        if (player == 8) MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings); // where nobody tells him
        game.Until([=] { return *ServerDispatch::LocalPlayerID == player; }, 60);
        if (isFirst) game.Synchronise();
        if (isFirst || player == 8)
            game.server.world.SendMessage(game.server.Mine(),
                                          {{"giftProductId", "GarnetRing"}, {"giftQuantity", 1}, {"messageFlags", 1}});
        ServerDispatchMessages::Instance()->DoFetchMessages();
        game.Wait(0.5);
        auto& inbox = *InboxManager::Instance();
        auto last = inbox.GetItem(inbox.NumItems() - 1);
        if (player == 7)
            inbox.ClaimPrize(last);
        else
            EXPECT_EQ(last.MessageID, 0) << "the other one's gift is not for this profile";
        if (isFirst) rings = PlayerState::Instance()->GetGarnetRings();
        EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), rings);
        world = game.server.world;
        game.loop.errors.clear();
    }
}

// The server was restored from a backup, and his other phone has played on from there before this one is back.
TEST(SessionTest, AConfirmedPaymentOutlivesABackupOfTheServer)
{
    ServerSession game;
    game.UntilOnline();
    game.Synchronise();
    auto backup = game.server.Mine().profile;
    ProvideContent("garnetpacks", "1");
    game.Synchronise();
    EXPECT_EQ(game.server.Mine().profile["GarnetRingsPurchased"], "25");
    DialogSystem::Instance().CloseAllPages(); // the thanks
    game.server.Mine().profile = backup;
    game.server.Mine().version += 5;
    ServerDispatch::Instance()->BeginAnew();
    for (int i = 0; i < 2; ++i) game.Synchronise();
    EXPECT_EQ((*PlayerState::Instance())->GarnetRingsPurchased, 25);
    EXPECT_EQ(game.server.Mine().profile["GarnetRingsPurchased"], "25");
}

// The dialog stops waiting before the answer comes, and he tries another one.
TEST(SessionTest, OfTwoNamesTheOneThatTheServerTookLastCounts)
{
    ServerSession game;
    game.UntilOnline();
    for (auto [first, second, name] : {std::tuple(0, 0, "Mila"), {1, 0, "Mila"}, {0, 1, "Nora"}, {1, 1, "Olga"}}) {
        SCOPED_TRACE(ToText(first) + " " + ToText(second));
        ServerDispatch::CustomName = "Olga";
        std::vector<VJVaz::Answer> waiting;
        auto road = std::exchange(*VJVaz::RequestRoad,
                                  [&](std::string_view, auto, VJVaz::Answer answer) { waiting.push_back(answer); });
        auto& friends = *ServerDispatchFriends::Instance();
        friends.RequestChangeName("Nora");
        friends.RequestChangeName("Mila");
        *VJVaz::RequestRoad = road;
        Trace::Start();
        for (int i : {0, 1}) {
            waiting[size_t(i)](0, ToObject(VJVazTypes::CheckNameResponse{0, i ? second : first}));
            game.loop.Frames(2);
            EXPECT_EQ(friends.IsChangeNameAvailable(), i == 1);
            EXPECT_EQ(TimesRaised("ChangeNameResponse"), i) << "the dialog waits for the second name alone";
        }
        EXPECT_EQ(*ServerDispatch::CustomName, name);
    }
}

TEST(SessionTest, WhatFriendsWereAskedOutlivesAFailure)
{
    ServerSession game;
    game.UntilOnline();
    *WQPluginSocial::Friends = {{WQSocialNetworkType::Facebook, "anna", "Anna", {}},
                                {WQSocialNetworkType::GameCenter, "ben", "Ben", {}}};
    game.server.answers["UpdateFriends"] = [](auto&) {
        return ToObject(
            VJVazTypes::UpdateFriendsResponse{0, std::vector<VJVazTypes::ActiveFriend>{{12, {}, "ben", 0}}});
    };
    game.server.answers["PostCustomFriend"] = [](auto&) {
        return ToObject(VJVazTypes::CustomFriendResponse{0, 1, {}});
    };
    game.server.failures["UpdateFriends"] =
        game.server.failures["PostCustomFriend"] = {QXVazInterfaceStatus::HTTPError};
    FriendRequestManager::Instance()->AddRequest("ABC");
    QXEventDispatch::GenerateEvent("OnSocialLoginComplete");
    game.Wait(20);
    EXPECT_EQ(game.server.Count("UpdateFriends"), 2);
    EXPECT_EQ(game.server.Count("PostCustomFriend"), 2);
    EXPECT_TRUE(FriendRequestManager::Instance()->GetRequestsScoresForLeaderboard().empty());
    auto& friends = *ServerDispatchFriends::Instance();
    EXPECT_EQ(friends.GetFriendName(12), "Ben");
    EXPECT_EQ(friends.FindUserId(&WQPluginSocial::Friends->back()), 12);
    EXPECT_EQ(friends.GetPrimarySocialIDWithNetwork(12),
              std::pair(std::string("ben"), WQSocialNetworkType::GameCenter));
    EXPECT_EQ(friends.FindSocialUser("anna")->name, "Anna");
    EXPECT_THAT(friends.GetActiveFriendPlayerIds(WQSocialNetworkType::GameCenter), testing::ElementsAre(12));
    EXPECT_EQ(friends.PickRandomFriend()->PlayerId, 12);
    ASSERT_EQ(friends.InactiveFriends().size(), 1u);
    EXPECT_EQ(friends.InactiveFriends()[0].name, "Anna");
}

TEST(SessionTest, TheServerHearsWhoWantsNoMoreOfItsMessages)
{
    ServerSession game;
    auto device = NotificationRecorder::Start();
    game.UntilOnline();
    game.Wait(20);
    EXPECT_EQ(device->timesAsked, 0) << "nobody has asked him";
    NotificationManager::NotificationResult(true);
    game.Wait(20);
    EXPECT_EQ(game.server.Count("PostPNSToken"), 0) << "the device doesn't know its address yet";
    int timesAsked = device->timesAsked;
    game.Wait(60);
    EXPECT_EQ(device->timesAsked, timesAsked);
    Bridge::Post("Notifications", "Native_ReceivedPushToken", "address");
    game.Wait(20);
    NotificationManager::SetNotificationEnabled(NotificationType::PushNotifications, false);
    game.Wait(20);
    NotificationManager::SetNotificationEnabled(NotificationType::PushNotifications, true);
    game.Wait(20);
    NotificationManager::NotificationResult(false);
    game.Wait(20);
    std::vector<std::string> told;
    for (auto& post : game.server.Bodies("PostPNSToken")) told.push_back(post["deviceToken"]);
    EXPECT_THAT(told, testing::ElementsAre("address", "", "address", ""));
}

TEST(SessionTest, MessagesAreFetchedWhenThereAreNewOnes)
{
    using VJVazTypes::GetMessagesResponse;
    using VJVazTypes::MessageItem;
    TemporaryFolder folder;
    {
        ServerSession game(folder.Path());
        game.UntilOnline();
        Trace::Start();
        struct Case {
            std::vector<int64_t> ids;
            int news, fetches;
        } cases[] = {{{4, 9}, 0, 1}, {{9}, 0, 2}, {{}, 1, 3}, {{10}, 1, 4}};
        for (auto& c : cases) {
            GetMessagesResponse response{0, std::vector<MessageItem>(), "token"};
            for (auto id : c.ids) response.Messages->push_back({id, 3, 7, 0x35, 1, "GoldRing", 2, "Hi", "There", 0});
            game.server.answers["GetMessages"] = [=](auto&) { return ToObject(response); };
            ServerDispatchMessages::RefreshMessageInbox();
            EXPECT_EQ(TimesRaised("OnInboxMessagesHasNewMessage"), c.news);
            EXPECT_EQ(TimesRaised("OnInboxMessagesFetched"), c.fetches);
        }
        auto& entry = ServerDispatchMessages::Messages->value()[0];
        EXPECT_EQ(entry.MessageType, 5);
        EXPECT_EQ(entry.EventId, 3);
        ServerDispatchMessages::Instance()->DeleteMessage(10);
        ServerDispatchMessages::Instance()->DeleteMessage(11);
        auto& saved = QXPropertyStore::ActiveProperties();
        EXPECT_EQ(saved.AsInt("ServerDispatch_OutboxCount"), 2);
        EXPECT_EQ(saved.AsLong("ServerDispatch_Outbox1_ToPlayerId"), 11);
        EXPECT_EQ(saved.AsLong("ServerDispatch_Outbox1_MsgMarker") >> 48, 1);
    }
    ServerSession again(folder.Path());
    again.UntilOnline();
    again.Wait(40);
    std::vector<int64_t> deleted;
    for (auto& post : again.server.Bodies("PostPlayerState"))
        for (auto& change : post["transactionList"])
            if (change.contains("messageClaim")) deleted.push_back(change["messageClaim"]["messageId"]);
    EXPECT_THAT(deleted, testing::ElementsAre(10, 11));
    EXPECT_EQ(QXPropertyStore::ActiveProperties().AsInt("ServerDispatch_OutboxCount"), 0);
}

TEST(SessionTest, ChangesMadeOfflineAreMergedButNotThoseThatWereSent)
{
    ServerSession game;
    game.UntilOnline();
    game.Synchronise();
    game.server.lostAnswers = 1;
    game.Earn(1, 3);
    game.Until([] { return ServerSession::State() == InError; });
    game.server.failures["First"] = std::deque<int>(9, QXVazInterfaceStatus::HTTPError);
    WithPlayerStateWriter("Test",
                          [](PlayerStateWriter& writer) { writer.PlayerState().AddToInventory("Keepsake", 1); });
    game.Earn(1, 300);
    auto pending = game.Profiles().PlayerStateDataTransactions();
    EXPECT_LT(pending.size(), 150u);
    game.server.failures.clear();
    game.Wait(130);
    game.Synchronise();
    EXPECT_EQ(game.server.Mine().profile["Rings"], "303");
    EXPECT_EQ(game.server.Mine().profile, game.Profile()) << "none counts as sent that wasn't";
}

class Fails : public Component { // whenever somebody logs in
    TYPE(Fails)
public:
    void OnCreate() override { QXEventDispatch::RegisterInterest("VJNETLoginComplete", this); }
    int times = 1;

private:
    void Event_VJNETLoginComplete(bool)
    {
        if (times-- > 0) throw std::runtime_error("A listener fails");
    }
};
DESCRIBE(Fails, Component) { PRIVATE_MEMBERS(Event_VJNETLoginComplete) }

TEST(SessionTest, SurvivesAListenerThatFails)
{
    ServerSession game;
    auto& listener = SceneObject::Create("fails").Add<Fails>();
    game.UntilMenu("landing");
    game.Until([] { return ServerSession::State() == InErrorLogin; });
    game.loop.ExpectError("A listener fails");
    game.Wait(6);
    EXPECT_TRUE(ServerDispatch::IsServerOnline());
    listener.times = 1;
    game.server.failures["Login"] = {VJVaz::Status::UnsupportedVersion};
    ServerDispatch::Instance()->BeginAnew();
    game.Wait(6);
    game.loop.ExpectError("A listener fails");
    EXPECT_EQ(game.State(), Terminated);
}

TEST(SessionTest, TheKidsEditionSendsNothing)
{
    ServerSession game({}, "kids");
    game.UntilMenu("landing");
    ServerDispatchFriends::Instance()->FetchFriendsLeaderboard();
    ServerDispatch::ForceKeepAlive();
    game.Earn(5);
    game.Wait(60);
    EXPECT_TRUE(game.server.requests.empty());
    EXPECT_EQ(ServerDispatch::GetConnectionState(), ConnectionState::Disabled);
    EXPECT_FALSE(ServerDispatch::EnsureConnectionNotifyUser());
    EXPECT_TRUE(DialogSystem::Instance().Empty());
}

} // namespace
} // namespace Krell
