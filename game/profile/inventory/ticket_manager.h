// TicketManager: entry tickets for events. They come back one by one by the device's own clock, while nobody runs.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class Event;

class TicketManager : public SceneSingleton<TicketManager> {
    TYPE(TicketManager)
public:
    int StartingTickets() const { return m_startingTickets; }
    int MaxPlayerTickets() const; // grows with VIP time
    float TicketRefreshTime() const { return m_ticketRefreshTime; }
    int AdvertTicketReward() const { return m_advertTicketReward; }
    int BuyTicketCost() const;

    bool CanRunEvent(const Event& theEvent) const;
    bool TicketsFull() const { return CalcRefillTicketsNumber() == 0; }
    int CalcRefillTicketsNumber() const; // how many are missing
    int CalcRefillCost() const;          // for all of them
    TimeSpan GetTimeUntilNextTicket() const;
    void SpendTickets(PlayerStateWriter& writer, int ticketCost); // ask CanRunEvent first
    void AddRefreshedTickets(DateTime lastUpdate, int newTickets);

    bool IsAllowedToWatchAdvert() const;
    void WatchedAdvert(PlayerStateWriter& writer);

    void OnStart() override;
    void OnFrame() override;

private:
    void FollowTimeZone();
    void Refill(DateTime now);
    void ReopenAdverts(DateTime now);
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    int m_startingTickets = 1, m_maxPlayerTickets = 8;
    float m_ticketRefreshTime = 420; // seconds for one ticket
    int m_maxNumAdvertsWithinTimeLimit = 1;
    float m_advertTimeLimitInHours = 24;
    int m_advertTicketReward = 1; // for screens
    std::optional<TimeSpan> m_utcOffset;
};

} // namespace Krell
