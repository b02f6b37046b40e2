#include "game/profile/inventory/prize_manager.h"
#include "game/profile/inventory/prize_box_manager.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Krell {

DESCRIBE(PrizeManager, SingletonComponent) {}

const std::string& PrizeManager::WhatComes(const std::string& productId)
{
    static const std::string gold = Vendor::ProductNames::GoldRingProductName;
    return productId == Vendor::ProductNames::XPProductName && ProgressLadderManager::HasMaxXP() ? gold : productId;
}

void PrizeManager::AwardPrizeType(const std::string& wonId, int prizeValue, AnalyticsReason reason,
                                  PlayerStateWriter& writer, bool showPopup)
{
    using Category = VendorProduct::ProductCategory;
    auto& productId = WhatComes(wonId);
    auto vendor = Vendor::Instance();
    auto product = vendor ? vendor->GetProduct(productId) : nullptr;
    if (!product) {
        Log::Error("AwardPrizeType - product " + productId + " not found!");
        return;
    }
    auto context = std::make_shared<RewardContext>(productId, prizeValue, reason);
    bool vip = product->Category() == Category::VIP;
    int shown = vip ? product->GetQuantityOfItem(Vendor::ProductItems::VIPModeItemName) : prizeValue;
    m_prizeLog.push_back({productId, shown, context});
    OnPurchaseComplete callback;
    if (showPopup && product->Category() == Category::Sprite) callback = AwardSpritePopup;
    vendor->RewardContent(*context, writer, callback);
}

bool PrizeManager::AwardSpritePopup(bool success, PlayerStateWriter*, VendorContext& context)
{
    auto companion = std::get_if<std::shared_ptr<SpriteInstance>>(&context.Metadata);
    if (success && companion) {
        *SpriteWonInfo::SpriteWon = *companion;
        *SpriteWonInfo::AwardingFTUESprite = false;
        DialogSystem::Instance().ShowPage(DialogPageIdentifier::sprite_drop_dialog);
    }
    return true;
}

Asset<Picture> PrizeManager::ProductIdToPrizeImage(std::string_view productId)
{
    auto boxes = PrizeBoxManager::Instance();
    return boxes ? boxes->GetPrizeBoxSprite(productId) : nullptr;
}
std::string PrizeManager::ProductIdToPrizeText(std::string_view productId)
{
    auto boxes = PrizeBoxManager::Instance();
    return boxes ? boxes->GetPrizeBoxName(productId) : "";
}
Localisation::LanguageStringIdentifier PrizeManager::ProductIdToPrizeTextIdentifier(std::string_view productId)
{
    auto boxes = PrizeBoxManager::Instance();
    return boxes ? boxes->GetPrizeBoxNameIdentifier(productId) : Localisation::LanguageStringIdentifier();
}

} // namespace Krell
