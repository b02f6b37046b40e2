// PrizeIconController: the icon of a kind of prize, one of four.
// InboxPrizeIcon: one prize that a claim brought, waiting to be revealed. Switching it on reveals it.
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/store/vendor_product.h"

namespace Velox::UI::Content {

class PrizeIconController : public Component {
    TYPE(PrizeIconController)
public:
    using Category = VendorProduct::ProductCategory;
    void RefreshImageWithType(Category type); // none for those that have no icon of their own

private:
    Ref<SceneObject> m_goldRingIcon, m_garnetRingIcon, m_xpIcon, m_vipIcon;
};

class InboxPrizeIcon : public PrizeIconController {
    TYPE(InboxPrizeIcon)
public:
    Asset<Picture> CustomSprite; // of a companion or character
    Category PrizeType = Category::XP;
    std::string PrizeText;

    void Refresh(); // shows what the three say
    // The bar with the player's level stands still until its prize is seen.
    void HoldXP();
    void ReleaseXP();

    void OnEnable() override;

private:
    Ref<SceneObject> m_customIcon;
    Ref<Image> m_customImage;
    Ref<Text> m_prizeLabel;
    bool m_holdsXP = false;
};

} // namespace Velox::UI::Content
