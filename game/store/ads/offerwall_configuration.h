// OfferwallConfiguration: the offerwall's placements and what its currency becomes in the game.
#pragma once
#include "game/namespaces.h"

namespace Krell {

class OfferwallConfiguration : public AssetObject {
    TYPE(OfferwallConfiguration)
};

} // namespace Krell
