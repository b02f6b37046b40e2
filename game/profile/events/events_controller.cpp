#include "game/profile/events/events_controller.h"
#include "engine/app/random.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/language_string_identifier.h"
#include "game/platform/notification_manager.h"
#include "game/profile/events/event_limits.h"
#include "game/profile/events/event_texts.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state_manager.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/vaz/messages/event_messages.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_events.h"
#include "game/vaz/server_dispatch_messages.h"

namespace Krell {

using TextId = LanguageStringIdentifier;

DESCRIBE(EventsController, SingletonComponent)
{
    MEMBERS(m_eventRefreshTime, m_eventHurryUpWarningTime, m_eventNotificationThresholdInHours,
            m_miniProgressEventDisplayFinishedTimeInHours, m_miniProgressEventThresholdInHours,
            m_maxiProgressEventDisplayFinishedTimeInHours, m_timeAfterFirstEventUntilNotificationsAllowed,
            m_useDisplaySlotsFromServer, m_notificationControl, m_rankDisplayData, m_bannerSprites)
    READONLY(NumEvents, GetNumEvents)
    READONLY(NewEvents, GetNewEventCount)
    PRIVATE_MEMBERS(Event_StartRunning, Event_CutsceneFinished, Event_EventDefinitionsUpdated, Event_EventDataUpdated,
                    Event_OnInboxMessagesHasNewMessage, Event_OnInboxMessagesFetched, Event_OnPropertyStoreSave,
                    Event_OnPropertyStoreLoad, Event_VJNETLoginComplete)
}

void EventsController::OnCreate() { SceneSingleton::OnCreate(); }
void EventsController::OnStart()
{
    if (Instance() != this) return;
    for (auto* event : {"StartRunning", "EventDefinitionsUpdated", "EventDataUpdated", "OnInboxMessagesHasNewMessage",
                        "OnInboxMessagesFetched", "CutsceneFinished", "OnPropertyStoreSave", "OnPropertyStoreLoad",
                        "VJNETLoginComplete"})
        QXEventDispatch::RegisterInterest(event, this);
}
void EventsController::OnPause(bool paused)
{
    if (!paused) RefreshEvents();
}

// --- the events ------------------------------------------------------------------------------------------------------

EventsController::EventPtr EventsController::GetEvent(int index) const
{
    if (index < 0) return *m_eventRunEnded;
    return index < GetNumEvents() ? m_events[size_t(index)] : nullptr;
}
EventsController::EventPtr EventsController::FindEvent(int eventId) const
{
    auto event = std::ranges::find(m_events, eventId, [](auto& one) { return one->EventId(); });
    return event == m_events.end() ? nullptr : *event;
}
bool EventsController::HasActiveEvents(Classification kind) const
{
    return std::ranges::any_of(m_events,
                               [=](auto& one) { return one->EventClassification() == kind && !one->HasExpired(); });
}

void EventsController::StartEventRun(Event& event)
{
    if (auto stats = PlayerStats::Instance()) stats->ResetStatsPerRun();
    CancelEventRun();
    event.Enrol();
}
void EventsController::CancelEventRun()
{
    for (auto& event : m_events)
        if (event->Enrolled()) event->Withdraw();
}
EventsController::EventPtr EventsController::GetEnrolledEvent() const
{
    auto event = std::ranges::find_if(m_events, [](auto& one) { return one->Enrolled(); });
    return event == m_events.end() ? nullptr : *event;
}
std::string EventsController::GetEnrolledEventTitle() const
{
    auto event = GetEnrolledEvent();
    return event ? event->Title() : "";
}
bool EventsController::HasEnteredEvent(int eventId)
{
    auto profile = PlayerState::Instance();
    return profile && std::ranges::count((*profile)->EnteredEvents, eventId);
}
DateTime EventsController::FirstEventPlayTime()
{
    auto profile = PlayerState::Instance();
    return profile ? (*profile)->FirstEventPlayTime : DateTime::Min();
}

void EventsController::Event_StartRunning() { m_eventRunEnded = nullptr; }
void EventsController::Event_CutsceneFinished()
{
    if (HasEnrolledEvent()) OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::ingame_event);
}
void EventsController::ShowPopUp(EventPopUpType type)
{
    m_nextPopUp = type;
    OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::event_pop_up);
}

// --- pictures and names ----------------------------------------------------------------------------------------------

const EventsController::RankDisplayData* EventsController::GetRankDisplayData(int rank) const
{
    int last = int(m_rankDisplayData.size()) - 1;
    return rank < 0 || last < 0 ? nullptr : &m_rankDisplayData[size_t(std::min(rank, last))];
}
std::string EventsController::GetEventRankString(int rank)
{
    auto controller = Instance();
    auto* data = controller ? controller->GetRankDisplayData(rank) : nullptr;
    return data ? Format("{0} {1}", TextOf(data->m_stringId), data->m_level) : ToText(rank);
}

void EventsController::LoadEventBannerImage(Event& event) const
{
    auto banner = std::ranges::find_if(m_bannerSprites, [&](auto& picture) {
        if (!picture) return false;
        std::string_view path = picture->Name();
        return path.substr(path.rfind('/') + 1) == event.BannerImageName();
    });
    if (banner != m_bannerSprites.end()) event.SetBannerImage(*banner);
    if (!event.HasLeague()) return;
    if (auto* data = GetRankDisplayData(event.League())) event.SetRankImage(data->m_sprite);
}

// --- each frame: asking the server -----------------------------------------------------------------------------------

static constexpr TimeSpan kBetweenRefreshes(0, 0, 256);

static bool IsOlderThanRefreshes(DateTime last)
{
    auto age = QXTime::GetCurrentTime().CurrentTime - last;
    return age > kBetweenRefreshes || age < TimeSpan(); // the clock may have been put back
}

void EventsController::RefreshEvents()
{
    if (m_lastRefresh == DateTime::Min() || IsOlderThanRefreshes(m_lastRefresh)) m_refreshEvents = true;
}
void EventsController::FirstTimeRefresh()
{
    if (m_firstRefreshComplete || !ServerDispatch::IsServerOnline()) return;
    m_refreshEvents = m_firstRefreshComplete = true;
}
void EventsController::DelayedRefreshEventData(int eventId, float delay, bool forceKeepAlive)
{
    auto waiting = std::ranges::find(m_delayedRefreshEvents, eventId, &RefreshEventData::m_eventId);
    if (waiting == m_delayedRefreshEvents.end())
        m_delayedRefreshEvents.push_back({delay, eventId, forceKeepAlive});
    else // one answer serves both
        *waiting = {std::min(delay, waiting->m_timeLeft), eventId, forceKeepAlive || waiting->m_forceKeepAlive};
}

void EventsController::OnFrame()
{
    for (size_t i = 0; i < m_events.size(); ++i) {
        auto event = m_events[i]; // a stage that is reached may end a run, and that may change the list
        event->Update();
    }
    if (RemoveDroppedEvents()) {
        m_refreshNotifications = true;
        RemoveDeadEnteredEvents();
        RefreshEventBanners();
    }
    FirstTimeRefresh();
    if (ServerDispatch::IsServerOnline()) {
        if (m_refreshEvents)
            AskForData();
        else if (m_lastRefresh != DateTime::Min() && IsOlderThanRefreshes(m_lastRefresh))
            m_refreshEvents = true;
        AskForDelayedData();
    }
    if (std::exchange(m_refreshNotifications, false)) RebuildNotifications();
}

void EventsController::AskForData()
{
    auto profile = PlayerState::Instance();
    std::vector<int> ids;
    if (profile) ids = (*profile)->EnteredEvents;
    for (auto& event : m_events)
        if (event->HasCommonTarget() && event->HasStarted() && !event->HasFinished() &&
            !std::ranges::count(ids, event->EventId()))
            ids.push_back(event->EventId());
    m_refreshEvents = false;
    m_lastRefresh = QXTime::GetCurrentTime().CurrentTime;
    if (auto server = ServerDispatchEvents::Instance()) server->EventsDataFetch(ids);
}

void EventsController::AskForDelayedData()
{
    std::vector<RefreshEventData> due;
    for (auto& one : m_delayedRefreshEvents) one.m_timeLeft -= Time::Delta();
    std::erase_if(m_delayedRefreshEvents, [&](auto& one) {
        if (one.m_timeLeft <= 0) due.push_back(one);
        return one.m_timeLeft <= 0;
    });
    auto server = ServerDispatchEvents::Instance();
    for (auto& one : due) {
        if (one.m_forceKeepAlive) ServerDispatch::ForceKeepAlive();
        if (server) server->EventDataFetch(one.m_eventId);
    }
}

void EventsController::RebuildNotifications()
{
    for (auto type : {NotificationType::EventIsEnding, NotificationType::CollectPrize})
        NotificationManager::CancelNotifications(type);
    for (auto& event : m_events) event->SetupNotifications();
}

// --- what the server says --------------------------------------------------------------------------------------------

void EventsController::Event_EventDefinitionsUpdated()
{
    m_refreshNotifications = true; // some events may be gone, others end at another time
    auto server = ServerDispatchEvents::Instance();
    auto definitions = server ? server->EventDefinitions() : std::vector<EventDefinition>();
    Events added;
    for (auto& definition : EventLimits::First(definitions, EventLimits::Events)) {
        if (!definition.IsValid()) continue;
        auto event = FindEvent(definition.EventId());
        if (event)
            event->UpdateDefinition(definition);
        else {
            event = m_events.emplace_back(std::make_shared<Event>(definition));
            added.push_back(event);
        }
        LoadEventBannerImage(*event);
    }
    for (auto& event : m_events)
        if (!std::ranges::count(definitions, event->EventId(), &EventDefinition::EventId)) event->Drop();
    RemoveDroppedEvents();
    RemoveDeadEnteredEvents();
    SortEvents();
    auto isNew = [&](auto& event) { return std::ranges::count(added, event) > 0; };
    m_newEvents = int(std::ranges::count_if(GetVisibleEvents(), isNew)); // tomorrow's is no news yet
    RefreshEventBanners();
}

// One whose run is under way stays until that is counted.
bool EventsController::RemoveDroppedEvents()
{
    return std::erase_if(m_events, [](auto& event) { return event->IsDropped() && !event->Enrolled(); }) > 0;
}

void EventsController::RemoveDeadEnteredEvents() const
{
    auto profile = PlayerState::Instance();
    if (!profile) return;
    std::vector<int> dead;
    std::ranges::copy_if((*profile)->EnteredEvents, std::back_inserter(dead), [&](int id) { return !HasEvent(id); });
    if (dead.empty()) return;
    WithPlayerStateWriter("Removing Dead Entered Events", [&](PlayerStateWriter& writer) {
        for (int id : dead) writer.PlayerState().RemoveEnteredEvent(id);
    });
}

void EventsController::Event_EventDataUpdated(const VJVazTypes::EventDataResponse* response)
{
    m_refreshNotifications = true;
    if (!response) return;
    for (auto& data : EventLimits::First(response->EventDatas, EventLimits::Events)) Take(data);
}

void EventsController::Take(const VJVazTypes::EventData& data)
{
    auto event = FindEvent(data.EventId);
    if (!event) return;
    bool isClosed = data.EventState == VJVazTypes::EventDef::Closed;
    // Until it has heard of the last run, the server's numbers are those from before it.
    auto profiles = PlayerStateManager::Instance();
    bool isBehind = profiles && profiles->IsScorePending(data.EventId);
    if (!isBehind) event->SetProgress(data.EventProgress);
    if (event->HasCommonTarget()) {
        if (!isBehind) event->SetGlobalProgress(data.EventGlobalProgress, data.EventGlobalProgressVelocity);
        event->SetSegments(data.Segments.value_or(std::vector<VJVazTypes::EventSegmentEntry>()));
    } else
        event->SetLeaderboard(data.Entries.value_or(Event::Leaderboard()), data.RankUpThreshold, isClosed);
    if (!event->IsOpen()) return;
    if (isClosed)
        event->CloseEvent();
    else if (event->HasFinished() && !event->IsDaily())
        DelayedRefreshEventData(event->EventId(), 64 + Random::Float(0, 64), true); // until the results stand
}

void EventsController::ReadInbox()
{
    constexpr int kPromotion = 2, kReward = 3, kOtherReward = 4;
    auto& messages = *ServerDispatchMessages::Messages;
    if (!messages) return;
    for (auto& message : EventLimits::First(*messages, EventLimits::Messages)) {
        auto event = FindEvent(message.EventId);
        if (!event || std::ranges::count(m_processedMessages, message.MessageID)) continue;
        if (message.MessageType == kPromotion) event->SetPromotionConfirmed();
        if (message.MessageType != kReward && message.MessageType != kOtherReward) continue;
        event->SetLatestReward(message.GiftProductId);
        m_processedMessages.push_back(message.MessageID);
    }
    if (m_processedMessages.size() > size_t(EventLimits::Messages)) // the oldest are long gone from the inbox
        m_processedMessages.erase(m_processedMessages.begin(), m_processedMessages.end() - EventLimits::Messages);
}

// --- the saved state -------------------------------------------------------------------------------------------------

void EventsController::Event_OnPropertyStoreSave(QXPropertyList* list)
{
    int count = 0;
    for (auto& event : m_events)
        if (!event->IsDropped() &&
            (!event->HasExpired() || !QXTime::IsTimeKnown() || HasEnteredEvent(event->EventId())))
            event->OnPropertyStoreSave(*list, "Event_" + ToText(count++));
    list->AddProperty("Events_Count", count);
    list->AddProperty("Processed_Messages_Count", int(m_processedMessages.size()));
    for (size_t i = 0; i < m_processedMessages.size(); ++i)
        list->AddProperty("Event_Message_" + ToText(i), m_processedMessages[i]);
}

void EventsController::ForgetPlayer()
{
    for (auto& event : m_events) {
        event = std::make_shared<Event>(event->Def());
        LoadEventBannerImage(*event);
    }
}

void EventsController::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    m_refreshNotifications = true;
    if (list->PropertyValid("Events_Count")) {
        int count = std::clamp(list->AsInt("Events_Count"), 0, EventLimits::Events);
        for (int i = 0; i < count; ++i) {
            auto event = Event::OnPropertyStoreLoad(*list, "Event_" + ToText(i));
            if (!event->Def().IsValid() || HasEvent(event->EventId())) continue;
            LoadEventBannerImage(*event);
            m_events.push_back(std::move(event));
        }
    } else
        ForgetPlayer(); // another one begins
    m_processedMessages.clear();
    int messages = std::clamp(list->AsInt("Processed_Messages_Count"), 0, EventLimits::Messages);
    for (int i = 0; i < messages; ++i)
        if (list->PropertyValid("Event_Message_" + ToText(i)))
            m_processedMessages.push_back(list->AsLong("Event_Message_" + ToText(i)));
    m_refreshEvents = true;
    SortEvents();
    RefreshEventBanners();
}

} // namespace Krell
