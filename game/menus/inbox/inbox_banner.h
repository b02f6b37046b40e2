// InboxBanner: one entry of the inbox. Claiming it reveals what came, one prize after the other; then the banner
// leaves.
//
// How it looks meanwhile is authored: the lists below tell what happens.
#pragma once
#include "engine/objects/callback_list.h"
#include "game/menus/inbox/prize_display.h"
#include "game/profile/inventory/inbox_item.h"

namespace Velox::UI::Content {

class InboxBanner : public Component {
    TYPE(InboxBanner)
public:
    void Setup(const InboxItem& item);
    void ClaimPrize(); // once for each Setup
    void ShowMessage();
    bool IsClaimed() const { return m_claimed; } // and still to be seen

    // For data binding.
    std::string TitleString() const { return m_setup ? m_myItem.GetTitleString() : "Title String"; }
    std::string DescriptionString() const { return m_setup ? m_myItem.GetDescriptionString() : "Description String"; }
    std::string MergedString() const { return m_setup ? TitleString() + " - " + DescriptionString() : "Merged String"; }
    bool HasPrize() const { return !m_setup || !ProductId().empty(); }
    bool HasNoPrize() const { return !HasPrize(); }
    Asset<Picture> PrizeImage() const { return m_setup ? m_prizeImage : m_defaultPrizeImage; }
    std::string PrizeString() const;
    bool HasPrizeImage() const { return bool(PrizeImage()); }

    void OnDisable() override;

private:
    std::string ProductId() const { return m_myItem.ProductId.value_or(""); }
    Ref<VendorProduct> Product() const;
    Asset<Picture> FindPrizeImage() const;
    Ref<InboxPrizeIcon> Icon(int index) const;
    void ListPrizes(bool wasVip);
    void ClaimIAP(bool wasVip);
    void ClaimOfferwall();
    void OfferwallAnswered(bool success);
    Routine ClaimOfferwallInternal();
    float GetPrizeRevealTime() const;
    Routine ShowPrizes();
    Routine ShowDialog(float delay, PrizeDisplay prize, bool wasVip);

    Asset<Picture> m_defaultPrizeImage;
    Asset<Picture> m_prizeImage; // as it was before the claim: a box that can't be given twice becomes another one
    CallbackList m_onReset, m_onClaimed, m_onError;
    CallbackList m_onShowPrize1, m_onShowPrize2, m_onShowPrize3, m_onShowPrize4, m_onShowPrize5;
    CallbackList m_onFinished; // everything was shown for m_stayTime
    float m_showPrizeStartDelay = 1, m_showPrizeDelay = 0.5f, m_showPrizePopupDelay = 0.5f,
          m_stayTime = 1.6f;                       // seconds
    std::vector<Ref<InboxPrizeIcon>> m_prizeIcons; // in the order of revealing
    InboxItem m_myItem;
    bool m_IAP = false, m_setup = false, m_offerwall = false, m_claimed = false;
    int m_numPrizes = 0, m_waitingDialogs = 0;
};

} // namespace Velox::UI::Content
