// The app store of development builds on the desktop: it sells everything for nothing, after a moment.
#ifdef BUILD_DEVELOPMENT
#include "engine/app/main_thread.h"
#include "engine/app/session.h"
#include "engine/app/time.h"
#include "engine/base/format.h"
#include "engine/base/text.h"
#include "engine/bridge/stand_in.h"
#include "game/platform/native/native_classes.h"
#include "game/store/vendor.h"

namespace Krell {

static constexpr const char* kReceiver = "Plugins"; // a scene object
enum State { Fetching = 1, Done = 2 };

namespace {
struct Counter {
    std::set<std::string> known;
    std::string asked; // the product that the next questions are about
    int sold = 0;
};
} // namespace
static Session<Counter> s_counter;

static int GetProductInfo(std::string appStoreId)
{
    s_counter->asked = appStoreId;
    if (s_counter->known.contains(appStoreId)) return Done;
    MainThread::Post([appStoreId] {
        if (s_counter->known.insert(appStoreId).second) Bridge::Post(kReceiver, "ProductStateChanged", appStoreId);
    });
    return Fetching;
}

static std::string Price(const std::string& appStoreId)
{
    auto vendor = Vendor::Instance();
    auto product = vendor ? vendor->GetProductFromAppStoreID(appStoreId) : nullptr;
    return Format("{0}", product ? product->GetFixedUSDCost() : 0.99f);
}

static void Sell(std::string appStoreId, int quantity, std::string identifier)
{
    auto transaction = "free-" + ToText(++s_counter->sold) + "-" + ToText(Time::DeviceUtc().Ticks());
    std::string answer = Join(std::vector<std::string>{appStoreId, ToText(quantity), "0", identifier, transaction,
                                                       "receipt", Price(appStoreId), "USD", "0", "signature"},
                              "\n");
    MainThread::After(1, [answer] { Bridge::Post(kReceiver, "ProvideContent", answer); });
}

static const NativeStandIn
    s_store(kStoreInterface,
            {{"Host_Update", [] {}},
             {"Host_GetProductInfo", &GetProductInfo},
             {"Host_GetProductInfoPrice", [] { return "$" + Price(s_counter->asked); }},
             {"Host_GetProductInfoCurrencyCode", [] { return std::string("USD"); }},
             {"Host_GetProductInfoName", [] { return s_counter->asked; }},
             {"Host_GetProductInfoDesc", [] { return std::string("Free of charge in this build"); }},
             {"Host_RequestPurchase", &Sell},
             {"Host_StoreReset", [] { s_counter->known.clear(); }},
             {"Host_DirectPaymentResult", [](std::string, bool) {}},
             {"Host_RestorePurchases", [] { Bridge::Post(kReceiver, "StoreRestoreComplete", "1\n0"); }}});

} // namespace Krell
#endif
