// TicketManager: entry tickets for events, refilled by the device's own clock.
// So far only what a new profile starts with.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class TicketManager : public SceneSingleton<TicketManager> {
    TYPE(TicketManager)
public:
    int MaxPlayerTickets() const; // grows with VIP time

    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    int m_startingTickets = 1, m_maxPlayerTickets = 8;
};

} // namespace Krell
