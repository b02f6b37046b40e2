// VJVaz: what all requests to the game server share. Who is logged in, and the road that they take.
//
// The requests themselves are listed in requests.h.
#pragma once
#include "engine/app/session.h"
#include "game/core/debug.h"
#include "game/vaz/messages/object_map.h"
#include "game/vaz/request/status.h"

namespace Krell {

class QXVazHTTPRequest;

struct ServerURLs {
    static std::string MainServer(); // every address begins with it; empty: the settings name no server
};

struct VJVaz {
    static constexpr int Version = 23; // of the protocol
    static std::string BaseURL() { return ServerURLs::MainServer(); }

    // What the server's answers say in "status".
    struct Status {
        enum : int {
            first,
            OK = first,
            BadHandshake,
            NotEnoughCurrency,
            UnsupportedVersion,
            PlayerStateConflict,
            NotFound,
            ClaimedByMe,
            ClaimedByOther,
            ServerBusy = 9
        };
    };

    // --- who is logged in --------------------------------------------------------------------------------------------
    // The server's word for the session; none: nobody is logged in. It is not saved.
    static const std::optional<std::string>& AuthenticationToken() { return s_login->token; }
    // A login or, with none, a logout. Replies still under way will no longer renew the token: they may be meant for
    // another player.
    static void SetAuthenticationToken(std::optional<std::string> token)
    {
        *s_login = {std::move(token), LoginNumber() + 1};
    }
    static bool IsLoggedIn() { return AuthenticationToken().has_value(); }
    static unsigned LoginNumber() { return s_login->number; }                     // another after each login and logout
    static void RenewAuthenticationToken(std::string token, unsigned loginNumber) // of when the request was sent
    {
        if (loginNumber == LoginNumber()) s_login->token = std::move(token);
    }
    static inline Session<int64_t> LocalPlayerId{[] { return int64_t(-1); }}; // of the last login
    static inline Session<bool> UseClientCompression{[] { return true; }};    // as the last login allowed it
    static inline Session<std::function<void()>> OnRefused; // called when the server doesn't know the present token

    // --- requests by HTTP --------------------------------------------------------------------------------------------
    // Both throw when the settings don't say how.
    static std::shared_ptr<QXVazHTTPRequest> CreatePostRequest(std::string_view url, std::string_view jsonString,
                                                               bool authHeader);
    static std::shared_ptr<QXVazHTTPRequest> CreateGetRequest(std::string_view url);
    // --- for developers: a log of this session, beside the saved game. Any thread may write it
    static constexpr bool IsDistributionBuild = !QXDebug::IsDevelopmentBuild; // it keeps none
    static constexpr std::string_view m_dumpFile = "/vjnet_log.txt";
    static void InitLogJSON();
    static void LogJSON(std::string_view op, std::string_view text);
    static void RecordJSON(std::string_view requestName, std::string_view jsonText); // its size alone: it holds tokens
    static std::string GetLogFileAsWholeString();                                    // its end

    // --- the road ----------------------------------------------------------------------------------------------------
    // An object goes out, or none where the request has no body. What comes back is an object and 0, or none and what
    // went wrong on the way. Tests and tools play the server by putting a road of their own here; one that answers at
    // once is heard within StartRoutine.
    using Answer = std::function<void(int status, std::shared_ptr<QXVazObjectMap> reply)>;
    using Road = std::function<void(std::string_view endpoint, std::shared_ptr<QXVazObjectMap> body, Answer answer)>;
    static inline Session<Road> RequestRoad; // none: to the server

private:
    struct Login {
        std::optional<std::string> token;
        unsigned number;
    };
    static inline Session<Login> s_login{[] { return Login{std::nullopt, 0}; }};
};

} // namespace Krell
