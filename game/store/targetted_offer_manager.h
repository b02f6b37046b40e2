// TargettedOfferManager: picks the special offer that the front end shows, among those that the player can pay. Each
// may be shown some times, and not again once it was bought. Raising one of the two history ids in the scene forgets
// that history for every player.
#pragma once
#include "game/core/scene_singleton.h"

namespace Krell {

class TargettedOfferManager : public SceneSingleton<TargettedOfferManager> {
    TYPE(TargettedOfferManager)
public:
    struct Offer {
        std::string ProductId; // a slot without one is never chosen
        bool isBlank = false;  // shows nothing this time
        int Discount = 0;      // the bonus that the dialog names, in percent; 0 names none
        int ImpressionsToShow = 3;
        std::string AsString() const;
    };

    const Offer* DetermineCurrentOffer(); // counts as one showing; none when there is nothing to offer
    const Offer* CurrentOffer() const
    {
        return m_currentOffer < 0 ? nullptr : &m_availableOffers[size_t(m_currentOffer)];
    }
    int FindAvailableOffer(std::string_view productId) const; // -1: none

private:
    bool CanShowOffer(const Offer& offer) const;
    int SelectNewOffer() const;
    void HandleHistoryReset() const;

    std::vector<Offer> m_availableOffers = std::vector<Offer>(16);
    int m_impressionHistoryID = 0, m_purchaseHistoryID = 0;
    int m_currentOffer = -1;
};
RECORD(TargettedOfferManager::Offer, ProductId, isBlank, Discount, ImpressionsToShow)

} // namespace Krell
