// Buying without code of one's own page. ProductPurchaseHelper: a button calls its AttemptPurchase.
// UIPurchasePopupHelper: on the dialog that says thank you.
#pragma once
#include "engine/render/picture.h"
#include "game/store/vendor_product.h"

namespace Velox::UI {

class ProductPurchaseHelper : public Component {
    TYPE(ProductPurchaseHelper)
public:
    void AttemptPurchase(); // the vendor does all the rest

private:
    std::string m_productID;
    int m_costIndex = 0;
    double m_pressed = -1; // real time
};

class UIPurchasePopupHelper : public Component {
    TYPE(UIPurchasePopupHelper)
public:
    void OnShow(const Value& restored); // true when it was bought before; none: just now
    void OnFrame() override { TellWhatCame(); } // a pack pays for what the player wanted, which comes a moment later

private:
    void TellWhatCame();

    Ref<VendorProduct> m_product;
    std::vector<Ref<SceneObject>> m_purchaseText, m_restoreText;
    std::string Contents; // of what came; both empty when it was nothing from the store's shelves
    Asset<Picture> ProductPicture;
};

} // namespace Velox::UI
