// The game's server, played by a test: it keeps a profile for each player, and fails as it is told. Answers come at
// once.
#pragma once
#include "engine/app/time.h"
#include "game/profile/state/player_state_dictionary.h"
#include "game/util/time_utils.h"
#include "game/vaz/request/requests.h"
#include <deque>

namespace Krell {

// Takes the place of the network: requests go to Hear, which uses up a planned failure or passes
// them to Reply, where a test's own answer comes before the built-in ones. All of it happens
// inside the caller's call, so the answer arrives before the request function returns.
class PlayedServer {
public:
    using Map = std::shared_ptr<QXVazObjectMap>;
    struct Account {
        // Goes up by one with each post that is accepted; the next post has to name it as its
        // base.
        int version = 0;
        int64_t marker = 0; // of the last post
        PlayerStateDictionary profile;
        std::vector<size_t> posts;        // how many changes each held
        std::vector<std::string> changes; // their names
    };

    PlayedServer()
    {
        *VJVaz::RequestRoad = [this](std::string_view endpoint, auto body, auto answer) {
            Hear(std::string(endpoint), body, answer);
        };
    }
    // The function set above holds a pointer to this object, so it must not stay behind.
    ~PlayedServer() { *VJVaz::RequestRoad = nullptr; }

    int64_t player = 7; // whom it takes the device for
    std::map<int64_t, Account> accounts;
    std::map<std::string, std::deque<int>> failures; // the status of the next answers, by endpoint
    // Such a post is applied and only its answer is lost: the device sees an error although the
    // version here has moved on.
    int lostAnswers = 0;                             // to posts that have arrived
    bool hidesCopy = false;                          // in a conflict
    // In place of its own answers, by endpoint; none: an empty one.
    std::map<std::string, std::function<Map(const Map& body)>> answers;
    std::vector<std::string> requests;

    long Count(std::string_view endpoint) const { return std::ranges::count(requests, endpoint); }
    // Makes an empty account at version 0 for a player not seen before. Changing player switches
    // accounts and keeps the old one.
    Account& Mine() { return accounts[player]; }

private:
    void Hear(const std::string& endpoint, const Map& body, const VJVaz::Answer& answer)
    {
        // Noted before a failure is considered, so Count includes requests that failed.
        requests.push_back(endpoint);
        auto& failing = failures[endpoint];
        if (failing.empty()) return Reply(endpoint, body, answer);
        int status = failing.front();
        failing.pop_front();
        // Statuses from this bound up are handed over directly, without a map. Lower ones are the
        // server's own: the transfer counts as a success, 0, and the status stands in the body.
        if (status >= QXVazStatusRange::InterfaceStatusMin) return answer(status, nullptr);
        auto map = std::make_shared<QXVazObjectMap>();
        map->serialize("status", status, Required);
        answer(0, map);
    }

    void Reply(const std::string& endpoint, const Map& body, const VJVaz::Answer& answer)
    {
        using namespace VJVazTypes;
        // Looked up first, so a test can also replace the answers to endpoints known below.
        if (auto known = answers.find(endpoint); known != answers.end()) return answer(0, known->second(body));
        if (endpoint == "First") return answer(0, ToObject(FirstResponse{0, VJVaz::Version, 123456789012}));
        if (endpoint == "Login") return answer(0, ToObject(Login()));
        if (endpoint == "GetPlayerState") return answer(0, ToObject(GetPlayerStateResponse{0, Mine().version, Copy()}));
        if (endpoint == "PostPlayerState") {
            // Take runs before the loss is decided, so the change is kept in either case.
            auto response = Take(*FromObject<PostPlayerStateRequest>(*body));
            // The decrement yields the old value: with 1 this answer is lost and the next one gets
            // through. The first test keeps the count from falling below zero.
            return lostAnswers > 0 && lostAnswers-- ? answer(QXVazInterfaceStatus::HTTPError, nullptr)
                                                    : answer(0, ToObject(response));
        }
        if (endpoint == "KeepAlive")
            return answer(0, ToObject(KeepAliveResponse{0, 0, Now(), 0, "", "renewed", "events"}));
        if (endpoint == "UpdateFriends")
            return answer(0, ToObject(UpdateFriendsResponse{0, std::vector<ActiveFriend>()}));
        answer(QXVazHTTPStatus::NotFound, nullptr);
    }

    static int64_t Now() { return TimeUtils::ToUnixTime(Time::DeviceUtc()); }

    VJVazTypes::LoginResponse Login()
    {
        VJVazTypes::LoginResponse login;
        login.PlayerId = player;
        // Version and marker are those of the last accepted post, so after a lost answer a new
        // login shows that the post did arrive.
        login.PlayerStateVersion = Mine().version;
        login.PlayerStateMarker = Mine().marker;
        login.ServerTime = Now();
        for (auto* text :
             {&login.AssetsVersions, &login.CohortData, &login.LiveStringsHash, &login.UrlBundle, &login.UrlAB})
            *text = "";
        login.EventsHash = "events";
        login.AuthenticationToken = "token";
        login.FriendCode = "CODE" + ToText(player);
        login.PlayerName = "-";
        login.CustomParams.emplace();
        return login;
    }
    VJVazTypes::PlayerStateDataPairArray Copy() { return Mine().profile.ToPlayerStateDataDictionary(); }

    VJVazTypes::PostPlayerStateResponse Take(const VJVazTypes::PostPlayerStateRequest& request)
    {
        auto& mine = Mine();
        // The base must match exactly. With the account at 4, a post based on 3 is refused and
        // changes nothing here; the reply names version 4 and brings the profile unless hidesCopy
        // is set.
        if (request.BaseStateVersion != mine.version)
            return {VJVaz::Status::PlayerStateConflict,
                    mine.version,
                    hidesCopy ? std::nullopt : std::optional(Copy()),
                    {},
                    false};
        // The list and the name of each change are read without a check, so a post must have them.
        for (auto& change : *request.TransactionList) {
            mine.profile.ApplyTransaction(change);
            mine.changes.push_back(*change.TransactionName);
        }
        // An empty list counts as a post of 0 changes and raises the version too.
        mine.posts.push_back(request.TransactionList->size());
        mine.marker = request.RequestMarker;
        // Incremented before it is returned: a post based on 4 gets 5.
        return {0, ++mine.version, {}, {}, false};
    }
};

} // namespace Krell
