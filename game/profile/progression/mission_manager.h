// MissionManager: the tutorial missions and the two chains.
// So far only what a new profile starts with: no run counts for a mission yet.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class MissionManager : public SceneSingleton<MissionManager> {
    TYPE(MissionManager)
public:
    void StartMissions() {}                 // a run begins
    void EndMissions(PlayerStateWriter&) {} // it ends; what was reached goes into the writer

    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
};

} // namespace Krell
