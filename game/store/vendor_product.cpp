#include "game/store/vendor_product.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/store/app_store.h"
#include "game/store/vendor_context.h"
#include <cmath>

namespace Krell {

DESCRIBE(VendorProduct, Component)
{
    MEMBERS(m_id, m_productType, m_productCategory, m_appStoreId, m_items, m_cost, m_fixedUSDCost,
            m_considerWhenShortOfFunds, m_storeImage, m_storeDescription)
    PRIVATE_MEMBERS(Event_ProductStateChanged)
}

void VendorProduct::OnStart()
{
    m_fixedUSDCost = std::clamp(m_fixedUSDCost, 0.0f, 1000.0f);
    if (!IsAppStoreProduct()) return;
    QXEventDispatch::RegisterInterest(StoreEvents::ProductStateChanged, this);
    if (m_fixedUSDCost <= 0) QXOutput::LogError("Fixed USD cost of " + Owner().Name() + " must be specified!");
}

const VendorProduct::ProductCost* VendorProduct::Option(int index) const
{
    bool forSale = index >= 0 && index < GetCostIndexCount() && m_cost[size_t(index)].m_cost >= 0;
    return forSale ? &m_cost[size_t(index)] : nullptr;
}

VendorProduct::Price VendorProduct::CalculateCost(int index) const
{
    if (m_cost.empty()) {
        QXOutput::LogError("Error: No costs for product " + m_id);
        return {};
    }
    auto option = Option(index);
    if (!option) {
        QXOutput::LogError("Error: purchase index " + m_id + " out of range. is " + ToText(index) + " - max " +
                           ToText(GetCostIndexCount()));
        option = &m_cost.front();
    }
    return {option->m_cost, option->m_type};
}

VendorProduct::Price VendorProduct::CalculateCost(const PurchaseContext& context) const
{
    auto price = CalculateCost(context.PurchaseIndex);
    if (context.PriceMultiplier != 1)
        price.amount = Saturate<int>(int64_t(std::ceil(context.PriceMultiplier * float(price.amount))));
    return price;
}

std::string VendorProduct::GetFormattedCost(int index) const
{
    if (IsAppStoreProduct()) return AskStore().text;
    if (index < 0 || index >= GetCostIndexCount()) return {};
    auto option = Option(index); // as in CalculateCost, so that a button never names another price than is taken
    return ToText((option ? option : &m_cost.front())->m_cost);
}

std::string VendorProduct::GetCurrencyCode() const
{
    return IsAppStoreProduct() ? AskStore().currencyCode : std::string();
}

const VendorProduct::StorePrice& VendorProduct::AskStore() const
{
    static const StorePrice unknown = {Store::UnknownResponseString, Store::UnknownResponseString};
    if (m_storePrice) return *m_storePrice;
    if (!LungeLegalPlugin::AccessGranted()) return unknown;
    auto text = Store::GetProductCost(m_appStoreId);
    if (text == Store::UnknownResponseString) return unknown;
    return m_storePrice.emplace(StorePrice{text, Store::GetProductCurrencyCode(m_appStoreId)});
}
void VendorProduct::Event_ProductStateChanged(const std::string& appStoreId)
{
    if (appStoreId == m_appStoreId) m_storePrice.reset();
}

bool VendorProduct::ContainsItems(std::string_view inventoryId, int quantity) const
{
    return std::ranges::any_of(
        m_items, [&](auto& item) { return item.m_inventoryId == inventoryId && item.m_quantity >= quantity; });
}

int VendorProduct::GetQuantityOfItem(std::string_view inventoryId) const
{
    auto found = std::ranges::find(m_items, inventoryId, &ProductItem::m_inventoryId);
    return found == m_items.end() ? 0 : found->m_quantity;
}

void VendorProduct::CopyFromProduct(const VendorProduct& product)
{
    m_id = product.m_id;
    m_productType = product.m_productType;
    m_appStoreId = product.m_appStoreId;
    m_considerWhenShortOfFunds = product.m_considerWhenShortOfFunds;
    m_cost = product.m_cost;
    m_items = product.m_items;
}

} // namespace Krell
