// Widgets that show companions, and the three places for them, on any page.
#pragma once
#include "engine/objects/callback_list.h"
#include "game/profile/companions/sprite_instance.h"

namespace Krell {

// One companion, a sign that there is none, or a lock.
class SpriteImageSelector : public Component {
    TYPE(SpriteImageSelector)
public:
    enum class SpriteImage { DisplayImage, DisplayImageEvolved, ButtonImage };

    Ref<SpriteInstance> GetSprite() const { return m_spriteInstance; }
    void SetSprite(Ref<SpriteInstance> companion, bool slotUnlocked)
    {
        m_spriteInstance = companion;
        RefreshContent(slotUnlocked);
    }
    void Reset(bool slotUnlocked) { SetSprite(nullptr, slotUnlocked); }
    virtual void RefreshContent(bool slotUnlocked);

private:
    SpriteImage m_spriteImage{};
    Ref<SceneObject> m_noneContent, m_spriteContent, m_lockedContent; // each optional
    Ref<SpriteInstance> m_spriteInstance;
};
ENUM(SpriteImageSelector::SpriteImage, DisplayImage, DisplayImageEvolved, ButtonImage)

// The companion in one of the three places.
class SpriteSlotImageSelector : public SpriteImageSelector {
    TYPE(SpriteSlotImageSelector)
public:
    static constexpr int InitialUnlockSlot = 1; // everybody has it
    static bool IsThisSlotUnlocked(int slot);
    static bool AreCompanionsOpen(); // before, nothing is sold that only they can use

    int Slot() const { return m_slot; }
    void SetFromSpriteSlot();
    void Refresh() { SetFromSpriteSlot(); }
    void BuySlot(); // asks first

    void OnStart() override;
    void OnEnable() override { SetFromSpriteSlot(); }

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    int m_slot = 0;
};

// For buttons that lead to the companions' page: the place it opens on.
class SpriteSlotChooser : public Component {
    TYPE(SpriteSlotChooser)
public:
    void SetSelectedSpriteSlot(int slot);
};

// Lets content react to what happens with a place.
class SpriteSlotController : public Component {
    TYPE(SpriteSlotController)
public:
    enum class Event {
        OnSelectedNoSprite,
        OnSelectedConsumableSprite,
        OnSelectedDurableSprite,
        OnDeselectedNoSprite,
        OnDeselectedConsumableSprite,
        OnDeselectedDurableSprite,
        OnEvolveStarted,
        OnEvolveEnded
    };
    void TriggerEvent(Event event);

private:
    CallbackList m_onSelected, m_onDeselected; // besides the one of the event itself
    CallbackList m_onSelectedNoSprite, m_onSelectedConsumableSprite, m_onSelectedDurableSprite, m_onDeselectedNoSprite,
        m_onDeselectedConsumableSprite, m_onDeselectedDurableSprite, m_onEvolveStarted, m_onEvolveEnded;
};
ENUM(SpriteSlotController::Event, OnSelectedNoSprite, OnSelectedConsumableSprite, OnSelectedDurableSprite,
     OnDeselectedNoSprite, OnDeselectedConsumableSprite, OnDeselectedDurableSprite, OnEvolveStarted, OnEvolveEnded)

// Shows for each place the button that chooses it, or the one that buys it.
class SpriteSlotLock : public Component {
    TYPE(SpriteSlotLock)
public:
    void ReassessSlotButtons();
    void OnEnable() override { ReassessSlotButtons(); }

private:
    std::vector<Ref<SceneObject>> m_spriteSlotButtons, m_spriteSlotPurchaseButtons;
};

} // namespace Krell
