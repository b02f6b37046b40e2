// The tests play the app store: what it sells for how much, what it was asked for, and what it says when a payment is
// through. GameStart opens it, empty, in place of the one that sells for nothing.
#pragma once
#include "engine/bridge/bridge.h"
#include "game/foundation/event_dispatch.h"
#include "game/platform/native/native_classes.h"
#include "game/store/vendor.h"

namespace Krell {

struct Store { // in a test this name stands for the native side of the game's own class
    struct ProductState {
        std::string PriceText, CurrencyCode;
    };
    struct PaymentRequest {
        std::string AppStoreID;
        int Quantity = 1;
        std::string Identifier; // comes back with the answer
    };
    static inline Session<std::map<std::string, ProductState, std::less<>>> Products; // by app-store id
    static inline Session<std::vector<PaymentRequest>> Requests;
    static inline Session<std::string> Asked;

    static void Open()
    {
        auto script = [](const char* method, Bridge::Answer answer) {
            Bridge::Script(std::string(kStoreInterface), method, std::move(answer));
        };
        script("Host_Update", [](auto&) { return nullptr; });
        script("Host_GetProductInfo", [](auto& arguments) {
            Asked = arguments[0].template As<std::string>();
            return Products->contains(*Asked) ? 2 : 1;
        });
        script("Host_GetProductInfoPrice", [](auto&) { return (*Products)[*Asked].PriceText; });
        script("Host_GetProductInfoCurrencyCode", [](auto&) { return (*Products)[*Asked].CurrencyCode; });
        script("Host_RequestPurchase", [](auto& arguments) {
            Requests->push_back({arguments[0].template As<std::string>(), arguments[1].template As<int>(),
                                 arguments[2].template As<std::string>()});
            return nullptr;
        });
    }
};

inline void ProvideContent(const std::string& appStoreId, const std::string& identifier,
                           ProvideContentSource source = ProvideContentSource::Purchase,
                           const std::string& transaction = {}) // empty: one for each identifier
{
    const Value answer[] = {appStoreId,
                            1,
                            source,
                            identifier,
                            transaction.empty() ? "T" + identifier : transaction,
                            std::string("receipt"),
                            std::string("1.99"),
                            std::string("USD"),
                            int64_t(1),
                            std::string("signed")};
    QXEventDispatch::GenerateEvent("ProvideContent", std::span<const Value>(answer));
}

} // namespace Krell
