// Count and Counted: the player's statistics, for parts of a run that also work without them.
#pragma once
#include "game/profile/progression/player_stats.h"

namespace Krell {

inline void Count(GenericPlayerStat stat, int64_t amount = 1)
{
    if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(stat, amount);
}
inline int64_t Counted(PlayerStat stat)
{
    auto stats = PlayerStats::Instance();
    return stats ? stats->GetStat(stat) : 0;
}

} // namespace Krell
