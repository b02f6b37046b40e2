// CharacterUnLocks: who may run, and buying those who may not yet.
#pragma once
#include "engine/base/signal.h"
#include "game/core/scene_singleton.h"
#include "game/platform/analytics/analytics_reason.h"
#include "game/profile/state/player_state_writer.h"
#include "game/store/vendor_context.h"

namespace Krell {

class CharacterUnLocks : public SceneSingleton<CharacterUnLocks> {
    TYPE(CharacterUnLocks)
public:
    static bool GetIsUnlocked(CharacterDefines::Type type);   // None is
    static int GetCharacterCost(CharacterDefines::Type type); // what he would pay now; -1: nobody sells the character
    static bool CanAffordCharacter(CharacterDefines::Type type);
    // Within the caller's writer, or one of its own.
    static void UnLock(CharacterDefines::Type type, AnalyticsReason reason, PlayerStateWriter* writer);
    static void TakeFreeOnes();                                   // all that cost nothing at the player's level
    static void Lock(CharacterDefines::Type type);                // for developers
    static void ResetCharacterUnlocks(PlayerStateWriter& writer); // only Jorrin is left

    // The character that a purchase panel asks about.
    CharacterDefines::Type CurrentPurchaseCharacter{};
    int CurrentCharacterCost = 0;
    void PurchaseCharacter(CharacterDefines::Type type, bool enqueuePage); // nothing for an owned one
    bool ConfirmPurchaseCharacter(bool success, PlayerStateWriter* writer, VendorContext& context);
    // Somebody was bought: within the purchase's own writer.
    static Signal<CharacterDefines::Type, PlayerStateWriter&>& OnPurchased();
    void CancelPurchaseCharacter() { CurrentPurchaseCharacter = CharacterDefines::Type::None; }

    void OnStart() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
};

} // namespace Krell
