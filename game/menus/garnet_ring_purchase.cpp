#include "game/menus/garnet_ring_purchase.h"
#include "game/run/garnet_ring_purchase_manager.h"
#include "game/run/lungeing.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(GarnetRingPurchase, Component)
{
    MEMBERS(InitGarnetRingPurchase)
    READONLY(IsOnSale, IsOnSale)
    READONLY(Price, Price)
}

using Manager = GarnetRingPurchaseManager;

void GarnetRingPurchase::InitGarnetRingPurchase()
{
    if (auto manager = Manager::Instance()) manager->SetItemToPurchase(Manager::GarnetRingPurchaseLunge);
}

bool GarnetRingPurchase::IsOnSale() const
{
    auto lunge = Lungeing::Instance();
    return lunge && !TutorialView::Current().GameplayTutorialInProgress() &&
           lunge->CurrentState() == Lungeing::State::Filling && lunge->GetChargeProgress() < 1 &&
           Manager::CanAffordItem(Manager::GarnetRingPurchaseLunge);
}
int GarnetRingPurchase::Price() const { return Manager::GetItemCost(Manager::GarnetRingPurchaseLunge); }

} // namespace Krell
