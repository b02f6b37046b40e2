#include "game/profile/inventory/distance_prize_manager.h"

namespace Krell {

DESCRIBE(DistancePrizeManager, SingletonComponent) { MEMBERS(m_distanceThresholds, m_distancePrizes) }

Ref<Reward> DistancePrizeManager::GetDistancePrize(int index) const
{
    return index >= 0 && index < Count() ? m_distancePrizes[size_t(index)] : nullptr;
}

int DistancePrizeManager::CalcNextDistancePrizeLevel(int currentDistance) const
{
    for (int i = 0; i < Count(); ++i)
        if (m_distanceThresholds[size_t(i)] > currentDistance) return m_distanceThresholds[size_t(i)];
    return 0;
}

int DistancePrizeManager::CalcNextDistancePrizeLevelStart(int currentDistance) const
{
    for (int i = 0, last = 0; i < Count(); ++i) {
        if (m_distanceThresholds[size_t(i)] > currentDistance) return last;
        last = m_distanceThresholds[size_t(i)];
    }
    return 0;
}

Ref<Reward> DistancePrizeManager::GetDistancePrizeForTarget(int target) const
{
    auto prizes = GetPrizesForTotalDistance(target, target);
    return prizes.empty() ? nullptr : prizes.front();
}

std::vector<Ref<Reward>> DistancePrizeManager::GetPrizesForTotalDistance(int from, int to) const
{
    std::vector<Ref<Reward>> prizes;
    for (int i = 0; i < Count(); ++i)
        if (m_distanceThresholds[size_t(i)] >= from && m_distanceThresholds[size_t(i)] <= to)
            prizes.push_back(m_distancePrizes[size_t(i)]);
    return prizes;
}

} // namespace Krell
