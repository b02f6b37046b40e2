#include "game/profile/inventory/prize_manager.h"
#include "game/store/vendor.h"

namespace Krell {

DESCRIBE(PrizeManager, SingletonComponent) {}

void PrizeManager::AwardPrizeType(const std::string& productId, int prizeValue, AnalyticsReason reason,
                                  PlayerStateWriter& writer, bool)
{
    auto vendor = Vendor::Instance();
    auto product = vendor ? vendor->GetProduct(productId) : nullptr;
    if (!product) {
        Log::Error("AwardPrizeType - product " + productId + " not found!");
        return;
    }
    auto context = std::make_shared<RewardContext>(productId, prizeValue, reason);
    bool vip = product->Category() == VendorProduct::ProductCategory::VIP;
    int shown = vip ? product->GetQuantityOfItem(Vendor::ProductItems::VIPModeItemName) : prizeValue;
    m_prizeLog.push_back({productId, shown, context});
    vendor->RewardContent(*context, writer);
}

} // namespace Krell
