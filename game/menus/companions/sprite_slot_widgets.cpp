#include "game/menus/companions/sprite_slot_widgets.h"
#include "engine/ui/image.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/menus/companions/sprite_dialogs.h"
#include "game/menus/companions/sprite_select_page.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/ui/parts.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(SpriteImageSelector, Component) { MEMBERS(m_spriteImage, m_noneContent, m_spriteContent, m_lockedContent) }
DESCRIBE(SpriteSlotImageSelector, SpriteImageSelector)
{
    MEMBERS(m_slot, Refresh, SetFromSpriteSlot, BuySlot)
    PRIVATE_MEMBERS(Event_PlayerStateCreated)
}
DESCRIBE(SpriteSlotChooser, Component) { MEMBERS(SetSelectedSpriteSlot) }
DESCRIBE(SpriteSlotController, Component)
{
    MEMBERS(m_onSelected, m_onDeselected, m_onSelectedNoSprite, m_onSelectedConsumableSprite, m_onSelectedDurableSprite,
            m_onDeselectedNoSprite, m_onDeselectedConsumableSprite, m_onDeselectedDurableSprite, m_onEvolveStarted,
            m_onEvolveEnded, TriggerEvent)
}
DESCRIBE(SpriteSlotLock, Component) { MEMBERS(m_spriteSlotButtons, m_spriteSlotPurchaseButtons, ReassessSlotButtons) }

void SpriteImageSelector::RefreshContent(bool slotUnlocked)
{
    bool shown = slotUnlocked && m_spriteInstance;
    SafeSetActive(m_lockedContent, !slotUnlocked);
    SafeSetActive(m_noneContent, slotUnlocked && !shown);
    SafeSetActive(m_spriteContent, shown);
    auto image = shown && m_spriteContent ? m_spriteContent->Get<Image>() : nullptr;
    if (!image) return;
    switch (m_spriteImage) {
    case SpriteImage::DisplayImage: image->picture = m_spriteInstance->DisplayImage(); break;
    case SpriteImage::DisplayImageEvolved: image->picture = m_spriteInstance->DisplayImageEvolved(); break;
    case SpriteImage::ButtonImage: image->picture = m_spriteInstance->ButtonImage(); break;
    }
}

// --- the three places ------------------------------------------------------------------------------------------------

bool SpriteSlotImageSelector::IsThisSlotUnlocked(int slot)
{
    auto profile = PlayerState::Instance();
    return slot == InitialUnlockSlot || (profile && profile->GetSpriteSlotUnlocked(slot));
}

void SpriteSlotImageSelector::SetFromSpriteSlot()
{
    auto profile = PlayerState::Instance();
    auto inventory = SpriteInventory::Instance();
    if (profile && inventory)
        SetSprite(inventory->GetSprite(profile->GetSpriteInventoryIndexInSlot(m_slot)), IsThisSlotUnlocked(m_slot));
    else
        QXOutput::LogError(std::string("PlayerState : ") + (profile ? "PlayerState" : "") + " or SpriteInventory : " +
                           (inventory ? "SpriteInventory" : "") + " is null. Cannot SetFromSpriteSlot");
}

bool SpriteSlotImageSelector::AreCompanionsOpen()
{
    constexpr auto introduction = TutorialView::Phase::FTUE_Sprite_Get_First_Drop;
    auto& tutorial = TutorialView::Current();
    return tutorial.IsPhaseActive(introduction) || tutorial.IsPhaseComplete(introduction);
}

void SpriteSlotImageSelector::BuySlot()
{
    if (!AreCompanionsOpen()) return;
    DialogSystem::Instance().EnqueuePage(DialogPageIdentifier::sprite_slot, {},
                                         [slot = m_slot, object = Ref<SceneObject>(&Owner())](GuiPage& page) {
                                             if (auto dialog = page.Get<SpriteSlot>())
                                                 dialog->PrepareDialog(slot, object);
                                         });
}

void SpriteSlotImageSelector::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateCreated", this); }
void SpriteSlotImageSelector::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    writer->PlayerState().SetSpriteSlotUnlocked(m_slot, m_slot == InitialUnlockSlot);
}

void SpriteSlotChooser::SetSelectedSpriteSlot(int slot) { SpriteSelectPage::SetDesiredSlot(slot); }

void SpriteSlotController::TriggerEvent(Event event)
{
    CallbackList* const lists[] = {&m_onSelectedNoSprite,
                                   &m_onSelectedConsumableSprite,
                                   &m_onSelectedDurableSprite,
                                   &m_onDeselectedNoSprite,
                                   &m_onDeselectedConsumableSprite,
                                   &m_onDeselectedDurableSprite,
                                   &m_onEvolveStarted,
                                   &m_onEvolveEnded};
    if (size_t(event) >= std::size(lists)) return;
    if (event <= Event::OnSelectedDurableSprite)
        m_onSelected.Fire();
    else if (event <= Event::OnDeselectedDurableSprite)
        m_onDeselected.Fire();
    lists[size_t(event)]->Fire();
}

void SpriteSlotLock::ReassessSlotButtons()
{
    auto show = [](const std::vector<Ref<SceneObject>>& buttons, bool whenUnlocked) {
        for (size_t slot = 0; slot < buttons.size(); ++slot)
            SafeSetActive(buttons[slot], SpriteSlotImageSelector::IsThisSlotUnlocked(int(slot)) == whenUnlocked);
    };
    show(m_spriteSlotButtons, true);
    show(m_spriteSlotPurchaseButtons, false);
}

} // namespace Krell
