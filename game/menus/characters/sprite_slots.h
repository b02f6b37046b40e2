// SpriteSlots: which of the three places for companions a new profile has. The others are bought (SpriteSlot).
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class SpriteSlots : public SceneSingleton<SpriteSlots> {
    TYPE(SpriteSlots)
public:
    void OnStart() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    int m_initialSlot = 1; // the middle one
};

} // namespace Krell
