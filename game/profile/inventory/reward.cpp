#include "game/profile/inventory/reward.h"
#include "game/profile/inventory/prize_manager.h"

namespace Krell {

DESCRIBE(Reward, Component) { MEMBERS(m_productId, m_integer) }

const std::string& Reward::ProductID() const { return PrizeManager::WhatComes(m_productId); }

void Reward::Award(bool popup, PlayerStateWriter& writer, AnalyticsReason reason) const
{
    if (auto prizes = PrizeManager::Instance()) prizes->AwardPrizeType(m_productId, m_integer, reason, writer, popup);
}
void Reward::Award(bool popup, AnalyticsReason reason) const
{
    WithPlayerStateWriter("Reward Award", [&](PlayerStateWriter& writer) { Award(popup, writer, reason); });
}

} // namespace Krell
