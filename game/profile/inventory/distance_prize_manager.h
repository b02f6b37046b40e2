// DistancePrizeManager: prizes for the distance that a runner has come in all his runs. They are put into the inbox
// when a run ends, in its own transaction; the profile's inventory counts up to which kilometre each runner has them.
//
// Distances are in the unit of whoever asks: the bars that show them count kilometres.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/inventory/reward.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class DistancePrizeManager : public SceneSingleton<DistancePrizeManager> {
    TYPE(DistancePrizeManager)
public:
    Ref<Reward> GetDistancePrize(int index) const;
    int CalcNextDistancePrizeLevel(int currentDistance) const;      // 0 behind the last one
    int CalcNextDistancePrizeLevelStart(int currentDistance) const; // the one before it; 0 before the first
    Ref<Reward> GetDistancePrizeForTarget(int target) const;
    std::vector<Ref<Reward>> GetPrizesForTotalDistance(int from, int to) const; // both included

    void OnStart() override;

private:
    void Event_PlayerStateLoadComplete(PlayerState*);
    void Event_EndRunning(PlayerStateWriter* writer, const std::string& reason);
    int Count() const { return int(std::min(m_distanceThresholds.size(), m_distancePrizes.size())); }
    std::vector<int> m_distanceThresholds; // rising; entry n leads to prize n
    std::vector<Ref<Reward>> m_distancePrizes;
};

} // namespace Krell
