// DistancePrizeManager: prizes for reaching a distance in a run. Distances are in the unit of whoever asks: the run's
// bar counts kilometres.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/inventory/reward.h"

namespace Krell {

class DistancePrizeManager : public SceneSingleton<DistancePrizeManager> {
    TYPE(DistancePrizeManager)
public:
    Ref<Reward> GetDistancePrize(int index) const;
    int CalcNextDistancePrizeLevel(int currentDistance) const;      // 0 behind the last one
    int CalcNextDistancePrizeLevelStart(int currentDistance) const; // the one before it; 0 before the first
    Ref<Reward> GetDistancePrizeForTarget(int target) const;
    std::vector<Ref<Reward>> GetPrizesForTotalDistance(int from, int to) const; // both included

private:
    int Count() const { return int(std::min(m_distanceThresholds.size(), m_distancePrizes.size())); }
    std::vector<int> m_distanceThresholds; // rising; entry n leads to prize n
    std::vector<Ref<Reward>> m_distancePrizes;
};

} // namespace Krell
