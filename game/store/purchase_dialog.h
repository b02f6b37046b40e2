// The question before a purchase with rings.
//
// PurchaseDialog: its page; both buttons close it and answer. PurchaseHelper: asks. PurchaseButton: tells a button how much
// of each currency a product holds. Currency: marks the scene object of the currencies.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/ui/gui_group.h"

namespace Krell {

enum class purchaseType { Rings, GarnetRings, Money, IgnorePayment };
ENUM(purchaseType, Rings, GarnetRings, Money, IgnorePayment)

class PurchaseDialog : public DialogPage {
    TYPE(PurchaseDialog)
public:
    using PurchaseDelegate = std::function<void(bool confirm)>;
    void SetPurchase(PurchaseDelegate callback) { m_callback = std::move(callback); }
    void ConfirmPurchase() { Answer(true); }
    void CancelPurchase() { Answer(false); }
    void OnBack() override { CancelPurchase(); }

private:
    void Answer(bool confirm);
    PurchaseDelegate m_callback;
};

struct PurchaseHelper {
    using PurchaseDelegate = PurchaseDialog::PurchaseDelegate;
    static void ShowConfirmation(PurchaseDelegate func) { ShowPurchaseConfirmation(std::move(func)); }
    static void ShowPurchaseConfirmation(PurchaseDelegate func);
    // Gold rings need no question: the answer is yes at once.
    static void ShowPurchaseConfirmation(purchaseType currency, int value, PurchaseDelegate func, bool enqueue = false);
};

class PurchaseButton : public Component {
    TYPE(PurchaseButton)
public:
    const std::string& GetProductID() const { return m_productID; }
    void SetProductID(const std::string& productID) { m_productID = productID; }
    int GetGarnetRings() const;
    int GetRings() const;
    static int GetProductItemQuantity(std::string_view productID, std::string_view itemID);

private:
    std::string m_productID;
};

class Currency : public SceneSingleton<Currency> {
    TYPE(Currency)
};

} // namespace Krell
