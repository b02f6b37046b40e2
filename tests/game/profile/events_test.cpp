// Timed events, from what the server says to the score that goes back to it.
#include "app/played_server.h"
#include "engine/content/resources.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/property_store.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/progression/end_run.h"
#include "game/profile/progression/mission_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state_manager.h"
#include "game/vaz/server_dispatch_events.h"
#include "game/vaz/server_dispatch_messages.h"
#include "game/views/run_view.h"
#include "tests/game/game_start.h"
#include "tests/game/platform/notification_recorder.h"

namespace Krell {
namespace {

using GenericStat = PlayerStats::GenericStat;
using Character = CharacterDefines::Type;
using VJVazTypes::EventDef;

class Leads final : public Object, public RunView { // who runs
    TYPE(Leads)
public:
    Character GetCharacterInSlot(int slot) const override { return slot == 1 ? runner : Character::None; }
    Character runner = Character::Jorrin;
};
DESCRIBE(Leads, Object) {}

class HearsEvents : public Component {
    TYPE(HearsEvents)
public:
    void OnCreate() override
    {
        for (auto* event : {"ShowEventCompleted", "EnterEventResponse"}) QXEventDispatch::RegisterInterest(event, this);
    }
    std::vector<std::string> told;
    std::vector<int> entered;

private:
    void Event_EnterEventResponse(int outcome) { entered.push_back(outcome); }
    void Event_ShowEventCompleted(const std::string& stage, const std::string& goal)
    {
        told.push_back(stage + " " + goal);
    }
};
DESCRIBE(HearsEvents, Component) { PRIVATE_MEMBERS(Event_ShowEventCompleted, Event_EnterEventResponse) }

// What the events need of the game, on the content that ships.
struct EventsStart {
    explicit EventsStart(const TemporaryFolder& folder, TimeSpan zone = {}, const char* edition = "store")
        : loop([&] {
              EngineOptions options;
              options.content = std::filesystem::absolute("content");
              options.persistent = folder.Path();
              options.settings = {{"edition", edition},
                                  {"savePlaceholderPassphrase", "not-yet-the-passphrase"},
                                  {"saveVector", "0123456789abcdef"}};
              options.clock =
                  std::make_unique<SimulatedClock>(DateTime(2026, 6, 10, 12, 0, 0, DateTime::Kind::Utc), zone);
              return options;
          }())
    {
        auto& language = SceneObject::Create("language");
        language.SetActive(false);
        auto& texts = language.Add<QXLanguageStrings>();
        texts.GetType().FindField("m_stringFile")->Set(texts, std::string("Texts"));
        language.Add("QXLanguageState");
        language.SetActive(true);
        auto& object = SceneObject::Create("managers");
        for (auto* type : {"QXTime", "PlayerStateManager", "PlayerStats", "CharacterUnLocks", "ServerDispatch",
                           "NotificationManager"})
            object.Add(type);
        hears = &object.Add<HearsEvents>();
        Copy(Resources::Load<Template>("events/Events"));
        Scenes::Load("s_missions");
        loop.Frames(2);
        RunView::SetCurrent(&leads);
        QXPropertyStore::SetKey("three-lanes-7");
        QXPropertyStore::Load();
        loop.Frames(1);
    }
    EventsController& Events() { return *EventsController::Instance(); }
    Event& Of(int id) { return *Events().FindEvent(id); }
    void MoveClock(int64_t days)
    {
        QXTime::UpdateTimeFromTrustedSource(QXTime::GetUnixTimestampMilliseconds() + days * 86'400'000, true);
    }
    void Begin(Event& event)
    {
        Events().StartEventRun(event);
        QXEventDispatch::GenerateEvent("StartRunning");
    }
    void Count(GenericStat kind, int64_t amount)
    {
        PlayerStats::Instance()->IncreaseStatBy(kind, amount);
        loop.Frames(1);
    }
    // What the run reports to the server; none: nothing.
    std::optional<int64_t> End(const char* reason = "Died")
    {
        EndRun("Run", reason);
        auto last = PlayerStateManager::Instance()->PlayerStateDataTransactions().back();
        return last.EventScore ? std::optional(last.EventScore->Score) : std::nullopt;
    }
    std::optional<int64_t> Run(Event& event, GenericStat kind, int64_t amount)
    {
        Begin(event);
        Count(kind, amount);
        return End();
    }
    void StartEvents()
    {
        server.world.login = {{"playerRank", 4}, {"liveStringsHash", ""}};
        server.StartEvents();
        events = server.Events();
    }
    void Publish() { server.Publish(events); }
    // What the runs have brought is posted.
    void Synchronise()
    {
        auto& session = SceneObject::Create("session");
        session.Add("ServerSessionDriver");
        loop.Frames(60, 0.1);
        session.SetActive(false);
    }
    GameLoop loop;
    PlayedServer server;
    std::vector<EventDef> events;
    Leads leads;
    Ref<HearsEvents> hears;
};

struct EventsTest : testing::Test {
    TemporaryFolder folder;
};

TEST_F(EventsTest, ARunIsBookedWithItsOwnTransaction)
{
    EventsStart start(folder);
    start.StartEvents();
    auto& event = start.Of(PlayedServer::ProgressEvent);
    EXPECT_EQ(event.Info(), "Collect 2500 rings");
    EXPECT_EQ(event.TopPrize().ProductId, "GoldBox");
    start.Begin(event);
    start.Count(GenericStat::RingsCollected, 499);
    EXPECT_TRUE(start.hears->told.empty());
    start.Count(GenericStat::RingsCollected, 1);
    start.Count(GenericStat::RingsCollected, 800);
    EXPECT_EQ(start.hears->told, (std::vector<std::string>{"Goal 1 reached! Collect 500 rings",
                                                           "Goal 2 reached! Collect 1250 rings"}));
    EXPECT_EQ(event.PercentageComplete(), 52);
    auto transactions = PlayerStateManager::Instance()->PlayerStateDataTransactions().size();
    EXPECT_EQ(start.End(), 1300);
    EXPECT_EQ(PlayerStateManager::Instance()->PlayerStateDataTransactions().size(), transactions + 1);
    EXPECT_TRUE(EventsController::HasEnteredEvent(event.EventId()));
    EXPECT_EQ(event.GetNumProgressRewardsCompleted(), 2);
    EXPECT_EQ(event.LocalPlayerRanking().position, 3) << "above two of the rivals";
    EXPECT_EQ(EventsController::m_eventRunEnded->get(), &event);

    start.Begin(event);
    start.Count(GenericStat::RingsCollected, 1000);
    EXPECT_EQ(start.End("Cancelled"), std::nullopt);
    EXPECT_EQ(event.Progress(), 1300);
    QXEventDispatch::GenerateEvent("StartRunning"); // a run that belongs to no event
    start.Count(GenericStat::RingsCollected, 1000);
    EXPECT_EQ(start.End(), std::nullopt);
    EXPECT_EQ(event.Progress(), 1300);
}

TEST_F(EventsTest, EachKindCountsInItsOwnWay)
{
    EventsStart start(folder);
    start.StartEvents();
    start.events[0].Params->push_back({"updatescorenotadd", "true"});
    start.events[0].RequiredCharacter = "Korvo";
    start.events[0].Info = "";
    start.server.Mine().entries[PlayedServer::ProgressEvent].score = 800;
    start.Publish();
    ServerDispatchEvents::Instance()->EventDataFetch(PlayedServer::ProgressEvent);

    // The best run counts, and only while Korvo leads.
    auto& best = start.Of(PlayedServer::ProgressEvent);
    EXPECT_EQ(best.Info(), "Collect 2500 rings") << "what its criterion says";
    EXPECT_FALSE(best.IsEligible());
    start.leads.runner = Character::Korvo;
    EXPECT_EQ(start.Run(best, GenericStat::RingsCollected, 500), 0);
    EXPECT_EQ(best.Progress(), 800);
    start.Begin(best);
    for (auto [runner, rings] :
         {std::pair(Character::Korvo, 600), {Character::Jorrin, 5000}, {Character::Korvo, 400}}) {
        start.leads.runner = runner;
        QXEventDispatch::GenerateEvent("TeamSwapCharacterSelected");
        start.Count(GenericStat::RingsCollected, rings);
    }
    EXPECT_EQ(start.End(), 200);
    EXPECT_EQ(best.Progress(), 1000);

    // A daily event is over once its goal is reached.
    auto& daily = start.Of(PlayedServer::DailyEvent);
    EXPECT_EQ(start.Run(daily, GenericStat::DistanceRun, 999), 999);
    EXPECT_FALSE(daily.HasFinished());
    ServerDispatchEvents::Instance()->EventDataFetch(PlayedServer::DailyEvent); // it hasn't heard of the run yet
    EXPECT_EQ(daily.OwnScore(), 999) << "the page of results shows it";
    start.Synchronise();
    start.Run(daily, GenericStat::DistanceRun, 1);
    EXPECT_TRUE(daily.HasFinished());

    // In a league each run begins anew, and the best one stands in the table.
    start.events[1].ScoringStat = "distance";
    start.Publish();
    auto& ranking = start.Of(PlayedServer::RankingEvent);
    EXPECT_EQ(ranking.LocalPlayerRanking().position, 0) << "who only looks has no place, and no prize";
    start.Run(ranking, GenericStat::DistanceRun, 200'000);
    EXPECT_EQ(ranking.LocalPlayerRanking().position, 2);
    EXPECT_EQ(ranking.GetUserName(1), "You");
    start.Synchronise();
    start.Begin(ranking);
    start.Count(GenericStat::DistanceRun, 500);
    ServerDispatchEvents::Instance()->EventDataFetch(PlayedServer::RankingEvent); // it still knows the last run
    EXPECT_EQ(start.End(), 500);
    EXPECT_EQ(ranking.Progress(), 500);
    EXPECT_EQ(ranking.GetLocalPlayerScore(), 200'000);
    EXPECT_EQ(ranking.RankAtStart(), 4);

    // The hit that ends a run doesn't take back the way without one.
    start.events[1].ScoringStat = "no_damage";
    start.Publish();
    start.Begin(ranking);
    start.Count(GenericStat::DamageAvoidedDistance, 300);
    PlayerStats::Instance()->ResetStat(PlayerStat::DamageAvoidedDistance_Run);
    start.Count(GenericStat::DamageAvoidedDistance, 20);
    EXPECT_EQ(start.End(), 300);

    // What the server tells during a run is nothing that the run has reached.
    auto& global = start.Of(PlayedServer::GlobalEvent);
    global.SetGlobalProgress(0, 0);
    start.server.world.events[3]["globalProgressTarget"] = 20'000'000;
    start.Begin(global);
    start.hears->told.clear();
    ServerDispatchEvents::Instance()->EventDataFetch(PlayedServer::GlobalEvent);
    start.loop.Frames(2);
    EXPECT_EQ(global.GetNumProgressRewardsCompleted(), 1);
    EXPECT_EQ(start.hears->told, std::vector<std::string>());
    start.End();

    // Everybody's progress goes on by itself, however large it is.
    global.SetGlobalProgress(5'000'000'000, 36'000);
    start.loop.Frames(600);
    EXPECT_NEAR(double(global.ProgressEstimate()), 5'000'000'100., 2);
    // But his place is that of what he has brought himself.
    for (auto [own, position, percentage] : {std::tuple(65, 2, 5.5f), {2, 4, 80.f}, {100, 1, 1.f}}) {
        global.SetProgress(own);
        EXPECT_EQ(global.LocalPlayerRanking().position, position);
        EXPECT_NEAR(global.CalcPlayerGlobalPercentage(), percentage, 0.01);
    }
}

// They were asked for before the run has ended, and come while the newer ones are still under way, or after them.
TEST_F(EventsTest, NumbersFromBeforeARunComeLate)
{
    for (bool isAnswered : {false, true}) {
        TemporaryFolder own;
        EventsStart start(own);
        start.StartEvents();
        start.events[0].Params->push_back({"updatescorenotadd", "true"});
        start.Publish();
        start.server.Mine().entries[PlayedServer::ProgressEvent].score = 800;
        ServerDispatchEvents::Instance()->EventDataFetch(PlayedServer::ProgressEvent);
        auto& best = start.Of(PlayedServer::ProgressEvent);

        auto road = *VJVaz::RequestRoad;
        std::vector<std::function<void()>> late;
        *VJVaz::RequestRoad = [&](std::string_view endpoint, auto body, auto answer) {
            if (endpoint != "EventData" || (isAnswered && !late.empty())) return road(endpoint, body, answer);
            late.push_back([=, reply = start.server.Ask("EventData", body)] { answer(0, reply); });
        };
        ServerDispatchEvents::Instance()->EventDataFetch(PlayedServer::ProgressEvent);
        EXPECT_EQ(start.Run(best, GenericStat::RingsCollected, 1000), 200);
        start.Synchronise();
        late[0]();
        start.loop.Frames(2);
        EXPECT_EQ(best.Progress(), 1000);
        EXPECT_EQ(start.Run(best, GenericStat::RingsCollected, 900), 0) << "the best run is still the one before";
        *VJVaz::RequestRoad = road;
    }
}

TEST_F(EventsTest, ARunCountsForOneEventByTheRulesThatItBeganWith)
{
    EventsStart start(folder);
    start.StartEvents();
    auto& event = start.Of(PlayedServer::ProgressEvent);
    auto& other = start.Of(PlayedServer::DailyEvent);
    start.Events().StartEventRun(other); // its run never comes
    start.MoveClock(10);
    start.loop.Frames(2);
    EXPECT_TRUE(event.HasFinished()) << "it ends while the player is about to enter";
    start.Begin(event);
    start.Count(GenericStat::DistanceRun, 5000);
    start.Count(GenericStat::RingsCollected, 90);
    start.events[0].ScoringStat = "distance";
    start.Publish();
    start.Count(GenericStat::RingsCollected, 10);
    EXPECT_EQ(start.End(), 100);
    EXPECT_EQ(event.Def().Criteria()->m_key, "distance") << "for the next run";
    EXPECT_EQ(other.Progress(), 0);
    EXPECT_FALSE(start.Events().HasEnrolledEvent());
    start.loop.Frames(1);
    EXPECT_TRUE(event.HasFinished());
}

TEST_F(EventsTest, AskTheServerInTheirRhythm)
{
    EventsStart start(folder);
    start.StartEvents();
    auto asks = [&](double seconds) {
        start.server.requests.clear();
        for (int i = 0; i < int(seconds); ++i) start.loop.Frames(1, 1);
        std::vector<std::string> requests;
        for (auto& [endpoint, body] : start.server.requests) requests.push_back(endpoint + " " + body.dump());
        return requests;
    };
    start.Run(start.Of(PlayedServer::ProgressEvent), GenericStat::RingsCollected, 5);
    EXPECT_EQ(start.server.Bodies("EventData").back()["events"][0], 4) << "nothing entered: the global one";
    EXPECT_TRUE(asks(250).empty());
    start.Events().RefreshEvents();
    EXPECT_TRUE(asks(2).empty());
    EXPECT_EQ(asks(10), std::vector<std::string>{R"(EventData {"events":[1,4]})"});
    QXEventDispatch::GenerateEvent("VJNETLoginComplete", true); // with an old token nobody was answered
    EXPECT_EQ(asks(2), std::vector<std::string>{R"(EventData {"events":[1,4]})"});
    start.MoveClock(-400); // whoever puts his clock back isn't forgotten
    EXPECT_LE(asks(600).size(), 3u);

    for (int id : {int(PlayedServer::DailyEvent), 99}) ServerDispatchEvents::Instance()->EnterEvent(id);
    auto road = std::exchange(*VJVaz::RequestRoad, nullptr);
    ServerDispatchEvents::Instance()->EnterEvent(PlayedServer::DailyEvent);
    EXPECT_EQ(start.hears->entered, (std::vector<int>{0, 2, 3})) << "entered, not found, no answer";
    // Late ones: who has asked for another event hears of that alone. But the first has been entered.
    std::vector<std::function<void()>> answers;
    *VJVaz::RequestRoad = [&](std::string_view, auto body, auto answer) {
        answers.push_back([=] { road("EventEnter", body, answer); });
    };
    for (int id : {int(PlayedServer::DailyEvent), 99}) ServerDispatchEvents::Instance()->EnterEvent(id);
    Trace::Start();
    for (auto& answer : answers) answer();
    start.loop.Frames(1);
    EXPECT_EQ(start.hears->entered, (std::vector<int>{0, 2, 3, 2}));
    EXPECT_EQ(TimesRaised("EventDataUpdated"), 1);
    VJVaz::RequestRoad = road;

    // Closed on the server: over here, too, and its results are asked for once everybody's are in.
    start.server.world.events[1]["state"] = EventDef::Closed;
    ServerDispatchEvents::Instance()->EventDataFetch(PlayedServer::RankingEvent);
    EXPECT_TRUE(start.Of(PlayedServer::RankingEvent).HasFinished());
    EXPECT_TRUE(std::ranges::count(asks(390), R"(EventData {"events":[2]})"));

    // An event that the server has dropped is forgotten, its run not before it has ended.
    auto& dropped = start.Of(PlayedServer::ProgressEvent);
    start.Begin(dropped);
    start.events.erase(start.events.begin());
    start.Publish();
    start.Count(GenericStat::RingsCollected, 7);
    EXPECT_EQ(start.End(), 7);
    start.loop.Frames(1);
    EXPECT_FALSE(start.Events().HasEvent(PlayedServer::ProgressEvent));
    EXPECT_FALSE(EventsController::HasEnteredEvent(PlayedServer::ProgressEvent));
}

TEST_F(EventsTest, SurviveARestartAndLeaveWithTheirPlayer)
{
    QXPropertyList before, after;
    {
        EventsStart start(folder);
        start.StartEvents();
        start.events[0].Title = "Two\nlines = {0} {9}";
        start.events[1].SpecialLineUp = "Korvo,Lira";
        start.Publish();
        start.Run(start.Of(PlayedServer::ProgressEvent), GenericStat::RingsCollected, 260);
        start.Of(PlayedServer::RankingEvent).SetProgress(5'000'000'000);
        *ServerDispatchMessages::Messages = std::vector<ServerDispatchMessages::MessageEntry>{
            {.MessageID = 9, .MessageType = 4, .GiftProductId = "GoldBox", .EventId = PlayedServer::RankingEvent}};
        QXEventDispatch::GenerateEvent("OnInboxMessagesFetched");
        EXPECT_EQ(start.Of(PlayedServer::RankingEvent).LatestReward(), "GoldBox");
        QXPropertyStore::Save();
        QXEventDispatch::GenerateEvent("OnPropertyStoreSave", &before);
    }
    EventsStart start(folder);
    ASSERT_EQ(start.Events().GetNumEvents(), 5) << "that of tomorrow, too";
    QXEventDispatch::GenerateEvent("OnPropertyStoreSave", &after);
    for (auto& property : before.Properties)
        if (property.m_name->starts_with("Event")) {
            auto* saved = after.GetProperty(*property.m_name);
            EXPECT_EQ(saved ? saved->m_value : "nothing", property.m_value) << *property.m_name;
        }
    auto& ranking = start.Of(PlayedServer::RankingEvent);
    EXPECT_EQ(ranking.ProgressEstimate(), 5'000'000'000);
    EXPECT_EQ(ranking.Progress(), std::numeric_limits<int>::max());
    EXPECT_EQ(ranking.Def().SpecialLineUp()[0], Character::Lira);
    EXPECT_TRUE(ranking.HasSpecialBoss());
    QXPropertyStore::Reset();
    EXPECT_EQ(start.Of(PlayedServer::RankingEvent).Progress(), 0) << "another player begins";
}

// Whatever a server or a damaged file says: no crash, no endless work, no ticket won.
TEST_F(EventsTest, EndureWhatComesFromOutside)
{
    EventsStart start(folder);
    start.StartEvents();
    constexpr int64_t kMost = std::numeric_limits<int64_t>::max(), kLeast = std::numeric_limits<int64_t>::min();
    auto model = start.events[0];
    for (int32_t i = 0; i < 300; ++i) {
        auto event = model;
        event.EventId = i % 2 ? i : -i;
        event.Type = i % 9 - 2;
        event.State = i % 7 ? 1 : 99;
        event.Cost = -1000;
        event.StartTimeUTC = i % 3 ? 0 : kLeast;
        event.EndTimeUTC = i % 5 ? kMost : kLeast;
        event.Title = i % 11 ? "{0} {1} {" : std::string(100'000, 'x');
        event.SpecialLineUp = ",,,,Korvo";
        event.RequiredCharacter = "nobody";
        event.ProgressRewards->resize(100,
                                      {-5, std::vector<VJVazTypes::RewardDef>(i ? 1 : 5000, {"no such product", -1})});
        start.events.push_back(i % 50 ? std::move(event) : model);
    }
    start.Publish();
    VJVazTypes::EventData data;
    start.server.answers["EventData"] = [&](auto&) {
        return ToObject(VJVazTypes::EventDataResponse{0, std::vector{data}});
    };
    auto& events = start.Events();
    EXPECT_GT(events.GetNumEvents(), 10);
    EXPECT_LE(events.GetNumEvents(), 64);
    for (int i = 0; i < events.GetNumEvents(); ++i) {
        auto event = events.GetEvent(i);
        data.EventId = event->EventId();
        data.EventProgress = data.EventGlobalProgress = data.EventGlobalProgressVelocity = i % 2 ? kMost : kLeast;
        data.Entries = std::vector<VJVazTypes::EventLeaderboardEntry>(
            i ? 10 : 50'000, {kMost, kLeast, "", -1, VJVazTypes::PlayerSnapshot{kMost, -1}});
        data.Segments = std::vector<VJVazTypes::EventSegmentEntry>(3, {i % 2 ? kMost : 0, kLeast, ""});
        ServerDispatchEvents::Instance()->EventDataFetch(event->EventId());
        start.Run(*event, GenericStat::RingsCollected, 3);
        EXPECT_GE(event->Cost(), 0);
        for (auto& text : {event->Title(), event->Info(), event->TimeStatus(), event->TimeRemainingSimple()})
            EXPECT_LT(text.size(), 2000u);
        event->CalcPlayerGlobalPercentage();
        event->LocalPlayerRanking();
        event->CalcNumRanksForRewardIndex(-1);
    }
    events.GetEventForLandingScreenEventButton();
    start.MoveClock(365 * 6900);
    start.loop.Frames(3, 1000);
    QXPropertyStore::Save();

    QXPropertyList list;
    for (auto* name : {"Events_Count", "Processed_Messages_Count", "Event_0Event_LeaderboardSize",
                       "Event_0Event_SegmentsSize", "Event_0Event_NumProgressRewards", "Event_0Event_Id"})
        list.AddProperty(name, std::numeric_limits<int>::max());
    list.AddProperty("Event_0Event_Expiry", "the day after");
    list.AddProperty("Event_0Event_State", "Ajar");
    QXEventDispatch::GenerateEvent("OnPropertyStoreLoad", &list);
    EXPECT_TRUE(events.HasEvent(std::numeric_limits<int>::max()));
    start.loop.errors.clear(); // each unreadable value is told
}

// Hours are those of the device's own day, wherever it is.
TEST_F(EventsTest, NotifyAtTheHoursOfTheDevice)
{
    struct Case {
        int zone;
        EventDef::EventType type;
        int hour, minute;     // of the expiry, in UTC, on the next day
        const char* expected; // the notification's time, in UTC
    } cases[] = {
        {2, EventDef::Ranking, 8, 30, "8:42"}, {2, EventDef::Ranking, 7, 0, ""},
        {0, EventDef::Ranking, 9, 0, ""},      {0, EventDef::Ranking, 12, 0, "12:12"},
        {-5, EventDef::Ranking, 12, 0, ""},    {0, EventDef::Progress, 18, 0, "16:30"},
        {0, EventDef::Daily, 12, 0, ""},       {11, EventDef::Ranking, 23, 30, "23:42"},
        {9, EventDef::Progress, 18, 0, ""},
    };
    for (auto& [zone, type, hour, minute, expected] : cases) {
        SCOPED_TRACE(testing::Message() << "zone " << zone << ", " << hour << ":" << minute);
        EventsStart start(folder, TimeSpan(zone, 0, 0));
        start.StartEvents();
        auto planned = NotificationRecorder::Start();
        for (auto kind : {NotificationType::EventIsEnding, NotificationType::CollectPrize})
            NotificationManager::SetNotificationEnabled(kind, true);
        auto& event = start.events[0];
        event.Type = type;
        event.EventId = 50 + hour + zone;
        event.EndTimeUTC = DateTime(2026, 6, 11, hour, minute, 0).Ticks() / 10'000 - QXTime::EpochOffsetMS;
        start.Publish();
        start.loop.Frames(2);
        EXPECT_TRUE(planned->entries.empty()) << "the player doesn't take part";
        start.Run(start.Of(event.EventId), GenericStat::RingsCollected, 1);
        std::string times;
        for (auto& one : planned->entries) times += ToText(one.time.Hour()) + ":" + ToText(one.time.Minute());
        EXPECT_EQ(times, expected);
        start.Begin(start.Of(event.EventId));
        start.events.erase(start.events.begin());
        start.Publish();
        start.End();
        start.loop.Frames(1);
        EXPECT_TRUE(planned->entries.empty()) << "the server has dropped the event";
    }
}

struct Shown {
    int id;
    EventDef::EventType type;
    double start, end; // hours from now
    const char *key = "", *value = "", *counts = "collect_rings";
};

TEST_F(EventsTest, OneOfEachKindIsShown)
{
    EventsStart start(folder, {}, "kids");
    start.StartEvents();
    auto model = start.events[0];
    auto publish = [&](std::vector<Shown> events) {
        start.events.clear();
        auto now = QXTime::GetUnixTimestampMilliseconds();
        for (auto& one : events) {
            auto& event = start.events.emplace_back(model);
            event.EventId = one.id;
            event.DisplaySlot = one.id % 10;
            event.Type = one.type;
            event.ScoringStat = one.counts;
            event.StartTimeUTC = now + int64_t(one.start * 3'600'000);
            event.EndTimeUTC = now + int64_t(one.end * 3'600'000);
            if (*one.key) event.Params->push_back({one.key, one.value});
        }
        start.Publish();
        std::string shown;
        for (auto& event : start.Events().GetVisibleEvents()) shown += ToText(event->EventId()) + " ";
        return shown;
    };
    using enum EventDef::EventType;
    EXPECT_EQ(publish({{1, Ranking, -1, 9}, {2, Progress, -1, 30}, {3, Progress, -1, 1}, {4, Daily, -1, 0}}),
              "4 3 2 1 ");
    EXPECT_EQ(publish({{11, Progress, -1, 23},
                       {12, Progress, -2, 22},
                       {13, Progress, -1, 23, "hidden", "true"},
                       {14, Progress, -1, 23, "", "", "plant_flowers"}}), // as a later version can
              "11 ")
        << "of two equally long ones the later";
    EXPECT_EQ(
        publish({{11, Progress, -1, 23}, {15, Progress, -1, 23, "", "", "plant_flowers"}, {16, Progress, -2, 21}}),
        "11 ");
    EXPECT_EQ(start.Events().GetNewEventCount(), 0) << "the number on the button would lead to nothing";
    EXPECT_EQ(publish({{21, Progress, -2, -0.08}}), "21 ") << "ended five minutes ago";
    EXPECT_EQ(publish({{22, Progress, -2, -0.2}}), "");
    EXPECT_EQ(publish({{23, Ranking, 2, 9}, {24, Ranking, 3, 9, "showinterstitial", "true"}}), "24 ");
    EXPECT_EQ(start.Events().GetEventWithInterstitial()->EventId(), 24);

    start.Events().GetType().FindField("m_useDisplaySlotsFromServer")->Set(start.Events(), true);
    EXPECT_EQ(publish({{33, Ranking, 1, 9},
                       {43, Ranking, -1, 9},
                       {31, Global, -1, 5},
                       {32, Global, -1, 5, "hidden", "true"},
                       {34, Global, -1, 5, "", "", "plant_flowers"}}),
              "31 43 ");
}

TEST_F(EventsTest, ADefinitionIsReadWithItsOddities)
{
    EventsStart start(folder, TimeSpan(2, 0, 0));
    using enum CharacterDefines::Type;
    std::pair<const char*, std::array<Character, 3>> lineUps[] = {{"Korvo", {None, Korvo, None}},
                                                                  {"Korvo,Lira", {Lira, Korvo, None}},
                                                                  {"Korvo,Lira,Brund,Graff", {Korvo, Lira, Brund}},
                                                                  {" Korvo", {None, None, None}}};
    EventDef from;
    for (auto& [text, expected] : lineUps) {
        from.SpecialLineUp = text;
        EXPECT_EQ(EventDefinition::CreateFromServerData(from).SpecialLineUp(), expected) << text;
    }
    from.Type = EventDef::Daily;
    from.StartTimeUTC = DateTime(2026, 6, 10).Ticks() / 10'000 - QXTime::EpochOffsetMS;
    from.ProgressRewards = {{500, {}}, {100, {}}, {250, {{{"SpriteBox", 1}}}}};
    from.Params = {{"priority", "7"}, {"hidden", "TRUE"}, {"showinterstitial", "untrue"}};
    auto daily = EventDefinition::CreateFromServerData(from);
    EXPECT_EQ(daily.StartTime(), DateTime(2026, 6, 9, 22)) << "midnight of the device";
    EXPECT_EQ(daily.Expiry(), DateTime(2026, 6, 10, 22));
    EXPECT_EQ(daily.Target(), 500);
    EXPECT_EQ(daily.Priority(), 7);
    EXPECT_FALSE(daily.IsHiddenEvent());
    EXPECT_TRUE(daily.ShowInterstitial());
    for (auto& [text, number] : {std::pair("1,000", 1000), {" 7 ", 7}, {"seven", -1}, {"", -1}, {"9999999999", -1}})
        EXPECT_EQ(EventDefinition::StringToInt(text), number) << text;
}

TEST_F(EventsTest, ATableStaysInOrder)
{
    EventsStart start(folder);
    start.StartEvents();
    EventLeaderboard table;
    table.CreateFromServerData({{100, 7, "b", 0, {}}, {250, 7, "b", 0, {}}, {300, 8, "d", 0, {}}, {300, 9, "c", 5, {}}},
                               2);
    EXPECT_EQ(table.GetNumEntries(), 3) << "one row for each player";
    EXPECT_EQ(table.GetUserName(0), "c");
    EXPECT_EQ(table.GetRanking(7), 3);
    EXPECT_EQ(table.GetEntryType(2), EventLeaderboardScore::LeaderboardEntryType::Player);
    table.UpdateScore(7, 5'000'000'000, "-");
    table.UpdateScore(7, 1, "-");
    table.UpdateScore(12, 300, "-");
    EXPECT_EQ(table.GetUserScore(0), 5'000'000'000);
    EXPECT_FALSE(table.GetUserName(table.GetRanking(12) - 1).empty());
    std::pair<int64_t, int> above[] = {{300, 3}, {400, 0}, {6'000'000'000, -1}, {50, 3}};
    for (auto& [score, index] : above) EXPECT_EQ(table.GetNextLeaderboardScoreAboveScoreIndex(score), index) << score;
    EXPECT_TRUE(table.GetLeaderboardScoresAboveId(7).empty());
    EXPECT_EQ(table.GetLeaderboardScoresBelowId(7).size(), 3u);
    table.UpdatePlayerData(9, 11, 12);
    table.UpdateEntryTypeAndStatus(12, EventLeaderboardScore::LeaderboardEntryType::Request, FriendRequestStatus::Sent);
    table.UpdateScore(-2, 200, "A rival");
    table.UpdateEntryTypeAndStatus(-2, EventLeaderboardScore::LeaderboardEntryType::FakeFriend, {});

    QXPropertyList saved, again;
    EventLeaderboard::OnPropertyStoreSave(&table, saved, "X");
    auto loaded = EventLeaderboard::OnPropertyStoreLoad(saved, "X");
    ASSERT_TRUE(loaded);
    EventLeaderboard::OnPropertyStoreSave(&*loaded, again, "X");
    for (auto& property : saved.Properties)
        EXPECT_EQ(again.AsString(*property.m_name), property.m_value) << *property.m_name;
    EXPECT_EQ(loaded->GetUserXP(loaded->GetRanking(-2) - 1), -1) << "a made-up friend has no team, so no experience";
    table.Sort(true);
    EXPECT_EQ(table.GetPlayerId(0), 9);
}

} // namespace
} // namespace Krell
