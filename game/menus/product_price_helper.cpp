/*
 * Looks up a product, switches the ring icons to fit the currency of one of its costs and writes
 * the formatted cost into the label. RefreshFields does all of this and keeps no result between
 * calls, so repeating it each frame is only a matter of cost.
 */
#include "game/menus/product_price_helper.h"
#include "engine/base/number.h"
#include "game/foundation/text_of.h"
#include "game/store/vendor.h"

namespace Velox::UI {

DESCRIBE(ProductPriceHelper, Component)
{
    MEMBERS(m_productID, m_costIndex, m_productIDreference, m_costIndexReference, m_PIDSource, m_costIndexSource,
            m_priceLable, m_garnetRingIcon, m_goldRingIcon, m_liveUpdate, RefreshFields)
    PROPERTY(ProductID, ProductID, SetProductID)
    PROPERTY(PIDSource, PIDSource, SetPIDSource)
    PROPERTY(CostIndex, CostIndex, SetCostIndex)
    PROPERTY(CostIDSource, CostIDSource, SetCostIDSource)
}

void ProductPriceHelper::RefreshFields()
{
    // A reference is used only when its source is Property and it is valid; otherwise the
    // component's own field counts.
    bool namedElsewhere = m_PIDSource == ProductIDSource::Property && m_productIDreference.IsValid(),
         countedElsewhere = m_costIndexSource == CostIndexSource::Property && m_costIndexReference.IsValid();
    auto id = namedElsewhere ? ToText(m_productIDreference.Get()) : m_productID;
    // A negative index from the reference becomes 0, so -2 asks for cost 0. m_costIndex isn't
    // raised like that, hence the test for index >= 0 further down.
    int index = countedElsewhere ? std::max(0, int(ToInt64(m_costIndexReference.Get()))) : m_costIndex;
    auto vendor = Vendor::Instance();
    auto product = vendor ? vendor->GetProduct(id) : nullptr;
    if (!product) return;

    using Currency = VendorProduct::ProductCost::Type;
    bool withMoney = product->IsAppStoreProduct();
    if (withMoney || (index >= 0 && product->GetSupportsProductCostIndex(index))) {
        // With real money the currency is a mere filler, since !withMoney switches both icons off
        // anyway.
        auto currency = withMoney ? Currency() : product->CalculateCost(index).currency;
        if (m_goldRingIcon) m_goldRingIcon->SetActive(!withMoney && currency == Currency::GoldRings);
        if (m_garnetRingIcon) m_garnetRingIcon->SetActive(!withMoney && currency == Currency::GarnetRings);
    }
    if (!m_priceLable) return;
    auto price = product->GetFormattedCost(index);
    // A ring price that parses as a whole number is written anew by NumberText; other text and
    // prices in money stay as the product gave them.
    auto number = withMoney ? std::nullopt : Parse<int64_t>(price);
    m_priceLable->text = number ? NumberText(*number) : price;
}

} // namespace Velox::UI
