// What scores in a run. The names stand in content, the order in the profile's abilities and in arrays of the scoring.
#pragma once
#include "game/namespaces.h"

namespace Krell {

enum class ScoreCriteria {
    DistanceCovered,
    RingsCollected,
    OrbsCollected,
    EnemiesDestroyed,
    ObstacleDestroyed, // smashed obstacles and mines: booked as Smash or Mine, kept here
    LungePadHit,
    SpringHit,
    NearMiss,
    Combo,
    Hoop,
    Touchdown,
    Smash,
    Mine,
    BossMine
};
ENUM(ScoreCriteria, DistanceCovered, RingsCollected, OrbsCollected, EnemiesDestroyed, ObstacleDestroyed, LungePadHit,
     SpringHit, NearMiss, Combo, Hoop, Touchdown, Smash, Mine, BossMine)
constexpr size_t ScoreCriteriaCount = size_t(ScoreCriteria::BossMine) + 1; // the last one

} // namespace Krell
