#include "game/profile/progression/mission_manager.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

DESCRIBE(MissionManager, SingletonComponent) { MEMBERS(Event_PlayerStateCreated) }

void MissionManager::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateCreated", this); }
void MissionManager::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

void MissionManager::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    auto& profile = writer->PlayerState();
    profile.SetFTUEMission(0);
    profile.SetChainAMission(0);
    profile.SetChainBMission(0);
}

} // namespace Krell
