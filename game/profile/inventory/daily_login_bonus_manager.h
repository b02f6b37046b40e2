// DailyLoginBonusManager: a prize for each day on which the game is opened.
// So far only what a new profile starts with.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class DailyLoginBonusManager : public SceneSingleton<DailyLoginBonusManager> {
    TYPE(DailyLoginBonusManager)
public:
    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
};

} // namespace Krell
