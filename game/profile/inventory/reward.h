// Reward: one line of a prize, authored on boxes, missions, bonus days and distances.
#pragma once
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class Reward : public Component {
    TYPE(Reward)
public:
    const std::string& ProductID() const; // what comes of it today
    int RewardInteger() const { return m_integer; }

    void Award(bool popup, PlayerStateWriter& writer, AnalyticsReason reason) const;
    void Award(bool popup, AnalyticsReason reason) const; // in a writer of its own

private:
    std::string m_productId;
    int m_integer = 0; // quantity; for some products a number of their own, such as a companion's id or level
};

} // namespace Krell
