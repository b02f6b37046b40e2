// The ring store: packs of rings and the VIP pass, one banner for each. The shipped edition sells what rings can buy.
#pragma once
#include "engine/objects/template.h"
#include "engine/ui/scroll_view.h"
#include "game/store/vendor.h"
#include "game/ui/namespaces.h"

namespace Velox::UI::Content {

// One thing on sale. The product must be in the catalogue.
class RingStoreBanner : public Component {
    TYPE(RingStoreBanner)
public:
    void Setup(const std::string& productId, int discount, LanguageStringIdentifier highlightText);
    void Buy();

    std::string PurchaseCostString() const; // the app store may tell it late
    bool CanPay() const;                    // else the button is off
    bool IsVipProduct() const;
    bool IsVipBanner() const;             // and it runs now
    std::string VipTimeRemaining() const; // whole days

private:
    void Describe(const VendorProduct& product);
    std::string ProductId, ProductName, ProductDescription, BonusText, HighlightText;
    Asset<Picture> BannerImage;
    bool IsGarnetRingPurchase = false, IsGoldRingProduct = false, IsGarnetRingProduct = false;
    bool HasBonus = false, HasHighlight = false;
};

class RingStore : public Component {
    TYPE(RingStore)
public:
    struct StoreDisplayItem {
        std::string m_productId;
        LanguageStringIdentifier m_highlightText{}; // None: no highlight
        int m_discount = 0;                         // how much more one gets for the same price, in percent
    };

    void OnShow(const Value&) { ShowInitialTab(); } // from the page stack
    void ShowInitialTab();
    void ShowRingTab();
    void ShowGarnetRingTab();
    void RemoveBanners();
    void Action_DisplayOfferWall();
    void Action_DisplayOfferWallBackout(); // the player leaves: now and then he is told of the offerwall
    void OnFrame() override;

private:
    void PopulateList(const std::vector<StoreDisplayItem>& items);
    void Fill();
    void ToggleOfferWallPrompt(bool visible);

    Asset<Template> m_storeBannerTemplate;
    Ref<SceneObject> m_scrollContainer, m_tabContainer, m_offerWallItem;
    int m_offerWallMaxClosureCount = 3;
    Ref<ScrollView> m_scrollRect;
    std::vector<StoreDisplayItem> m_storeItems, m_storeItemsGarnetRing, m_storeItemsVadirivi;
    std::vector<Ref<SceneObject>> m_banners;
    const std::vector<StoreDisplayItem>* m_listed = nullptr;
    const char* m_vipProduct = nullptr; // on that list
};
RECORD(RingStore::StoreDisplayItem, m_productId, m_highlightText, m_discount)

} // namespace Velox::UI::Content
