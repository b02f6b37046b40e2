#include "game/store/targetted_offer_manager.h"
#include "engine/app/random.h"
#include "game/profile/state/player_state_writer.h"
#include "game/store/vendor.h"

namespace Krell {

DESCRIBE(TargettedOfferManager, SingletonComponent)
{
    MEMBERS(m_availableOffers, m_impressionHistoryID, m_purchaseHistoryID)
}

std::string TargettedOfferManager::Offer::AsString() const
{
    return "ProductId: " + ProductId + ", isBlank: " + (isBlank ? "True" : "False") +
           ", discount: " + ToText(Discount) + ", ImpressionsToShow: " + ToText(ImpressionsToShow);
}

int TargettedOfferManager::FindAvailableOffer(std::string_view productId) const
{
    for (size_t i = 0; i < m_availableOffers.size(); ++i)
        if (!productId.empty() && m_availableOffers[i].ProductId == productId) return int(i);
    return -1;
}

bool TargettedOfferManager::CanShowOffer(const Offer& offer) const
{
    auto vendor = Vendor::Instance();
    if (!offer.isBlank && !(vendor && vendor->CanBePaid(offer.ProductId))) return false;
    auto profile = PlayerState::Instance();
    auto count = [&](auto& history) {
        auto found = history.find(offer.ProductId);
        return found == history.end() ? 0 : found->second;
    };
    return count((*profile)->TargettedOfferPurchaseHistory) <= 0 &&
           count((*profile)->TargettedOfferImpressionHistory) < offer.ImpressionsToShow;
}

int TargettedOfferManager::SelectNewOffer() const
{
    std::vector<int> showable;
    for (size_t i = 0; i < m_availableOffers.size(); ++i)
        if (!m_availableOffers[i].ProductId.empty() && CanShowOffer(m_availableOffers[i])) showable.push_back(int(i));
    auto chosen = Random::Pick(showable);
    return chosen ? *chosen : -1;
}

void TargettedOfferManager::HandleHistoryReset() const
{
    auto profile = PlayerState::Instance();
    // Only a higher one: a later version, on another device, goes on with the histories that it has begun.
    bool impressions = (*profile)->TargettedOfferImpressionID < m_impressionHistoryID;
    bool purchases = (*profile)->TargettedOfferPurchaseID < m_purchaseHistoryID;
    if (!impressions && !purchases) return;
    NonCriticalPlayerStateWriter writer;
    writer.PlayerState().SetCurrentTargettedOffer(std::nullopt);
    if (impressions) {
        writer.PlayerState().SetTargettedOfferImpressionID(m_impressionHistoryID);
        writer.PlayerState().ResetTargettedOfferImpressionHistory();
    }
    if (purchases) {
        writer.PlayerState().SetTargettedOfferPurchaseID(m_purchaseHistoryID);
        writer.PlayerState().ResetTargettedOfferPurchaseHistory();
    }
}

const TargettedOfferManager::Offer* TargettedOfferManager::DetermineCurrentOffer()
{
    HandleHistoryReset();
    if (m_currentOffer < 0)
        m_currentOffer = FindAvailableOffer((*PlayerState::Instance())->CurrentTargettedOffer.value_or(""));
    if (m_currentOffer < 0 || !CanShowOffer(*CurrentOffer())) m_currentOffer = SelectNewOffer();
    if (m_currentOffer < 0 && !(*PlayerState::Instance())->CurrentTargettedOffer) return nullptr; // nothing new to save
    WithPlayerStateWriter("Targeted Offer Save Impressions", [&](PlayerStateWriter& writer) {
        auto offer = CurrentOffer();
        writer.PlayerState().SetCurrentTargettedOffer(offer ? std::optional(offer->ProductId) : std::nullopt);
        if (offer) writer.PlayerState().IncreaseTargettedOfferImpressionHistory(offer->ProductId);
    });
    return CurrentOffer();
}

} // namespace Krell
