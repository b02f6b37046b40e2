// The road to the game server and back, shared by the requests and the login. Below it lies HTTP, or whoever plays the
// server: VJVaz::RequestRoad.
#pragma once
#include "engine/routines/routine.h"
#include "game/vaz/request/vjvaz.h"

namespace Krell {

struct VazReply {
    int status = QXVazInterfaceStatus::EmptyResponse;
    std::shared_ptr<QXVazObjectMap> map; // there with every status of the server's own

    // None, and the reason in `status`, unless the server took the request and its reply has all that it must have.
    template<class Response> std::optional<Response> Read(bool withAnyStatus = false)
    {
        if (!map || (status != VJVaz::Status::OK && !withAnyStatus)) return std::nullopt;
        auto response = FromObject<Response>(*map);
        if (!response) status = QXVazInterfaceStatus::DeserialiseError;
        return response;
    }
};

struct VazCall {
    enum Rule : unsigned {
        Renews = 1,       // the reply holds a new session token
        NeedsNoToken = 2, // sent even when nobody is logged in
        AnyStatus = 4,    // the reply is read with every status of the server
        IsAnonymous = 8,  // sent without the session token
        IsPlain = 16      // the reply is not enciphered
    };
    std::string endpoint;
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
