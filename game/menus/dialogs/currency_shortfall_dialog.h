// CurrencyShortfallDialog: offers the pack of rings that a purchase is short of. Once it is bought, the purchase that
// waits goes on by itself.
#pragma once
#include "game/store/vendor.h"

namespace Krell {

class CurrencyShortfallDialog : public Component {
    TYPE(CurrencyShortfallDialog)
public:
    void OnShow(const Value& offer); // a Vendor::ShortfallOffer, from the page stack
    void ConfirmPurchase();          // neither closes the dialog by itself
    void CancelPurchase();
    void Action_OpenOfferWallMenu(); // the purchase goes on waiting
    void Action_ToggleInformationLabel(bool visible);

    int GarnetRings() const { return QuantityOf(Vendor::ProductItems::GarnetRingsItemName); }
    int Rings() const { return QuantityOf(Vendor::ProductItems::GoldRingsItemName); }
    std::string Price() const;
    bool CanBuy() const { return BuyWithGarnetRings() || BuyWithMoney(); }
    bool CanPay() const; // else the button that buys is off
    bool BuyWithGarnetRings() const;
    bool BuyWithMoney() const;
    bool OfferWall() const; // rings can be earned instead

private:
    Ref<VendorProduct> Pack() const;
    int QuantityOf(std::string_view item) const;
    bool SellsNothing() const; // garnet rings cost money, which this edition doesn't take
    void Describe();
    std::string Title, Information, Contents, Description;
    std::string WayOut; // the text of the button that buys nothing
    Asset<Picture> ProductIcon;
    Ref<SceneObject> m_informationLabel;
    std::string m_packId;
    std::optional<Vendor::ShortfallOffer> m_offer; // until it is answered
};

} // namespace Krell
