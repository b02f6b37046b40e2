// AnalyticsSettings: how this game's events travel: one by one, as soon as the player has agreed.
#pragma once
#include "game/platform/analytics/analytics.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/settings.h"

namespace Krell {

// Answers the queue's questions from the game's settings and the legal plugin afresh at each call,
// so consent given during play takes effect without a restart.
class AnalyticsSettings final : public Analytics::IAnalyticsSettings {
public:
    // Looks at the host alone, because ServerBaseURL adds a path and so isn't empty even without a
    // host.
    static bool IsReceiverSet() { return !Settings::Text("analyticsHost").empty(); }

    std::string GameID() const override { return Settings::Text("analyticsGame"); }
    std::string Environment() const override { return "prod"; }
    std::string ServerBaseURL() const override { return Settings::Text("analyticsHost") + "/receiver"; }
    // Each queued event fills a batch by itself, so none waits for company.
    int MaxQueueLength() const override { return 1; }
    int MaxSendAttempts() const override { return 3; }
    bool IsAnalyticsEventsSendingAllowed() const override { return LungeLegalPlugin::AccessGranted(); }
    bool IsAnalyticsEventsCollectionAllowed() const override { return true; }
    bool PersistentEventIndex() const override { return true; }
    bool IsAnalyticsEventToManualQueueCollectionEnabled(int /*category*/) const { return false; }
};

} // namespace Krell
