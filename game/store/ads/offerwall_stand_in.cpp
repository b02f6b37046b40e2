// The offerwall of development builds on the desktop: every look at it brings five garnet rings.
#ifdef BUILD_DEVELOPMENT
#include "engine/app/main_thread.h"
#include "engine/app/session.h"
#include "engine/bridge/stand_in.h"
#include "game/namespaces.h"
#include "game/platform/native/native_classes.h"
#include <set>

namespace Krell {

static constexpr const char* kListener = "Tapjoy"; // a scene object
static constexpr int kReward = 5;

namespace {
// Kept in a Session, this is the state the functions below share: a placement stands in ready from
// its request until it is shown.
struct Service {
    bool isConnected = false;
    int balance = 0;
    std::set<std::string> ready; // placements
};
} // namespace
static Session<Service> s_service;

static void Tell(const char* answer, std::string text = {}) { Bridge::Post(kListener, answer, std::move(text)); }
// The name and the amount share one text, split by a bar: with a balance of 10 it reads "Garnet
// rings|10".
static std::string Balance() { return "Garnet rings|" + std::to_string(s_service->balance); }

static void Connect(std::string)
{
    MainThread::After(1, [] {
        // Set before the answer goes out, so whoever asks IsConnected on hearing it gets true.
        s_service->isConnected = true;
        Tell("OnConnectSuccess");
    });
}
static void RequestContent(std::string placement)
{
    // Insert reports whether the placement is new, so a repeated request for one that is still
    // ready brings no second OnContentReady.
    if (s_service->ready.insert(placement).second) Tell("OnContentReady", placement);
}
static void ShowContent(std::string placement)
{
    // The reward is booked before the dismissal is told, so a balance asked for in response
    // already holds it. Erasing the placement lets the next request announce it again.
    s_service->balance += kReward;
    s_service->ready.erase(placement);
    Tell("OnContentDismiss", placement);
}
static void SpendCurrency(int amount)
{
    // A refusal leaves the balance as it was. Spending exactly what is there passes: 5 of 5
    // answers with "Garnet rings|0".
    if (amount > s_service->balance) return Tell("OnSpendCurrencyResponseFailure", "There is less than that");
    s_service->balance -= amount;
    Tell("OnSpendCurrencyResponse", Balance());
}
static bool IsReady(std::string placement) { return s_service->ready.contains(placement); }

static const NativeStandIn s_tapjoy(kOfferwall,
                                    {{"SetDebugEnabled", [](bool) {}},
                                     {"IsConnected", [] { return s_service->isConnected; }},
                                     {"Connect", &Connect},
                                     {"GetCurrencyBalance", [] { Tell("OnGetCurrencyBalanceResponse", Balance()); }},
                                     {"SpendCurrency", &SpendCurrency},
                                     {"CreatePlacement", [](std::string) {}},
                                     {"RequestContent", &RequestContent},
                                     {"IsContentAvailable", &IsReady},
                                     {"IsContentReady", &IsReady},
                                     {"ShowContent", &ShowContent},
                                     {"SetSubjectToGDPR", [](bool) {}},
                                     {"SetBelowConsentAge", [](bool) {}},
                                     {"SetUserConsent", [](std::string) {}}});

} // namespace Krell
#endif
