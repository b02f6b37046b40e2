// Whether one can trust the server with one's rings: two devices of a player, and everything that goes wrong on the
// way.
//
// KRELL_ROUNDS=1000 KRELL_SEED=7 build/development/tests/game_tests --gtest_filter=TrustTest.*
#include "game/menus/dialogs/server_dialogs.h"
#include "game/platform/device_utils.h"
#include "game/profile/progression/player_stats.h"
#include "game/store/ads/krell_ad_settings.h"
#include "game/views/tutorial_view.h"
#include "tests/game/store/app_store_answers.h"
#include "tests/game/vaz/phone.h"
#include <random>

namespace Krell {
namespace {

int FromEnvironment(const char* name, int otherwise)
{
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

void Copy(const TemporaryFolder& from, const TemporaryFolder& to)
{
    std::filesystem::remove_all(to.Path());
    std::filesystem::copy(from.Path(), to.Path(), std::filesystem::copy_options::recursive);
}

struct Device {
    TemporaryFolder folder;
    std::string id;           // by which the server knows it
    std::optional<int> rings; // what its player counts on; none before its first start
    double minutes = 0;       // that its clock is ahead
};

struct Trust {
    explicit Trust(uint32_t seed) : m_chance(seed)
    {
        StartServer();
        for (int i = 0; i < 2; ++i) m_server->Lock()->NewAccount();
    }

    int Roll(int sides) { return int(m_chance() % uint32_t(sides)); }

    void StartServer()
    {
        int port = m_server ? m_server->Port() : 0;
        m_server.reset();
        m_server.emplace(Standin::Server::Options{.folder = m_folder.Path(), .port = port, .settings = GameSettings()});
        m_server->Lock()->strangers = 1001;
        for (auto& [id, garden] : m_gardens) // nobody has asked for the newest ones: they weren't written yet
            garden = m_server->Lock()->accounts.at(id).profile["Garden.Item[0]"];
    }

    void AddFaults()
    {
        const char* endpoints[] = {"First",           "Login",          "PostPlayerState",
                                   "PostPlayerState", "GetPlayerState", "KeepAlive"};
        std::pair<Fault::Kind, const char*> faults[] = {
            {Fault::Status, "9"},    {Fault::HttpStatus, "401"}, {Fault::HttpStatus, "503"},
            {Fault::Silence, ""},    {Fault::LateSilence, ""},   {Fault::Close, ""},
            {Fault::LateClose, ""},  {Fault::LateClose, ""},     {Fault::CloseInBody, ""},
            {Fault::BadPadding, ""}, {Fault::Text, "null"},      {Fault::WithoutKey, "status"}};
        for (int i = Roll(4); i > 0; --i) {
            auto& [kind, value] = faults[Roll(std::size(faults))];
            m_server->Fail(endpoints[Roll(std::size(endpoints))], kind, value, 1 + Roll(8) / 7 * 7);
        }
    }

    // One sitting on a device; its end is a kill as often as not.
    void Play(Device& device, bool isCalm)
    {
        Trace::Start();
        if (Roll(3) == 0) PlayLaterVersion();
        TemporaryFolder killed;
        bool isKilled = !isCalm && Roll(2);
        {
            Phone phone(*m_server, device.folder.Path(), Noon + TimeSpan::FromMinutes(m_minutes + device.minutes));
            phone.UntilMenu("landing");
            device.id = QXPlugin::Utils::GetDeviceId();
            m_loads = 1; // of the saved game
            if (!device.rings) device.rings = phone.Rings();
            Live(phone, device);
            Tell(&device == devices ? "first device starts with" : "second device starts with", *device.rings);
            if (isCalm) {
                phone.Until([&] { return Live(phone, device), IsSettled(phone); }, 1000);
            } else
                for (int frames = Roll(900); frames > 0; --frames) {
                    if (Roll(60) == 0) Change(device);
                    if (Roll(2000) == 0) StartServer(), Tell("server restarts", 0);
                    phone.loop.Frames(1, 0.1);
                    Live(phone, device);
                }
            Live(phone, device);
            phone.loop.errors.clear(); // of the failures
            Tell(isKilled ? "killed with" : "ends with", *device.rings);
            if (isKilled) Copy(device.folder, killed);
        }
        if (isKilled) Copy(killed, device.folder);
        m_minutes += 1 + Roll(100);
        for (auto& [id, account] : m_server->Lock()->accounts) {
            if (auto name = account.profile["AppRatedVersion"]; !name.empty()) {
                EXPECT_EQ(name, ToText(id));
            }
            if (m_gardens.contains(id)) {
                EXPECT_EQ(account.profile["Garden.Item[0]"], m_gardens[id]);
            }
        }
    }

    // His third device has been updated already. What it brings is nothing to the others, and they leave it alone.
    void PlayLaterVersion()
    {
        for (auto& [id, account] : m_server->Lock()->accounts)
            if (account.version > 0) {
                m_gardens[id] = account.profile["Garden.Item[0]"] = ToText(id) + " " + ToText(Roll(1000));
                ++account.version;
            }
    }

    void Change(Device& device)
    {
        int rings = Roll(100) - 20;
        if (*device.rings + rings < 0) return;
        Phone::Earn(rings);
        *device.rings += rings;
        Tell("earned", rings);
    }

    // What a player does and sees in each frame.
    void Live(Phone& phone, Device& device)
    {
        auto& dialogs = DialogSystem::Instance();
        if (dialogs.IsOpen() && !dialogs.IsTransitioning()) {
            if (dialogs.CurrentPage()->Identifier() == "cloud_conflict" && phone.Profiles().IsInConflict())
                Roll(2) ? ServerConflictUIHelper().SyncCloud() : ServerConflictUIHelper().SyncDevice();
            dialogs.CloseCurrentPage();
        }
        // Only the server's copy may take the place of what he counts on.
        if (std::exchange(m_loads, Loads()) != m_loads) {
            device.rings = RingsOnServer();
            Tell("server's copy", *device.rings);
        }
        EXPECT_EQ(phone.Rings(), *device.rings) << LastChanges(phone);
        device.rings = phone.Rings(); // told once
        CheckName(phone);
    }
    // Each profile bears its player's number: no other one may ever get it.
    void CheckName(Phone& phone)
    {
        auto owner = ToText(*ServerDispatch::LastUsedPlayerID);
        auto name = (*PlayerState::Instance())->AppRatedVersion.value_or("");
        if (!name.empty()) {
            EXPECT_EQ(name, owner);
        } else if (IsSettled(phone)) {
            PlayerStateWriter writer("Name");
            writer.PlayerState().SetAppRated(owner);
        }
    }
    static std::string LastChanges(Phone& phone)
    {
        std::string all;
        for (auto& change : phone.Profiles().PlayerStateDataTransactions())
            all += *change.TransactionName + " " + ToText(change.GoldRingsDelta) + "\n";
        return all;
    }
    void Tell(const char* what, int number)
    {
        if (std::getenv("KRELL_TELL")) std::cerr << "  " << what << " " << number << "\n";
    }
    static ptrdiff_t Loads() { return TimesRaised("PlayerStateLoadComplete"); }
    Standin::Account AccountOfPlayer() { return m_server->Lock()->accounts.at(*ServerDispatch::LocalPlayerID); }
    int RingsOnServer() { return std::atoi(AccountOfPlayer().profile["Rings"].c_str()); }
    bool IsSettled(Phone& phone)
    {
        return ServerDispatch::IsServerOnline() && phone.Session() == Phone::State::Idle &&
               !phone.Profiles().HasTransactionsPending() && !*ServerDispatch::PlayerStateFetchRequired &&
               phone.Profiles().GetInitialStateVersion() == AccountOfPlayer().version;
    }

    TemporaryFolder m_folder;
    std::optional<Standin::Server> m_server;
    Device devices[2];

private:
    std::minstd_rand m_chance;
    std::map<int64_t, std::string> m_gardens;
    ptrdiff_t m_loads = 0;
    double m_minutes = 0;
};

TEST(TrustTest, NoRingIsLostOrCountedTwice)
{
    Trust trust(uint32_t(FromEnvironment("KRELL_SEED", 1)));
    trust.Play(trust.devices[0], true);
    for (int round = 0; round < FromEnvironment("KRELL_ROUNDS", 10) && !testing::Test::HasFailure(); ++round) {
        SCOPED_TRACE("round " + ToText(round));
        trust.AddFaults();
        auto& device = trust.devices[trust.Roll(2)];
        if (trust.Roll(4) == 0) device.minutes = trust.Roll(3000) - 1500;
        if (trust.Roll(5) == 0) trust.m_server->Lock()->devices[device.id] = 1001 + trust.Roll(2);
        trust.Play(device, false);
    }
    trust.m_server->ClearFaults();
    for (auto& device : trust.devices) trust.m_server->Lock()->devices[device.id] = 1001;
    for (int i : {0, 1, 0}) trust.Play(trust.devices[i], true);
    EXPECT_EQ(trust.devices[0].rings, trust.devices[1].rings);
    EXPECT_EQ(ToText(*trust.devices[0].rings), trust.m_server->Lock()->accounts.at(1001).profile["Rings"]);
    for (auto& violation : trust.m_server->Violations()) ADD_FAILURE() << "Against the protocol: " << violation;
}

// Three players with a phone each. The server comes back from backups that may be older than a player, phones give way
// to new ones that get the game's files, and answers are lost on the way.
TEST(TrustTest, WhatWasEarnedAndPaidOutlivesBackupsAndNewPhones)
{
    struct Player {
        TemporaryFolder phone;
        int rings = 0, payments = 0;
    } players[3];
    std::minstd_rand chance(uint32_t(FromEnvironment("KRELL_SEED", 1)));
    auto roll = [&](int sides) { return int(chance() / 7 % uint32_t(sides)); };
    GameServer server;
    auto backup = server.Lock()->ToJson();
    for (int round = 0; round < FromEnvironment("KRELL_ROUNDS", 12) && !testing::Test::HasFailure(); ++round) {
        int who = roll(3);
        auto& player = players[who];
        bool isRestored = roll(3) == 0, isNewPhone = roll(4) == 0, isLost = roll(4) == 0;
        SCOPED_TRACE("round " + ToText(round) + ", player " + ToText(who) + (isRestored ? ", backup" : "") +
                     (isNewPhone ? ", new phone" : "") + (isLost ? ", lost answer" : ""));
        if (isRestored) server.Lock()->FromJson(backup);
        if (isNewPhone) std::filesystem::remove(player.phone.Path() / "preferences"); // the device's identity
        if (isLost) server.Fail(roll(2) ? "Login" : "PostPlayerState", Fault::LateClose);
        Phone phone(server, player.phone.Path(), Noon + TimeSpan::FromHours(round));
        phone.UntilOnline();
        phone.Wait(20);
        EXPECT_EQ(phone.Rings(), player.rings);
        EXPECT_EQ((*PlayerState::Instance())->GarnetRingsPurchased, player.payments * 25);
        EXPECT_EQ(KrellAdSettings::IsPayingUser(), player.payments > 0);
        if (roll(4) == 0) server.Lock()->FromJson(backup);
        if (roll(4) == 0) {
            auto name = ToText(who);
            Bridge::Post("WQPluginSocial", "OnLoginSuccess", (roll(2) ? "fb\n" : "gc\n") + name + "\n" + name);
            phone.Wait(2);
        }
        phone.Earn(1 + who);
        player.rings += 1 + who;
        if (roll(3) == 0) ProvideContent("garnetpacks", ToText(who) + " " + ToText(++player.payments));
        phone.Wait(10);
        if (roll(2)) phone.UntilPosted();
        phone.loop.errors.clear(); // of the lost answers
        if (roll(3) == 0) backup = server.Lock()->ToJson();
    }
}

// The server comes back from a backup, and his other phone is used first. The backup may be older than he is: then the
// server has made him anew, under another number. Or his version is one that both phones have come to, perhaps after a
// login of this one that led to nothing, or between its login and its next request.
TEST(TrustTest, WhatTheServerHasForgottenIsNotDroppedUnasked)
{
    enum Course { Usual, Newcomer, Interrupted, DuringLogin };
    using Case = std::pair<Course, int>;
    for (auto [course, further] :
         {Case(Usual, 1), {Newcomer, 1}, {Usual, 0}, {Usual, -2}, {Interrupted, 0}, {DuringLogin, 0}}) {
        SCOPED_TRACE("course " + ToText(int(course)) + ", " + ToText(further) + " further");
        GameServer server;
        TemporaryFolder phones[2];
        auto backup = server.Lock()->ToJson();
        std::optional<Standin::Account> late; // what another phone posts once this one has logged in
        int hour = 0;
        auto version = [&] {
            int highest = 0;
            for (auto& [id, account] : server.Lock()->accounts) highest = std::max(highest, account.version);
            return highest;
        };
        auto play = [&](int i, int runs, int until = 0) {
            Phone phone(server, phones[i].Path(), Noon + TimeSpan::FromHours(hour++));
            phone.UntilOnline();
            if (late) server.Lock()->accounts.at(1001) = *std::exchange(late, {});
            if (hour <= 2) Bridge::Post("WQPluginSocial", "OnLoginSuccess", "fb\nanna\nAnna");
            phone.Wait(10);
            for (int run = 0; run < runs || version() < until; ++run) {
                if (run < runs) PlayerStats::Instance()->IncreaseStatBy(GenericPlayerStat::NumberOfRuns, 1);
                phone.Earn(1);
                phone.Wait(6); // each is posted
            }
            phone.Wait(10);
            auto& dialogs = DialogSystem::Instance();
            return ToText(phone.Rings()) + (dialogs.IsOpen() ? " " + dialogs.CurrentPage()->Identifier() : "");
        };
        play(0, 1);
        play(1, 0);
        if (course != Newcomer) backup = server.Lock()->ToJson();
        EXPECT_EQ(play(0, 5), "6");
        int before = version();
        server.Lock()->FromJson(backup);
        if (course == Interrupted) {
            for (auto endpoint : {"PostPlayerState", "GetPlayerState"})
                server.Fail(endpoint, Fault::HttpStatus, "503", 9);
            play(0, 0);
            server.ClearFaults();
        }
        play(1, 2, before + further);
        if (course == DuringLogin) {
            late = server.Lock()->accounts.at(1001);
            server.Lock()->FromJson(backup);
        }
        EXPECT_EQ(play(0, 0), "6 cloud_conflict");
    }
}

// This phone has played, and the server doesn't know it, or this phone doesn't know that it does.
TEST(TrustTest, HeIsAskedOnceAndOnlyWhereBothPhonesHoldSomething)
{
    enum Reason { Offline, Letter, Advert, Tickets, Backup, NoAnswer, OldFiles, SameFiles, ClockWasAhead, NewPhone };
    struct Case {
        const char* other;
        Reason reason;
        int here, there; // runs
        std::string expected;
    };
    for (auto& [other, reason, here, there, expected] :
         {Case{"was only opened", Offline, 1, 0, "2"},
          {"has played, too", Offline, 1, 3, "2 cloud_conflict"},
          {"has played, and this one has only put a letter and old offers away", Letter, 0, 1, "2"},
          {"was only opened on the day after a ticket's advert", Advert, 1, 0, "2"},
          {"was given tickets", Tickets, 1, 0, "2 cloud_conflict"},
          {"was only opened after the backup", Backup, 5, 0, "6"},
          {"has played more since the backup", Backup, 2, 4, "3 cloud_conflict"},
          {"goes on from a backup far back", Backup, 110, 2, "111 cloud_conflict"},
          {"was only opened, and has what was posted here", NoAnswer, 1, 0, "2"},
          {"goes on from what was posted here", NoAnswer, 1, 3, "5"},
          {"has what this phone has lost", OldFiles, 1, 0, "2 cloud_conflict"},
          {"was set up from a copy of this one", SameFiles, 1, 2, "2 cloud_conflict"},
          {"was, too, and this one's clock had once been ahead", ClockWasAhead, 1, 1, "2 cloud_conflict"},
          {"was replaced by this one, and posts what both hold", NewPhone, 1, 0, "2"}}) {
        SCOPED_TRACE(other);
        GameServer server;
        TemporaryFolder phones[2];
        int hour = 0;
        auto play = [&](int i, int runs) {
            auto ahead = TimeSpan::FromDays(reason == ClockWasAhead && hour == 0);
            Phone phone(server, phones[i].Path(), Noon + TimeSpan::FromHours(hour++) + ahead);
            phone.Wait(20);
            auto& dialogs = DialogSystem::Instance();
            auto question = dialogs.IsOpen() ? " " + dialogs.CurrentPage()->Identifier() : "";
            ServerConflictUIHelper().SyncDevice(); // his answer, if he was asked
            if (reason == NoAnswer && i == 0 && runs > 0 && hour > 2)
                server.Fail("PostPlayerState", Fault::LateSilence);
            if (reason == Letter && i == 0) {
                PlayerStateWriter writer("Letter");
                writer.AttachMessageClaim({7});
                writer.PlayerState().SetTargettedOfferPurchaseID(hour);
            }
            if (reason == Advert && hour == 1) // until the other phone is opened
                PlayerStateWriter("Advert").PlayerState().SetWatchedLastTicketRefresh(Time::DeviceLocal() -
                                                                                      TimeSpan::FromHours(21.5));
            if (reason == Tickets && i == 1 && hour == 4) {
                PlayerStateWriter writer("Gift");
                writer.PlayerState().AddTickets(3);
                writer.AttachMessageClaim({7});
            }
            for (; runs > 0; --runs) {
                PlayerStats::Instance()->IncreaseStatBy(GenericPlayerStat::NumberOfRuns, 1);
                phone.Earn(1);
                phone.Wait(6);
            }
            phone.Wait(10);
            phone.loop.errors.clear(); // of the missing connection
            return ToText(phone.Rings()) + question;
        };
        play(0, 1);
        server.Lock()->strangers = 1001;
        play(1, 0);
        auto backup = server.Lock()->ToJson();
        if (reason == OldFiles) {
            TemporaryFolder files;
            Copy(phones[0], files);
            play(0, 1);
            Copy(files, phones[0]);
        }
        if (reason == SameFiles || reason == ClockWasAhead) Copy(phones[0], phones[1]);
        server.Refuse(reason != Backup && reason != NoAnswer);
        play(0, here);
        if (reason == NewPhone) {
            Copy(phones[0], phones[1]);
            std::filesystem::remove(phones[0].Path() / "preferences"); // it is another device
        }
        server.Refuse(false);
        if (reason == Backup) server.Lock()->FromJson(backup);
        play(1, there);
        EXPECT_EQ(play(0, 0), expected);
        EXPECT_EQ(play(1, 0), expected.substr(0, expected.find(' '))) << "he has answered already";
    }
}

// Nobody has told this phone of it, and his other one goes on from there.
TEST(TrustTest, TheFirstPostOfANewPlayerCountsOnce)
{
    GameServer server;
    TemporaryFolder phones[2];
    for (int start = 0; start < 3; ++start) {
        Phone phone(server, phones[start % 2].Path(), Noon + TimeSpan::FromHours(start));
        phone.UntilOnline();
        if (start == 0) {
            TutorialView::Current().CompletePhase(TutorialView::Phase::FTUE_Run_With_Second_Character, true);
            server.Fail("PostPlayerState", Fault::LateSilence);
        }
        phone.Wait(start ? 10 : 0);
        if (start < 2) phone.Earn(1);
        phone.Wait(6);
        EXPECT_EQ(phone.Rings(), std::min(start + 1, 2));
        EXPECT_FALSE(phone.Profiles().IsInConflict());
        server.Lock()->strangers = 1001;
    }
}

// This phone has taken over what his other one had posted. After a backup that one leads to the same number again, by
// other changes.
TEST(TrustTest, ANumberThatOnlyAConflictHasToldIsNoProof)
{
    GameServer server;
    TemporaryFolder folder;
    auto play = [&](const char* rings, int64_t marker) { // on the other phone
        auto world = server.Lock();
        auto& account = world->accounts.at(1001);
        account.profile["Rings"] = rings;
        account.version = 20;
        account.marker = marker;
    };
    {
        Phone phone(server, folder.Path());
        phone.UntilOnline();
        phone.Earn(1);
        phone.UntilPosted();
        play("50", 111);
        PlayerStateWriter("How long the game was open").Close();
        ASSERT_TRUE(phone.Until([] { return Phone::Rings() == 50; }));
    }
    play("1000", 222);
    Phone phone(server, folder.Path(), Noon + TimeSpan::FromHours(1));
    phone.Wait(20);
    EXPECT_EQ(phone.Rings(), 1000);
}

// Its copy has nothing new each time: no player would be asked, and the phone would send as fast as it can.
TEST(TrustTest, AServerThatNeverAgreesGetsFewPosts)
{
    GameServer server;
    Phone phone(server);
    phone.UntilOnline();
    phone.Earn(1);
    phone.UntilPosted();
    auto before = server.Count("PostPlayerState");
    phone.Earn(1);
    for (int frame = 0; frame < 300; ++frame) {
        ++server.Lock()->accounts.at(1001).version;
        phone.loop.Frames(1, 0.1);
    }
    EXPECT_LE(server.Count("PostPlayerState") - before, 7u);
    EXPECT_TRUE(phone.UntilPosted());
    EXPECT_EQ(server.Lock()->accounts.at(1001).profile["Rings"], "2");
}

// It is refused, as the server has come back from a backup; then this phone leads it to the same number again.
TEST(TrustTest, ARefusedPostThatComesAgainChangesNothing)
{
    GameServer server;
    Phone phone(server);
    auto earn = [&] { return phone.Earn(1), phone.UntilPosted(100); };
    phone.UntilOnline();
    earn();
    auto backup = server.Lock()->ToJson();
    earn();
    server.Lock()->FromJson(backup);
    ASSERT_TRUE(earn());
    auto sent = server.Requests();
    auto world = server.Lock();
    auto& account = world->accounts.at(1001);
    auto isRefused = [](auto& post) {
        return post.endpoint == "PostPlayerState" && post.body["baseStateVersion"] == -1;
    };
    auto post = std::find_if(sent.rbegin(), sent.rend(), isRefused);
    ASSERT_NE(post, sent.rend());
    post->body["baseStateVersion"] = account.version; // older versions of the game told the one that they had known
    auto profile = account.profile;
    EXPECT_EQ(world->Answer(post->endpoint, post->token, post->query, post->body)["status"], 4);
    EXPECT_EQ(account.profile, profile);
}

// On his other phone is an older version of the game: the server's copy changes, and no count tells of it.
TEST(TrustTest, WhatAnOlderVersionHasPlayedIsNotDroppedUnasked)
{
    GameServer server;
    Phone phone(server);
    phone.UntilOnline();
    phone.Earn(1);
    phone.UntilPosted();
    {
        auto world = server.Lock();
        auto& account = world->accounts.at(1001);
        account.profile["Rings"] = "500";
        ++account.version;
    }
    phone.Earn(1);
    phone.Wait(10);
    ASSERT_TRUE(DialogSystem::Instance().IsOpen());
    EXPECT_EQ(DialogSystem::Instance().CurrentPage()->Identifier(), "cloud_conflict");
}

// This phone has been updated. On his other one is an older version of the game, which doesn't count what it changes.
struct UpdateTest : testing::Test {
    GameServer server;
    TemporaryFolder folder;

    // What he has in the end, and whether he is asked anything.
    std::string Play(int rings, bool canPost = true, int usedTickets = 0)
    {
        if (!canPost) server.Fail("PostPlayerState", Fault::HttpStatus, "503", 99);
        Phone phone(server, folder.Path());
        phone.UntilOnline();
        if (usedTickets) PlayerStateWriter("Event").PlayerState().AddTickets(-usedTickets);
        phone.Earn(rings);
        phone.Wait(20);
        phone.loop.errors.clear(); // of the posts that fail
        server.ClearFaults();
        return ToText(phone.Rings()) + (DialogSystem::Instance().IsOpen() ? " and a question" : "");
    }
    void ChangeElsewhere(const std::string& key, const std::string& value)
    {
        auto world = server.Lock();
        auto& account = world->accounts.at(1001);
        account.profile[key] = value;
        ++account.version;
    }
};

TEST_F(UpdateTest, HeIsAskedOnlyIfHeHasPlayedElsewhere)
{
    Play(1);
    ChangeElsewhere("LastTicketRefresh", "638000000000000000"); // long ago: tickets come with time, here and there
    for (auto [rings, tickets, used, key, value, question] : {std::tuple(5, "1", 0, "Tickets", "5", ""),
                                                              {20, "5", 1, "MusicVolume", "0.5", ""},
                                                              {50, "1", 0, "Rings", "500", " and a question"}}) {
        ChangeElsewhere("Tickets", tickets);
        ChangeElsewhere("Rings", ToText(rings));
        EXPECT_EQ(Play(0, false), ToText(rings));
        Play(1, false, used);
        ChangeElsewhere(key, value);
        EXPECT_EQ(Play(0), ToText(rings + 1) + question);
    }
}

// The one who leads there isn't known here. Looking at the game changes nothing.
TEST_F(UpdateTest, HeIsNotAskedForARunnerOfALaterVersion)
{
    Play(1);
    ChangeElsewhere("CharacterSlots[0]", "3");
    ChangeElsewhere("CharacterSlots[1]", "40");
    Play(0, false);
    ChangeElsewhere("Rings", "50");
    EXPECT_EQ(Play(0), "50");
}

// This one hasn't posted anything since: only the version tells that the server has come back from a backup.
TEST_F(UpdateTest, WhatWasPlayedElsewhereOutlivesABackup)
{
    Play(1);
    auto backup = server.Lock()->ToJson();
    ChangeElsewhere("Rings", "500");
    Play(0, false);
    server.Lock()->FromJson(backup);
    EXPECT_EQ(Play(1), "501");
}

// He signs in while the game still believes in its session, and the server knows neither his name nor his phone.
TEST(TrustTest, WhoSignsInToAServerThatHasForgottenHimKeepsWhatIsHis)
{
    GameServer server;
    auto backup = server.Lock()->ToJson();
    Phone phone(server);
    phone.UntilOnline();
    phone.Earn(5);
    phone.Wait(30);
    for (auto name : {"gc\nanna\nAnna", "fb\nanna\nAnna"}) {
        server.Lock()->FromJson(backup);
        Bridge::Post("WQPluginSocial", "OnLoginSuccess", name);
        phone.Wait(30);
        EXPECT_EQ(phone.Rings(), 5) << name;
    }
}

// He isn't signed in any more at the next start.
TEST(TrustTest, WhomTheServerForgetsAfterAFailedSignInKeepsWhatIsHis)
{
    GameServer server;
    TemporaryFolder folder;
    auto backup = server.Lock()->ToJson();
    {
        Phone phone(server, folder.Path());
        phone.UntilOnline();
        phone.Earn(5);
        phone.UntilPosted();
        server.Refuse(true);
        Bridge::Post("WQPluginSocial", "OnLoginSuccess", "fb\nanna\nAnna");
        phone.Wait(5);
    }
    server.Refuse(false);
    server.Lock()->FromJson(backup);
    Phone phone(server, folder.Path(), Noon + TimeSpan::FromHours(1));
    phone.UntilOnline();
    phone.UntilPosted();
    EXPECT_EQ(phone.Rings(), 5);
}

static void SignIn(const std::string& name)
{
    Bridge::Post("WQPluginSocial", "OnLoginFail", "gc"); // or the game would wait for that network, too
    Bridge::Post("WQPluginSocial", "OnLoginSuccess", "fb\n" + name + "\n" + name);
}

// The server never heard of Ben, and has given the phone's player to Anna.
TEST(TrustTest, WhoseSignInHasFailedGetsNothingOfTheNextPlayer)
{
    for (bool isAnswered : {true, false}) {
        SCOPED_TRACE(isAnswered);
        GameServer server;
        TemporaryFolder folder;
        int hour = 0;
        for (std::string name : {"ben", "anna", "ben"}) {
            Phone phone(server, folder.Path(), Noon + TimeSpan::FromHours(hour++));
            phone.UntilOnline();
            phone.Earn(hour == 1 ? 100 : 0);
            phone.UntilPosted();
            server.Refuse(hour == 1);
            if (hour == 2 && !isAnswered) server.Fail("Login", Fault::LateClose);
            SignIn(name);
            phone.Wait(hour == 3 ? 20 : 3);
            EXPECT_EQ(phone.Rings(), hour == 3 ? 0 : 100);
            server.Refuse(false);
        }
        EXPECT_EQ(server.Lock()->accounts.at(1001).facebookId, "anna");
    }
}

// Her sign-in was this phone's first login, and she never learned that it had arrived.
TEST(TrustTest, WhoSignedInBeforeTheFirstAnswerKeepsWhatIsHers)
{
    GameServer server;
    TemporaryFolder folder;
    {
        server.Refuse(true);
        Phone phone(server, folder.Path());
        phone.UntilMenu("landing");
        SignIn("anna");
        phone.Wait(3);
        server.Refuse(false);
        server.Fail("Login", Fault::LateClose);
        phone.Until([&] { return server.Count("Login") > 0; });
    }
    Phone phone(server, folder.Path(), Noon + TimeSpan::FromHours(1));
    phone.UntilOnline();
    phone.Earn(100);
    phone.UntilPosted();
    SignIn("ben");
    phone.Wait(20);
    EXPECT_EQ(server.Lock()->accounts.at(1001).facebookId, "anna");
    EXPECT_EQ(phone.Rings(), 0);
}

// The phone itself is signed in with a network of its own, whoever plays.
TEST(TrustTest, WhoSharesAPhoneHasAProfileOfHisOwn)
{
    GameServer server;
    Phone phone(server);
    phone.UntilOnline();
    for (std::string name : {"anna", "ben"}) {
        Bridge::Post("WQPluginSocial", "OnLoginSuccess", "gc\nphone\nPhone");
        Bridge::Post("WQPluginSocial", "OnLoginSuccess", "fb\n" + name + "\n" + name);
        phone.Wait(20);
        EXPECT_EQ(phone.Rings(), 0) << name;
        phone.Earn(100);
        phone.UntilPosted();
    }
    EXPECT_EQ(server.Lock()->accounts.at(1001).facebookId, "anna");
}

// He has played on this phone for long, and his name has a game on his tablet, where he signed in first. Or he is a
// guest: somebody else has signed in here.
TEST(TrustTest, WhoSignsInLateIsAskedWhichGameHeKeeps)
{
    for (auto [owner, elsewhere, hasPaid, dialog, rings] : {std::tuple("", 1, false, "cloud_conflict", 100),
                                                            {"", 400, false, "account_changed", 1},
                                                            {"", 400, true, "cloud_conflict", 100},
                                                            {"ben", 1, true, "account_changed", 1}}) {
        SCOPED_TRACE(ToText(elsewhere) + " runs there" + (hasPaid ? ", and paid here" : "") + " " + owner);
        GameServer server;
        TemporaryFolder phones[2];
        for (int hour = 0; hour < 3; ++hour) {
            Phone phone(server, phones[hour % 2].Path(), Noon + TimeSpan::FromHours(hour));
            phone.UntilOnline();
            if (hour == 2) { // both games may have come to the same version
                phone.UntilPosted();
                server.Lock()->accounts.at(1002).version = phone.Profiles().GetInitialStateVersion();
            }
            if (std::string name = hour > 0 ? "anna" : owner; !name.empty()) SignIn(name);
            phone.Wait(20);
            if (hour == 2) {
                ASSERT_TRUE(DialogSystem::Instance().IsOpen());
                EXPECT_EQ(DialogSystem::Instance().CurrentPage()->Identifier(), dialog);
                ServerConflictUIHelper().SyncDevice(); // his answer, if he was asked
                EXPECT_EQ(phone.Rings(), rings);
                EXPECT_TRUE(phone.UntilPosted());
                EXPECT_EQ(server.Lock()->accounts.at(1002).profile["Rings"], ToText(rings));
                break;
            }
            PlayerStats::Instance()->IncreaseStatBy(GenericPlayerStat::NumberOfRuns, hour ? elsewhere : 20);
            phone.Earn(hour ? 1 : 100);
            if (hasPaid && hour == 0) ProvideContent("garnetpacks", "1");
            phone.UntilPosted();
        }
    }
}

// Their phone's game is installed anew, and goes on as the first one's before anybody signs in.
TEST(TrustTest, WhoSharesAPhoneKeepsHisGameWhenItIsInstalledAnew)
{
    GameServer server;
    TemporaryFolder folder;
    int hour = 0;
    for (auto [name, rings] : {std::pair("ben", 0), {"anna", 0}, {"", 100}, {"anna", 7}}) {
        SCOPED_TRACE("hour " + ToText(hour));
        if (hour == 2)
            for (auto& file : std::filesystem::directory_iterator(folder.Path()))
                if (file.path().filename() != "preferences") std::filesystem::remove_all(file); // the device stays
        Phone phone(server, folder.Path(), Noon + TimeSpan::FromHours(hour++));
        phone.UntilOnline();
        if (*name) SignIn(name);
        phone.Wait(20);
        EXPECT_EQ(phone.Rings(), rings);
        PlayerStats::Instance()->IncreaseStatBy(GenericPlayerStat::NumberOfRuns, 20);
        phone.Earn(hour == 2 ? 7 : 100);
        phone.UntilPosted();
    }
    EXPECT_EQ(server.Lock()->accounts.at(1002).profile["Rings"], "107");
}

// Ben is signed in for the platform's games only. Anna has a game at home, and signs in on his phone.
TEST(TrustTest, AVisitorGetsHerOwnGame)
{
    GameServer server;
    TemporaryFolder phones[2];
    int hour = 0;
    for (auto [phoneOf, name, rings] : {std::tuple(0, "ben", 100), {1, "anna", 7}, {0, "anna", 7}}) {
        SCOPED_TRACE("hour " + ToText(hour));
        Phone phone(server, phones[phoneOf].Path(), Noon + TimeSpan::FromHours(hour++));
        phone.UntilOnline();
        if (hour == 1)
            Bridge::Post("WQPluginSocial", "OnLoginSuccess", "gc\nben\nBen");
        else
            SignIn(name);
        phone.Wait(20);
        if (hour < 3) phone.Earn(rings);
        PlayerStats::Instance()->IncreaseStatBy(GenericPlayerStat::NumberOfRuns, 20);
        phone.UntilPosted();
        EXPECT_EQ(phone.Rings(), rings);
    }
}

// An unknown phone tells which one it has taken the place of. His number alone stands in everybody's tables.
TEST(TrustTest, ANewPhoneIsHisOnlyIfTheOldOneWas)
{
    for (bool isHis : {true, false}) {
        GameServer server;
        TemporaryFolder folder;
        for (int start = 0; start < 2; ++start) {
            Phone phone(server, folder.Path(), Noon + TimeSpan::FromHours(start));
            phone.UntilOnline();
            phone.Earn(1);
            phone.UntilPosted();
            EXPECT_EQ(*ServerDispatch::LastUsedPlayerID, start && !isHis ? 1002 : 1001);
            if (!isHis) server.Lock()->devices = {{"his", 1001}};
            std::filesystem::remove(folder.Path() / "preferences"); // the device's identity
        }
    }
}

} // namespace
} // namespace Krell
