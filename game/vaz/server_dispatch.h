// ServerDispatch: talks to the game's server.
//
// So far only what others ask of it; there is no connection yet.
#pragma once
#include "engine/app/session.h"
#include "engine/device/device.h"
#include "game/profile/events/event_definition.h"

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
    // Whether there is a connection; tries to get one, and tells the player when it fails.
    static bool EnsureConnectionNotifyUser() { return IsOnline(); }
    static inline engine::Session<bool> DebugAutoSelectDeviceInConflict; // the next conflict keeps the device's copy
    static inline engine::Session<std::vector<EventDefinition>> EventDefinitions;
    static inline engine::Session<int> PlayerRank;                  // in events; 0: none yet
    static inline engine::Session<bool> PlayerStateFetchRequired;   // another profile is on its way
    static inline engine::Session<bool> LoginPendingAccountChange;  // the login found another account
};

} // namespace Krell
