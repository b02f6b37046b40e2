// Scoring: points, multipliers and banked rings.
// So far only what a new profile starts with.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class Scoring : public SceneSingleton<Scoring> {
    TYPE(Scoring)
public:
    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
};

} // namespace Krell
