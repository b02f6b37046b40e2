// Events for analytics: what the receiver gets of a game, and what becomes of them while it fails or may not be asked.
#include "engine/driver/loopback_server.h"
#include "engine/files/files.h"
#include "engine/json/json.h"
#include "game/core/json_serializer.h"
#include "game/foundation/event_dispatch.h"
#include "game/platform/analytics/analytics_system.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/platform/analytics/project_enums.h"
#include "game/vaz/server_dispatch.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

// Sends analytics events to a local HTTP server and compares what arrives, and how often, with
// what is left in the log files. The first tests drive the library in a bare GameLoop, with Bell
// as the event and Rules as settings that can be switched at will; the later ones use the whole
// game through ToldGame. An event whose upload fails is tried again and at last goes to a file,
// from which a later start takes it up. Several tests therefore end the library or the game and
// start it again on the same folder.
class Receiver { // notes what it gets, and answers as it is told
public:
    std::string Address(const char* path = "") const { return m_server.Address(path); }
    // Gives copies made under the lock, as uploads may come in meanwhile. The empty default text
    // is contained in each body, so it filters nothing.
    std::vector<std::string> Bodies(std::string_view with = "") const
    {
        std::lock_guard lock(m_mutex);
        std::vector<std::string> bodies;
        std::ranges::copy_if(m_bodies, std::back_inserter(bodies), [=](auto& body) { return Contains(body, with); });
        return bodies;
    }
    std::atomic<bool> fails = false;

private:
    mutable std::mutex m_mutex;
    std::vector<std::string> m_bodies;
    // Declared last and so destroyed first, before the mutex and the list its handler uses.
    LoopbackServer m_server{[this](const std::string& request) {
        std::lock_guard lock(m_mutex);
        m_bodies.push_back(request.substr(request.find("\r\n\r\n") + 4));
        return std::string(fails ? "HTTP/1.1 500 No\r\nContent-Length: 2\r\n\r\n{}"
                                 : "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\n{}");
    }};
};

// --- the library -----------------------------------------------------------------------------------------------------

struct Bell final : Analytics::AnalyticsEvent<Bell> {
    int number = 0;
    // Takes the running number of events as its own, so that a body tells which ring it came from:
    // the first is 0.
    void Initialise() override { number = Analytics::GetEventIndex(); }
    void FillData(JSONHashtable& data) const override { data.Add("bell", number); }
};

struct Rules final : Analytics::IAnalyticsSettings {
    // Static, because the library takes over the Rules object while the tests go on changing the
    // answers.
    static inline bool s_maySend, s_mayCollect;
    static inline std::string s_address;
    std::string GameID() const override { return "1"; }
    std::string Environment() const override { return "test"; }
    std::string ServerBaseURL() const override { return s_address; }
    // With a queue of one, events that may leave at once travel in an upload each.
    int MaxQueueLength() const override { return 1; }
    // These are counted on top of the first try: an event that keeps failing ends with
    // "event_attempts" 4.
    int MaxSendAttempts() const override { return 3; }
    bool IsAnalyticsEventsSendingAllowed() const override { return s_maySend; }
    bool IsAnalyticsEventsCollectionAllowed() const override { return s_mayCollect; }
    bool PersistentEventIndex() const override { return true; }
};

struct AnalyticsTest : testing::Test {
    // The receiver and the loop are members and so exist already. The rules have to be set before
    // Initialise, which gets the address through them.
    AnalyticsTest()
    {
        Rules::s_maySend = Rules::s_mayCollect = true;
        Rules::s_address = receiver.Address();
        Analytics::Initialise(std::make_unique<Rules>());
    }
    static void Ring(int count = 1, std::function<bool()> isReady = {})
    {
        for (int i = 0; i < count; ++i) Analytics::PushAnalyticsEventToAutomaticQueue(Bell::Create(isReady));
    }
    static std::vector<std::string> Lines(const char* file)
    {
        // A missing file counts as one without lines.
        return Files::ReadLines(Files::Persistent() / file).value_or(std::vector<std::string>());
    }
    Receiver receiver;
    GameLoop loop;
};

TEST_F(AnalyticsTest, WhatMayNotLeaveYetLeavesInOneUpload)
{
    Rules::s_maySend = false;
    Ring(3);
    loop.Frames(60);
    EXPECT_EQ(receiver.Bodies().size(), 0u);
    // The pause writes the waiting events to the file of category 0, the one the library keeps for
    // itself. Coming back must not double them, as the single body below shows.
    Analytics::ApplicationPause(true);
    EXPECT_EQ(Lines("manual_events_0.log").size(), 3u);
    Analytics::ApplicationPause(false);
    Rules::s_maySend = true;
    loop.Frames(5);
    EXPECT_EQ(receiver.Bodies(), std::vector<std::string>{R"([{"bell":0}, {"bell":1}, {"bell":2}])"});
}

// Eleven events wait and ten are kept: number 0 goes, numbers 1 to 10 arrive once their data is
// ready.
TEST_F(AnalyticsTest, OfThoseThatWaitForTheirDataTheOldestIsDropped)
{
    bool isReady = false;
    Ring(11, [&] { return isReady; });
    loop.Frames(5);
    isReady = true;
    loop.Frames(60);
    EXPECT_EQ(receiver.Bodies().size(), 10u);
    EXPECT_EQ(receiver.Bodies(R"("bell":0})").size(), 0u);
}

TEST_F(AnalyticsTest, ABrokenQuestionCostsItsOwnEventAlone)
{
    bool isReady = false, isBroken = false;
    // Answers "not yet" at first, so the event is waiting in the queue by the time the question
    // throws.
    Ring(1, [&] { return isBroken ? throw std::runtime_error("Who is it?") : false; });
    Ring(1, [&] { return isReady; });
    isBroken = true;
    loop.Frames(2);
    loop.ExpectError("Who is it?");
    isReady = true;
    loop.Frames(10);
    EXPECT_EQ(receiver.Bodies(), std::vector<std::string>{R"([{"bell":1}])"});
}

// The game may end while an upload is under way: its answer comes when nobody knows the rules any more.
TEST_F(AnalyticsTest, AnAnswerAfterTheEndKeepsTheEventForTheNextStart)
{
    receiver.fails = true;
    Ring();
    // The upload has begun and its answer, a failure, comes in during the frames below. The event
    // is then written down with its one attempt.
    Analytics::Shutdown();
    loop.Frames(5);
    EXPECT_EQ(Lines("pending_events.log"), std::vector<std::string>{R"({"data":{"bell":0}, "event_attempts":1})"});
    receiver.fails = false;
    Analytics::Initialise(std::make_unique<Rules>());
    EXPECT_EQ(Analytics::GetEventIndex(), 1) << "numbers go on";
    Ring();
    loop.Frames(10);
    // Twice: the upload that failed, and the one after the new start.
    EXPECT_EQ(receiver.Bodies(R"("bell":0})").size(), 2u);
}

TEST_F(AnalyticsTest, DamagedFilesCostOnlyWhatIsDamaged)
{
    // Ended first, so that the next Initialise finds the files written here.
    Analytics::Shutdown();
    auto write = [](const char* file, const char* text) {
        ASSERT_TRUE(Files::WriteAtomic(Files::Persistent() / file, std::string_view(text)));
    };
    // Five lines: a good one, an empty one, one cut short, one whose data is no object, and one
    // without a count of attempts. The first and the last are still sent.
    write("pending_events.log",
          "{\"data\":{\"a\":1}, \"event_attempts\":0}\n\n{\"data\":\n{\"data\":7}\n{\"data\":{\"b\":2}}");
    write("manual_events_x.log", "{\"data\":{\"c\":3}}\n");
    // An index that is no number starts again at 0, hence "bell":0 below.
    write("persistent_data.log", "{\"EventIndexKey\":\"many\"}\n");
    Analytics::Initialise(std::make_unique<Rules>());
    loop.ExpectError("Category 'x' of saved Manual Analytics Event Queue is not a valid integer.");
    loop.ExpectError("Unable to load EventIndexKey from file");
    Ring();
    loop.Frames(20);
    EXPECT_EQ(receiver.Bodies(), (std::vector<std::string>{R"([{"a":1}])", R"([{"b":2}])", R"([{"bell":0}])"}));
    // The list with the unreadable category isn't sent, but its file stays as it is.
    EXPECT_EQ(Lines("manual_events_x.log").size(), 1u);
}

TEST_F(AnalyticsTest, AReceiverThatNeverAnswersFillsNoDisk)
{
    receiver.fails = true;
    // The file starts with 4000 lines, about two megabytes. After one more failure 1000 are left,
    // and the newest is the last of them.
    ASSERT_TRUE(Files::AppendLines(Files::Persistent() / "failed_events.log",
                                   std::vector<std::string>(4000, std::string(500, ' '))));
    Ring();
    loop.Frames(30);
    auto lines = Lines("failed_events.log");
    EXPECT_EQ(lines.size(), 1000u);
    EXPECT_EQ(lines.back(), R"({"data":{"bell":0}, "event_attempts":4})");
}

TEST_F(AnalyticsTest, NothingIsKeptOfAPlayerWhoWantsNoneCollected)
{
    receiver.fails = true;
    // The receiver fails, so this event comes back for another try at a time when nothing may be
    // kept any more.
    Ring(); // is under way when he says so
    Rules::s_maySend = false;
    // These three are held back by the ban on sending and have to vanish when collecting is
    // forbidden too, even though sending is allowed again later.
    Ring(3);
    Rules::s_mayCollect = false;
    loop.Frames(2);
    Rules::s_maySend = true;
    Ring();
    loop.Frames(20);
    Analytics::Shutdown();
    EXPECT_EQ(receiver.Bodies().size(), 1u);
    EXPECT_FALSE(Files::Exists(Files::Persistent() / "pending_events.log"));
}

TEST_F(AnalyticsTest, ListsAndSingleEventsLeaveOnDemand)
{
    auto& system = static_cast<Analytics::AnalyticsSystem&>(Analytics::System());
    ASSERT_TRUE(
        Files::WriteAtomic(Files::Persistent() / "manual_events_3.log", std::string_view(R"({"data":{"c":3}})")));
    // The file was written after Initialise; coming back from a pause makes the library read it.
    Analytics::ApplicationPause(false);
    Rules::s_maySend = false;
    Ring();
    system.InternalProcessManualQueue(0);
    loop.ExpectError("You can't use category 0, it's a special category used internally");
    Rules::s_maySend = true;
    system.InternalProcessManualQueue(3);
    system.InternalProcessAnalyticsEventImmediately(Bell::Create());
    loop.Frames(10);
    // Three separate uploads, whose order of arrival isn't fixed.
    EXPECT_THAT(receiver.Bodies(), testing::UnorderedElementsAre(R"([{"c":3}])", R"([{"bell":0}])", R"([{"bell":1}])"));
    // With sending switched off in the system itself, events go to a file of their own instead.
    system.m_sendData = false;
    Ring(2);
    EXPECT_EQ(Lines("telemetry_events.log").size(), 2u);
}

TEST(AnalyticsTextsTest, AnalystsKnowMembersByNameAndNumber)
{
    using Texts = OstrelProject::OstrelEnumExtensions;
    // The numbers are part of what is sent, so a member has to keep its value.
    EXPECT_EQ(int(AnalyticsReason::CharacterPurchase), -646692192);
    EXPECT_EQ(Texts::GetString(AnalyticsReason::SpriteSold), "SpriteSold");
    // A reason without a name is given as eight hexadecimal digits, while a placement without a
    // name gives an empty text.
    EXPECT_EQ(Texts::GetString(AnalyticsReason(255)), "0x000000FF");
    EXPECT_EQ(Texts::GetString(AdBannerPlacement(9)), "");
}

// --- the game --------------------------------------------------------------------------------------------------------

struct ToldGame : GameStart {
    ToldGame(const std::filesystem::path& folder, const Receiver& receiver, const char* edition = "store")
        : GameStart(folder, [&](EngineOptions& options) {
              options.settings["edition"] = edition;
              options.settings["analyticsHost"] = receiver.Address();
          })
    {
        UntilMenu("landing");
        // Shows up again as the "account_id" of the events.
        ServerDispatch::LastUsedPlayerID = 7;
    }
};

TEST(GameAnalyticsTest, AnEventThatFailsIsTriedFourTimesAndOnceInEachLaterStart)
{
    TemporaryFolder folder;
    Receiver receiver;
    receiver.fails = true;
    // Looks for the quoted name, as the game reports events of its own that may fail as well.
    auto failed = [&] {
        for (auto& line : Files::ReadLines(folder.Path() / "failed_events.log").value_or(std::vector<std::string>()))
            if (Contains(line, "\"bell\"")) return line;
        return std::string();
    };
    {
        ToldGame game(folder.Path(), receiver);
        GameAnalyticsCollector::ButtonPressedEvent("bell");
        game.Until([&] { return !failed().empty(); });
        // The first try and three more. The next start sends it once, which makes five in both the
        // receiver's list and the count in the file.
        EXPECT_EQ(receiver.Bodies("\"bell\"").size(), 4u);
        EXPECT_TRUE(failed().ends_with(", \"event_attempts\":4}")) << failed();
    }
    ToldGame game(folder.Path(), receiver);
    game.Until([&] { return !failed().empty(); });
    ASSERT_EQ(receiver.Bodies("\"bell\"").size(), 5u);
    EXPECT_TRUE(failed().ends_with(", \"event_attempts\":5}")) << failed();
}

TEST(GameAnalyticsTest, TheReceiverGetsWhatHappened)
{
    Receiver receiver;
    ToldGame game({}, receiver);
    QXEventDispatch::GenerateEvent("VJNETLoginComplete", true);
    // The quotes and the line break have to come back unchanged after the JSON is read.
    GameAnalyticsCollector::ButtonPressedEvent("a \"quoted\"\nname");
    GameAnalyticsCollector::RunStartEvent(Guid(), RunType::Mission);
    game.loop.Frames(60);

    auto detail = [&](const char* name) {
        // Searches for the start of an event, so the name has to be that of the event and not a
        // value inside it. A name sent twice fails the check as much as one not sent.
        auto bodies = receiver.Bodies("{\"eventName\":\"" + std::string(name) + "\"");
        auto json = bodies.size() == 1 ? ParseJson(bodies[0]) : std::nullopt;
        EXPECT_TRUE(json && json->is_array() && json->size() == 1) << name;
        return json ? (*json)[0] : Json();
    };
    auto pressed = detail("button_pressed");
    std::vector<std::string> keys;
    for (auto& [key, value] : pressed.items()) keys.push_back(key);
    // The order of the keys is compared too, not just which ones there are.
    EXPECT_EQ(keys, (std::vector<std::string>{"eventName", "eventDetail", "session", "deviceInfo"}));
    EXPECT_EQ(pressed["eventDetail"]["button_name"], "a \"quoted\"\nname");
    EXPECT_EQ(pressed["session"]["account_id"], "7");
    EXPECT_EQ(pressed["deviceInfo"]["country"], "us");

    auto started = detail("session_started");
    EXPECT_EQ(started["session"]["event_idx"], 0);
    EXPECT_EQ(started["eventDetail"]["age"], 30);

    auto run = detail("run_start")["eventDetail"];
    EXPECT_EQ(run["character_slot_1"], "jorrin");
    // The second place is empty: its name is then "none" and its level -1.
    EXPECT_EQ(run["character_slot_2"], "none");
    EXPECT_EQ(run["character_level_1"], 1);
    EXPECT_EQ(run["character_level_2"], -1);
    EXPECT_EQ(run["run_mode"], "Mission");
}

TEST(GameAnalyticsTest, TheKidsEditionTellsNothing)
{
    TemporaryFolder folder;
    Receiver receiver;
    {
        // The address of the receiver is set here as well, so it is the edition alone that keeps
        // the game silent. Not even the file with the running number is written.
        ToldGame game(folder.Path(), receiver, "kids");
        GameAnalyticsCollector::ButtonPressedEvent("bell");
        game.loop.Frames(60);
    }
    EXPECT_EQ(receiver.Bodies().size(), 0u);
    EXPECT_FALSE(Files::Exists(folder.Path() / "persistent_data.log"));
}

} // namespace
} // namespace Krell
