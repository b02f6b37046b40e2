/*
 * Fills three dialogs with what they offer and passes the player's choice on. For a special offer,
 * Show gathers the offer and its product into plain fields before the page appears, and the buy
 * button closes the page and starts a purchase by the ProductId kept there. The turbo charger page
 * signals on showing whether a booster is active, and hands requests for a video to TurboCharger.
 * The VIP dialog takes its data in OnShow and builds its text from them when asked.
 */
#include "game/menus/dialogs/offer_dialogs.h"
#include "engine/app/time.h"
#include "game/foundation/language_string_identifier.h"
#include "game/menus/product_texts.h"
#include "game/run/turbo_charger.h"
#include "game/store/targetted_offer_manager.h"
#include "game/ui/page_systems.h"
#include "game/views/tutorial_view.h"

namespace Krell {

using enum LanguageStringIdentifier;

DESCRIBE(TargettedOfferDialog, DialogPage)
{
    MEMBERS(Title, ProductId, ProductName, ProductDescription, PurchaseCostString, BonusText, BannerImage,
            IsGarnetRingPurchase, HasBonus, OnBuyButtonPressed, OnCancelButtonPressed)
}
DESCRIBE(TurboChargerDialog, DialogPage) { MEMBERS(m_onNoBoosterActive, m_onBoosterActive, TriggerTurboChargeAd) }
DESCRIBE(WonVipDialog, Component)
{
    MEMBERS(VipHours, VipExtension, m_showRewardText, OnShow)
    READONLY(VipDescription, VipDescription)
    PROPERTY(showRewardText, ShowRewardText, SetShowRewardText)
}

// --- a special offer -------------------------------------------------------------------------------------------------

static const TargettedOfferManager::Offer* CurrentOffer()
{
    auto manager = TargettedOfferManager::Instance();
    return manager ? manager->CurrentOffer() : nullptr;
}

void TargettedOfferDialog::Show(const Value& parameters)
{
    auto* offer = CurrentOffer();
    int discount = offer ? offer->Discount : 0;
    // Without an offer the ProductId from before stays and is what gets looked up below; the
    // discount then counts as 0, so no bonus is announced.
    if (offer) ProductId = offer->ProductId;
    Title = TextOf(LABEL_TIMED_OFFERS_TITLE);
    HasBonus = discount != 0;
    BonusText = HasBonus ? TextOf(BONUS_DISCOUNT_AMOUNT, discount) : "";
    auto vendor = Vendor::Instance();
    auto product = vendor ? vendor->GetProduct(ProductId) : nullptr;
    if (product) {
        BannerImage = product->StoreImage();
        PurchaseCostString = product->GetFormattedCost(0);
        IsGarnetRingPurchase = !product->IsAppStoreProduct();
        ProductName = TextOf(product->StoreDescription());
        ProductDescription = ContentsText(*product, STORE_BUNDLE_DESCRIPTION_GOLD, STORE_BUNDLE_DESCRIPTION_GRN);
    }
    DialogPage::Show(parameters);
    if (!product) DialogSystem::Instance().CloseCurrentPage(); // there is nothing to offer
}

void TargettedOfferDialog::OnBuyButtonPressed()
{
    auto vendor = Vendor::Instance();
    if (!vendor || !IsShowing()) return;
    // Closed first: a page that the purchase opens could otherwise be the current one, and be
    // closed in place of this dialog.
    DialogSystem::Instance().CloseCurrentPage();
    vendor->AttemptPurchase(ProductId, 0, true, nullptr); // what he sees, whatever the manager would offer by now
}

void TargettedOfferDialog::OnCancelButtonPressed() { DialogSystem::Instance().CloseCurrentPage(); }

// --- the turbo charger -----------------------------------------------------------------------------------------------

void TurboChargerDialog::Show(const Value& parameters)
{
    DialogPage::Show(parameters);
    // Just one of the two lists fires; a missing charger counts as no booster.
    auto charger = TurboCharger::Instance();
    (charger && charger->HasTurboChargeAdditionalMultiplier() ? m_onBoosterActive : m_onNoBoosterActive).Fire();
    auto& tutorial = TutorialView::Current();
    if (!tutorial.IsPhaseComplete(TutorialView::Phase::FTUE_TurboCharger))
        tutorial.CompletePhase(TutorialView::Phase::FTUE_TurboCharger, true);
}

void TurboChargerDialog::TriggerTurboChargeAd()
{
    auto charger = TurboCharger::Instance();
    // The exchange stores this frame and returns the one stored before. At frame 500 a first call
    // gets, say, 320 and goes on; a second in the same frame gets 500 and stops. Without a charger
    // or a showing page nothing is stored.
    if (!charger || !IsShowing() || std::exchange(m_asked, Time::Frame()) == Time::Frame()) return;
    ++m_videosWatched;
    charger->WatchAdForTurboCharge();
}

// --- VIP time that was won -------------------------------------------------------------------------------------------

void WonVipDialog::OnShow(const Value& data)
{
    auto* won = data.As<VipWon>();
    // Data of another kind leave the hours and the extension as they were.
    if (!won) return;
    VipHours = won->VipHours;
    VipExtension = won->VipExtension;
}

std::string WonVipDialog::VipDescription() const
{
    if (!QXLanguage::Strings()) return "VIP Prize Text";
    return TextOf(VipExtension ? INBOX_VIP_EXTRA_DESCRIPTION : INBOX_VIP_DESCRIPTION, VipHours);
}

} // namespace Krell
