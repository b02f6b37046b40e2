// SpriteInventory: the companions that the player owns, and the three that come along.
// So far only what a new profile starts with.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class SpriteInventory : public SceneSingleton<SpriteInventory> {
    TYPE(SpriteInventory)
public:
    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    int m_numInitialUnlockedSlots = 8;
};

} // namespace Krell
