// GarnetRingPurchaseManager: sells help within a run for garnet rings: a full lunge meter.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class GarnetRingPurchaseManager : public SceneSingleton<GarnetRingPurchaseManager> {
    TYPE(GarnetRingPurchaseManager)
public:
    enum class GarnetRingPurchaseItem { GarnetRingPurchaseInvalid, GarnetRingPurchaseShield, GarnetRingPurchaseLunge };
    using enum GarnetRingPurchaseItem;

    static int GetItemCost(GarnetRingPurchaseItem) { return 4; }
    static bool CanAffordItem(GarnetRingPurchaseItem item);
    void SetItemToPurchase(GarnetRingPurchaseItem itemtoPurchase); // and asks the player
    void PurchaseItem();
    void CompleteItemPurchase(PlayerStateWriter& writer); // it is paid for
    void CancelPurchase() { m_itemToPurchase = GarnetRingPurchaseInvalid; }

private:
    void Pay();
    GarnetRingPurchaseItem m_itemToPurchase{};
};
ENUM(GarnetRingPurchaseManager::GarnetRingPurchaseItem, GarnetRingPurchaseInvalid, GarnetRingPurchaseShield,
     GarnetRingPurchaseLunge)

} // namespace Krell
