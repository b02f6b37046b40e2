#include "game/profile/inventory/ticket_manager.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/events/event.h"
#include "game/store/vendor.h"
#include "game/store/vip_manager.h"
#include "game/views/flow_view.h"

namespace Krell {

DESCRIBE(TicketManager, SingletonComponent)
{
    MEMBERS(m_startingTickets, m_maxPlayerTickets, m_ticketRefreshTime, m_maxNumAdvertsWithinTimeLimit,
            m_advertTimeLimitInHours, m_advertTicketReward, Event_PlayerStateCreated)
}

static int Tickets()
{
    auto profile = PlayerState::Instance();
    return profile ? (*profile)->Tickets : 0;
}

void TicketManager::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateCreated", this); }

void TicketManager::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    DateTime now = Time::DeviceLocal();
    auto& profile = writer->PlayerState();
    profile.SetTickets(m_startingTickets);
    profile.SetLastTicketRefresh(now);
    profile.ResetWatchedLastTicketRefresh(now);
}

// --- what pages ask

int TicketManager::MaxPlayerTickets() const
{
    return m_maxPlayerTickets + (VipManager::NotNull() ? VipManager::Instance()->CurrentVipTicketCapIncrease() : 0);
}

int TicketManager::BuyTicketCost() const
{
    auto vendor = Vendor::Instance();
    auto ticket = vendor ? vendor->GetProduct(Vendor::ProductNames::TicketProductName) : nullptr;
    return ticket ? ticket->CalculateCost(0).amount : 0;
}

bool TicketManager::CanRunEvent(const Event& theEvent) const { return Tickets() >= theEvent.Cost(); }
int TicketManager::CalcRefillTicketsNumber() const { return std::max(0, MaxPlayerTickets() - Tickets()); }
int TicketManager::CalcRefillCost() const { return CalcRefillTicketsNumber() * BuyTicketCost(); }

TimeSpan TicketManager::GetTimeUntilNextTicket() const
{
    auto profile = PlayerState::Instance();
    if (!profile || (*profile)->LastTicketRefresh == DateTime::Min()) return {};
    return (*profile)->LastTicketRefresh - Time::DeviceLocal() + TimeSpan::FromSeconds(m_ticketRefreshTime);
}

void TicketManager::SpendTickets(PlayerStateWriter& writer, int ticketCost)
{
    writer.PlayerState().AddTickets(-ticketCost);
    QXEventDispatch::GenerateEvent("OnTicketsRefreshed");
}

bool TicketManager::IsAllowedToWatchAdvert() const
{
    auto profile = PlayerState::Instance();
    return profile && (*profile)->NumTicketAdsUsed < m_maxNumAdvertsWithinTimeLimit;
}
void TicketManager::WatchedAdvert(PlayerStateWriter& writer)
{
    writer.PlayerState().SetWatchedLastTicketRefresh(Time::DeviceLocal());
}

// --- time

void TicketManager::OnFrame()
{
    if (!PlayerState::Instance() || VipManager::IsNull() || FlowView::Current().IsRunInProgress()) return;
    FollowTimeZone();
    DateTime now = Time::DeviceLocal();
    Refill(now);
    ReopenAdverts(now);
}

// A flight, or the night on which the clocks change: the moments stay the same, and so do the stored dates.
void TicketManager::FollowTimeZone()
{
    TimeSpan offset = Time::UtcOffset(Time::DeviceUtc()), moved = offset - m_utcOffset.value_or(offset);
    m_utcOffset = offset;
    if (moved == TimeSpan()) return;
    auto& profile = *PlayerState::Instance();
    NonCriticalPlayerStateWriter writer;
    if (profile->LastTicketRefresh != DateTime::Min())
        writer.PlayerState().SetLastTicketRefresh(profile->LastTicketRefresh + moved);
    if (profile->LastWatchedTicketAd != DateTime::Min())
        writer.PlayerState().SetLastWatchedTicketAd(profile->LastWatchedTicketAd + moved);
}

// What lies farther ahead than it may was noted while the device's date was wrong, and would stop everything until then.
static bool IsImpossible(DateTime noted, DateTime now, TimeSpan most) { return noted - now > most; }

void TicketManager::Refill(DateTime now)
{
    DateTime last = (*PlayerState::Instance())->LastTicketRefresh;
    if (last == DateTime::Min() || IsImpossible(last, now, TimeSpan::FromSeconds(m_ticketRefreshTime)))
        return AddRefreshedTickets(now, 0);
    float elapsed = float((now - last).TotalSeconds());
    if (elapsed <= m_ticketRefreshTime) return;
    float tickets = std::trunc(elapsed / m_ticketRefreshTime);
    AddRefreshedTickets(last + TimeSpan::FromSeconds(m_ticketRefreshTime * tickets), int(std::min(tickets, 1e9f)));
}

void TicketManager::AddRefreshedTickets(DateTime lastUpdate, int newTickets)
{
    int64_t tickets = std::clamp<int64_t>(int64_t(Tickets()) + newTickets, 0, MaxPlayerTickets());
    {
        NonCriticalPlayerStateWriter writer;
        writer.PlayerState().SetTickets(int(tickets));
        writer.PlayerState().SetLastTicketRefresh(lastUpdate);
    }
    QXEventDispatch::GenerateEvent("OnTicketsRefreshed");
}

void TicketManager::ReopenAdverts(DateTime now)
{
    auto& profile = *PlayerState::Instance();
    DateTime last = profile->LastWatchedTicketAd;
    bool over = last == DateTime::Min() || IsImpossible(last, now, TimeSpan::FromDays(2)) ||
                float((now - last).TotalHours()) > m_advertTimeLimitInHours;
    if (profile->NumTicketAdsUsed > 0 && over)
        WithPlayerStateWriter("ResetEventTicketsAdCount", [now](PlayerStateWriter& writer) {
            writer.PlayerState().ResetWatchedLastTicketRefresh(now);
        });
}

} // namespace Krell
