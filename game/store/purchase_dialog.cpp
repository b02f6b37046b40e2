#include "game/store/purchase_dialog.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Krell {

DESCRIBE(PurchaseDialog, DialogPage) { MEMBERS(ConfirmPurchase, CancelPurchase) }
DESCRIBE(PurchaseButton, Component)
{
    MEMBERS(m_productID)
    PROPERTY(ProductID, GetProductID, SetProductID)
    READONLY(GarnetRings, GetGarnetRings)
    READONLY(Rings, GetRings)
}
DESCRIBE(Currency, SingletonComponent) {}

void PurchaseDialog::Answer(bool confirm)
{
    if (!IsHidden()) DialogSystem::Instance().CloseCurrentPage();
    if (auto callback = std::exchange(m_callback, nullptr)) callback(confirm);
}

void PurchaseHelper::ShowPurchaseConfirmation(PurchaseDelegate func)
{
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::purchaseconfirmation, {}, [func](GuiPage& page) {
        if (auto dialog = page.Owner().Get<PurchaseDialog>()) dialog->SetPurchase(func);
    });
}
void PurchaseHelper::ShowPurchaseConfirmation(purchaseType currency, int, PurchaseDelegate func, bool enqueue)
{
    if (currency == purchaseType::Rings) {
        if (func) func(true);
        return;
    }
    if (!enqueue) return ShowPurchaseConfirmation(std::move(func));
    DialogSystem::Instance().EnqueuePageAfterCurrent(DialogPageIdentifier::purchaseconfirmation, {},
                                                     [func](GuiPage& page) {
                                                         if (auto dialog = page.Owner().Get<PurchaseDialog>())
                                                             dialog->SetPurchase(func);
                                                     });
}

int PurchaseButton::GetProductItemQuantity(std::string_view productID, std::string_view itemID)
{
    auto vendor = Vendor::Instance();
    auto product = vendor ? vendor->GetProduct(productID) : nullptr;
    return product ? product->GetQuantityOfItem(itemID) : 0;
}
int PurchaseButton::GetGarnetRings() const
{
    return GetProductItemQuantity(m_productID, Vendor::ProductItems::GarnetRingsItemName);
}
int PurchaseButton::GetRings() const
{
    return GetProductItemQuantity(m_productID, Vendor::ProductItems::GoldRingsItemName);
}

} // namespace Krell
