/*
 * Passes the game's store calls on to a native class by method name. Initalise has to come first,
 * as it looks that class up; if this fails, requests are dropped and questions get a fixed answer.
 * Product texts go through Ask, which checks the product's state before it reads anything.
 */
#include "game/store/app_store.h"
#include "engine/app/session.h"
#include "engine/bridge/bridge.h"
#include "game/core/output.h"
#include "game/platform/native/native_classes.h"

namespace Ostrel {

static Session<NativeClass> s_storeInterface; // of no class while there is no store

void Store::Initalise()
{
    try {
        s_storeInterface = Bridge::Class(Krell::kStoreInterface);
    } catch (const BridgeError& error) {
        QXOutput::LogError(std::string("QXStore - failed to initialise - billing disabled - ") + error.what());
    }
}

template<class... A> static void Call(const char* method, const A&... arguments)
{
    if (*s_storeInterface) s_storeInterface->Call(method, arguments...);
}
void Store::Update() { Call("Host_Update"); }
void Store::ResetProductInfo() { Call("Host_StoreReset"); }
void Store::RequestPayment(Text appStoreId, int quantity, Text callbackData)
{
    Call("Host_RequestPurchase", appStoreId, quantity, callbackData);
}
void Store::DirectPurchaseRequestedResult(Text appStoreId, bool approved)
{
    Call("Host_DirectPaymentResult", appStoreId, approved);
}
void Store::RestorePurchases() { Call("Host_RestorePurchases"); }

Store::ProductStateCode Store::GetProductState(Text appStoreId)
{
    // None is the answer without a store, which also keeps Ask from reaching the empty class.
    if (!*s_storeInterface) return ProductStateCode::None;
    // The native side's numbers must follow the order of the enum: 2 is Done.
    return ProductStateCode(s_storeInterface->Call<int>("Host_GetProductInfo", appStoreId));
}

// The native side tells of the product whose state was asked last.
static std::string Ask(const std::string& appStoreId, const char* method)
{
    if (Store::GetProductState(appStoreId) != Store::ProductStateCode::Done) return Store::UnknownResponseString;
    return s_storeInterface->Call<std::string>(method);
}
std::string Store::GetProductCost(Text appStoreId) { return Ask(appStoreId, "Host_GetProductInfoPrice"); }
std::string Store::GetProductCurrencyCode(Text appStoreId)
{
    return Ask(appStoreId, "Host_GetProductInfoCurrencyCode");
}
std::string Store::GetProductName(Text appStoreId) { return Ask(appStoreId, "Host_GetProductInfoName"); }
std::string Store::GetProductDesc(Text appStoreId) { return Ask(appStoreId, "Host_GetProductInfoDesc"); }

} // namespace Ostrel
