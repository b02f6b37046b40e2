#include "game/profile/inventory/ticket_manager.h"
#include "game/foundation/event_dispatch.h"
#include "game/store/vip_manager.h"

namespace Krell {

DESCRIBE(TicketManager, SingletonComponent) { MEMBERS(m_startingTickets, m_maxPlayerTickets, Event_PlayerStateCreated) }

int TicketManager::MaxPlayerTickets() const
{
    return m_maxPlayerTickets + (VipManager::NotNull() ? VipManager::Instance()->CurrentVipTicketCapIncrease() : 0);
}

void TicketManager::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateCreated", this); }
void TicketManager::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

void TicketManager::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    DateTime now = Time::DeviceLocal();
    auto& profile = writer->PlayerState();
    profile.SetTickets(m_startingTickets);
    profile.SetLastTicketRefresh(now);
    profile.ResetWatchedLastTicketRefresh(now);
}

} // namespace Krell
