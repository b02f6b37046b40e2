/*
 * Compares the hash of the events' list that logins and keep-alives bring with the stored one,
 * fetches the list when they differ, and keeps the events that still concern the player. Entering
 * an event and fetching data are separate requests; what they bring meets in TakeData, which drops
 * outdated news and tells the listeners. A request takes its question number when it is made, so
 * an answer is judged by when it was asked for. Rank, hash and reached goals go to the property
 * store.
 */
#include "game/vaz/server_dispatch_events.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/game_clock.h"
#include "game/profile/events/event_limits.h"
#include "game/profile/events/events_controller.h"
#include "game/vaz/request/requests.h"
#include "game/vaz/server_dispatch.h"

namespace Krell {

DESCRIBE(ServerDispatchEvents, SingletonComponent)
{
    PRIVATE_MEMBERS(Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad)
}

void ServerDispatchEvents::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() != this) return;
    QXEventDispatch::RegisterInterest("OnPropertyStoreSave", this);
    QXEventDispatch::RegisterInterest("OnPropertyStoreLoad", this);
}

// --- the list of events ----------------------------------------------------------------------------------------------

void ServerDispatchEvents::OnLogin(const std::string& eventsHash, int playerRank)
{
    TakeRank(playerRank);
    RefreshEvents(eventsHash);
}
void ServerDispatchEvents::OnKeepAlive(const std::string& eventsHash, int playerRank)
{
    RefreshEvents(eventsHash);
    TakeRank(playerRank);
}
void ServerDispatchEvents::TakeRank(int rank)
{
    // The exchange stores the new rank and returns the old one, so the event is raised at a change
    // alone, when PlayerRank() already gives the new value.
    if (std::exchange(m_playerRank, rank) != rank) QXEventDispatch::GenerateEvent("EventPlayerRankChanged");
}

void ServerDispatchEvents::RefreshEvents(const std::string& eventsHash)
{
    // TakeEvents stores the new hash once the list has arrived. After a failed fetch the old one
    // stands, so the next sign of life with the new hash asks again.
    if (eventsHash == m_eventsHash) return QXEventDispatch::GenerateEvent("EventDataUpToDate");
    StartRoutine(VJVazGetEvents::send([this, question = m_lists.Ask()](int, auto* response) {
        if (response && m_lists.IsNews(question)) TakeEvents(*response);
    }));
}

void ServerDispatchEvents::TakeEvents(const VJVazTypes::EventsFetchResponse& response)
{
    std::vector<EventDefinition> kept;
    std::vector<int32_t> over;
    for (auto& event : *response.Events) {
        if (kept.size() == size_t(EventLimits::Events)) break;
        auto definition = EventDefinition::CreateFromServerData(event);
        if (IsKept(definition))
            kept.push_back(std::move(definition));
        else if (EventsController::HasEnteredEvent(definition.EventId()))
            over.push_back(definition.EventId());
    }
    // Without need no change: a new device takes the player's profile only while it has none of its own.
    if (!over.empty())
        WithPlayerStateWriter("Removing Expired Entered Events", [&](PlayerStateWriter& writer) {
            for (int32_t id : over) writer.PlayerState().RemoveEnteredEvent(id);
        });
    m_eventsHash = *response.EventsHash;
    m_eventDefinitions = std::move(kept);
    QXEventDispatch::GenerateEvent("EventDefinitionsUpdated");
}

// An open event passes when it starts in less than 24 hours: 23 hours ahead is enough, 25 isn't. A
// closed one passes while the controller has it. For an entered event that hasn't expired yet the
// difference to the expiry is negative, so the last rule keeps it too.
bool ServerDispatchEvents::IsKept(const EventDefinition& definition)
{
    auto controller = EventsController::Instance();
    if (definition.IsOpen() && definition.TimeUntilStart() < TimeSpan(24, 0, 0)) return true;
    if (definition.IsClosed() && controller && controller->HasEvent(definition.EventId())) return true;
    return EventsController::HasEnteredEvent(definition.EventId()) &&
           (QXTime::GetCurrentTime().CurrentTime - definition.Expiry()).Days() <= 1; // its results may still come
}

// --- one event -------------------------------------------------------------------------------------------------------

void ServerDispatchEvents::EnterEvent(int eventId)
{
    using VJVazTypes::EventEnterResponse;
    // Two numbers are taken: m_entries decides who may tell the outcome, the question whether the
    // data is news. Entering event 5 and then 7 makes entries 1 and 2; a later answer for 5 raises
    // no "EnterEventResponse", yet its data still goes to TakeData.
    auto take = [this, number = ++m_entries, question = m_data.Ask()](int, const EventEnterResponse* response) {
        int outcome = response ? response->EnterStatus : EventEnterResponse::OtherError;
        if (number == m_entries) QXEventDispatch::GenerateEvent("EnterEventResponse", outcome);
        if (outcome == EventEnterResponse::Entered && response->EventData) TakeData({*response->EventData}, question);
    };
    StartRoutine(VJVazEventEnter::send({eventId}, std::move(take)));
}

void ServerDispatchEvents::FetchData(const std::vector<int>& eventIds)
{
    auto take = [this, question = m_data.Ask()](int, const VJVazTypes::EventDataResponse* response) {
        if (response) TakeData(*response->EventDatas, question);
    };
    StartRoutine(VJVazEventData::send({eventIds}, std::move(take)));
}
void ServerDispatchEvents::TakeData(std::vector<VJVazTypes::EventData> data, unsigned question)
{
    // One answer can cover several events, so news is judged by event id: outdating event 5 isn't
    // held against event 7 in the same answer.
    std::erase_if(data, [&](auto& one) { return !m_data.IsNews(question, one.EventId); });
    // Listeners get a pointer to this local, which is gone when the method returns: they have to
    // copy what they keep.
    const VJVazTypes::EventDataResponse news{0, std::move(data)};
    QXEventDispatch::GenerateEvent("EventDataUpdated", &news);
}
void ServerDispatchEvents::OnScoresPosted(const std::vector<int>& eventIds)
{
    // Outdating goes first: after the fetch it would hit the new question as well.
    for (int id : eventIds) m_data.Outdate(id);
    EventsDataFetch(eventIds);
}
void ServerDispatchEvents::EventDataFetch(int eventId) { FetchData({eventId}); }
void ServerDispatchEvents::EventsDataFetch(const std::vector<int>& eventIds)
{
    if (eventIds.empty()) return;
    FetchData(eventIds);
    // With m_goalsReached at 0 and 3 goals waiting, a keep-alive is forced and the two become 3
    // and 0. With 2 more waiting they become 5 and 0, without a forced one. The sum is made in 64
    // bits, so it can't overflow before Saturate.
    if (m_goalsReachedAcc <= 0) return;
    if (m_goalsReached <= 0) ServerDispatch::ForceKeepAlive();
    m_goalsReached = Saturate<int>(int64_t(m_goalsReached) + std::exchange(m_goalsReachedAcc, 0));
}

// --- the saved state -------------------------------------------------------------------------------------------------

void ServerDispatchEvents::Event_OnPropertyStoreSave(QXPropertyList* list)
{
    list->AddProperty("ServerDispatchEvents_PlayerRank", m_playerRank);
    list->AddProperty("ServerDispatchEvents_EventsHash", m_eventsHash);
    list->AddProperty("ServerDispatchEvents_GoalsReached", m_goalsReached);
}
void ServerDispatchEvents::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    if (list->PropertyValid("ServerDispatchEvents_PlayerRank"))
        m_playerRank = list->AsInt("ServerDispatchEvents_PlayerRank");
    if (auto hash = list->AsString("ServerDispatchEvents_EventsHash")) m_eventsHash = *hash;
    if (!list->PropertyValid("ServerDispatchEvents_GoalsReached")) return;
    m_goalsReached = list->AsInt("ServerDispatchEvents_GoalsReached");
    m_goalsReachedAcc = 0;
}

} // namespace Krell
