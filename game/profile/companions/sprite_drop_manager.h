// SpriteDropManager: a free companion every few minutes of the game's clock.
//
// It prepares the companion that the next drop hands out, tells when the drop is ready and what not waiting for it
// costs, and leaves a note in the inbox. The page of the drop gives it away through the Vendor, as the product
// "SpriteDrop" with AwardedSprite as metadata, and calls SetupNewSpriteDrop in the same writer.
#pragma once
#include "engine/objects/callback_list.h"
#include "game/core/scene_singleton.h"
#include "game/foundation/countdown_start.h"
#include "game/profile/companions/sprite_inventory.h"

namespace Krell {

class SpriteDropManager : public SceneSingleton<SpriteDropManager> {
    TYPE(SpriteDropManager)
public:
    const SpriteInventory::Companion& AwardedSprite() const { return m_awardedSprite; } // drawn anew at every start
    bool IsSpriteDropReady() const;
    bool IsTimeTrusted() const;
    TimeSpan GetTimeUntilNextSpriteDrop() const; // below zero once it is overdue
    float CurrentRefreshTime() const;            // seconds between two drops; VIP players wait less
    float VipRefreshTime() const { return m_vipSpriteDropRefreshTimeInSeconds; }
    TimeSpan VipTimeReduction() const;
    int GetCurrentPurchaseIndex() const; // which price of "SpriteDrop" holds: the longer the wait, the higher

    void SetupNewSpriteDrop(PlayerStateWriter& writer); // the wait begins anew
    void SetupFTUESpriteDrop(bool durable);             // the tutorial's companion comes next
    void DecreaseSpriteDropTime(TimeSpan span);         // for developers

    void OnStart() override;
    void OnFrame() override;

private:
    TimeSpan Waited() const;
    void RestartWait(PlayerState::EditablePlayerState& profile, QXTime::QXDateTime begin);
    void PrepareSprite();
    void TellInbox();
    Routine PrepareOnceLoaded();
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    void Event_PlayerStateLoadComplete(PlayerState* profile);

    float m_spriteDropRefreshTimeInSeconds = 420, m_vipSpriteDropRefreshTimeInSeconds = 240;
    std::vector<int> m_priceThresholdsInMinutes; // rising; from so much waiting left on, the price of that place holds
    SpriteInventory::Companion m_awardedSprite;
    CountdownStart m_begin; // of the wait
    bool m_sentInboxMessage = false, m_shouldRemoveInboxMessage = false;
};

// Lets content react when a drop becomes ready, and when it is taken.
class SpriteDropAvailabilityHelper : public Component {
    TYPE(SpriteDropAvailabilityHelper)
public:
    void OnEnable() override { Tell(true); }
    void OnFrame() override { Tell(false); }

private:
    void Tell(bool always);
    CallbackList m_onSpriteDropReady, m_onSpriteDropNotReady;
    bool m_spriteDropReadyPreviously = false;
};

} // namespace Krell
