// PowerUpManager: how many premium rings runs may hold in a day, and which power-ups come up.
//
// So far it only counts the premium rings that are collected.
#pragma once
#include "game/profile/progression/player_stats.h"

namespace Krell {

struct PowerUpManager {
    static void GRNCollected()
    {
        if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(GenericPlayerStat::GRNCollected, 1);
    }
};

} // namespace Krell
