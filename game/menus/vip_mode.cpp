#include "game/menus/vip_mode.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/profile/companions/sprite_drop_manager.h"
#include "game/profile/inventory/ticket_manager.h"
#include "game/store/vip_manager.h"

namespace Velox::UI::Content {

using enum LanguageStringIdentifier;

DESCRIBE(VipMode, Component)
{
    MEMBERS(m_advertTriggers, m_boughtTriggers, m_priceHelper, m_vipModePriceGarnetRings, m_onPurchaseComplete,
            VipBenefits, VipBenefit1, VipBenefit2, PriceMoney, PriceGarnetRings, OnShow, SetScreenState,
            PurchaseVipModeMoney)
    READONLY(PurchaseProductName, ProductName)
    READONLY(IsOnSale, IsOnSale)
}

const char* VipMode::PurchaseProductName() { return VipManager::ProductForSale(); }
bool VipMode::IsOnSale() const
{
    auto vendor = Vendor::Instance();
    return vendor && vendor->GetProduct(PurchaseProductName());
}

void VipMode::SetScreenState()
{
    m_buying = false;
    if (auto vip = VipManager::Instance()) {
        if (m_advertTriggers) m_advertTriggers->SetActive(!vip->IsVip());
        if (m_boughtTriggers) m_boughtTriggers->SetActive(vip->IsVip());
        VipBenefits = TextOf(HINT_VIP_BENEFITS, vip->SubscriptionDays());
        if (auto drops = SpriteDropManager::Instance())
            VipBenefit1 = TextOf(LABEL_VIP_BENEFIT_TITLE_01, drops->VipRefreshTime() / 3600);
        if (TicketManager::NotNull()) VipBenefit2 = TextOf(LABEL_VIP_BENEFIT_01, vip->VipTicketCapIncreaseValue());
        if (m_priceHelper) m_priceHelper->RefreshFields();
    }
    PriceMoney = "$4.99"; // before the store has told its own
    PriceGarnetRings = ToText(m_vipModePriceGarnetRings);
}

void VipMode::PurchaseVipModeMoney()
{
    auto vendor = Vendor::Instance();
    if (!vendor || std::exchange(m_buying, true)) return;
    vendor->AttemptPurchase(PurchaseProductName(), 0, true,
                            [self = Ref(this)](bool success, PlayerStateWriter*, VendorContext& context) {
                                return PurchaseVipModeCallback(self, success, context);
                            });
}

bool VipMode::PurchaseVipModeCallback(const Ref<VipMode>& self, bool success, VendorContext& context)
{
    if (success && self) self->m_onPurchaseComplete.Fire();
    if (self) self->SetScreenState();
    static_cast<PurchaseContext&>(context).WasPromptPurchase = true;
    return true;
}

} // namespace Velox::UI::Content
