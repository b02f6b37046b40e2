/*
 * Starts purchases for a button and fills the dialog that follows them. ProductPurchaseHelper
 * hands the vendor a product id and a cost index. UIPurchasePopupHelper pauses a run in progress,
 * chooses between the purchase and the restore texts, and takes picture and contents from the
 * product the vendor sold last.
 */
#include "game/menus/product_purchase_helper.h"
#include "engine/app/time.h"
#include "game/foundation/language_string_identifier.h"
#include "game/menus/product_texts.h"
#include "game/run/pause_system.h"
#include "game/ui/page_systems.h"
#include "game/views/flow_view.h"

namespace Velox::UI {

DESCRIBE(ProductPurchaseHelper, Component) { MEMBERS(m_productID, m_costIndex, AttemptPurchase) }
DESCRIBE(UIPurchasePopupHelper, Component) { MEMBERS(m_purchaseText, m_restoreText, Contents, ProductPicture, OnShow) }

void ProductPurchaseHelper::AttemptPurchase()
{
    constexpr double kDoubleTap = 0.4; // seconds; one wish, as are two fingers
    // The exchange notes refused presses too, so of presses at 5.0, 5.3 and 5.6 seconds only the
    // first gets through. Starting m_pressed at -1 lets even a press at time 0 pass, as 0 - (-1)
    // is 1.
    if (Time::Real() - std::exchange(m_pressed, Time::Real()) < kDoubleTap) return;
    PurchaseContext purchase(m_productID);
    purchase.PurchaseIndex = m_costIndex;
    if (auto vendor = Vendor::Instance()) vendor->AttemptPurchase(purchase, nullptr);
}

void UIPurchasePopupHelper::OnShow(const Value& data)
{
    auto pause = PauseSystem::Instance();
    if (pause && FlowView::Current().IsRunInProgress()) pause->RequestPause(true);
    TellWhatCame();
    // Data that holds no bool counts as a new purchase.
    auto* flag = data.As<bool>();
    bool restored = flag && *flag;
    for (auto& text : m_purchaseText)
        if (text) text->SetActive(!restored);
    for (auto& text : m_restoreText)
        if (text) text->SetActive(restored);
}

void UIPurchasePopupHelper::TellWhatCame()
{
    auto vendor = Vendor::Instance();
    auto product = vendor ? vendor->LastBought() : nullptr;
    // OnFrame comes here again and again; m_product ends the call until another product was
    // bought. One without a store image leaves picture and contents as they are.
    if (!product || product == m_product || !product->StoreImage()) return;
    m_product = product;
    ProductPicture = product->StoreImage();
    Contents = product->Category() == VendorProduct::ProductCategory::VIP
                   ? TextOf(product->StoreDescription())
                   : ContentsText(*product, LanguageStringIdentifier::STORE_BUNDLE_DESCRIPTION_GOLD,
                                  LanguageStringIdentifier::STORE_BUNDLE_DESCRIPTION_GRN);
}

} // namespace Velox::UI
