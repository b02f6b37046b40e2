// ProductPriceHelper: shows what a product costs, and the icon of the currency.
#pragma once
#include "engine/ui/text.h"
#include "game/ui/property_reference.h"

namespace Velox::UI {

// The setters only store their value. Label and icons follow at the next RefreshFields, which
// comes when the component is enabled, when somebody calls it, or each frame with m_liveUpdate.
class ProductPriceHelper : public Component {
    TYPE(ProductPriceHelper)
public:
    // Property takes the id from m_productIDreference, ProductName from m_productID. An invalid
    // reference falls back on m_productID as well.
    enum class ProductIDSource { Property, ProductName };
    enum class CostIndexSource { Property, CostIndex };

    const std::string& ProductID() const { return m_productID; }
    void SetProductID(std::string id) { m_productID = std::move(id); }
    ProductIDSource PIDSource() const { return m_PIDSource; }
    void SetPIDSource(ProductIDSource source) { m_PIDSource = source; }
    int CostIndex() const { return m_costIndex; }
    void SetCostIndex(int index) { m_costIndex = index; }
    CostIndexSource CostIDSource() const { return m_costIndexSource; }
    void SetCostIDSource(CostIndexSource source) { m_costIndexSource = source; }
    void RefreshFields(); // nothing changes for a product that nobody sells

    void OnEnable() override { RefreshFields(); }
    void OnFrame() override
    {
        if (m_liveUpdate) RefreshFields();
    }

private:
    std::string m_productID;
    // The cost to show among those of the product, unless m_costIndexReference is in use.
    int m_costIndex = 0;
    PropertyReference m_productIDreference, m_costIndexReference; // read where the source is Property
    ProductIDSource m_PIDSource = ProductIDSource::ProductName;
    CostIndexSource m_costIndexSource = CostIndexSource::CostIndex;
    // The label and both icons may be left unset: RefreshFields tests each before using it, so a
    // component can show just a price or just an icon.
    Ref<Text> m_priceLable;
    Ref<SceneObject> m_garnetRingIcon, m_goldRingIcon;
    bool m_liveUpdate = false;
};
ENUM(ProductPriceHelper::ProductIDSource, Property, ProductName)
ENUM(ProductPriceHelper::CostIndexSource, Property, CostIndex)

} // namespace Velox::UI
