// ServerDispatch: talks to the game's server.
//
// There is none: nobody answers unless somebody installs a VJVaz::RequestRoad, as EventServer in app/ does.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/vaz/request/vjvaz.h"
#include "game/views/server_view.h"

namespace Krell {

class ServerDispatch : public SceneSingleton<ServerDispatch>, public ServerView {
    TYPE(ServerDispatch)
public:
    // Whether there is a connection. If not, the player is told why, and `confirmed` is called when he has read it; never
    // during a run, nor in the edition that has no server.
    static bool EnsureConnectionNotifyUser(std::function<void()> confirmed = nullptr);
    static inline Session<bool> DebugAutoSelectDeviceInConflict; // the next conflict keeps the device's copy
    static inline Session<int64_t> LocalPlayerID{[] { return int64_t(-1); }}; // this player's; -1: not known
    static inline Session<int64_t> LastUsedPlayerID{[] { return int64_t(-1); }};
    static inline Session<std::string> CustomName{[] { return std::string("-"); }}; // "-": he chose none

    // Sends a request without or with a body. The answer comes later, whole and with status 0, or as none.
    using Answer = std::function<void(std::shared_ptr<QXVazObjectMap>)>;
    static void Request(std::string_view endpoint, std::shared_ptr<QXVazObjectMap> body, Answer answer)
    {
        auto road = *VJVaz::RequestRoad;
        if (!road) return answer(nullptr);
        road(endpoint, std::move(body), [answer](int status, auto reply) { answer(status == 0 ? reply : nullptr); });
    }
    static inline Session<bool> PlayerStateFetchRequired;  // another profile is on its way
    static inline Session<bool> LoginPendingAccountChange; // the login found another account

    void OnCreate() override;

private:
    ConnectionState Connection() const override
    {
        return IsOnline() ? ConnectionState::Connected : ConnectionState::Connecting;
    }
    bool IsInError() const override { return false; }
    int64_t PlayerID() const override { return *LocalPlayerID >= 0 ? *LocalPlayerID : *LastUsedPlayerID; }
    void WantKeepAlive() override {}
    void WantPushToken() override {}
};

} // namespace Krell
