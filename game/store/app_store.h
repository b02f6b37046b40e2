// Store: the bridge to the phone's app store. The native side fetches what it is asked for and keeps it; the answers to
// requests come as events, the StoreEvents. The Vendor uses it, nobody else.
#pragma once
#include "game/namespaces.h"
#include "game/util/names.h"

namespace Ostrel {

namespace StoreEvents {
using Krell::EventNames::PaymentFailed, Krell::EventNames::ProductStateChanged, Krell::EventNames::ProvideContent,
    Krell::EventNames::PurchasesUpdated, Krell::EventNames::PurchaseStarted,
    Krell::EventNames::RestorePurchasesComplete, Krell::EventNames::RestorePurchasesFailed;
}

class Store {
public:
    using Text = const std::string&;
    enum class ProductStateCode { None, Fetching, Done, Error, ErrorNA, Refreshing };
    static constexpr const char* UnknownResponseString = "??"; // of every text until the product's state is Done

    // Without the native class there is no store: nothing can be bought, and the game goes on.
    static void Initalise();
    static void Start() {}
    static void Update(); // once a frame

    static ProductStateCode GetProductState(Text appStoreId); // and it is fetched, unless it is known
    static std::string GetProductCost(Text appStoreId);       // as people read it: "1,99 €"
    static std::string GetProductCurrencyCode(Text appStoreId);
    static std::string GetProductName(Text appStoreId);
    static std::string GetProductDesc(Text appStoreId);
    static void ResetProductInfo();

    static void RequestPayment(Text appStoreId, int quantity, Text callbackData); // which comes back with the answer
    static void DirectPurchaseRequestedResult(Text appStoreId, bool approved);
    static void RestorePurchases();

    static void SetReceiptVerification(bool) {} // the server looks at receipts
    static void RetryUnverifiedReceipts() {}
    static void SetUserProperty(Text, Text) {}
};

} // namespace Ostrel
