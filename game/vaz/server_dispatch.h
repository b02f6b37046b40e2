// ServerDispatch: talks to the game's server.
//
// So far only what the profile's reset asks of it; there is no connection yet.
#pragma once
#include "engine/app/session.h"

namespace Krell {

struct ServerDispatch {
    static inline engine::Session<bool> DebugAutoSelectDeviceInConflict; // the next conflict keeps the device's copy
};

} // namespace Krell
