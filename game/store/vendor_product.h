// VendorProduct: something that the game sells or gives away. Stands in the catalogue, below the Vendor's root of its
// edition; what the products' ids mean to the code stands in Vendor::ProductNames.
#pragma once
#include "engine/render/picture.h"
#include "game/foundation/language.h"
#include "game/namespaces.h"

namespace Krell {

struct PurchaseContext;

class VendorProduct : public Component {
    TYPE(VendorProduct)
public:
    enum class ProductType { InGame, InAppPurchase, Offerwall }; // how it is paid for
    enum class ProductCategory { XP, GoldRing, GarnetRing, Sprite, PrizeBox, VIP, Character, InGameProduct };
    struct ProductItem {
        std::string m_inventoryId; // one of Vendor::ProductItems, a character's name, or any other key of the inventory
        int m_quantity = 1;
    };
    struct ProductCost {
        enum class Type { GoldRings, GarnetRings };
        Type m_type{};
        int m_cost = 0; // -1: this option can't be bought
    };
    struct Price {
        int amount = 0;
        ProductCost::Type currency{};
    };

    const std::string& ProductID() const { return m_id; }
    const std::string& AppStoreID() const { return m_appStoreId; }
    ProductType PurchaseType() const { return m_productType; }
    ProductCategory Category() const { return m_productCategory; }
    const std::vector<ProductItem>& InventoryItems() const { return m_items; }
    bool ConsiderWhenShortOfFunds() const { return m_considerWhenShortOfFunds; }
    Asset<Picture> StoreImage() const { return m_storeImage; }
    LanguageStringIdentifier StoreDescription() const { return m_storeDescription; }

    bool IsAppStoreProduct() const { return m_productType == ProductType::InAppPurchase; }
    // An option that isn't there, or isn't for sale, is told in the log and costs what the first one does.
    Price CalculateCost(int index) const;
    Price CalculateCost(const PurchaseContext& context) const; // its option times its multiplier, for one unit
    std::string GetFormattedCost(int index) const;             // the app store's text, "??" until it is known
    std::string GetCurrencyCode() const;                       // of the app store; else empty
    bool GetSupportsProductCostIndex(int index) const { return index < GetCostIndexCount(); }
    int GetCostIndexCount() const { return int(m_cost.size()); }
    int GetRawCostValue(int index) const { return m_cost.at(size_t(index)).m_cost; } // -1 for an option not for sale
    float GetFixedUSDCost() const { return m_fixedUSDCost; }
    bool ContainsItems(std::string_view inventoryId, int quantity) const;
    int GetQuantityOfItem(std::string_view inventoryId) const; // 0 when it isn't in
    void CopyFromProduct(const VendorProduct& product);        // identity, price and contents, not its looks

    void OnStart() override;

private:
    struct StorePrice { // as the app store tells it
        std::string text, currencyCode;
    };
    const StorePrice& AskStore() const;
    void Event_ProductStateChanged(const std::string& appStoreId);
    const ProductCost* Option(int index) const; // none for one that can't be bought

    std::string m_id;
    ProductType m_productType{};
    ProductCategory m_productCategory = ProductCategory::GoldRing;
    std::string m_appStoreId;
    std::vector<ProductItem> m_items;
    std::vector<ProductCost> m_cost;
    float m_fixedUSDCost = 0;
    bool m_considerWhenShortOfFunds = false;
    Asset<Picture> m_storeImage;
    LanguageStringIdentifier m_storeDescription{};
    mutable std::optional<StorePrice> m_storePrice; // once it is known, so that a banner may ask in every frame
};
ENUM(VendorProduct::ProductType, InGame, InAppPurchase, Offerwall)
ENUM(VendorProduct::ProductCategory, XP, GoldRing, GarnetRing, Sprite, PrizeBox, VIP, Character, InGameProduct)
ENUM(VendorProduct::ProductCost::Type, GoldRings, GarnetRings)
RECORD(VendorProduct::ProductItem, m_inventoryId, m_quantity)
RECORD(VendorProduct::ProductCost, m_type, m_cost)

} // namespace Krell
