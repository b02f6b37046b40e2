// Dialogs that offer something: a product at a special price, a video for a better score, and VIP time that was won.
#pragma once
#include "engine/render/picture.h"
#include "game/ui/gui_group.h"

namespace Krell {

// Shows what TargettedOfferManager has chosen, and sells it.
class TargettedOfferDialog : public DialogPage {
    TYPE(TargettedOfferDialog)
public:
    void OnBuyButtonPressed();
    void OnCancelButtonPressed();
    void Show(const Value& parameters = {}) override;

private:
    std::string Title, ProductId, ProductName, ProductDescription, PurchaseCostString, BonusText;
    Asset<Picture> BannerImage;
    bool IsGarnetRingPurchase = false, HasBonus = false; // paid with rings, not in the app store
};

class TurboChargerDialog : public DialogPage {
    TYPE(TurboChargerDialog)
public:
    void TriggerTurboChargeAd();
    void Show(const Value& parameters = {}) override;

private:
    CallbackList m_onNoBoosterActive, m_onBoosterActive;
    int m_videosWatched = 0; // asked for, that is
    uint64_t m_asked = 0;    // in that frame
};

// Handed to the dialog `won_VIP` as its data.
struct VipWon {
    int VipHours = 0;
    bool VipExtension = false; // the player had VIP time already
};

class WonVipDialog : public Component {
    TYPE(WonVipDialog)
public:
    void OnShow(const Value& won); // a VipWon, from the page stack

private:
    std::string VipDescription() const;
    void Ignore(std::string) {}
    bool ShowRewardText() const { return m_showRewardText; }
    void SetShowRewardText(bool) { m_showRewardText = VipHours != 0; }
    int VipHours = 0;
    bool VipExtension = false, m_showRewardText = false;
};

} // namespace Krell
