#include "game/profile/inventory/reward.h"
#include "game/profile/inventory/prize_manager.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/store/vendor.h"

namespace Krell {

DESCRIBE(Reward, Component) { MEMBERS(m_productId, m_integer) }

const std::string& Reward::ProductID() const
{
    static const std::string gold = Vendor::ProductNames::GoldRingProductName;
    auto profile = PlayerState::Instance();
    bool isAtTheTop = profile && (*profile)->XP >= ProgressLadderManager::GetMaxXP();
    return isAtTheTop && m_productId == Vendor::ProductNames::XPProductName ? gold : m_productId;
}

void Reward::Award(bool popup, PlayerStateWriter& writer, AnalyticsReason reason) const
{
    if (auto prizes = PrizeManager::Instance()) prizes->AwardPrizeType(ProductID(), m_integer, reason, writer, popup);
}
void Reward::Award(bool popup, AnalyticsReason reason) const
{
    WithPlayerStateWriter("Reward Award", [&](PlayerStateWriter& writer) { Award(popup, writer, reason); });
}

} // namespace Krell
