#include "game/platform/analytics/tracking_event.h"
#include "engine/bridge/bridge.h"
#include "engine/files/files.h"
#include "game/core/debug.h"
#include "game/core/output.h"
#include "game/foundation/platform.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/native/native_classes.h"
#include "game/settings.h"

namespace QXPlugin {

using namespace Krell;

REFLECTED_NAMESPACE("QXPlugin")
DESCRIBE(AppsFlyerTrackerCallbacks, Component)
{
    PRIVATE_MEMBERS(OnConversionData, OnConversionDataFailed, OnAppOpenAttribution, OnAppOpenAttributionFailed,
                    OnReceiptValidated, OnReceiptValidationFailed, OnInviteLinkGenerated, OnInviteLinkFailed,
                    OnStoreLinkGenerated)
}

// A service that fails must not end the purchase that is told to it.
template<class... A> static void Call(std::string_view service, const char* method, const A&... arguments)
{
    try {
        Bridge::Class(service).Call(method, arguments...);
    } catch (const BridgeError& error) {
        QXOutput::LogError(std::string("Install attribution can't ") + method + ": " + error.what());
    }
}

static Session<std::vector<std::pair<std::string, TrackingEvent::Data>>> s_waiting;

static void SendWaiting()
{
    if (!*TrackingEvent::Initialised || !LungeLegalPlugin::AccessGranted()) return;
    for (auto& [name, data] : std::exchange(*s_waiting, {})) {
        NativeValue::List texts; // a key, its value, the next key
        for (auto& [key, value] : data) texts.insert(texts.end(), {key, value});
        Call(kAttribution, "sendEvent", name, texts);
    }
}

std::string TrackingEvent::AppKey() { return Settings::Text("attributionApp"); }
std::string TrackingEvent::DevKey() { return Settings::Text("attributionKey"); }

void TrackingEvent::Initialise(Ref<Component> callbacks)
{
    if (Platform::IsVuzuzeVadirivi()) return;
    bool debug = QXDebug::IsDevelopmentBuild;
    Call(kAttribution, "initSDK", DevKey(), AppKey(), callbacks ? callbacks->Owner().Name() : "");
    Call(kAttribution, "setIsDebug", debug);
    Call(kAttribution, "startSDK");
    Call(kAttribution, "anonymizeUser", LungeLegalPlugin::RestrictedAgeMode());
    Call(kAdRevenue, "setIsDebug", debug);
    Call(kAdRevenue, "start");
    Initialised = true;
    SendWaiting();
}

void TrackingEvent::Send(std::string_view eventName, const Data& eventData)
{
    if (Platform::IsVuzuzeVadirivi()) return;
    s_waiting->emplace_back(eventName, eventData);
    SendWaiting();
}

void TrackingEvent::LogAdRevenue(const std::string& network, double revenue, const std::string& currency)
{
    constexpr int mediationNetwork = 2;
    Call(kAdRevenue, "logAdRevenue", network, mediationNetwork, float(revenue), currency, nullptr);
}

void TrackingEvent::TrackEvent_Editor(const std::string& eventName, const Data& eventData)
{
    std::vector<std::string> lines = {"=========================", eventName};
    for (auto& [key, value] : eventData) lines.insert(lines.end(), {"", key + " : " + value});
    std::string reason;
    if (!Files::AppendLines(Files::Persistent() / "tracking_log.txt", lines, &reason)) QXOutput::LogError(reason);
}

void AppsFlyerTrackerCallbacks::Log(const char* handler, const std::string& message)
{
    Call(kAttribution, "log", handler, message);
}

} // namespace QXPlugin
