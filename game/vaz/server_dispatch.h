// ServerDispatch: talks to the game's server.
//
// There is none: nobody answers unless somebody installs a VJVaz::RequestRoad, as EventServer in app/ does.
#pragma once
#include "engine/app/session.h"
#include "engine/device/device.h"
#include "game/vaz/request/vjvaz.h"

namespace Krell {

struct ServerDispatch {
    enum class ConnectionState { Connected, NoInternet, Connecting, ServerBusy, WrongVersion, Disabled };
    static bool IsOnline() { return *s_isOnline; } // logged in
    static inline engine::Session<bool> s_isOnline;
    static ConnectionState GetConnectionState()
    {
        return IsOnline() ? ConnectionState::Connected : ConnectionState::Disabled;
    }
    static bool IsServerContactable() { return engine::Device().reachability != engine::Reachability::None; }
    // Whether there is a connection. If not, the player is told why, and `confirmed` is called when he has read it;
    // never during a run, nor in the edition that has no server.
    static bool EnsureConnectionNotifyUser(std::function<void()> confirmed = nullptr);
    static inline engine::Session<bool> DebugAutoSelectDeviceInConflict; // the next conflict keeps the device's copy
    static bool IsServerOnline() { return IsOnline(); }                  // logged in, and the last request didn't fail
    static inline engine::Session<int64_t> LocalPlayerID{[] { return int64_t(-1); }}; // this player's; -1: not known
    static inline engine::Session<int64_t> LastUsedPlayerID{[] { return int64_t(-1); }};
    static int64_t SafeLocalPlayerID() // of the last login, when there was none yet
    {
        return *LocalPlayerID >= 0 ? *LocalPlayerID : *LastUsedPlayerID;
    }
    static inline engine::Session<std::string> CustomName{[] { return std::string("-"); }}; // "-": he chose none
    static inline engine::Session<bool> KeepAliveForced;
    static void ForceKeepAlive() { KeepAliveForced = true; } // at the next idle moment

    // Sends a request without or with a body. The answer comes later, whole and with status 0, or as none.
    using Answer = std::function<void(std::shared_ptr<QXVazObjectMap>)>;
    static void Request(std::string_view endpoint, std::shared_ptr<QXVazObjectMap> body, Answer answer)
    {
        auto road = *VJVaz::RequestRoad;
        if (!road) return answer(nullptr);
        road(endpoint, std::move(body), [answer](int status, auto reply) { answer(status == 0 ? reply : nullptr); });
    }
    static inline engine::Session<bool> PlayerStateFetchRequired;  // another profile is on its way
    static inline engine::Session<bool> LoginPendingAccountChange; // the login found another account
};

} // namespace Krell
