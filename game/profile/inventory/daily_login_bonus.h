// DailyLoginBonus: one day of the bonus calendar. Its place comes from its object's name ("Day_3"), its prizes are the
// Rewards beside it. Made by tools/make_prizes.py.
#pragma once
#include "game/profile/inventory/reward.h"

namespace Krell {

class DailyLoginBonus : public Component {
    TYPE(DailyLoginBonus)
public:
    int Order() const { return m_order; }
    const std::vector<Ref<Reward>>& Rewards() const { return m_rewards; }

    void OnStart() override;

private:
    int m_order = 0;
    std::vector<Ref<Reward>> m_rewards;
};

} // namespace Krell
