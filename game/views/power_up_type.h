// What power-ups there are, for content of lower floors that names one.
#pragma once
#include "game/namespaces.h"

namespace Krell {

enum class PowerUpType {
    Grapnel,
    Magnet,
    SmashMode,
    Shield,
    RingsSmall,
    RingsLarge,
    RandomPowerUp,
    RandomGRNorRingBundles,
    OrbMagnet,
    ScoreDoubler,
    GarnetRing
};
ENUM(PowerUpType, Grapnel, Magnet, SmashMode, Shield, RingsSmall, RingsLarge, RandomPowerUp, RandomGRNorRingBundles,
     OrbMagnet, ScoreDoubler, GarnetRing)

} // namespace Krell
