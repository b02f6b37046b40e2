#include "game/profile/inventory/reward.h"
#include "game/profile/inventory/prize_manager.h"

namespace Krell {

DESCRIBE(Reward, Component) { MEMBERS(m_productId, m_integer) }

void Reward::Award(bool popup, PlayerStateWriter& writer, AnalyticsReason reason) const
{
    if (auto prizes = PrizeManager::Instance()) prizes->AwardPrizeType(m_productId, m_integer, reason, writer, popup);
}
void Reward::Award(bool popup, AnalyticsReason reason) const
{
    WithPlayerStateWriter("Reward Award", [&](PlayerStateWriter& writer) { Award(popup, writer, reason); });
}

} // namespace Krell
