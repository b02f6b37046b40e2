// VipMode: the panel about VIP time: what it brings, how long it lasts, and the button that buys it.
#pragma once
#include "engine/objects/callback_list.h"
#include "game/menus/product_price_helper.h"
#include "game/store/vendor.h"
#include "game/ui/namespaces.h"

namespace Velox::UI::Content {

class VipMode : public Component {
    TYPE(VipMode)
public:
    void SetScreenState();
    void OnShow(const Value&) { SetScreenState(); } // from the page stack
    void PurchaseVipModeMoney();
    // The page may be gone by then.
    static bool PurchaseVipModeCallback(const Ref<VipMode>& self, bool success, VendorContext& context);
    static const char* PurchaseProductName(); // the first time has a price of its own
    bool IsOnSale() const;                    // the shipped edition doesn't sell it

private:
    std::string ProductName() const { return PurchaseProductName(); }
    Ref<SceneObject> m_advertTriggers, m_boughtTriggers; // for players without and with VIP time
    Ref<ProductPriceHelper> m_priceHelper;
    int m_vipModePriceGarnetRings = 500;
    CallbackList m_onPurchaseComplete;
    std::string VipBenefits = "Krell Boost Duration", VipBenefit1 = "Krell Boost Additional Tickets",
                VipBenefit2 = "Not Used", PriceMoney = "$X.XX", PriceGarnetRings = "9999";
    bool m_buying = false;
};

} // namespace Velox::UI::Content
