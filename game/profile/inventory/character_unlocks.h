// CharacterUnLocks: who may run.
//
// So far without buying: no character has a price yet.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/platform/analytics/analytics_reason.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class CharacterUnLocks : public SceneSingleton<CharacterUnLocks> {
    TYPE(CharacterUnLocks)
public:
    static bool GetIsUnlocked(CharacterDefines::Type type);            // None is
    static int GetCharacterCost(CharacterDefines::Type) { return -1; } // nobody sells the character
    // Within the caller's writer, or one of its own.
    static void UnLock(CharacterDefines::Type type, AnalyticsReason reason, PlayerStateWriter* writer);

    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
};

} // namespace Krell
