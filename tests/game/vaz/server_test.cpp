// The real game and its server, each with its own code for what they say to each other.
#include "app/standin/payload.h"
#include "engine/device/device.h"
#include "engine/driver/screen.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/game_clock.h"
#include "game/menus/dialogs/server_dialogs.h"
#include "game/menus/events/event_info.h"
#include "game/platform/plugin_controller.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/progression/end_run.h"
#include "game/profile/progression/player_stats.h"
#include "game/ui/page_identifiers.h"
#include "game/vaz/request/crypto.h"
#include "game/vaz/request/login.h"
#include "game/vaz/request/requests.h"
#include "game/vaz/server_dispatch_events.h"
#include "game/vaz/server_dispatch_friends.h"
#include "game/views/tutorial_view.h"
#include "tests/game/vaz/phone.h"
#include <gmock/gmock.h>

namespace Krell {
namespace {

using namespace testing;
using Map = std::map<std::string, std::string>;

// Made with other tools: both sides agree with the world, not only with each other.
TEST(ServerProtocolTest, BothSidesKnowTheCipherAndTheHandshake)
{
    // The game's side takes its key and its divisor from the settings of a running loop, while the
    // server's side below is handed the key.
    GameLoop loop([] {
        EngineOptions options;
        options.settings = GameSettings();
        return options;
    }());
    // The length has to be given: the key begins with a zero byte, at which a plain C string would
    // end.
    const std::string key("\0\1\2\3\4\5\6\7\10\11\12\13\14\15\16\17", 16);
    for (auto& [plain, enciphered] :
         Map{{"", "lU9k8uTobp7ugtICFmhImQ=="}, {"{\"status\":0}", "7Eiidr0GqSl2u8QPJkZqig=="}}) {
        bool isPacked;
        EXPECT_EQ(QXVazCrypto::Encode(plain, isPacked), enciphered);
        EXPECT_EQ(Standin::ToBase64(Standin::Encipher(key, plain)), enciphered);
    }
    EXPECT_EQ(VJVazLogin::Answer(123456789012, 1), 122355581);
    EXPECT_EQ(VJVazLogin::Answer(123456789012, 999), 122354782);
    EXPECT_EQ(VJVazLogin::Answer(5000, 3), 0);
}

// --- playing against it ----------------------------------------------------------------------------------------------

Map ProfileOf(Phone& phone)
{
    // Copied into the type in which the server keeps a profile, so that the two can be compared as
    // a whole.
    auto dictionary = phone.Profiles().CurrentDictionary().getDictionary();
    return {dictionary.begin(), dictionary.end()};
}

// Keeps the order of the post, so front() is the transaction that was made first.
std::vector<std::string> NamesIn(const Json& post)
{
    std::vector<std::string> names;
    for (auto& transaction : post["transactionList"]) names.push_back(transaction["transactionName"]);
    return names;
}

TEST(ServerTest, TheProfileReachesTheServerAndARunFollowsAtItsEnd)
{
    // The server is declared before the phone here and in the other tests, so the phone, which
    // refers to it, is gone first.
    GameServer server;
    Phone phone(server);
    // Has to be set before the phone logs in, since the login carries the build number, and as a
    // text.
    auto device = Device();
    device.buildNumber = 42;
    SetDevice(device);
    phone.UntilMenu("landing");
    phone.UntilOnline();
    phone.UntilPosted();
    EXPECT_EQ(server.Bodies("Login").front()["clientBuild"], "42");
    EXPECT_EQ(ServerDispatch::GetConnectionState(), ServerDispatch::ConnectionState::Connected);
    EXPECT_THAT(server.Endpoints(), IsSupersetOf({"First", "Login", "GetEvents", "PostPlayerState"}));
    auto post = server.Bodies("PostPlayerState").front();
    // The server has no profile of this player yet, so his first post builds on version 0 and
    // begins with the creation of the profile.
    EXPECT_EQ(post["baseStateVersion"], 0);
    EXPECT_EQ(NamesIn(post).front(), "StateCreationTransactionName");
    EXPECT_THAT(NamesIn(post), Contains("Starting new session"));
    // Kept in a variable, because find returns an iterator into it.
    auto requests = server.Requests();
    EXPECT_TRUE(std::ranges::find(requests, "PostPlayerState", &Standin::Request::endpoint)->isPacked);
    EXPECT_EQ(server.Lock()->accounts.at(1001).profile, ProfileOf(phone));
    EXPECT_EQ(server.Lock()->accounts.at(1001).version, phone.Profiles().GetInitialStateVersion());

    // Taken before the run. 720 frames in the middle of it, with rings earned, may not add a post;
    // the end of the run then brings everything at once.
    auto posts = server.Count("PostPlayerState");
    GameFlow::Instance()->StartFreeRun();
    phone.Until([] { return GameFlow::Instance()->RunInProgress(); }, 60);
    phone.Earn(30);
    phone.loop.Frames(12 * 60);
    EXPECT_EQ(server.Count("PostPlayerState"), posts) << "nothing is sent during a run";
    EndRun("Run", "Completed");
    phone.UntilPosted();
    auto account = server.Lock()->accounts.at(1001);
    EXPECT_EQ(account.profile["Rings"], ToText(phone.Rings()));
    EXPECT_EQ(account.profile, ProfileOf(phone));
    // Without this the next line would also hold if both scores were still 0.
    EXPECT_GT(account.bestScore, 0);
    EXPECT_EQ(account.bestScore, (*PlayerState::Instance())->BestScore);
    EXPECT_EQ(account.snapshot["playerData1"], (*PlayerState::Instance())->BestScoreSnapShotPlayerData1);
}

// --- two devices of one player ---------------------------------------------------------------------------------------

void FinishTutorial()
{
    // Both callers wait for the landing menu first and do this only on the player's first device;
    // the other device has to learn it from the profile.
    TutorialView::Current().CompletePhase(TutorialView::Phase::FTUE_Run_With_Second_Character, true);
}

int CloudRings() { return PlayerStateUIQuery().CloudGoldRings(); }

TEST(ServerTest, ASecondDeviceFindsThePlayersProfile)
{
    GameServer server;
    {
        // The block ends the first phone before the second starts: the game's instances are
        // global, so two phones can't run side by side.
        Phone first(server);
        first.UntilMenu("landing");
        FinishTutorial();
        first.Earn(77);
        first.UntilOnline();
        first.UntilPosted();
    }
    // From now on a device which the server doesn't know belongs to player 1001 and doesn't get an
    // account of its own. That is what makes the next phone his second device.
    server.Lock()->strangers = 1001;
    int rings = std::stoi(server.Lock()->accounts.at(1001).profile["Rings"]);
    Phone second(server);
    auto& dialogs = DialogSystem::Instance();
    // The condition also acts: it closes each dialog that is in the way and goes on waiting. It
    // leaves a dialog alone while that is still moving in or out.
    second.Until([&] { // today's prize may come first
        if (!dialogs.IsOpen() || dialogs.IsTransitioning()) return false;
        if (dialogs.CurrentPage()->Identifier() == "account_found") return true;
        return dialogs.CloseCurrentPage(), false;
    });
    EXPECT_EQ(second.Rings(), rings);
    EXPECT_EQ(server.Lock()->devices.size(), 2u);
    EXPECT_EQ(server.Count("GetPlayerState"), 1u);
}

// What the game wrote down when he left, and since he is back, is no reason to ask which profile he wants.
TEST(ServerTest, WhoTakesTurnsOnTwoDevicesFindsWhatHeHasJustEarned)
{
    GameServer server;
    TemporaryFolder folders[2];
    // Turns 0 and 2 use the first folder, 1 and 3 the second. On turn 2 the first device still has
    // the 10 rings it left with and must come to 20, the sum of both, without a question to the
    // player.
    for (int turn = 0; turn < 4; ++turn) {
        SCOPED_TRACE(turn);
        Phone phone(server, folders[turn % 2].Path(), Noon + TimeSpan(turn, 0, 0));
        phone.UntilMenu("landing");
        // Turn 1 needs this, when the second folder is new to the server.
        server.Lock()->strangers = 1001;
        if (turn == 0) FinishTutorial();
        phone.Until([&] { return phone.Rings() == 10 * turn; });
        phone.Earn(10);
        auto& inbox = *InboxManager::Instance();
        inbox.AddItem({}, {}, MenuPageIdentifier::sprite_drop, {}); // goes at the next start, and the gift moves up
        inbox.AddItem({}, {}, "GoldRing", 1, {});
        phone.UntilPosted();
        phone.Wait(5);
        // Lets the game do what it does when it is left, before the phone goes. The next turn on
        // this folder starts from what was written then.
        QXPluginController::OnGameApplicationQuit().Fire();
    }
}

TEST(ServerTest, TwoPhonesAreTwoPlayersWhoBefriendEachOther)
{
    GameServer server;
    // Neither phone gets a folder, so each is a new device with a new account. The first is there
    // only to leave account 1001 behind for the second.
    for (int64_t player : {1001, 1002}) {
        Phone phone(server);
        phone.UntilMenu("landing");
        phone.UntilOnline();
        EXPECT_EQ(*ServerDispatch::LocalPlayerID, player);
        if (player == 1001) continue;
        auto& friends = *ServerDispatchFriends::Instance();
        // Fills the list of player 1001, so that the request is turned down by his side. The
        // player who asks still has an empty list and must be able to ask again.
        for (int i = 0; i < 50; ++i) server.Lock()->accounts.at(1001).friends.insert(2000 + i);
        friends.RequestAddCustomFriend(server.Lock()->accounts.at(1001).friendCode);
        phone.Wait(1);
        EXPECT_TRUE(friends.IsAddFriendAvailable()) << "the full list is that of the other one";
        server.Lock()->accounts.at(1001).friends.clear();
        friends.RequestAddCustomFriend(server.Lock()->accounts.at(1001).friendCode);
        phone.Until([&] { return friends.FindUser(1001); });
        EXPECT_TRUE(server.Lock()->accounts.at(1001).friends.contains(1002));

        // Gives each device to a new account, so that the login which BeginAnew brings about is
        // that of another player on the same phone.
        for (auto& [device, owner] : server.Lock()->devices) owner = server.Lock()->NewAccount().id;
        ServerDispatch::Instance()->BeginAnew();
        phone.Until([&] { return !friends.FindUser(1001); }); // they aren't the next player's
    }
}

TEST(ServerTest, InAConflictThePlayerChooses)
{
    enum Choice { Device, Cloud };
    for (Choice choice : {Device, Cloud}) {
        SCOPED_TRACE(choice);
        GameServer server;
        Phone phone(server);
        phone.UntilMenu("landing");
        phone.UntilOnline();
        phone.UntilPosted();
        int base = phone.Profiles().GetInitialStateVersion(), before = phone.Rings();
        // As if another device had posted twice: the server's copy has 150 rings more and a
        // version that the phone hasn't seen. The 10 rings then make the phone post on the old
        // version, which is the conflict.
        server.Lock()->accounts.at(1001).profile["Rings"] = ToText(before + 150);
        server.Lock()->accounts.at(1001).version = base + 2;
        phone.Earn(10);
        phone.UntilDialog("cloud_conflict");
        // With 100 rings at the start the dialog would offer 250 from the server and 110 from the
        // device. Afterwards both sides must agree on the one that was chosen.
        EXPECT_EQ(CloudRings(), before + 150);
        EXPECT_EQ(PlayerStateUIQuery().DeviceGoldRings(), before + 10);
        choice == Device ? ServerConflictUIHelper().SyncDevice() : ServerConflictUIHelper().SyncCloud();
        phone.UntilPosted();
        int expected = choice == Device ? before + 10 : before + 150;
        EXPECT_EQ(phone.Rings(), expected);
        EXPECT_EQ(server.Lock()->accounts.at(1001).profile["Rings"], ToText(expected));
        // When the server's copy is taken there is nothing to revert, so the rest concerns the
        // device's choice only.
        if (choice == Cloud) continue;
        // The chosen profile is posted on top of the server's version, base + 2, and becomes base
        // + 3. Its first transaction takes back the 150 rings, which is why the delta is negative,
        // and names the version on which the phone had built.
        auto post = server.Bodies("PostPlayerState").back();
        EXPECT_EQ(post["baseStateVersion"], base + 2);
        auto& revert = post["transactionList"][0];
        EXPECT_EQ(revert["transactionName"],
                  "conflict: reverting from version " + ToText(base) + " to " + ToText(base + 2));
        EXPECT_EQ(revert["goldRingsDelta"], -150);
        EXPECT_EQ(revert["conflictLocalBaseVersion"], base);
        EXPECT_EQ(server.Lock()->accounts.at(1001).version, base + 3);
    }
}

// --- when things fail ------------------------------------------------------------------------------------------------

TEST(ServerTest, LoginsWaitLongerWhileNobodyAnswers)
{
    for (bool isSilent : {false, true}) {
        SCOPED_TRACE(isSilent);
        GameServer server;
        if (isSilent)
            server.Fail("First", Fault::Silence, "", 7);
        else
            server.Refuse(true);
        // Comes before the phone, so that the very first login is counted too.
        Trace::Start();
        Phone phone(server);
        std::vector<int> times;
        double first = 0;
        phone.Until(
            [&] {
                // The length of the list doubles as the number of logins seen so far; a time is
                // noted only when the count has moved on. All times are whole seconds since the
                // first login.
                if (TimesRaised("VJNETLoginStarted") == ptrdiff_t(times.size())) return false;
                if (times.empty()) first = Time::Real();
                times.push_back(int(std::lround(Time::Real() - first)));
                return times.size() == 6;
            },
            600);
        // When refused, the game waits 5, 30, 60, 120 and again 120 seconds. When nobody answers,
        // each attempt takes 15 seconds longer before it fails, so the first gaps are 20, 45, 75
        // and 135. The last one there is 20 again.
        EXPECT_THAT(times, isSilent ? ElementsAre(0, 20, 65, 140, 275, 295) : ElementsAre(0, 5, 35, 95, 215, 335));
    }
}

TEST(ServerTest, AnAgeingSessionIsRenewedAndAForgottenOneReplaced)
{
    GameServer server;
    Phone phone(server);
    phone.UntilMenu("landing");
    phone.UntilOnline();
    phone.UntilPosted();
    // Counts are compared with this one below, so the number of logins at the start doesn't
    // matter.
    auto logins = server.Count("Login");
    // Forward takes minutes, Wait takes seconds. After 41 minutes the session is renewed by a
    // KeepAlive, and the post that follows must already carry the new token.
    phone.Forward(41);
    phone.Wait(2);
    phone.Earn(1);
    phone.Wait(6);
    EXPECT_EQ(server.Count("KeepAlive"), 1u);
    auto requests = server.Requests();
    auto keepAlive = std::ranges::find(requests, "KeepAlive", &Standin::Request::endpoint);
    EXPECT_EQ(requests.back().endpoint, "PostPlayerState");
    EXPECT_NE(requests.back().token, keepAlive->token);
    EXPECT_EQ(server.Count("Login"), logins);
    // After this longer gap a KeepAlive isn't tried any more: its count stays at one and a login
    // comes instead. The same holds when the clock is put back by a day.
    phone.Forward(56);
    phone.Wait(2);
    EXPECT_EQ(server.Count("Login"), logins + 1);
    phone.Forward(-24 * 60);
    phone.Wait(2);
    EXPECT_EQ(server.Count("Login"), logins + 2);
    EXPECT_EQ(server.Count("KeepAlive"), 1u);

    phone.Wait(130);
    phone.Earn(5);
    server.Fail("PostPlayerState", Fault::HttpStatus, "401");
    phone.Until([&] { return phone.Session() == Phone::State::InErrorLogin; });
    phone.UntilPosted();
    auto posts = server.Bodies("PostPlayerState");
    // The refused post is the last but one. Its transactions must come again unchanged after the
    // new login, or what the player earned would be lost.
    EXPECT_EQ(posts[posts.size() - 2]["transactionList"], posts.back()["transactionList"]);
    EXPECT_EQ(server.Count("Login"), logins + 3);

    // He stands in a menu, and nothing of his has to be posted.
    phone.Wait(130);
    // Both are refused, so the leaderboard's 401 is confirmed by KeepAlive and leads to one login.
    for (auto* endpoint : {"GetFriendLeaderboard", "KeepAlive"}) server.Fail(endpoint, Fault::HttpStatus, "401");
    ServerDispatchFriends::Instance()->FetchFriendsLeaderboard();
    phone.Wait(20);
    EXPECT_EQ(server.Count("Login"), logins + 4);
    // One that refuses whatever it is asked starts no endless round.
    server.Fail("GetFriendLeaderboard", Fault::HttpStatus, "401", 1000);
    auto signs = server.Count("KeepAlive");
    // Now KeepAlive succeeds while the leaderboard goes on refusing. The session is therefore
    // good: 180 requests may cause no login and at most four KeepAlives.
    for (int second = 0; second < 180; ++second) {
        ServerDispatchFriends::Instance()->FetchFriendsLeaderboard();
        phone.Wait(1);
    }
    EXPECT_EQ(server.Count("Login"), logins + 4);
    EXPECT_LE(server.Count("KeepAlive"), signs + 4);
}

TEST(ServerTest, NobodyTalksToAServerWhichCannotProveItsName)
{
    const long year = 365 * 24 * 3600;
    // Three certificates with one flaw each: another name, a term that ended an hour ago, a root
    // which the game doesn't know. The fourth has none and shows that the others fail for their
    // flaw and not for the setup.
    GameServer::Options cases[] = {
        {.names = "DNS:elsewhere"}, {.secondsValid = -3600}, {.hasKnownRoot = false}, {.secondsValid = year}};
    for (auto& options : cases) {
        // The good case is known by its term alone, so a bad one may not use a year as well.
        bool isGood = options.secondsValid == year;
        GameServer server(options);
        Phone phone(server);
        phone.UntilMenu("landing");
        phone.Wait(3);
        EXPECT_EQ(ServerDispatch::IsServerOnline(), isGood);
        // Not even a refused request may arrive: the certificate is checked before the game sends
        // anything.
        EXPECT_EQ(server.Requests().empty(), !isGood);
        phone.Until([&] { return isGood || server.BrokenHandshakes() > 0; }, 20); // it may notice later than the game
        EXPECT_EQ(server.BrokenHandshakes() > 0, !isGood);
    }
}

TEST(ServerTest, EachOddReplyEndsInOneCallWithItsStatus)
{
    GameServer server;
    Phone phone(server);
    phone.UntilMenu("landing");
    phone.UntilOnline();
    phone.UntilPosted();
    // Points back to the endpoint that is asked, so each redirect followed is counted there as one
    // more request.
    auto here = "https://localhost:" + ToText(server.Port()) + "/VeloxKrell23/KeepAlive.qx";
    using Status = QXVazInterfaceStatus;
    // The fault strikes the first few requests, as many as times says; requests is how many the
    // server must see in all. Six redirects are followed: with six the seventh request is
    // answered, with seven the game gives up and reports the last one, 302, as 0x2000012E. A
    // connection closed at once is tried seven times, but one closed late only once more.
    struct Case {
        Fault::Kind kind;
        std::string value;
        int times;
        int status;
        size_t requests = 1;
    } cases[] = {
        {Fault::HttpStatus, "404", 1, 0x20000194},
        {Fault::Redirect, here, 7, 0x2000012E, 7},
        {Fault::Redirect, here, 6, 0, 7},
        {Fault::Redirect, "http://localhost:1/", 1, Status::HTTPError},
        {Fault::Close, "", 7, Status::HTTPError, 7},
        {Fault::LateClose, "", 1, 0, 2},
        {Fault::Silence, "", 1, Status::HTTPError},
        {Fault::Chunked, "", 1, 0},
        {Fault::LowerCase, "", 1, 0},
        {Fault::Text, "[1]", 1, Status::MissingStatus},
        {Fault::Text, "null", 1, Status::JSONError},
        {Fault::Text, "", 1, Status::JSONError},
        {Fault::WithoutKey, "authenticationToken", 1, Status::DeserialiseError},
        {Fault::Status, "9", 1, VJVaz::Status::ServerBusy},
        {Fault::BadBase64, "", 1, Status::JSONError},
        {Fault::BadPadding, "", 1, Status::JSONError},
        {Fault::BadGzip, "", 1, Status::JSONError},
        {Fault::Bomb, "", 1, Status::JSONError},
        {Fault::CloseInBody, "", 1, Status::JSONError},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(ToText(int(c.kind)) + " " + c.value);
        auto token = VJVaz::AuthenticationToken();
        auto before = server.Count("KeepAlive");
        server.Fail("KeepAlive", c.kind, c.value, c.times);
        std::vector<int> heard;
        phone.Send(VJVazKeepAlive::send({1, false}, [&](int status, auto*) { heard.push_back(status); }));
        phone.Until([&] { return !heard.empty(); }, 20);
        // Leaves time for a second call, which would make the list longer than the one status
        // expected.
        phone.Wait(1);
        EXPECT_THAT(heard, ElementsAre(c.status));
        EXPECT_EQ(server.Count("KeepAlive") - before, c.requests);
        // The token changes exactly when the request succeeds.
        EXPECT_EQ(VJVaz::AuthenticationToken() != token, c.status == 0);
        // A fault that wasn't used up must not strike in the next case.
        server.ClearFaults();
    }
}

// --- what else comes from there --------------------------------------------------------------------------------------

TEST(ServerTest, AnEventIsEnteredRunAndSeenInItsTable)
{
    GameServer server;
    // The score also serves as the player's id, which keeps the five rivals apart.
    for (int64_t score : {100, 90, 80, 20, 10}) {
        Json team = {{"playerData1", 1}, {"playerData2", 0}};
        Json row = {{"score", score}, {"playerId", score}, {"name", "Rival"}, {"playerRating", 0}, {"snapshot", team}};
        server.Lock()->rivals.push_back(row);
    }
    // The two numbers are the start and the end in hours from now. Event 12 is running, 13 begins
    // within a day and 14 an hour beyond it.
    server.Lock()->AddEvent({{"eventId", 12}, {"scoringStat", "collect_rings"}}, -1, 30);
    server.Lock()->AddEvent({{"eventId", 13}}, 23, 60);
    server.Lock()->AddEvent({{"eventId", 14}}, 25, 60);
    Phone phone(server);
    phone.UntilMenu("landing");
    phone.UntilOnline();
    auto& events = *EventsController::Instance();
    phone.Until([&] { return events.HasEvent(12); });
    EXPECT_TRUE(events.HasEvent(13));
    EXPECT_FALSE(events.HasEvent(14)) << "it is more than a day away";

    {
        // The block closes the writer, so that the ticket is in the profile before the event is
        // opened.
        PlayerStateWriter writer("Test");
        writer.PlayerState().AddTickets(1);
    }
    EventInfo::Open(events.FindEvent(12));
    phone.UntilMenu("Events_Info");
    EventInfo::Instance->Get()->StartEvent();
    phone.Until([] { return GameFlow::Instance()->RunInProgress(); }, 60);
    EXPECT_EQ(server.Count("EventEnter"), 1u);
    // The event scores collect_rings, so this statistic is what counts, and the 40 appear again as
    // the entry's score.
    PlayerStats::Instance()->IncreaseStatBy(GenericPlayerStat::RingsCollected, 40);
    EndRun("Run", "Died");
    phone.UntilPosted();
    EXPECT_EQ(server.Lock()->accounts.at(1001).entries.at(12).score, 40);
    phone.Until([&] { return server.Count("EventData") > 0; });
    // The server counts the request before the game has read the reply, so the game gets a few
    // frames to take it in.
    phone.loop.Frames(5);
    EXPECT_EQ(events.FindEvent(12)->Progress(), 40);
    // 40 is below 100, 90 and 80 and above 20 and 10.
    EXPECT_EQ(events.FindEvent(12)->LocalPlayerRanking().position, 4) << "among the five rivals";

    phone.UntilMenu("results");
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing, true);
    // Three hours on, event 14 is 22 hours away and has to appear without a new start of the game.
    phone.Forward(3 * 60);
    phone.Until([&] { return events.HasEvent(14); }, 20);
}

// Nobody gets the prize of somebody else because he was still on his way home.
TEST(ServerTest, ARunAcrossTheEndOfALeagueCounts)
{
    GameServer server;
    // The threshold is the last place that still gets the prize: here the first place gets the
    // GoldBox and the others down to the ninth the SilverBox.
    auto prize = [](int place, const char* product) {
        return Json{{"threshold", place}, {"rewardList", {{{"productId", product}, {"quantity", 1}}}}};
    };
    // A rival with a single point, whom the player has to beat to be first.
    server.Lock()->accounts[7].entries[1].score = 1;
    // Ends 0.01 hours, which is 36 seconds, from now: long enough to enter and to start the run,
    // short enough to end during it. It is given no id and gets 1.
    server.Lock()->AddEvent({{"type", 1}, {"rewards", {prize(1, "GoldBox"), prize(9, "SilverBox")}}}, -1, 0.01);
    Phone phone(server);
    phone.UntilMenu("landing");
    phone.UntilOnline();
    auto& events = *EventsController::Instance();
    phone.Until([&] { return events.HasEvent(1); });
    auto event = events.FindEvent(1);
    ServerDispatchEvents::Instance()->EnterEvent(1);
    events.StartEventRun(*event);
    GameFlow::Instance()->GameStartSelected(RunType::Event, event);
    phone.Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
    phone.Until([&] { return event->HasExpired(); }, 60);
    // These rings come after the event has expired, but the run began before, so they must still
    // count.
    PlayerStats::Instance()->IncreaseStatBy(GenericPlayerStat::RingsCollected, 40);
    EndRun("Run", "Died");
    phone.UntilMenu("results");
    phone.Until([&] { return event->Def().IsClosed(); }, 600);
    // The league closes only later, and the run's score has to be in by then. The first place
    // brings two messages: the one about the rank, with the score in it, and the GoldBox.
    EXPECT_EQ(event->LocalPlayerRanking().position, 1);
    auto messages = server.Lock()->accounts.at(1001).messages;
    ASSERT_EQ(messages.size(), 2u);
    int64_t score = server.Lock()->accounts.at(1001).entries.at(1).score;
    EXPECT_EQ(messages[0]["messageBody"], "EVENT_RANK_PROMOTED_BODY,1," + ToText(score) + ",1");
    EXPECT_EQ(messages[1]["giftProductId"], "GoldBox");
    phone.Until([] { return ServerDispatchEvents::Instance()->PlayerRank() == 1; }, 60);
}

TEST(ServerTest, EverybodysDayHasItsEvent)
{
    const int64_t hour = 3'600'000, begin = 1'777'896'000'000; // noon in UTC
    Standin::World world;
    world.time = begin;
    world.Fill();
    // Three days in steps of half an hour, so that midnight in each of the zones is passed several
    // times.
    for (; world.time < begin + 72 * hour; world.time += hour / 2) {
        // The reply isn't looked at; the request is made for what it does to the world's events at
        // the new time.
        world.Answer("First", "", {}, {});
        for (int zone : {-12, 0, 9, 14})
            EXPECT_EQ(std::ranges::count_if(world.events,
                                            [&](auto& event) {
                                                // The event's times are compared with the player's
                                                // local clock. At noon in UTC it is midnight in zone
                                                // -12, but two in the morning of the next day in
                                                // zone 14, so the events of two days have to be
                                                // there at once. The end doesn't belong to an event,
                                                // so none overlaps with the next.
                                                int64_t here = world.time + zone * hour;
                                                return event["type"] == 2 && event["state"] == 1 &&
                                                       event["startTimeUTC"] <= here && here < event["endTimeUTC"];
                                            }),
                      1)
                << zone << " " << (world.time - begin) / hour;
    }
}

TEST(ServerTest, AMessageIsReadClaimedAndGone)
{
    GameServer server;
    // Given to each new account. The comma and the letter beyond ASCII must come through
    // unchanged.
    server.Lock()->welcome = {{{"messageId", 501},
                               {"messageType", 196},
                               {"messageFlags", 1},
                               {"giftProductId", "GoldRing"},
                               {"giftQuantity", 1},
                               {"messageCaption", "You, there"},
                               {"messageBody", "Well, well, \u00fc"}}};
    Phone phone(server);
    phone.UntilMenu("landing");
    phone.UntilOnline();
    auto& inbox = *InboxManager::Instance();
    // An item from the server has a message id above 0. Only the last item is looked at, which is
    // where the tests expect it.
    auto remote = [&]() -> std::optional<InboxManager::InboxItem> {
        auto last = inbox.GetItem(inbox.NumItems() - 1);
        return last.MessageID > 0 ? std::optional(last) : std::nullopt;
    };
    phone.Until([&] { return remote().has_value(); });
    EXPECT_EQ(inbox.LookUpRemoteItemCaption(501), "You, there");
    EXPECT_EQ(inbox.LookUpRemoteItemDescription(501), "Well, well, \u00fc");
    int rings = phone.Rings();
    // The prize is in the profile at once, before the server knows. The message leaves the server
    // only with the post that names the claim.
    inbox.ClaimPrize(*remote());
    EXPECT_GT(phone.Rings(), rings);
    phone.UntilPosted();
    EXPECT_THAT(NamesIn(server.Bodies("PostPlayerState").back()), Contains("Claim Remote Inbox Item"));
    EXPECT_TRUE(server.Lock()->accounts.at(1001).messages.empty());
    // The id is remembered so that the message isn't offered again. It is dropped once the
    // server's list, fetched for message 502, no longer has it.
    EXPECT_THAT((*PlayerState::Instance())->ClaimedRemoteInboxItems, ElementsAre(501));

    {
        // The block gives the world back before the phone runs on, as the server needs it to
        // answer.
        auto world = server.Lock();
        world->SendMessage(*world->Find(1001), {{"messageBody", "Another"}, {"messageFlags", 1}});
    }
    phone.Earn(1); // the answer to the next post tells
    phone.Until([&] { return remote() && remote()->MessageID == 502; }, 20);
    EXPECT_THAT((*PlayerState::Instance())->ClaimedRemoteInboxItems, IsEmpty());
    phone.UntilPosted();

    { // His other device claims it.
        auto world = server.Lock();
        auto& account = world->accounts.at(1001);
        account.messages.clear();
        account.profile["Rings"] = "5000";
        // The higher version is what tells the phone that the server's profile is newer. As
        // everything of its own was posted before, it must take it over without a conflict, and
        // the claimed message goes from its inbox.
        ++account.version;
    }
    ServerDispatch::Instance()->BeginAnew();
    phone.Until([&] { return phone.Rings() == 5000; });
    EXPECT_FALSE(remote());
}

TEST(ServerTest, TheKidsEditionSendsNothing)
{
    GameServer server;
    Phone phone(server, {}, Noon, "kids");
    phone.UntilMenu("landing");
    GameFlow::Instance()->StartFreeRun();
    phone.Until([] { return GameFlow::Instance()->RunInProgress(); }, 60);
    EndRun("Run", "Completed");
    phone.UntilMenu("results");
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::leaderboards, true);
    // Ten minutes on a page that would show data from the server, after a whole run. Not one
    // connection may be opened, which says more than that no request arrived.
    phone.Wait(600);
    EXPECT_EQ(server.Connections(), 0);
    EXPECT_EQ(ServerDispatch::GetConnectionState(), ServerDispatch::ConnectionState::Disabled);
    EXPECT_EQ(phone.Profiles().GetInitialStateVersion(), 0);
    EXPECT_TRUE(DialogSystem::Instance().Empty());
}

TEST(ServerTest, QuittingInTheMiddleOfARequestLosesNothing)
{
    GameServer server;
    TemporaryFolder folder;
    int rings;
    {
        Phone phone(server, folder.Path());
        phone.UntilMenu("landing");
        phone.UntilOnline();
        phone.Earn(10);
        // The server takes the post but doesn't answer, so the phone goes without knowing whether
        // its rings have arrived.
        server.Fail("PostPlayerState", Fault::LateSilence);
        phone.Until([&] { return server.Silent() > 0; });
        rings = phone.Rings();
    }
    // Read after the first phone is gone. The unanswered post may or may not be in it, so the
    // check below asks only that the version hasn't gone back.
    auto version = server.Lock()->accounts.at(1001).version;
    // The same folder makes it the same device. It finds the rings in its own file and must not
    // take its own unanswered post for that of another device.
    Phone phone(server, folder.Path());
    phone.UntilMenu("landing");
    phone.UntilOnline();
    EXPECT_EQ(phone.Rings(), rings);
    phone.UntilPosted();
    EXPECT_GE(server.Lock()->accounts.at(1001).version, version);
    EXPECT_EQ(server.Lock()->accounts.at(1001).profile, ProfileOf(phone));
    EXPECT_FALSE(phone.Profiles().IsInConflict());
}

} // namespace
} // namespace Krell
