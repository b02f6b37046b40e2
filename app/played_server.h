// PlayedServer: the game's server inside the game, for `drive` and for tests that need no network. It is the one that
// tools/standin starts, without the road to it: answers come at once.
//
//     PlayedServer server;                                                    // from now on
//     server.failures["Login"] = {VJVaz::Status::ServerBusy};                 // the next one
//     server.world.accounts.at(PlayedServer::Player).profile["Rings"]         // what it knows
#pragma once
#include "app/standin/world.h"
#include "game/vaz/request/requests.h"
#include <deque>

namespace Krell {

class PlayedServer {
public:
    using Map = std::shared_ptr<QXVazObjectMap>;
    using Json = Standin::Json;
    static constexpr int64_t Player = 7;                                         // whom it takes the device for
    enum : int32_t { ProgressEvent = 1, RankingEvent, DailyEvent, GlobalEvent }; // those of StartEvents

    PlayedServer();
    ~PlayedServer();

    Standin::Account& Mine() { return world.accounts.at(world.strangers); }
    void TakeFor(int64_t player); // from the next login on
    void StartEvents();           // one of each kind, from the first level on; the player logs in
    std::vector<VJVazTypes::EventDef> Events();
    void Publish(std::vector<VJVazTypes::EventDef> events); // the game gets this list, whatever the server would say
    Map Ask(std::string_view endpoint, const Map& body);    // what it answers by itself

    std::vector<Json> Bodies(std::string_view endpoint) const; // of the requests, oldest first
    long Count(std::string_view endpoint) const { return long(Bodies(endpoint).size()); }

    Standin::World world;
    std::map<std::string, std::deque<int>, std::less<>> failures; // the status of the next answers, by endpoint
    int lostAnswers = 0;                                          // to posts that have arrived
    std::map<std::string, std::function<Map(const Map& body)>, std::less<>> answers; // in place of its own ones
    std::vector<std::pair<std::string, Json>> requests;

private:
    void SetTime();
    void Hear(std::string_view endpoint, const Map& body, const VJVaz::Answer& answer);
};

} // namespace Krell
