// The queue behind Analytics.
//
//     pushed -> (waits for late data) -> automatic queue -> an upload -> gone
//                                           ^                 | failed: to the end of the queue, in the end into a file
//                                           |                 | not allowed yet: manual list 0, until it is
//
// The game talks to it through the functions of analytics.h.
#pragma once
#include "game/core/configuration.h"
#include "game/core/http_request.h"
#include "game/platform/analytics/analytics.h"
#include <deque>

namespace Ostrel::Analytics {

// An event on its way, with the uploads that have failed it.
class AnalyticsEventDataHolder final : public JSONObjectPooled<AnalyticsEventDataHolder> {
public:
    static JsonPtr<AnalyticsEventDataHolder> Create(JsonPtr<JSONHashtable> data, int attempts);
    bool CheckIsValid() const { return bool(m_data); }
    int EventAttempts() const { return m_eventAttempts; }
    void IncreaseEventAttempts() { ++m_eventAttempts; }

    JsonPtr<> Clone() const override;
    void Release() override;
    bool Encode(std::string& builder) const override { return m_data && m_data->Encode(builder); } // the data alone
    void Reset() override;

private:
    JsonPtr<JSONHashtable> m_data;
    int m_eventAttempts = 0;
};

class AnalyticsSystem : public Object, public IAnalytics {
    TYPE(AnalyticsSystem)
public:
    using Events = std::vector<JsonPtr<AnalyticsEventDataHolder>>;

    bool IsSupported() const override { return true; }
    bool IsInitialised() const { return bool(m_settings); }
    void Initialise(std::unique_ptr<IAnalyticsSettings> settings) override;
    void ResetEventIndex() override;
    void PushAnalyticsEventToAutomaticQueue(AnalyticsEventPtr<> event) override;
    const IAnalyticsSettings* GetAnalyticsSettings() const override { return m_settings.get(); }
    int GetEventIndex() override { return IsInitialised() ? m_eventIndex++ : -1; }
    void ApplicationPause(bool paused) override;
    void Shutdown() override;

    // Past the queue, in an upload of its own.
    void InternalProcessAnalyticsEventImmediately(AnalyticsEventPtr<> event);
    // Sends a manual list. List 0 belongs to the system: who isn't part of it leaves `checkCategory` on.
    void InternalProcessManualQueue(int category, bool checkCategory = true);

    bool m_sendData = true; // false: what would leave goes into "telemetry_events.log"

private:
    bool CanPushAnalyticsEvent(const IAnalyticsEvent* event);
    bool CanAnalyticsEventsBeCollected();
    void ClearAnalyticsEventsCached();
    Routine EnqueueWhenReady(AnalyticsEventPtr<> event);
    void DropLateEvents();
    Routine Watch();

    void EnqueueAnalyticsEventToQueue(JsonPtr<AnalyticsEventDataHolder> event);
    Events DequeueAnalyticsEventsFromQueue(size_t count);
    void TryPumpEventQueue();
    void SendAnalyticsEvents(Events events, bool shouldWriteBackToDisk, bool isPostInProgress);
    HTTPRequestBehaviour::JSONResponseCallback AnalyticsServerCallback(Events events, bool shouldWriteFailedEvents,
                                                                       bool isPostInProgress);
    void RetryAnalyticsEvents(Events events, bool shouldWriteFailedEvents);

    void StoreAnalyticsEvents();
    void RestoreAnalyticsEvents();
    void RestoreManualQueues();
    void RestoreEventIndex();
    void ResendFailedEventsFromDisk();

    std::unique_ptr<IAnalyticsSettings> m_settings; // none: not initialised
    int m_eventIndex = 0;
    std::deque<JsonPtr<AnalyticsEventDataHolder>> m_queue;
    std::map<int, Events> m_manualLists;    // by category
    std::deque<RoutineHandle> m_lateEvents; // those that wait for their data, the oldest first
    bool m_postInProgress = false;          // one that the queue has started
    RoutineHandle m_watch;
};

// For authoring tools; the game doesn't read it.
class QXAnalyticsConfigurationAsset : public SystemConfigurationAsset {
    TYPE(QXAnalyticsConfigurationAsset)
public:
    void Validate() const override {}
    bool EnableEditorDataGeneration = true;
};

} // namespace Ostrel::Analytics
