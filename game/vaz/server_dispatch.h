// ServerDispatch: talks to the game's server.
//
// So far only what others ask of it; there is no connection yet.
#pragma once
#include "engine/app/session.h"
#include "engine/device/device.h"
#include "game/profile/events/event_definition.h"

namespace Krell {

struct ServerDispatch {
    static bool IsServerContactable() { return engine::Device().reachability != engine::Reachability::None; }
    // Whether there is a connection; tries to get one, and tells the player when it fails.
    static bool EnsureConnectionNotifyUser() { return false; }
    enum class ConnectionState { Connected, NoInternet, Connecting, ServerBusy, WrongVersion, Disabled };
    static ConnectionState GetConnectionState() { return ConnectionState::Disabled; }
    static inline engine::Session<bool> DebugAutoSelectDeviceInConflict; // the next conflict keeps the device's copy
    static inline engine::Session<std::vector<EventDefinition>> EventDefinitions;
};

} // namespace Krell
