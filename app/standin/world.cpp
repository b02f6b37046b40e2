#include "app/standin/world.h"
#include "engine/app/clock.h"
#include <algorithm>
#include <cmath>
#include <openssl/rand.h>
#include <zlib.h>

namespace Standin {

static constexpr int64_t Hour = 3'600'000;                                   // milliseconds
static constexpr int64_t SettlingTime = 5 * 60'000;                          // for runs under way when an event ends
static constexpr int64_t DayInTheEast = 14 * Hour, DayInTheWest = 12 * Hour; // before and after that of UTC
static constexpr int32_t LeagueCount = 21;
static constexpr int32_t ProtocolVersion = 23;
static constexpr size_t FriendLimit = 50;

enum Status { OK, BadHandshake, UnsupportedVersion = 3, Conflict, NotFound };
enum EventKind { Progress, Ranking, Daily, Global };
enum EventState { Open = 1, Closed };
enum MessageType { Promotion = 2, ProgressPrize, FinalPrize };

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Entry, score, snapshot)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Account, id, friendCode, name, facebookId, gamecenterId, profile,
                                                version, marker, isNew, league, hasPaid, bestScore, snapshot, friends,
                                                entries, messages, received, refused, socialFriends)

static int64_t Random()
{
    int64_t number;
    RAND_bytes(reinterpret_cast<uint8_t*>(&number), sizeof number);
    return number & INT64_MAX;
}

static std::string Hash(const Json& json)
{
    auto text = json.dump();
    return std::to_string(crc32(0, reinterpret_cast<const uint8_t*>(text.data()), uInt(text.size())));
}

int64_t World::Now() const
{
    static const auto s_clock = engine::MakeSystemClock();
    return time ? time
                : (s_clock->Utc().Ticks() - engine::DateTime::kUnixTicks) / engine::TimeSpan::kTicksPerMillisecond;
}

Json World::Answer(const std::string& endpoint, const std::string& tokenText, const Query& query, const Json& body)
{
    TurnEvents();
    if (endpoint == "First") return First(query);
    if (endpoint == "Login") return Login(body);

    auto found = m_tokens.find(tokenText);
    if (found == m_tokens.end() || Now() - found->second.issued > Hour) throw Refusal{401};
    auto token = found->second;
    auto& account = accounts.at(token.player);
    Json answer = {{"status", OK}};
    auto renew = [&] { answer["authenticationToken"] = NewToken(token.device, token.player); };

    if (endpoint == "KeepAlive") {
        answer["lastMessageId"] = LatestMessage(account);
        answer["serverTime"] = Now();
        answer["playerRank"] = login.value("playerRank", account.league);
        answer["assetsVersions"] = "";
        answer["eventsHash"] = EventsHash();
        renew();
    } else if (endpoint == "GetPlayerState") {
        answer["stateVersion"] = account.version;
        answer["currentPlayerState"] = Copy(account);
    } else if (endpoint == "PostPlayerState") {
        answer = PostPlayerState(account, body);
    } else if (endpoint == "GetEvents") {
        answer["eventsHash"] = EventsHash();
        answer["events"] = CurrentEvents();
    } else if (endpoint == "EventEnter") {
        answer.update(EnterEvent(account, body["eventId"]));
    } else if (endpoint == "EventData") {
        answer["eventDatas"] = Json::array();
        for (int32_t id : body["events"])
            if (auto* event = FindEvent(id)) answer["eventDatas"].push_back(DataOf(account, *event));
    } else if (endpoint == "GetMessages") {
        answer["messages"] = account.messages;
        renew();
    } else if (endpoint == "GetLiveStrings") {
        answer["hash"] = StringsHash();
        answer["entries"] = Pairs(liveStrings);
    } else if (endpoint == "GetFriendLeaderboard") {
        answer["entries"] = Json::array({RowOf(account, account.bestScore, account.snapshot)});
        for (auto& row : FriendsOf(account)) {
            auto& other = accounts.at(row["playerId"]);
            answer["entries"].push_back(RowOf(other, other.bestScore, other.snapshot));
        }
    } else if (endpoint == "UpdateFriends") {
        account.socialFriends = body["socialFriends"];
        answer["activeFriends"] = FriendsOf(account);
    } else if (endpoint == "PostCustomFriend") {
        answer["result"] = ChangeFriends(account, body);
        answer["activeFriends"] = FriendsOf(account);
    } else if (endpoint == "CheckName") {
        answer["result"] = ChangeName(account, body["name"]);
    } else if (endpoint == "PostMessage") {
        if (!Deliver(account, body["message"])) return {{"status", NotFound}};
        renew();
    } else if (endpoint == "PostException" || endpoint == "PostInvite") {
        answer["trackId"] = ++m_lastTrack;
        renew();
    } else // PostPNSToken, PostNotification, PostDOBCurrency, RedeemPromoCode
        renew();
    return answer;
}

// --- login -----------------------------------------------------------------------------------------------------------

Json World::First(const Query& query)
{
    auto value = [&](const char* key) { return query.count(key) ? query.at(key) : ""; };
    if (value("version") != std::to_string(ProtocolVersion))
        return {{"status", UnsupportedVersion}, {"version", ProtocolVersion}, {"hshake", 0}};
    auto challenge = m_challenges[value("deviceId")] = Random() % 1'000'000'000'000;
    return {{"status", OK}, {"version", ProtocolVersion}, {"hshake", challenge}};
}

// The game mixed a random number into its answer: some number has to lead there.
bool World::FitsHandshake(int64_t challenge, int64_t answer) const
{
    for (int64_t random = 1; random < bound; ++random) {
        int64_t mixed = (challenge / divisor) ^ random, head = mixed / base, sum = 0;
        for (auto rest = head; rest; rest /= base) sum += rest % base;
        if (answer == head * base + sum % base) return true;
    }
    return false;
}

std::string World::CohortOf(const Account& account) const
{
    if (cohortsAddress.empty() || cohorts.empty()) return "";
    return std::next(cohorts.begin(), account.id % int64_t(cohorts.size()))->first;
}

Json World::Login(const Json& body)
{
    std::string device = body["deviceId"];
    auto challenge = m_challenges.find(device);
    if (challenge == m_challenges.end() || !FitsHandshake(challenge->second, body["hshake"]))
        return {{"status", BadHandshake}};
    m_challenges.erase(challenge);
    if (body["version"] != ProtocolVersion) return {{"status", UnsupportedVersion}};

    int options = 1;
    auto& account = AccountOf(body, options);
    std::erase_if(m_tokens, [&](auto& token) { return token.second.device == device; });
    Json answer = {
        {"status", OK},
        {"isNewAccount", account.isNew},
        {"playerStateVersion", account.version},
        {"playerStateMarker", account.marker},
        {"latestMessageId", LatestMessage(account)},
        {"latestMessageCount", account.messages.size()},
        {"accountIsExactMatch", options == 1},
        {"accountOptionsCount", options},
        {"assetsVersions", ""},
        {"playerRank", account.league},
        {"serverVersionCreated", 1},
        {"playerId", account.id},
        {"cohortId", 1},
        {"friendListsHash", 0},
        {"dob", 0},
        {"cohortData", CohortOf(account)},
        {"eventsHash", EventsHash()},
        {"liveStringsHash", StringsHash()},
        {"urlBundle", ""},
        {"urlAB", cohortsAddress},
        {"authenticationToken", NewToken(device, account.id)},
        {"serverTime", Now()},
        {"useClientCompression", true},
        {"friendCode", account.friendCode},
        {"playerName", account.name},
        {"mopub", {{"phone", account.hasPaid ? "" : "unit-phone"}, {"tablet", account.hasPaid ? "" : "unit-tablet"}}},
        {"customParams", Json::array()},
    };
    answer.update(login);
    return answer;
}

// Who has moved to a new phone has brought the game's files along: they name the old one and its player. His number
// alone proves nothing, as it stands in everybody's tables.
int64_t World::OwnerOf(const Json& body) const
{
    auto known = devices.find(body["deviceId"]);
    if (known != devices.end()) return known->second;
    known = devices.find(body.value("oldDeviceId", ""));
    return known != devices.end() && known->second == body["oldPlayerId"] ? known->second : strangers;
}

// Who signed in with a social network is known by that, everybody else by his device. Whoever shares a phone has a
// Facebook name of his own, while its gamecenterId may be the same for all of them.
Account& World::AccountOf(const Json& body, int& options)
{
    auto belongsToAnother = [&](const Account& account) {
        return body.contains("facebookId") && !account.facebookId.empty() &&
               Json(account.facebookId) != body["facebookId"];
    };
    Account* found = nullptr;
    for (auto [key, id] : {std::pair("facebookId", &Account::facebookId), {"gamecenterId", &Account::gamecenterId}})
        for (auto& [player, account] : accounts)
            if (!found && body.contains(key) && Json(account.*id) == body[key] && !belongsToAnother(account))
                found = &account;
    auto* ofDevice = Find(OwnerOf(body));
    if (found && ofDevice && found != ofDevice) options = 2;
    if (!found && ofDevice && !belongsToAnother(*ofDevice)) found = ofDevice;
    if (!found) (found = &NewAccount())->isNew = true;
    if (found->facebookId.empty()) found->facebookId = body.value("facebookId", "");
    if (found->gamecenterId.empty()) found->gamecenterId = body.value("gamecenterId", "");
    devices.try_emplace(body["deviceId"], found->id);
    return *found;
}

Account& World::NewAccount()
{
    auto id = ++m_lastPlayer;
    auto& account = accounts[id];
    account.id = id;
    account.friendCode = "RUN" + std::to_string(id);
    for (auto& message : welcome) SendMessage(account, message);
    return account;
}

Account* World::Find(int64_t player)
{
    auto found = accounts.find(player);
    return found == accounts.end() ? nullptr : &found->second;
}

// Not to be guessed, and never that of an earlier run.
std::string World::NewToken(const std::string& device, int64_t player)
{
    auto token = std::to_string(Random()) + "-" + std::to_string(Random());
    m_tokens[token] = {device, player, Now()};
    return token;
}

// --- the profile -----------------------------------------------------------------------------------------------------

Json World::Pairs(const std::map<std::string, std::string>& map)
{
    auto pairs = Json::array();
    for (auto& [key, value] : map) pairs.push_back({{"k", key}, {"v", value}});
    return pairs;
}

Json World::Copy(const Account& account) { return {{"playerStateData", Pairs(account.profile)}}; }

static void Apply(const Json& transaction, std::map<std::string, std::string>& profile)
{
    auto pairs = [&](const char* list) -> auto& { return transaction[list]["playerStateData"]; };
    for (auto& pair : pairs("removals")) profile.erase(pair["k"]);
    for (auto& pair : pairs("additions")) profile.try_emplace(pair["k"], pair["v"]);
    for (auto& pair : pairs("updates"))
        if (auto entry = profile.find(pair["k"]); entry != profile.end()) entry->second = pair["v"];
}

Json World::PostPlayerState(Account& account, const Json& post)
{
    // The game repeats a post when it didn't learn that it had arrived.
    int64_t marker = post["requestMarker"];
    bool isRepeated = account.marker && marker == account.marker;
    Json answer = {{"status", OK}};
    // After a backup, later posts lead to the number of one that was refused: it must not be taken if it comes again.
    bool isOutdated = post["baseStateVersion"] != account.version || account.refused.contains(marker);
    if (!isRepeated && isOutdated) {
        account.refused.insert(marker);
        answer["status"] = Conflict;
        answer["currentPlayerState"] = Copy(account);
    } else {
        std::set<int32_t> scored;
        for (auto& transaction : post["transactionList"]) {
            if (transaction.contains("eventScore")) scored.insert(transaction["eventScore"]["eventId"].get<int32_t>());
            if (isRepeated) continue;
            Apply(transaction, account.profile);
            BookAttachments(account, transaction);
        }
        if (!isRepeated) {
            ++account.version;
            account.marker = marker;
            account.isNew = false;
        }
        if (!scored.empty()) answer["events"] = scored;
    }
    answer["stateVersion"] = account.version;
    answer["newMessage"] = LatestMessage(account) > post["lastFetchedMessageId"];
    return answer;
}

void World::BookAttachments(Account& account, const Json& transaction)
{
    if (transaction.contains("eventScore")) {
        auto& report = transaction["eventScore"];
        auto* event = FindEvent(report["eventId"]);
        if (!event || StateOf(*event) == Open) BookScore(account, event, report); // later the prizes are given
    }
    account.hasPaid |= transaction.contains("iapInfo"); // a real server asks the app store first
    if (transaction.contains("hiScore") && transaction["hiScore"]["score"] > account.bestScore) {
        account.bestScore = transaction["hiScore"]["score"];
        account.snapshot = transaction["hiScore"]["snapshot"];
    }
    if (transaction.contains("messageClaim"))
        std::erase_if(account.messages,
                      [&](auto& message) { return message["messageId"] == transaction["messageClaim"]["messageId"]; });
}

// --- events ----------------------------------------------------------------------------------------------------------

void World::BookScore(Account& account, const Json* event, const Json& report)
{
    auto& entry = account.entries[report["eventId"]];
    int64_t score = report["score"];
    bool isLeague = event && (*event)["type"] == Ranking;
    if (!isLeague || score > entry.score) entry.snapshot = report["snapshot"];
    auto before = std::exchange(entry.score, isLeague ? std::max(entry.score, score) : entry.score + score);
    if (!event || (*event)["type"] == Global) return;
    for (auto& tier : (*event)["progressRewards"])
        if (before < tier["threshold"] && tier["threshold"] <= entry.score) Pay(account, *event, tier, ProgressPrize);
}

void World::AddEvent(Json event, double startsIn, double endsIn)
{
    Json whole = {{"eventId", ++m_lastEvent},
                  {"displaySlot", events.size()},
                  {"title", "EVENT_DAILY_TITLE"},
                  {"info", "EVENT_PROGRESS_RINGS"},
                  {"bannerImage", "rings"},
                  {"state", Open},
                  {"cost", 1},
                  {"requiredXP", 0},
                  {"requiredCharacter", ""},
                  {"specialLineUp", ""},
                  {"params", Json::array()},
                  {"startTimeUTC", Now() + std::llround(startsIn * Hour)},
                  {"endTimeUTC", Now() + std::llround(endsIn * Hour)},
                  {"globalProgressTarget", 0},
                  {"rankUpThreshold", 3},
                  {"type", Progress},
                  {"scoringStat", "collect_rings"},
                  {"rewards", Json::array()},
                  {"progressRewards", Json::array()}};
    whole.update(event);
    m_lastEvent = std::max(m_lastEvent, whole["eventId"].get<int32_t>());
    if (whole["type"] == Daily) { // a calendar day
        whole["startTimeUTC"] = whole["startTimeUTC"].get<int64_t>() / (24 * Hour) * 24 * Hour;
        whole["endTimeUTC"] = whole["startTimeUTC"].get<int64_t>() + 24 * Hour;
    }
    events.push_back(whole);
}

void World::Fill()
{
    const Json content = ReadJson(SERVER_CONTENT);
    plans = content.at("events").get<std::vector<Json>>();
    rivals = content.at("rivals").get<std::vector<Json>>();
    welcome = content.at("welcome").get<std::vector<Json>>();
    liveStrings = content.at("liveStrings").get<decltype(liveStrings)>();
    cohorts = content.at("cohorts").get<decltype(cohorts)>();
}

// Ends what is over, and begins anew what was planned for its place.
void World::TurnEvents()
{
    for (auto& event : events)
        if (event["state"] == Open && StateOf(event) == Closed) End(event);
    std::erase_if(events, [&](auto& event) { return event["endTimeUTC"] < Now() - 48 * Hour; });
    for (bool hasNew = true; std::exchange(hasNew, false);)
        for (size_t slot = 0; slot < plans.size(); ++slot) hasNew |= BeginNext(slot);
}

// A daily event is each device's own calendar day, so up to three of them are there at a time.
bool World::BeginNext(size_t slot)
{
    auto event = plans[slot];
    bool isDaily = event["type"] == Daily;
    int64_t begin = isDaily ? Now() - DayInTheWest : INT64_MIN;
    for (auto& other : events)
        if (other["displaySlot"] == slot) begin = std::max(begin, other["endTimeUTC"].get<int64_t>());
    if (begin > Now() + (isDaily ? DayInTheEast : 0)) return false;
    double startsIn = isDaily ? double(begin - Now()) / Hour : event["startsIn"].get<double>(),
           endsIn = event["endsIn"];
    event.erase("startsIn");
    event.erase("endsIn");
    event["displaySlot"] = slot;
    AddEvent(event, startsIn, endsIn);
    return true;
}

void World::End(Json& event)
{
    int32_t id = event["eventId"];
    for (auto& [player, account] : accounts) {
        auto entry = account.entries.find(id);
        if (entry == account.entries.end()) continue;
        auto data = DataOf(account, event);
        auto& better = data[event["type"] == Global ? "segments" : "entries"];
        int64_t score = entry->second.score;
        auto place = 1 + std::ranges::count_if(better, [&](auto& row) { return row["score"] > score; });
        if (event["type"] == Ranking && score > 0 && place <= event["rankUpThreshold"] &&
            account.league < LeagueCount - 1)
            SendMessage(account, {{"messageType", id * 16 + Promotion},
                                  {"messageCaption", "EVENT_RANK_PROMOTED"},
                                  {"messageBody", "EVENT_RANK_PROMOTED_BODY," + std::to_string(place) + "," +
                                                      std::to_string(score) + "," + std::to_string(++account.league)}});
        for (auto& tier : event["rewards"])
            if (place <= tier["threshold"]) {
                Pay(account, event, tier, FinalPrize);
                break;
            }
        if (event["type"] != Global) continue;
        for (auto& tier : event["progressRewards"])
            if (data["eventGlobalProgress"] >= tier["threshold"]) Pay(account, event, tier, ProgressPrize);
    }
    event["state"] = Closed;
}

void World::Pay(Account& account, const Json& event, const Json& tier, int32_t messageType)
{
    for (auto& prize : tier["rewardList"])
        SendMessage(account, {{"messageType", event["eventId"].get<int32_t>() * 16 + messageType},
                              {"messageCaption", "LABEL_EVENT_REWARD"},
                              {"messageBody", event["title"]},
                              {"giftProductId", prize["productId"]},
                              {"giftQuantity", prize["quantity"]}});
}

const Json* World::FindEvent(int32_t id) const
{
    auto event = std::ranges::find_if(events, [id](auto& event) { return event["eventId"] == id; });
    return event == events.end() ? nullptr : &*event;
}

// Until then scores are taken, and prizes wait.
static int64_t SettledAt(const Json& event)
{
    return event["endTimeUTC"].get<int64_t>() + (event["type"] == Daily ? DayInTheWest : 0) + SettlingTime;
}
int32_t World::StateOf(const Json& event) const
{
    return Now() < SettledAt(event) ? event["state"].get<int32_t>() : int32_t(Closed);
}

Json World::CurrentEvents() const
{
    auto current = Json(events);
    for (auto& event : current) {
        event["state"] = StateOf(event);
        event.erase("rivals");
    }
    return current;
}

// The game passes over events that start in more than a day, and asks again only when the hash has changed.
std::string World::EventsHash() const
{
    auto known = CurrentEvents();
    for (auto& event : known) event["isNear"] = event["startTimeUTC"] < Now() + 24 * Hour;
    return "events " + Hash(known);
}

std::string World::StringsHash() const { return liveStrings.empty() ? "" : "strings " + Hash(liveStrings); }

Json World::RowOf(const Account& account, int64_t score, const Json& snapshot) const
{
    Json nobody = {{"playerData1", 1}, {"playerData2", 0}};
    return {{"score", score},
            {"playerId", account.id},
            {"name", account.name},
            {"playerRating", 0},
            {"snapshot", snapshot.is_object() ? snapshot : nobody}};
}

Json World::DataOf(const Account& account, const Json& event) const
{
    auto id = event["eventId"].get<int32_t>();
    auto mine = account.entries.find(id);
    Json data = {{"eventId", id},
                 {"eventState", StateOf(event)},
                 {"rankUpThreshold", event["rankUpThreshold"]},
                 {"eventProgress", mine == account.entries.end() ? 0 : mine->second.score},
                 {"eventGlobalProgress", 0},
                 {"eventGlobalProgressVelocity", 0}};
    if (event["type"] == Daily) return data; // each for himself
    Json rows = Json::array();
    for (auto row : rivals) { // an event may name its own ones, with their scores
        if (event.contains("rivals")) row["score"] = event["rivals"].value(row["name"].get<std::string>(), Json());
        if (!row["score"].is_null()) rows.push_back(row);
    }
    int64_t sum = 0;
    for (auto& [player, other] : accounts)
        if (auto entry = other.entries.find(id); entry != other.entries.end()) {
            rows.push_back(RowOf(other, entry->second.score, entry->second.snapshot));
            sum += entry->second.score;
        }
    if (event["type"] != Global) {
        data["entries"] = rows;
        return data;
    }
    auto hours = std::max<int64_t>(0, Now() - event["startTimeUTC"].get<int64_t>()) / Hour;
    int64_t velocity = event["globalProgressTarget"].get<int64_t>() / 100; // as if thousands played
    data["eventGlobalProgress"] = sum + hours * velocity;
    data["eventGlobalProgressVelocity"] = velocity;
    data["segments"] = {{{"score", 100}, {"percent", 1}, {"name", "gold"}},
                        {{"score", 30}, {"percent", 10}, {"name", "silver"}},
                        {{"score", 5}, {"percent", 50}, {"name", "bronze"}}};
    return data;
}

Json World::EnterEvent(Account& account, int32_t id)
{
    enum { Entered, NotOpen, Unknown };
    auto* event = FindEvent(id);
    if (!event) return {{"enterStatus", Unknown}};
    bool isDaily = (*event)["type"] == Daily;
    bool isOn = Now() >= (*event)["startTimeUTC"].get<int64_t>() - (isDaily ? DayInTheEast : 0) &&
                Now() < SettledAt(*event) - SettlingTime;
    if (!isOn || StateOf(*event) != Open) return {{"enterStatus", NotOpen}};
    account.entries.try_emplace(id);
    return {{"enterStatus", Entered}, {"eventData", DataOf(account, *event)}};
}

// --- friends and messages --------------------------------------------------------------------------------------------

Json World::FriendsOf(const Account& account) const
{
    auto friends = Json::array();
    auto add = [&](const Account& other, int type) {
        Json row = {{"playerId", other.id}, {"type", type}};
        if (!other.facebookId.empty()) row["facebookId"] = other.facebookId;
        if (!other.gamecenterId.empty()) row["gamecenterId"] = other.gamecenterId;
        friends.push_back(row);
    };
    for (auto& [id, other] : accounts) {
        bool isSocial = std::ranges::any_of(account.socialFriends, [&](auto& known) {
            return known["friendId"] == (known["type"] == 0 ? other.facebookId : other.gamecenterId);
        });
        if (account.friends.count(id))
            add(other, 1);
        else if (isSocial && id != account.id)
            add(other, 0);
    }
    return friends;
}

int32_t World::ChangeFriends(Account& account, const Json& body)
{
    enum { Add = 1, Remove };
    enum { Done = 1, NotFound, LimitReached, IsThere };
    bool isAdding = body["action"] == Add;
    auto other = std::ranges::find_if(accounts, [&](auto& entry) {
        return isAdding ? Json(entry.second.friendCode) == body["friendCode"] : entry.first == body["friendId"];
    });
    if (other == accounts.end() || other->first == account.id) return NotFound;
    if (!isAdding) {
        other->second.friends.erase(account.id);
        return account.friends.erase(other->first) ? Done : NotFound;
    }
    if (account.friends.count(other->first)) return IsThere;
    if (account.friends.size() >= FriendLimit) return LimitReached; // of the asker: he can't add anybody
    if (other->second.friends.size() >= FriendLimit) return NotFound;
    account.friends.insert(other->first); // friends are friends of each other
    other->second.friends.insert(account.id);
    return Done;
}

int32_t World::ChangeName(Account& account, const std::string& name)
{
    enum { Accepted, Exists, Refused };
    bool exists = std::ranges::any_of(
        accounts, [&](auto& entry) { return entry.second.name == name && entry.first != account.id; });
    int32_t result = (exists ? Exists : 0) | (name.empty() || refusedNames.count(name) ? Refused : 0);
    if (result == Accepted) account.name = name;
    return result;
}

int64_t World::LatestMessage(const Account& account)
{
    int64_t latest = 0;
    for (auto& message : account.messages) latest = std::max(latest, message["messageId"].get<int64_t>());
    return latest;
}

void World::SendMessage(Account& to, Json message)
{
    Json whole = {{"messageId", m_lastMessage + 1},
                  {"fromId", 0},
                  {"toId", to.id},
                  {"messageType", 1},
                  {"messageFlags", 0},
                  {"giftQuantity", 0},
                  {"messageCaption", ""},
                  {"messageBody", ""},
                  {"messageMarker", 0}};
    whole.update(message);
    m_lastMessage = std::max(m_lastMessage, whole["messageId"].get<int64_t>());
    to.messages.push_back(whole);
}

bool World::Deliver(Account& from, Json message)
{
    auto* to = Find(message["toId"]);
    if (!to) return false;
    // A message may come twice, and nobody sends in another one's name.
    int64_t marker = message["messageMarker"];
    if (marker && !to->received.insert({from.id, marker}).second) return true;
    message["fromId"] = from.id;
    message.erase("messageId");
    SendMessage(*to, message);
    return true;
}

// --- what is kept ----------------------------------------------------------------------------------------------------

Json World::ToJson() const
{
    return {{"accounts", accounts},       {"devices", devices},           {"events", events},
            {"lastPlayer", m_lastPlayer}, {"lastMessage", m_lastMessage}, {"lastEvent", m_lastEvent}};
}

// Perhaps a backup. No number is given twice, as the games remember them: a second gift 7 would count as claimed.
void World::FromJson(const Json& json)
{
    accounts = json.at("accounts").get<decltype(accounts)>();
    devices = json.at("devices").get<decltype(devices)>();
    events = json.at("events").get<decltype(events)>();
    m_lastPlayer = std::max<int64_t>(m_lastPlayer, json.at("lastPlayer"));
    m_lastMessage = std::max<int64_t>(m_lastMessage, json.at("lastMessage"));
    m_lastEvent = std::max<int32_t>(m_lastEvent, json.at("lastEvent"));
    m_tokens.clear();
}

} // namespace Standin
