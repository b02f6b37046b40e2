#include "game/menus/ring_store.h"
#include "engine/app/random.h"
#include "engine/objects/objects.h"
#include "game/core/output.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/platform.h"
#include "game/menus/product_texts.h"
#include "game/menus/vip_mode.h"
#include "game/store/ads/offerwall.h"
#include "game/store/vip_manager.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Velox::UI::Content {

DESCRIBE(RingStoreBanner, Component)
{
    MEMBERS(ProductId, ProductName, ProductDescription, BonusText, HighlightText, BannerImage, IsGarnetRingPurchase,
            IsGoldRingProduct, IsGarnetRingProduct, HasBonus, HasHighlight, Buy)
    READONLY(PurchaseCostString, PurchaseCostString)
    READONLY(CanPay, CanPay)
    READONLY(IsVipProduct, IsVipProduct)
    READONLY(IsVipBanner, IsVipBanner)
    READONLY(VipTimeRemaining, VipTimeRemaining)
}
DESCRIBE(RingStore, Component)
{
    MEMBERS(m_storeBannerTemplate, m_scrollContainer, m_tabContainer, m_scrollRect, m_storeItems,
            m_storeItemsGarnetRing, m_storeItemsVadirivi, m_offerWallItem, m_offerWallMaxClosureCount, OnShow,
            ShowInitialTab, ShowRingTab, ShowGarnetRingTab, RemoveBanners, Action_DisplayOfferWall,
            Action_DisplayOfferWallBackout)
}

using Products = Vendor::ProductNames;
using enum LanguageStringIdentifier;

// --- a banner --------------------------------------------------------------------------------------------------------

void RingStoreBanner::Setup(const std::string& productId, int discount, LanguageStringIdentifier highlightText)
{
    auto product = Vendor::Instance()->GetProduct(productId);
    ProductId = productId;
    ProductName = TextOf(product->StoreDescription());
    BannerImage = product->StoreImage();
    IsGarnetRingPurchase = !product->IsAppStoreProduct();
    HasBonus = discount != 0;
    if (HasBonus) BonusText = TextOf(LABEL_STORE_GRN_EXTRA, NumberText(discount));
    HasHighlight = highlightText != None;
    if (HasHighlight) HighlightText = TextOf(highlightText);
    Describe(*product);
}

void RingStoreBanner::Describe(const VendorProduct& product)
{
    IsGoldRingProduct = product.GetQuantityOfItem(Vendor::ProductItems::GoldRingsItemName) > 0;
    IsGarnetRingProduct = product.GetQuantityOfItem(Vendor::ProductItems::GarnetRingsItemName) > 0;
    constexpr LanguageStringIdentifier benefits[] = {LABEL_VIP_BENEFIT_03_ALT, LABEL_VIP_BENEFIT_02,
                                                     LABEL_VIP_BENEFIT_01};
    ProductDescription =
        product.Category() == VendorProduct::ProductCategory::VIP
            ? TextOf(benefits[Random::Int(0, int(std::size(benefits)))])
            : ContentsText(product, STORE_BUNDLE_DESCRIPTION_GOLD_ALT, STORE_BUNDLE_DESCRIPTION_GRN_ALT);
}

void RingStoreBanner::Buy()
{
    if (!DialogSystem::Instance().Empty()) return; // the last press already brought its answer
    PurchaseContext purchase(ProductId);
    purchase.ShowConfirmDialogForNonIAP = true;
    purchase.Reason = AnalyticsReason::RingStorePurchase;
    Vendor::Instance()->AttemptPurchase(purchase, nullptr);
}

std::string RingStoreBanner::PurchaseCostString() const
{
    auto vendor = Vendor::Instance();
    auto product = vendor ? vendor->GetProduct(ProductId) : nullptr;
    return product ? product->GetFormattedCost(0) : std::string();
}
bool RingStoreBanner::CanPay() const
{
    auto vendor = Vendor::Instance();
    return !IsGarnetRingPurchase || (vendor && vendor->CanBePaid(ProductId)); // why money isn't taken, a dialog tells
}
bool RingStoreBanner::IsVipProduct() const
{
    return ProductId == Products::VIPModePaidProductName || ProductId == Products::VIPModePaidFirstTimeProductName;
}
bool RingStoreBanner::IsVipBanner() const
{
    auto vip = VipManager::Instance();
    return IsVipProduct() && vip && vip->IsVip();
}
std::string RingStoreBanner::VipTimeRemaining() const
{
    auto vip = VipManager::Instance();
    return ToText(vip ? vip->GetRemainingVIPTimeInSeconds() / (24 * 3600) : 0);
}

// --- the page --------------------------------------------------------------------------------------------------------

void RingStore::ShowInitialTab()
{
    bool onlyForRings = Platform::IsVuzuzeVadirivi();
    if (m_tabContainer) m_tabContainer->SetActive(!onlyForRings);
    if (onlyForRings)
        ShowRingTab();
    else
        ShowGarnetRingTab();
}

void RingStore::ShowRingTab()
{
    ToggleOfferWallPrompt(false);
    PopulateList(Platform::IsVuzuzeVadirivi() ? m_storeItemsVadirivi : m_storeItems);
}
void RingStore::ShowGarnetRingTab()
{
    ToggleOfferWallPrompt(true);
    PopulateList(m_storeItemsGarnetRing);
}

void RingStore::RemoveBanners()
{
    for (auto& banner : std::exchange(m_banners, {}))
        if (banner) Destroy(*banner);
}

void RingStore::PopulateList(const std::vector<StoreDisplayItem>& items)
{
    m_listed = &items;
    Fill();
    if (m_scrollRect) m_scrollRect->SetVerticalPosition(1);
}

// VIP time has another price once it was bought.
void RingStore::OnFrame()
{
    if (m_listed && m_vipProduct != VipMode::PurchaseProductName()) Fill();
}

void RingStore::Fill()
{
    RemoveBanners();
    m_vipProduct = VipMode::PurchaseProductName();
    for (auto& item : *m_listed) {
        auto id = item.m_productId;
        if (id == Products::VIPModePaidProductName) {
            if (Platform::IsVuzuzeVadirivi()) continue;
            id = m_vipProduct;
        }
        if (!Vendor::Instance()->GetProduct(id)) {
            QXOutput::LogError("The store lists \"" + id + "\", which nobody sells");
            continue;
        }
        auto& banner = Copy(m_storeBannerTemplate, &*m_scrollContainer);
        banner.SetName(id);
        banner.GetBelow<RingStoreBanner>(true)->Setup(id, item.m_discount, item.m_highlightText);
        m_banners.push_back(&banner);
    }
}

// --- the offerwall ---------------------------------------------------------------------------------------------------

using Wall = TapjoyOfferwallManager;
using Place = OfferwallPlacementLocation;
static Session<int> s_offerWallclosureCount;

void RingStore::ToggleOfferWallPrompt(bool visible)
{
    if (m_offerWallItem) m_offerWallItem->SetActive(visible && Wall::OfferwallContentReadyToDisplay(Place::Store));
}
void RingStore::Action_DisplayOfferWall()
{
    if (Platform::IsOfferWallEnabled()) Wall::DisplayPlacement(Place::Store);
}
void RingStore::Action_DisplayOfferWallBackout()
{
    if (!Platform::IsOfferWallEnabled() || !Wall::OfferwallContentReadyToDisplay(Place::StoreBackout)) return;
    if (++*s_offerWallclosureCount < m_offerWallMaxClosureCount) return;
    s_offerWallclosureCount = 0;
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::offerwall_store_backout);
}

} // namespace Velox::UI::Content
