// VJVazLogin: the two requests with which a session begins. The server sets a little sum and logs in whoever can do it.
#pragma once
#include "engine/base/signal.h"
#include "engine/routines/routine.h"
#include "game/vaz/messages/session_messages.h"
#include "game/vaz/request/vjvaz.h"

namespace Krell {

struct VJVazLogin {
    // As with the requests in requests.h. Once it comes with 0, VJVaz knows the session and the player.
    using LoginCallback = std::function<void(int status, const VJVazTypes::LoginResponse* response)>;
    // `loginRequest` needs everything but Hshake.
    static Routine send(VJVazTypes::LoginRequest loginRequest, LoginCallback callback);

    // For whoever is set up by the server: each login's response, before anything is made of it.
    static inline Session<Signal<const VJVazTypes::LoginResponse&>> OnResponse;

    static int64_t Answer(int64_t challenge, int64_t chance); // `chance` makes each login's answer another
    static int64_t calculateCheck(int64_t input);             // the last digit of an answer, from all the others
};

} // namespace Krell
