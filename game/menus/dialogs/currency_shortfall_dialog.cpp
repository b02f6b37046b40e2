#include "game/menus/dialogs/currency_shortfall_dialog.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/platform.h"
#include "game/foundation/text_of.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/store/ads/offerwall.h"
#include "game/ui/parts.h"
#include "game/views/flow_view.h"

namespace Krell {

DESCRIBE(CurrencyShortfallDialog, Component)
{
    MEMBERS(Title, Information, Contents, Description, WayOut, ProductIcon, OnShow, ConfirmPurchase, CancelPurchase,
            Action_OpenOfferWallMenu, Action_ToggleInformationLabel, m_informationLabel)
    READONLY(GarnetRings, GarnetRings)
    READONLY(Rings, Rings)
    READONLY(Price, Price)
    READONLY(CanBuy, CanBuy)
    READONLY(CanPay, CanPay)
    READONLY(BuyWithGarnetRings, BuyWithGarnetRings)
    READONLY(BuyWithMoney, BuyWithMoney)
    READONLY(OfferWall, OfferWall)
}

void CurrencyShortfallDialog::OnShow(const Value& data)
{
    auto* offer = data.As<Vendor::ShortfallOffer>();
    if (!offer) return;
    m_offer = *offer;
    m_packId = offer->packId;
    Describe();
    Action_ToggleInformationLabel(true);
}

static void TellButton(const std::optional<Vendor::ShortfallOffer>& offer, const char* button)
{
    auto reason = offer && offer->purchase ? std::string(NameOf(offer->purchase->Reason)) : "unknown";
    GameAnalyticsCollector::ButtonPressedEvent("shortfall_" + reason + "_" + button);
}

void CurrencyShortfallDialog::ConfirmPurchase()
{
    auto vendor = Vendor::Instance();
    if (!m_offer || !vendor) return;
    auto offer = *std::exchange(m_offer, std::nullopt);
    PurchaseContext pack(offer.packId);
    pack.IsAutoSuggestedPurchase = true;
    pack.Reason = offer.purchase ? offer.purchase->Reason : AnalyticsReason::CurrencyShortfall;
    auto product = vendor->GetProduct(offer.packId);
    TellButton(offer, product && product->IsAppStoreProduct() ? "IAP" : "InGame");
    vendor->AttemptPurchase(pack, [offer](bool success, PlayerStateWriter*, VendorContext& bought) {
        if (bought.ProductID == offer.packId) offer.answer(success);
        return true;
    });
}

void CurrencyShortfallDialog::CancelPurchase()
{
    if (auto offer = std::exchange(m_offer, std::nullopt)) offer->answer(false);
}

void CurrencyShortfallDialog::Action_OpenOfferWallMenu()
{
    if (!Platform::AreAdvertsEnabled()) return;
    TapjoyOfferwallManager::DisplayPlacement(OfferwallPlacementLocation::Shortfall);
    TellButton(m_offer, "offerwall");
}

void CurrencyShortfallDialog::Action_ToggleInformationLabel(bool visible)
{
    SafeSetActive(m_informationLabel, visible);
}

// --- what the page shows

Ref<VendorProduct> CurrencyShortfallDialog::Pack() const
{
    auto vendor = Vendor::Instance();
    return vendor ? vendor->GetProduct(m_packId) : nullptr;
}
int CurrencyShortfallDialog::QuantityOf(std::string_view item) const
{
    auto pack = Pack();
    return pack ? pack->GetQuantityOfItem(item) : 0;
}
bool CurrencyShortfallDialog::SellsNothing() const { return GarnetRings() > 0 && Platform::IsVuzuzeVadirivi(); }

bool CurrencyShortfallDialog::BuyWithGarnetRings() const
{
    auto pack = Pack();
    return pack && pack->PurchaseType() == VendorProduct::ProductType::InGame && pack->GetCostIndexCount() > 0 &&
           pack->CalculateCost(0).currency == VendorProduct::ProductCost::Type::GarnetRings;
}
bool CurrencyShortfallDialog::BuyWithMoney() const
{
    auto pack = Pack();
    return pack && pack->IsAppStoreProduct() && !Platform::IsVuzuzeVadirivi();
}

bool CurrencyShortfallDialog::OfferWall() const
{
    return BuyWithMoney() && Platform::AreAdvertsEnabled() && !FlowView::Current().IsRunInProgress() &&
           TapjoyOfferwallManager::OfferwallContentReadyToDisplay(OfferwallPlacementLocation::Shortfall);
}

bool CurrencyShortfallDialog::CanPay() const
{
    auto pack = Pack();
    return pack && (!BuyWithGarnetRings() || Vendor::CanPayGarnetRings(pack->CalculateCost(0).amount));
}

void CurrencyShortfallDialog::Describe()
{
    using enum LanguageStringIdentifier;
    auto pack = Pack();
    bool garnet = GarnetRings() > 0;
    Title = TextOf(garnet ? LABEL_NOT_ENOUGH_GARNET_RINGS : LABEL_NOT_ENOUGH_RINGS);
    ProductIcon = pack ? pack->StoreImage() : nullptr;
    WayOut = TextOf(CanBuy() && CanPay() ? ACTION_NO_THANKS : ACTION_OK); // no question, no refusal
    Information = TextOf(FREE_RINGS);
    Contents = Description = "";
    if (!pack || SellsNothing()) return;
    Description = TextOf(pack->StoreDescription());
    Contents = garnet ? TextOf(LABEL_CONTENTS_GARNET_RING_BUNDLE, NumberText(GarnetRings()))
                      : TextOf(LABEL_CONTENTS_RING_BUNDLE, NumberText(Rings()));
    if (!CanPay()) // the pack either
        Information = TextOf(LABEL_NOT_ENOUGH_GARNET_RINGS) + "\n" + Information;
    else
        Information = TextOf(garnet ? LABEL_BUY_GARNET_RING_PACK : LABEL_BUY_RING_PACK);
}

std::string CurrencyShortfallDialog::Price() const
{
    auto pack = Pack();
    return pack ? pack->GetFormattedCost(0) : std::string();
}

} // namespace Krell
