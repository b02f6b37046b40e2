// ServerDispatchEvents: keeps the list of timed events in step with the server, enters the player into one, and fetches
// what goes on in them. The EventsController hears of it by "EventDefinitionsUpdated" and "EventDataUpdated".
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/property_list.h"
#include "game/profile/events/event_definition.h"
#include "game/vaz/request/answer_order.h"

namespace VJVazTypes {
struct EventData;
struct EventsFetchResponse;
}

namespace Krell {

class ServerDispatchEvents : public SceneSingleton<ServerDispatchEvents> {
    TYPE(ServerDispatchEvents)
public:
    const std::vector<EventDefinition>& EventDefinitions() const { return m_eventDefinitions; }
    int PlayerRank() const { return m_playerRank; } // the player's league, from 0

    // Each answer to a login or a sign of life tells the identity of the events' list and the player's league.
    void OnLogin(const std::string& eventsHash, int playerRank);
    void OnKeepAlive(const std::string& eventsHash, int playerRank);
    void RefreshEvents(const std::string& eventsHash); // fetches the list when it is another one
    // "EnterEventResponse" answers the newest wish alone: it doesn't name its event. "EventDataUpdated" comes for each.
    void EnterEvent(int eventId);
    void EventDataFetch(int eventId);
    void EventsDataFetch(const std::vector<int>& eventIds);
    void OnScoresPosted(const std::vector<int>& eventIds); // what was asked before doesn't know them
    void AddGoalsReached(int count) { m_goalsReachedAcc += count; }

    void OnCreate() override;

    std::vector<EventDefinition> m_eventDefinitions; // of the last fetch

private:
    void TakeEvents(const VJVazTypes::EventsFetchResponse& response);
    static bool IsKept(const EventDefinition& definition);
    void TakeRank(int rank);
    void FetchData(const std::vector<int>& eventIds);
    void TakeData(std::vector<VJVazTypes::EventData> data, unsigned question);
    void Event_OnPropertyStoreSave(QXPropertyList* list);
    void Event_OnPropertyStoreLoad(QXPropertyList* list);

    std::string m_eventsHash = "none";
    int m_playerRank = 0;
    int m_entries = 0;                             // asked for so far
    AnswerOrder m_lists, m_data;                   // of all events; of each one
    int m_goalsReached = 0, m_goalsReachedAcc = 0; // told to the server with the next fetch of data; since the last one
};

} // namespace Krell
