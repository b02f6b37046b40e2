#include "game/run/garnet_ring_purchase_manager.h"
#include "game/run/lungeing.h"
#include "game/store/purchase_dialog.h"
#include "game/ui/page_systems.h"

namespace Krell {

DESCRIBE(GarnetRingPurchaseManager, SingletonComponent) { MEMBERS(SetItemToPurchase) }

bool GarnetRingPurchaseManager::CanAffordItem(GarnetRingPurchaseItem item)
{
    auto profile = PlayerState::Instance();
    return profile && profile->GetGarnetRings() >= GetItemCost(item);
}

void GarnetRingPurchaseManager::SetItemToPurchase(GarnetRingPurchaseItem itemtoPurchase)
{
    if (itemtoPurchase != GarnetRingPurchaseLunge) {
        Log::Error("Nobody sells " + std::string(NameOf(itemtoPurchase)) + " within a run");
        return;
    }
    m_itemToPurchase = itemtoPurchase;
    PurchaseItem();
}
void GarnetRingPurchaseManager::PurchaseItem()
{
    PurchaseHelper::ShowPurchaseConfirmation(purchaseType::GarnetRings, 0, [self = Ref(this)](bool confirm) {
        if (!self) return;
        if (confirm)
            self->Pay();
        else
            self->CancelPurchase();
    });
}

void GarnetRingPurchaseManager::Pay()
{
    if (m_itemToPurchase == GarnetRingPurchaseInvalid || !CanAffordItem(m_itemToPurchase)) return CancelPurchase();
    WithPlayerStateWriter("Garnet Ring Purchase", [this](PlayerStateWriter& writer) {
        writer.PlayerState().SpendGarnetRings(GetItemCost(m_itemToPurchase));
        CompleteItemPurchase(writer);
    });
}
void GarnetRingPurchaseManager::CompleteItemPurchase(PlayerStateWriter&)
{
    DialogSystem::Instance().CloseAllPages();
    auto lunge = Lungeing::Instance();
    if (m_itemToPurchase == GarnetRingPurchaseLunge && lunge) lunge->FillLungeMeter();
    m_itemToPurchase = GarnetRingPurchaseInvalid;
}

} // namespace Krell
