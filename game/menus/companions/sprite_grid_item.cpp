#include "game/menus/companions/sprite_grid_item.h"
#include "game/menus/companions/sprite_select_page.h"

namespace Krell {

DESCRIBE(SpriteGridItem, Component)
{
    MEMBERS(m_itemType, m_isInRoster, m_locked, OnInteract, OnEquip, OnAddSlot)
    READONLY(ItemLevel, ItemLevel)
}
DESCRIBE(SpriteGridItemEvents, Component)
{
    MEMBERS(m_OnRemoved, m_OnEnabled, m_OnDisabledSlotsFull, m_OnDisabledDuplicateBehaviour, m_OnDeselect, m_OnSelect,
            m_OnEmpty, m_OnEquipped, m_OnIsDurable, m_OnIsConsumable, m_OnAddSlot, m_OnNewlyCreatedSlot,
            m_OnRecipeFilterOn, m_OnRecipeFilterOff, TriggerEvent)
}

int SpriteGridItem::GridIndex() const
{
    auto cell = Owner().Parent();
    return cell ? cell->SiblingIndex() : -1;
}

void SpriteGridItem::OnInteract()
{
    if (auto page = SpriteSelectPage::Instance()) page->OnInteractionButton(GridIndex());
}
void SpriteGridItem::OnEquip()
{
    auto page = SpriteSelectPage::Instance();
    if (page && page->OnInteractionButton(GridIndex())) page->OnEquipButton();
}
void SpriteGridItem::OnAddSlot()
{
    if (auto page = SpriteSelectPage::Instance()) page->OnAddSlotButton();
}

void SpriteGridItemEvents::TriggerEvent(Event event)
{
    CallbackList* const lists[] = {&m_OnRemoved,
                                   &m_OnEnabled,
                                   &m_OnDisabledSlotsFull,
                                   &m_OnDisabledDuplicateBehaviour,
                                   &m_OnDeselect,
                                   &m_OnSelect,
                                   &m_OnEmpty,
                                   &m_OnEquipped,
                                   &m_OnIsDurable,
                                   &m_OnIsConsumable,
                                   &m_OnAddSlot,
                                   &m_OnNewlyCreatedSlot,
                                   &m_OnRecipeFilterOn,
                                   &m_OnRecipeFilterOff};
    if (int list = int(event) - 1; list >= 0 && list < int(std::size(lists))) lists[list]->Fire();
}

} // namespace Krell
