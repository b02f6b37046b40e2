// The road to the game server and back, shared by the requests and the login. Below it lies HTTP, or whoever plays the
// server: VJVaz::RequestRoad.
#pragma once
#include "engine/routines/routine.h"
#include "game/vaz/request/vjvaz.h"

namespace Krell {

struct VazReply {
    int status = QXVazInterfaceStatus::EmptyResponse;
    std::shared_ptr<void> response = nullptr; // none, and the reason in `status`, unless it has all that it must have

    template<class Response> const Response* As() const { return static_cast<const Response*>(response.get()); }
};

struct VazCall {
    enum Rule : unsigned {
        Renews = 1,       // the reply holds a new session token
        NeedsNoToken = 2, // sent even when nobody is logged in
        AnyStatus = 4,    // there is a response with every status of the server
        IsAnonymous = 8,  // sent without the session token
        IsPlain = 16      // the reply is not enciphered
    };
    // What the reply becomes; none: something is missing. Called by a worker.
    using Reader = std::shared_ptr<void> (*)(const QXVazObjectMap& map);
    template<class Response> static std::shared_ptr<void> Read(const QXVazObjectMap& map)
    {
        auto response = FromObject<Response>(map);
        return response ? std::make_shared<Response>(std::move(*response)) : nullptr;
    }

    std::string endpoint = {};
    Reader fromObject = nullptr;
    unsigned rules = 0;
    std::string query = {};                         // with the ?
    bool hasBody = false;                           // else a GET
    std::shared_ptr<QXVazObjectMap> body = nullptr; // none though it has one: it can't be written
    float timeout = 15;                             // seconds of game time

    // Calls back once, if only because it can't be sent.
    static Routine Send(VazCall call, std::function<void(VazReply& reply)> callback);
    // For routines that make several calls. `reply` is there when it has ended.
    static Routine Travel(VazCall call, std::shared_ptr<VazReply> reply);
};

} // namespace Krell
