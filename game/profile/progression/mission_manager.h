// MissionManager: the tutorial missions and the two chains.
// So far only what a new profile starts with.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class MissionManager : public SceneSingleton<MissionManager> {
    TYPE(MissionManager)
public:
    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
};

} // namespace Krell
