#include "game/menus/ring_store.h"
#include "engine/app/random.h"
#include "engine/base/format.h"
#include "engine/objects/objects.h"
#include "game/core/output.h"
#include "game/foundation/platform.h"
#include "game/foundation/time_display.h"
#include "game/store/vip_manager.h"

namespace Velox::UI::Content {

DESCRIBE(RingStoreBanner, Component)
{
    MEMBERS(ProductId, ProductName, ProductDescription, PurchaseCostString, BonusText, HighlightText, BannerImage,
            IsGarnetRingPurchase, IsGoldRingProduct, IsGarnetRingProduct, HasBonus, HasHighlight, Buy)
    READONLY(IsVipProduct, IsVipProduct)
    READONLY(IsVipBanner, IsVipBanner)
    READONLY(VipTimeRemaining, VipTimeRemaining)
}
DESCRIBE(RingStore, Component)
{
    MEMBERS(m_storeBannerTemplate, m_scrollContainer, m_tabContainer, m_scrollRect, m_storeItems,
            m_storeItemsGarnetRing, m_storeItemsVadirivi, OnShow, ShowInitialTab, ShowRingTab, ShowGarnetRingTab,
            RemoveBanners)
}

using Products = Vendor::ProductNames;
using enum LanguageStringIdentifier;

static std::string TextOf(LanguageStringIdentifier id)
{
    auto strings = QXLanguage::Strings();
    return strings ? strings->GetString(id).value_or("") : "";
}

static std::string Number(int value)
{
    auto language = QXLanguage::Utilities();
    return language ? language->FormatNumber(int64_t(value)) : ToText(value);
}

// --- a banner --------------------------------------------------------------------------------------------------------

void RingStoreBanner::Setup(const std::string& productId, int discount, LanguageStringIdentifier highlightText)
{
    auto product = Vendor::Instance()->GetProduct(productId);
    ProductId = productId;
    ProductName = TextOf(product->StoreDescription());
    BannerImage = product->StoreImage();
    PurchaseCostString = product->GetFormattedCost(0);
    IsGarnetRingPurchase = !product->IsAppStoreProduct();
    HasBonus = discount != 0;
    if (HasBonus) BonusText = Format(TextOf(LABEL_STORE_GRN_EXTRA), Number(discount));
    HasHighlight = highlightText != None;
    if (HasHighlight) HighlightText = TextOf(highlightText);
    Describe(*product);
}

void RingStoreBanner::Describe(const VendorProduct& product)
{
    int gold = product.GetQuantityOfItem(Vendor::ProductItems::GoldRingsItemName);
    int garnet = product.GetQuantityOfItem(Vendor::ProductItems::GarnetRingsItemName);
    IsGoldRingProduct = gold > 0;
    IsGarnetRingProduct = garnet > 0;
    if (product.Category() == VendorProduct::ProductCategory::VIP) {
        constexpr LanguageStringIdentifier benefits[] = {LABEL_VIP_BENEFIT_03_ALT, LABEL_VIP_BENEFIT_02,
                                                         LABEL_VIP_BENEFIT_01};
        ProductDescription = TextOf(benefits[Random::Int(0, int(std::size(benefits)))]);
    } else if (gold > 0 && garnet > 0)
        ProductDescription = Format(TextOf(STORE_BUNDLE_DESCRIPTION_MIXED), Number(garnet), Number(gold));
    else if (gold > 0)
        ProductDescription = Format(TextOf(STORE_BUNDLE_DESCRIPTION_GOLD_ALT), Number(gold));
    else if (garnet > 0)
        ProductDescription = Format(TextOf(STORE_BUNDLE_DESCRIPTION_GRN_ALT), Number(garnet));
    else
        ProductDescription = TextOf(STORE_BUNDLE_DESCRIPTION_GENERIC);
}

void RingStoreBanner::Buy()
{
    PurchaseContext purchase(ProductId);
    purchase.ShowConfirmDialogForNonIAP = true;
    purchase.Reason = AnalyticsReason::RingStorePurchase;
    Vendor::Instance()->AttemptPurchase(purchase, nullptr);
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

void RingStore::ShowRingTab() { PopulateList(Platform::IsVuzuzeVadirivi() ? m_storeItemsVadirivi : m_storeItems); }

void RingStore::RemoveBanners()
{
    for (auto& banner : std::exchange(m_banners, {}))
        if (banner) Destroy(*banner);
}

void RingStore::PopulateList(const std::vector<StoreDisplayItem>& items)
{
    RemoveBanners();
    auto profile = PlayerState::Instance();
    for (auto& item : items) {
        auto id = item.m_productId;
        if (id == Products::VIPModePaidProductName) {
            if (Platform::IsVuzuzeVadirivi()) continue;
            if (profile && (*profile)->VipPurchases == 0) id = Products::VIPModePaidFirstTimeProductName;
        }
        if (!Vendor::Instance()->GetProduct(id)) {
            QXOutput::LogError("The store lists \"" + id + "\", which nobody sells");
            continue;
        }
        auto& banner = Copy(m_storeBannerTemplate, &*m_scrollContainer);
        banner.GetBelow<RingStoreBanner>(true)->Setup(id, item.m_discount, item.m_highlightText);
        m_banners.push_back(&banner);
    }
    if (m_scrollRect) m_scrollRect->SetVerticalPosition(1);
}

} // namespace Velox::UI::Content
