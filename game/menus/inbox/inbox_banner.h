// InboxBanner: one entry of the inbox. Claiming it reveals what came, one prize after the other; then the banner
// leaves.
#pragma once
#include "game/menus/inbox/prize_reveal.h"
#include "game/profile/inventory/inbox_item.h"

namespace Velox::UI::Content {

class InboxBanner : public PrizeReveal {
    TYPE(InboxBanner)
public:
    void Setup(const InboxItem& item);
    void ClaimPrize(); // once for each Setup
    void ShowMessage();

    // For data binding.
    const std::string& TitleString() const { return m_title; }
    const std::string& DescriptionString() const { return m_description; }
    std::string MergedString() const { return m_setup ? m_title + " - " + m_description : "Merged String"; }
    bool HasPrize() const { return !m_setup || !ProductId().empty(); }
    bool HasNoPrize() const { return !HasPrize(); }
    Asset<Picture> PrizeImage() const { return m_setup ? m_prizeImage : m_defaultPrizeImage; }
    std::string PrizeString() const;
    bool HasPrizeImage() const { return bool(PrizeImage()); }

protected:
    void OnRevealed() override { Leave(); }

private:
    void Leave(); // the page lists what is left
    bool AsksForUpdate();
    std::string ProductId() const { return PrizeManager::WhatComes(m_myItem.ProductId.value_or("")); }
    Ref<VendorProduct> Product() const;
    Asset<Picture> FindPrizeImage() const;
    void ClaimIAP(bool wasVip);
    void ClaimOfferwall();
    void OfferwallAnswered(bool success);
    static Routine ClaimOfferwallInternal(Ref<InboxBanner> self, InboxItem item);

    Asset<Picture> m_defaultPrizeImage;
    Asset<Picture> m_prizeImage; // as it was before the claim: a box that can't be given twice becomes another one
    CallbackList m_onReset, m_onError;
    InboxItem m_myItem;
    std::string m_title = "Title String", m_description = "Description String"; // of the item
    bool m_IAP = false, m_setup = false, m_offerwall = false;
};

} // namespace Velox::UI::Content
