// TrackingEvent: named events for install attribution, the service that tells which advert a player came from. The
// kids' edition sends none; the store edition's wait until legal access has been granted.
#pragma once
#include "engine/app/session.h"
#include "game/namespaces.h"

namespace QXPlugin {

struct TrackingEvent {
    using Data = std::vector<std::pair<std::string, std::string>>; // in the order in which it is sent
    static inline engine::Session<bool> Initialised;
    static std::string AppKey(); // of the game, and of its maker's account
    static std::string DevKey();

    // Once, when legal access has been granted. The component gets the service's answers.
    static void Initialise(engine::Ref<engine::Component> callbacks);
    static void Send(std::string_view eventName, const Data& eventData);
    static void LogAdRevenue(const std::string& network, double revenue, const std::string& currency);
    static void TrackEvent_Editor(const std::string& eventName, const Data& eventData); // into "tracking_log.txt"
};

struct TelemetryEvent { // nobody sends one yet
    struct ParameterPair {
        std::string Key, Value;
    };
    explicit TelemetryEvent(std::string eventType) : EventType(std::move(eventType)) {}
    void AddParameter(const std::string& key, const std::optional<std::string>& value)
    {
        if (value) Parameters.push_back({key, *value});
    }
    std::string EventType;
    std::vector<ParameterPair> Parameters;
};

// Receives what the service answers, and passes it to the service's own log.
class AppsFlyerTrackerCallbacks : public engine::Component {
    TYPE(AppsFlyerTrackerCallbacks)
private:
    void OnConversionData(const std::string& message) { Log("OnConversionData", message); }
    void OnConversionDataFailed(const std::string& message) { Log("OnConversionDataFailed", message); }
    void OnAppOpenAttribution(const std::string& message) { Log("OnAppOpenAttribution", message); }
    void OnAppOpenAttributionFailed(const std::string& message) { Log("OnAppOpenAttributionFailed", message); }
    void OnReceiptValidated(const std::string& message) { Log("OnReceiptValidated", message); }
    void OnReceiptValidationFailed(const std::string& message) { Log("OnReceiptValidationFailed", message); }
    void OnInviteLinkGenerated(const std::string& message) { Log("OnInviteLinkGenerated", message); }
    void OnInviteLinkFailed(const std::string& message) { Log("OnInviteLinkFailed", message); }
    void OnStoreLinkGenerated(const std::string& message) { Log("OnStoreLinkGenerated", message); }
    static void Log(const char* handler, const std::string& message);
};

} // namespace QXPlugin

namespace Krell {
using QXPlugin::TrackingEvent;
}
