// One cell of the companions' grid. The page makes them from a template: below its root lies an object with both of
// these and a SpriteImageSelector.
#pragma once
#include "engine/objects/callback_list.h"
#include "game/namespaces.h"

namespace Krell {

class SpriteGridItem : public Component {
    TYPE(SpriteGridItem)
public:
    enum class Type { None, Empty, Consumable, Durable, AddSlot };

    Type m_itemType{};
    bool m_isInRoster = false; // in one of the three places
    bool m_locked = false;     // can't be chosen
    int m_itemLevel = 0;       // from 1; 0 for one that has none
    Ref<SceneObject> m_addRowButtonChild;

    void OnInteract(); // chooses it
    void OnEquip();    // chooses it and brings it to the selected place
    void OnAddSlot();

    int ItemLevel() const { return m_itemLevel; }

private:
    int GridIndex() const;
};
ENUM(SpriteGridItem::Type, None, Empty, Consumable, Durable, AddSlot)

// What a cell looks like.
class SpriteGridItemEvents : public Component {
    TYPE(SpriteGridItemEvents)
public:
    enum class Event {
        None,
        OnRemoved,
        OnEnabled,
        OnDisabledSlotsFull,
        OnDisabledDuplicateBehaviour,
        OnDeselect,
        OnSelect,
        OnEmpty,
        OnEquipped,
        OnIsDurable,
        OnIsConsumable,
        OnAddSlot,
        OnNewlyCreatedSlot,
        OnRecipeFilterOn,
        OnRecipeFilterOff
    };
    void TriggerEvent(Event event);

private:
    CallbackList m_OnRemoved, m_OnEnabled, m_OnDisabledSlotsFull, m_OnDisabledDuplicateBehaviour, m_OnDeselect,
        m_OnSelect, m_OnEmpty, m_OnEquipped, m_OnIsDurable, m_OnIsConsumable, m_OnAddSlot, m_OnNewlyCreatedSlot,
        m_OnRecipeFilterOn, m_OnRecipeFilterOff;
};
ENUM(SpriteGridItemEvents::Event, None, OnRemoved, OnEnabled, OnDisabledSlotsFull, OnDisabledDuplicateBehaviour,
     OnDeselect, OnSelect, OnEmpty, OnEquipped, OnIsDurable, OnIsConsumable, OnAddSlot, OnNewlyCreatedSlot,
     OnRecipeFilterOn, OnRecipeFilterOff)

} // namespace Krell
