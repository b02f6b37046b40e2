#include "app/event_server.h"
#include "game/foundation/game_clock.h"
#include "game/profile/events/event_limits.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/state/player_state_manager.h"
#include "game/util/time_utils.h"
#include "game/vaz/server_dispatch_events.h"
#include <algorithm>

namespace Krell {

using namespace VJVazTypes;

static std::vector<EventRewardDef> Tiers(std::vector<std::pair<int32_t, std::vector<RewardDef>>> tiers)
{
    std::vector<EventRewardDef> rewards;
    for (auto& [threshold, prizes] : tiers) rewards.push_back({threshold, std::move(prizes)});
    return rewards;
}

static EventDef Event(int32_t id, EventDef::EventType type, std::string title, std::string info,
                      std::string scoringStat, std::string banner, double hours)
{
    auto now = QXTime::GetCurrentTime().CurrentTime;
    if (type == EventDef::Daily) now = now.Date(); // midnight: a daily event is the player's own day
    EventDef event;
    event.EventId = id;
    event.DisplaySlot = id - 1;
    event.Title = title;
    event.Info = info;
    event.BannerImage = banner;
    event.State = EventDef::Open;
    event.Cost = 1;
    event.RequiredCharacter = event.SpecialLineUp = "";
    event.Params.emplace();
    event.StartTimeUTC = TimeUtils::ToUnixTime(now) - (type == EventDef::Daily ? 0 : TimeUtils::MillisecondsPerHour);
    event.EndTimeUTC = TimeUtils::ToUnixTime(now) + int64_t(hours * TimeUtils::MillisecondsPerHour);
    event.RankUpThreshold = 3;
    event.Type = type;
    event.ScoringStat = scoringStat;
    event.Rewards.emplace();
    event.ProgressRewards.emplace();
    return event;
}

static std::vector<EventDef> OneOfEachKind()
{
    auto progress = Event(EventServer::ProgressEvent, EventDef::Progress, "EVENT_NAME_OPTION1", "EVENT_PROGRESS_RINGS",
                          "collect_rings", "rings", 30);
    progress.ProgressRewards = Tiers({{100, {{"SilverBox", 1}}}, {250, {{"GoldRing", 500}}}, {500, {{"GoldBox", 2}}}});

    auto ranking = Event(EventServer::RankingEvent, EventDef::Ranking, "EVENT_NAME_OPTION48", "EVENT_STORY_VORBALD",
                         "score", "mine", 50);
    ranking.Params->push_back({"boss", "Vorbald"});
    ranking.Params->push_back({"tutorialstringtop", "LABEL_FTUE_EVENT_VORBALD_01"});
    ranking.Params->push_back({"tutorialstringbottom", "LABEL_FTUE_EVENT_VORBALD_03"});
    ranking.Rewards =
        Tiers({{1, {{"GoldBox", 1}, {"GarnetRing", 10}}}, {3, {{"SilverBox", 1}}}, {8, {{"GoldRing", 200}}}});

    auto daily = Event(EventServer::DailyEvent, EventDef::Daily, "EVENT_DAILY_TITLE", "EVENT_PROGRESS_DISTANCE",
                       "distance", "morning", 24);
    daily.ProgressRewards = Tiers({{1000, {{"SilverBox", 1}}}});

    auto global = Event(EventServer::GlobalEvent, EventDef::Global, "EVENT_GLOBAL_TITLE", "EVENT_GLOBAL_STAGE_BODY",
                        "enemies", "world", 100);
    global.ProgressRewards = Tiers({{100'000, {{"GoldRing", 300}}}, {1'000'000, {{"GoldBox", 1}}}});
    global.Rewards = Tiers({{1, {{"GoldBox", 2}}}, {2, {{"GoldBox", 1}}}, {3, {{"SilverBox", 1}}}});
    return {progress, ranking, daily, global};
}

static std::vector<EventLeaderboardEntry> League()
{
    std::vector<EventLeaderboardEntry> rows;
    int64_t score = 48'000;
    for (auto* name : {"Mila", "Tom", "-", "A runner with a very long name", "Yuki", "Ben", "Ayla", "Pedro", "Noor"}) {
        rows.push_back({score, int64_t(100 + rows.size()), name, int32_t(rows.size() % 3), PlayerSnapshot()});
        score = score * 3 / 4;
    }
    return rows;
}

static constexpr int kLeague = 4;

EventServer& EventServer::Start()
{
    static Session<EventServer> s_server;
    EventServer& server = *s_server;
    server = {};
    server.events = OneOfEachKind();
    for (auto& event : server.events) {
        auto& data = server.data[event.EventId];
        data.EventId = event.EventId;
        data.RankUpThreshold = event.RankUpThreshold;
        if (event.Type == EventDef::Ranking) data.Entries = League();
    }
    auto& global = server.data[GlobalEvent];
    global.EventGlobalProgress = 640'000;
    global.EventGlobalProgressVelocity = 36'000;
    global.Segments = {{900'000, 1, "gold"}, {500'000, 10, "silver"}, {100'000, 50, "bronze"}};

    *VJVaz::RequestRoad = [&server](std::string_view endpoint, Body body, VJVaz::Answer answer) {
        answer(0, QXVazJSONSerializer::DecodeMap(std::string_view(server.Answer(endpoint, body))));
    };
    server.ChangeHash();
    auto session = ServerDispatch::Instance();
    session->BeginAnew();
    session->StartLogin();
    for (auto& event : server.events) ServerDispatchEvents::Instance()->EventDataFetch(event.EventId);
    return server;
}

void EventServer::ChangeHash()
{
    m_hash = "list " + ToText(++m_version) + " of " + ToText(QXTime::GetUnixTimestampMilliseconds());
}
void EventServer::Publish()
{
    ChangeHash();
    ServerDispatchEvents::Instance()->OnLogin(m_hash, kLeague);
}

LoginResponse EventServer::Login() const
{
    LoginResponse login;
    login.PlayerId = Player;
    login.PlayerStateVersion = PlayerStateManager::Instance()->GetInitialStateVersion(); // all is well
    login.PlayerRank = kLeague;
    login.ServerTime = QXTime::GetUnixTimestampMilliseconds();
    login.EventsHash = m_hash;
    login.AuthenticationToken = "event server";
    login.PlayerName = "-";
    for (auto* text : {&login.AssetsVersions, &login.CohortData, &login.LiveStringsHash, &login.UrlBundle, &login.UrlAB,
                       &login.FriendCode})
        *text = "";
    login.CustomParams.emplace();
    return login;
}

// All that the device has reported has arrived, also what it hasn't posted yet. A league counts one run.
void EventServer::Count(EventData& data, const PlayerStateDataTransaction& change) const
{
    auto& report = change.EventScore;
    if (!report || report->EventId != data.EventId) return;
    auto event = std::ranges::find(events, data.EventId, &EventDef::EventId);
    bool isLeague = event != events.end() && event->Type == EventDef::Ranking;
    data.EventProgress = isLeague ? report->Score : EventLimits::Sum(data.EventProgress, report->Score);
}

EventData EventServer::DataOf(int32_t eventId) const
{
    auto known = data.find(eventId);
    auto answer = known == data.end() ? EventData() : known->second;
    auto event = EventsController::Instance()->FindEvent(eventId);
    if (!event || event->EventClassification() == EventDefinition::Classification::Global) return answer;
    for (auto& change : PlayerStateManager::Instance()->PlayerStateDataTransactions()) Count(answer, change);
    if (answer.Entries) answer.Entries->push_back({answer.EventProgress, Player, "-", 0, PlayerSnapshot()});
    return answer;
}

PostPlayerStateResponse EventServer::Take(const PostPlayerStateRequest& post)
{
    for (auto& change : *post.TransactionList)
        if (auto& report = change.EventScore) Count(data[report->EventId], change);
    return {0, post.BaseStateVersion + 1, {}, {}, false};
}

std::string EventServer::Answer(std::string_view endpoint, const Body& body)
{
    requests.push_back(std::string(endpoint) + (body ? " " + QXVazJSONSerializer::Encode(body) : ""));
    auto text = [](const auto& message) { return QXVazJSONSerializer::Encode(ToObject(message)); };
    if (endpoint == "First") return text(FirstResponse{0, VJVaz::Version, 1});
    if (endpoint == "Login") return text(Login());
    if (endpoint == "KeepAlive") {
        auto login = Login();
        return text(KeepAliveResponse{0, 0, login.ServerTime, kLeague, "", login.AuthenticationToken, m_hash});
    }
    if (endpoint == "PostPlayerState") return text(Take(*FromObject<PostPlayerStateRequest>(*body)));
    if (endpoint == "GetEvents") return text(EventsFetchResponse{0, m_hash, events});
    if (endpoint == "EventData") {
        EventDataResponse response{0, std::vector<EventData>()};
        auto request = FromObject<EventDataRequest>(*body);
        for (int32_t id : *request->Events) response.EventDatas->push_back(DataOf(id));
        return text(response);
    }
    if (endpoint == "EventEnter") {
        int32_t id = FromObject<EventEnterRequest>(*body)->EventId;
        bool isThere = std::ranges::count(events, id, &EventDef::EventId);
        int32_t outcome = isThere ? EventEnterResponse::Entered : EventEnterResponse::EventNotFound;
        return text(EventEnterResponse{0, outcome, DataOf(id)});
    }
    return "";
}

} // namespace Krell
