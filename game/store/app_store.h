// Store: the bridge to the device's app store.
//
// There is none yet: no product has a price, and requests only wait in a list. Tests play the store: they set prices,
// read the requests and raise "ProvideContent" or "PaymentFailed".
#pragma once
#include "engine/app/session.h"
#include "game/namespaces.h"
#include <map>

namespace Krell {

struct Store {
    struct ProductState {
        std::string PriceText = "??", CurrencyCode = "??";
    };
    struct PaymentRequest {
        std::string AppStoreID;
        int Quantity = 1;
        std::string Identifier; // comes back with the answer
    };
    static inline Session<std::map<std::string, ProductState, std::less<>>> Products; // by app-store id
    static inline Session<std::vector<PaymentRequest>> Requests;

    static ProductState GetProductState(std::string_view appStoreId)
    {
        auto found = Products->find(appStoreId);
        return found == Products->end() ? ProductState() : found->second;
    }
    static std::string GetPriceText(std::string_view appStoreId) { return GetProductState(appStoreId).PriceText; }
    static std::string GetCurrencyCode(std::string_view appStoreId) { return GetProductState(appStoreId).CurrencyCode; }
    static void RequestPayment(const std::string& appStoreId, int quantity, const std::string& identifier)
    {
        Requests->push_back({appStoreId, quantity, identifier});
    }
    static void RestorePurchases() {}
};

} // namespace Krell
