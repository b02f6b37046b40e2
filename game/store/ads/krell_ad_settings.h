// KrellAdSettings: whether the player is spared adverts.
#pragma once
#include "engine/app/session.h"
#include "game/namespaces.h"

namespace Krell {

struct KrellAdSettings {
    static inline Session<bool> HasUserPaid; // as the game's server has it
};

} // namespace Krell
