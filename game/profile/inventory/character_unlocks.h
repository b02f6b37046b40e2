// CharacterUnLocks: who may run.
// So far what a new profile starts with, and who is owned. Nobody can be bought yet.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class CharacterUnLocks : public SceneSingleton<CharacterUnLocks> {
    TYPE(CharacterUnLocks)
public:
    bool GetIsUnlocked(CharacterDefines::Type character) const;
    int GetCharacterCost(CharacterDefines::Type) const { return 0; }
    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
};

} // namespace Krell
