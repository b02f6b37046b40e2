// EventsController: all timed events that this device knows. It takes definitions and data from the server layer, asks
// for more in its own rhythm, saves the events, and tells the pages which of them to show.
#pragma once
#include "engine/base/signal.h"
#include "game/core/scene_singleton.h"
#include "game/profile/events/event.h"
#include "game/profile/events/event_notification_control.h"

namespace VJVazTypes {
struct EventData;
struct EventDataResponse;
}

namespace Krell {

// What the overlay "event_pop_up" says next.
enum class EventPopUpType { HurryUp, TimesUp };
ENUM(EventPopUpType, HurryUp, TimesUp)

class EventsController : public SceneSingleton<EventsController> {
    TYPE(EventsController)
public:
    using Classification = EventDefinition::Classification;
    using EventPtr = std::shared_ptr<Event>;
    using Events = std::vector<EventPtr>;
    using NotificationControl = EventNotificationControl;
    static constexpr int MaxLeagues = 7, MaxDivsPerLeague = 3, MaxRankIcons = MaxLeagues * MaxDivsPerLeague;

    struct RankDisplayData {
        Asset<Picture> m_sprite;
        LanguageStringIdentifier m_stringId{}; // the league's name
        int m_level = 1;                       // the division
    };

    // --- the events
    int GetNumEvents() const { return int(m_events.size()); }
    EventPtr GetEvent(int index) const; // a negative one: the event whose run ended last
    EventPtr FindEvent(int eventId) const;
    bool HasEvent(int eventId) const { return FindEvent(eventId) != nullptr; }
    bool HasActiveEvents(Classification kind) const;
    int GetNewEventCount() const { return m_newEvents; } // the player hasn't seen them yet
    void ClearNumNewEvents() { m_newEvents = 0; }

    // --- which ones to show
    Events GetVisibleEvents() const; // in order of display; hidden ones may be among them
    EventPtr GetEventForLandingScreenEventButton() const;
    EventPtr GetEventWithInterstitial() const;
    Events GetEventListWithInterstitial() const;
    EventPtr GetEventWithInterstitialById(std::string_view contentId) const;
    // Hours; 0: no limit. Finished ones are shown for `showAfterExpiry` hours.
    EventPtr FindVisibleEventByType(Classification kind, float minDuration, float maxDuration,
                                    float showAfterExpiry) const;
    void SortEvents();

    // --- taking part
    void StartEventRun(Event& event);  // the next run belongs to it, and to no other
    void CancelEventRun();             // there will be none
    EventPtr GetEnrolledEvent() const; // whose run is asked for or in progress
    bool HasEnrolledEvent() const { return GetEnrolledEvent() != nullptr; }
    std::string GetEnrolledEventTitle() const;
    static bool HasEnteredEvent(int eventId); // once, in a run that counted
    static bool HasEverEnteredEvent() { return FirstEventPlayTime() != DateTime::Min(); }
    static DateTime FirstEventPlayTime(); // by the device's clock
    // The event whose run ended last; none from the next run's start on.
    static inline Session<EventPtr> m_eventRunEnded;
    static inline Session<EventPtr> m_lastActiveEvent; // of the last run that belonged to one; stays

    void ForgetPlayer(); // another one plays from now on: the events stay, scores and tables go

    // --- asking the server
    void RefreshEvents(); // soon, unless it has just been done
    void FirstTimeRefresh();
    void DelayedRefreshEventData(int eventId, float delay, bool forceKeepAlive); // seconds
    float EventRefreshTime() const { return m_eventRefreshTime; }                // how often pages ask to refresh
    float EventHurryUpWarningTime() const { return m_eventHurryUpWarningTime; }
    float EventNotificationThresholdInHours() const { return m_eventNotificationThresholdInHours; }
    float MiniProgressEventThresholdTimeInHours() const { return m_miniProgressEventThresholdInHours; }

    // --- pictures and names
    const RankDisplayData* GetRankDisplayData(int rank) const; // from 0; the last one for all above
    static std::string GetEventRankString(int rank);           // "Gold 2"
    void LoadEventBannerImage(Event& event) const;

    // --- notifications
    const NotificationControl* GetNotificationControl(Classification kind, bool isMiniProgress) const;
    bool AllowNotification(DateTime firingTime) const; // UTC; not before the player knows events
    void RefreshNotifications() { m_refreshNotifications = true; }
    static inline Session<bool> m_askToEnableEventFinishNotification; // the events page asks, and clears it

    // --- the pages
    void RefreshEventBanners() const { OnBannersChanged.Fire(); }
    Signal<> OnBannersChanged;                    // other events are visible
    static inline Session<EventPtr> m_shownEvent; // on the page "Events_Info"
    static inline Session<EventPopUpType> m_nextPopUp;
    static void ShowPopUp(EventPopUpType type);

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnPause(bool paused) override;

private:
    struct RefreshEventData {
        float m_timeLeft = 0;
        int m_eventId = 0;
        bool m_forceKeepAlive = false;
    };
    void AskForData();
    void AskForDelayedData();
    void RebuildNotifications();
    bool RemoveDroppedEvents();
    void RemoveDeadEnteredEvents() const;
    void ReadInbox();
    void Take(const VJVazTypes::EventData& data);
    Events BySlots() const;
    Events ByKinds() const;
    void Event_StartRunning();
    void Event_CutsceneFinished();
    void Event_EventDefinitionsUpdated();
    void Event_EventDataUpdated(const VJVazTypes::EventDataResponse* response);
    void Event_OnInboxMessagesHasNewMessage() { ReadInbox(); }
    void Event_OnInboxMessagesFetched() { ReadInbox(); }
    void Event_VJNETLoginComplete(bool success) { m_refreshEvents |= success; } // what was asked before may be lost
    void Event_OnPropertyStoreSave(QXPropertyList* list);
    void Event_OnPropertyStoreLoad(QXPropertyList* list);

    float m_eventRefreshTime = 128, m_eventHurryUpWarningTime = 128; // seconds
    float m_eventNotificationThresholdInHours = 24;
    float m_miniProgressEventDisplayFinishedTimeInHours = 0.1666667f, m_miniProgressEventThresholdInHours = 4;
    float m_maxiProgressEventDisplayFinishedTimeInHours = 4, m_timeAfterFirstEventUntilNotificationsAllowed = 4;
    bool m_useDisplaySlotsFromServer = false;
    std::vector<NotificationControl> m_notificationControl = NotificationControl::Defaults();
    std::vector<RankDisplayData> m_rankDisplayData; // from the lowest league up
    std::vector<Asset<Picture>> m_bannerSprites;    // the server names them

    Events m_events;
    std::vector<RefreshEventData> m_delayedRefreshEvents;
    std::vector<int64_t> m_processedMessages; // their prizes are known
    int m_newEvents = 0;
    bool m_refreshEvents = false, m_firstRefreshComplete = false, m_refreshNotifications = false;
    DateTime m_lastRefresh;
};
RECORD(EventsController::RankDisplayData, m_sprite, m_stringId, m_level)

} // namespace Krell
