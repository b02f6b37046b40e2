// EventServer: answers like the game's server, as far as timed events go, with one event of each kind. A tool for
// `drive` and for tests: the shipped edition has no server.
//
//     EventServer::Start();                              // the player is logged in, the events are there
//     EventsController::Instance()->FindEvent(EventServer::ProgressEvent)
//
// Everything passes through the text that a server would send. It counts what the device has earned.
#pragma once
#include "game/vaz/messages/event_messages.h"
#include "game/vaz/messages/session_messages.h"
#include "game/vaz/request/vjvaz.h"
#include "game/vaz/server_dispatch.h"

namespace Krell {

class EventServer {
public:
    enum : int32_t { ProgressEvent = 1, RankingEvent, DailyEvent, GlobalEvent };
    static constexpr int64_t Player = 7; // who is logged in

    static EventServer& Start(); // answers until the engine stops; a second call begins anew
    void Publish();              // after a change of `events`: the game is told that there is another list

    std::vector<VJVazTypes::EventDef> events;
    std::map<int32_t, VJVazTypes::EventData> data;
    std::vector<std::string> requests; // "EventData {"events":[1, 4]}", oldest first

private:
    using Body = std::shared_ptr<QXVazObjectMap>;
    std::string Answer(std::string_view endpoint, const Body& body);
    void ChangeHash();
    VJVazTypes::LoginResponse Login() const;
    VJVazTypes::PostPlayerStateResponse Take(const VJVazTypes::PostPlayerStateRequest& post);
    void Count(VJVazTypes::EventData& data, const VJVazTypes::PlayerStateDataTransaction& change) const;
    VJVazTypes::EventData DataOf(int32_t eventId) const;
    std::string m_hash; // of the list
    int m_version = 0;
};

} // namespace Krell
