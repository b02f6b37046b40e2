#include "game/menus/companions/sprite_select_page.h"
#include "game/menus/companions/companion_texts.h"
#include "game/menus/companions/sprite_drop_screen.h"
#include "game/menus/product_price_helper.h"
#include "game/profile/companions/sprite_drop_manager.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/run/companions/sprite_effects.h"
#include "game/store/vendor.h"
#include "game/ui/page_systems.h"
#include "game/ui/widgets/scroll_helpers.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(SpriteSelectPage, MenuPage)
{
    MEMBERS(m_gridRowSize, m_spriteButtonTemplate, m_addRowButton, m_spriteGrid, m_spriteGridScrollRect,
            m_infoPanelImage, m_buttonPanelImage, m_spriteSlotImageSelectors, m_spriteSlotControllers,
            m_upgradeLevelButton, m_evolveLevelButton, m_nextUpgradeString, m_nextUpgradeObject,
            m_infoEvolveRequirements, m_evolveEvolveRequirements, m_evolveHint, m_evolveButtonInterable,
            m_evolveGarnetRingCost, m_spriteLevelPipData)
    MEMBERS(m_onDurableSpriteSelected, m_onConsumableSpriteSelected, m_onNoSpriteSelected, m_onSpriteSold,
            m_onSpriteEquipped, m_onSpriteUnequipped, m_onUpgradeConfirmed, m_onSpriteEvolved)
    MEMBERS(SlotChanged, OnEquipButton, OnSellSpriteButton, OnSellSpriteConfirmed, OnAddSlotButton, OnAddSlotConfirmed,
            OnAddRowButton, OnAddRowConfirmed, DialogGeneralInformationConfirm, OnUpgradeClicked, OnEvolveClicked,
            OnEvolveIngredientClicked, OnConfirmEvolveClicked, OnConfirmPayForEvolveClicked)
    READONLY(CanSell, CanSell)
    READONLY(SelectedSlot, SelectedSlot)
    READONLY(NextRow, NextRow)
    READONLY(TimeToNextDrop, TimeToNextDrop)
    READONLY(EvolvePanelActive, EvolvePanelActive)
    READONLY(LacksIngredient, LacksIngredient)
    READONLY(IsFullyGrown, IsFullyGrown)
    READONLY(CurrentSpriteName, CurrentSpriteName)
    READONLY(CurrentSpriteAbility, CurrentSpriteAbility)
    READONLY(NextSpriteAbility, NextSpriteAbility)
    READONLY(NextUpgradeAbility, NextUpgradeAbility)
    READONLY(CurrentSpriteLevel, CurrentSpriteLevel)
    READONLY(CurrentSpriteSalePrice, CurrentSpriteSalePrice)
    READONLY(CurrentSpriteUpgradeIndex, CurrentSpriteUpgradeIndex)
}
DESCRIBE(SpriteStorePage, MenuPage) {}

static Session<Ref<SpriteSelectPage>> s_spriteSelectPage;
static Session<int> s_desiredSlot([] { return SpriteSlotImageSelector::InitialUnlockSlot; });
static Session<std::shared_ptr<SpriteInstance>> s_autoSelectSprite;
Ref<SpriteSelectPage> SpriteSelectPage::Instance() { return *s_spriteSelectPage; }
void SpriteSelectPage::SetDesiredSlot(int slot) { s_desiredSlot = slot; }
void SpriteSelectPage::AutoSelectSprite(std::shared_ptr<SpriteInstance> companion)
{
    s_autoSelectSprite = std::move(companion);
}

void SpriteSelectPage::OnCreate()
{
    MenuPage::OnCreate();
    s_spriteSelectPage = Ref<SpriteSelectPage>(this);
    if (m_addRowButton) m_addRowButton->SetActive(false);
}

void SpriteSelectPage::Show(const Value& parameters)
{
    MenuPage::Show(parameters);
    BuildInventory();
    ReadSlots();
    OpenDesiredSlot();
    m_evolvePanelActive = false;
    m_evolveFilter.reset();
    SelectSprite(m_spriteSlots[size_t(m_selectedSlot)], m_selectedSlot);
    ScrollToSelected(true);
    RefreshSpriteImages();
    RefreshEvolveRecipes(true);
}

void SpriteSelectPage::ReadSlots()
{
    auto profile = PlayerState::Instance();
    for (int slot = 0; slot < Slots; ++slot) {
        int& gridIndex = m_spriteSlots[size_t(slot)];
        gridIndex = profile ? GetGridIndex(profile->GetSpriteInventoryIndexInSlot(slot)) : -1;
    }
    m_spriteSlotsAtStart = m_spriteSlots;
    MarkEquipped(true);
}

void SpriteSelectPage::OpenDesiredSlot()
{
    int desired = std::exchange(*s_desiredSlot, m_selectedSlot);
    if (desired == m_selectedSlot || desired < 0 || desired >= Slots) return;
    if (SpriteSlotImageSelector::IsThisSlotUnlocked(desired)) {
        DeSelectSlot(m_selectedSlot);
        m_selectedSlot = *s_desiredSlot = desired;
        return;
    }
    for (auto& selector : m_spriteSlotImageSelectors)
        if (selector && selector->Slot() == desired) selector->BuySlot();
}

std::string SpriteSelectPage::TimeToNextDrop() const
{
    auto drops = SpriteDropManager::Instance();
    if (!drops || drops->IsSpriteDropReady()) return "";
    return SpriteDropScreenController::Countdown(drops->GetTimeUntilNextSpriteDrop());
}

void SpriteSelectPage::Hide()
{
    MenuPage::Hide();
    SaveIfChanged();
}

void SpriteSelectPage::SaveIfChanged()
{
    if (m_dirty)
        WithPlayerStateWriter("SpriteSelectPage.Hide", [this](PlayerStateWriter& writer) { SaveTeam(writer); });
}

// The game may end here, and the page never be left.
void SpriteSelectPage::OnPause(bool paused)
{
    if (paused) SaveIfChanged();
}

void SpriteSelectPage::OnFrame()
{
    if (MenuSystem::Instance().CurrentPage() != this) return;
    if (std::exchange(m_setAddRow, false)) SetAddRowButton();
    if (*s_autoSelectSprite) SelectNewcomer();
}

void SpriteSelectPage::OnAfterFrame()
{
    if (!m_buildInventory || MenuSystem::Instance().CurrentPage() != this) return;
    m_buildInventory = false;
    BuildInventory();
    MarkEquipped(true);
    SelectSprite(m_selectedGridIndex, m_selectedSlot);
}

void SpriteSelectPage::SelectNewcomer()
{
    auto companion = std::exchange(*s_autoSelectSprite, nullptr);
    auto inventory = SpriteInventory::Instance();
    int gridIndex = inventory ? GetGridIndex(inventory->FindSprite(*companion)) : -1;
    auto* cell = GetCell(gridIndex);
    if (!cell || cell->item->m_locked) return;
    int lastRow = int(m_cells.size()) / 4 - 1;
    if (m_spriteGridScrollRect)
        m_spriteGridScrollRect->SetVerticalPosition(lastRow > 0 ? 1 - float(gridIndex / 4) / float(lastRow) : 1);
    SelectSprite(gridIndex, m_selectedSlot);
}

// As far as it takes to see him among all the others.
void SpriteSelectPage::ScrollToSelected(bool instant) const
{
    auto focus = m_spriteGridScrollRect ? m_spriteGridScrollRect->Get<UIScrollRectFocus>() : nullptr;
    auto* cell = GetCell(m_selectedGridIndex);
    if (focus) focus->SetSelectedItem(cell ? cell->object.Get() : nullptr, instant);
}

// --- selecting -------------------------------------------------------------------------------------------------------

void SpriteSelectPage::TriggerSlotEvent(int slot, SlotEvent event) const
{
    if (slot >= 0 && slot < int(m_spriteSlotControllers.size()))
        if (auto& controller = m_spriteSlotControllers[size_t(slot)]) controller->TriggerEvent(event);
}

void SpriteSelectPage::SelectSprite(int gridIndex, int slot)
{
    auto companion = GetSprite(gridIndex);
    if (!companion) {
        GridItemTriggerEvent(m_selectedGridIndex, GridEvent::OnDeselect);
        m_selectedGridIndex = -1;
        TriggerSlotEvent(slot, SlotEvent::OnSelectedNoSprite);
        m_onNoSpriteSelected.Fire();
        ToggleDuplicateBehaviourSprites(true);
        return;
    }
    GridItemTriggerEvent(m_selectedGridIndex, GridEvent::OnDeselect);
    GridItemTriggerEvent(gridIndex, GridEvent::OnSelect);
    bool durable = companion->Type() == SpriteDefines::SpriteType::Durable;
    (durable ? m_onDurableSpriteSelected : m_onConsumableSpriteSelected).Fire();
    TriggerSlotEvent(slot, durable ? SlotEvent::OnSelectedDurableSprite : SlotEvent::OnSelectedConsumableSprite);
    m_selectedGridIndex = gridIndex;
    OnTeamChanged();
}

void SpriteSelectPage::DeSelectSlot(int slot)
{
    auto companion = GetSprite(m_spriteSlots[size_t(slot)]);
    TriggerSlotEvent(slot, !companion ? SlotEvent::OnDeselectedNoSprite
                           : companion->Type() == SpriteDefines::SpriteType::Durable
                               ? SlotEvent::OnDeselectedDurableSprite
                               : SlotEvent::OnDeselectedConsumableSprite);
}

void SpriteSelectPage::SlotChanged(int slot)
{
    if (slot < 0 || slot >= Slots || m_evolvePanelActive || !SpriteSlotImageSelector::IsThisSlotUnlocked(slot)) return;
    if (slot != m_selectedSlot) {
        DeSelectSlot(m_selectedSlot);
        m_selectedSlot = *s_desiredSlot = slot;
        SelectSprite(m_spriteSlots[size_t(slot)], slot);
        ScrollToSelected(false);
    } else if (!IsSlotEmpty(slot) && !TutorialView::Current().IsPhaseActive(TutorialView::Phase::FTUE_Run_With_Sprite))
        DoUnequip(slot); // the first one has to come along
    SetParticleSystemColours();
}

bool SpriteSelectPage::OnInteractionButton(int gridIndex)
{
    auto* cell = GetCell(gridIndex);
    using Type = SpriteGridItem::Type;
    if (!cell || cell->item->m_locked || cell->item->m_itemType == Type::None || cell->item->m_itemType == Type::Empty)
        return false;
    if (m_evolvePanelActive)
        ChooseIngredient(gridIndex);
    else if (gridIndex != m_selectedGridIndex && GetSprite(gridIndex))
        SelectSprite(gridIndex, m_selectedSlot);
    return true;
}

// --- equipping -------------------------------------------------------------------------------------------------------

bool SpriteSelectPage::IsSlotEmpty(int slot) const
{
    return slot < 0 || slot >= Slots || m_spriteSlots[size_t(slot)] < 0;
}
bool SpriteSelectPage::IsEquipped(int gridIndex, int* slot) const
{
    auto found = std::ranges::find(m_spriteSlots, gridIndex);
    if (gridIndex < 0 || found == m_spriteSlots.end()) return false;
    if (slot) *slot = int(found - m_spriteSlots.begin());
    return true;
}
void SpriteSelectPage::MarkEquipped(bool equipped)
{
    for (int gridIndex : m_spriteSlots)
        if (gridIndex >= 0) GridItemSetEquip(gridIndex, equipped);
}

void SpriteSelectPage::OnEquipButton()
{
    if (!m_evolvePanelActive && Selected() && !IsEquipped(m_selectedGridIndex))
        DoEquip(m_selectedGridIndex, m_selectedSlot);
}

void SpriteSelectPage::DoEquip(int gridIndex, int slot)
{
    bool lesson = TutorialView::Current().IsPhaseActive(TutorialView::Phase::FTUE_Sprite_Equip_First_sprite);
    int& place = m_spriteSlots[size_t(slot)];
    if (place >= 0) GridItemSetEquip(place, false);
    place = gridIndex;
    GridItemSetEquip(gridIndex, true);
    m_dirty = true;
    SelectSprite(gridIndex, slot); // refreshes the team
    if (!lesson) return;
    WithPlayerStateWriter("FTUE force sprite roster save", [this](PlayerStateWriter& writer) {
        SaveTeam(writer);
        TutorialView::Current().CompletePhaseImmediately(TutorialView::Phase::FTUE_Sprite_Equip_First_sprite, writer);
    });
}

void SpriteSelectPage::DoUnequip(int slot)
{
    GridItemSetEquip(std::exchange(m_spriteSlots[size_t(slot)], -1), false);
    TriggerSlotEvent(slot, slot == m_selectedSlot ? SlotEvent::OnSelectedNoSprite : SlotEvent::OnDeselectedNoSprite);
    GridItemTriggerEvent(std::exchange(m_selectedGridIndex, -1), GridEvent::OnDeselect);
    m_onNoSpriteSelected.Fire();
    OnTeamChanged();
    m_dirty = true;
}

// Of one ability only one companion comes along. Whoever stands in the selected place may be replaced by his like.
void SpriteSelectPage::ToggleDuplicateBehaviourSprites(bool disable)
{
    auto inventory = SpriteInventory::Instance();
    int count = inventory ? std::min(int(m_inventoryIndices.size()), inventory->NumUnlockedSlots()) : 0;
    for (int gridIndex = 0; gridIndex < count; ++gridIndex) {
        if (disable && !GetSprite(gridIndex)) continue;
        if (disable && HasRivalInOtherSlot(gridIndex))
            Lock(gridIndex, GridEvent::OnDisabledDuplicateBehaviour);
        else
            Unlock(gridIndex);
    }
}

bool SpriteSelectPage::HasRivalInOtherSlot(int gridIndex) const
{
    auto ability = GetSprite(gridIndex)->Behaviour();
    for (int slot = 0; slot < Slots; ++slot) {
        int other = m_spriteSlots[size_t(slot)];
        auto companion = slot == m_selectedSlot || other == gridIndex ? nullptr : GetSprite(other);
        if (companion && ability && companion->Behaviour() && &companion->Behaviour()->GetType() == &ability->GetType())
            return true;
    }
    return false;
}

void SpriteSelectPage::SaveTeam(PlayerStateWriter& writer)
{
    m_spriteSlotsAtStart = m_spriteSlots;
    m_dirty = false;
    std::array<int, Slots> indices;
    std::ranges::transform(m_spriteSlots, indices.begin(),
                           [this](int gridIndex) { return GetInventoryIndex(gridIndex); });
    if (auto inventory = SpriteInventory::Instance()) inventory->SetSpriteSlots(indices, writer);
}

void SpriteSelectPage::DialogGeneralInformationConfirm()
{
    MarkEquipped(false);
    m_spriteSlots = m_spriteSlotsAtStart;
    MarkEquipped(true);
    OnTeamChanged();
    m_dirty = false;
    if (auto back = Objects::FindFirst<OpenPreviousMenuPage>()) back->OpenPage();
}

// --- what is shown ---------------------------------------------------------------------------------------------------

void SpriteSelectPage::OnTeamChanged()
{
    WriteTexts();
    if (m_upgradeLevelButton)
        if (auto price = m_upgradeLevelButton->GetBelow<Velox::UI::ProductPriceHelper>(true)) price->RefreshFields();
    UpdateSpriteLevel();
    RefreshEvolveRecipes(true);
    RefreshSpriteImages();
    ToggleDuplicateBehaviourSprites(true);
    SetParticleSystemColours();
}

void SpriteSelectPage::WriteTexts()
{
    auto companion = Selected();
    auto durable = SelectedDurable();
    m_currentSpriteUpgradeIndex = durable ? durable->GetLevel() : 0;
    m_currentSpriteLevel = companion ? CompanionTexts::Level(*companion) : "";
    if (!companion) return;
    auto next = CompanionTexts::NextEffect(*companion);
    m_currentSpriteName = CompanionTexts::Name(*companion);
    m_currentSpriteAbility = CompanionTexts::Ability(*companion, CompanionTexts::Effect(*companion));
    m_nextSpriteAbility = CompanionTexts::Ability(*companion, next);
    m_nextUgradeAbility = TextOf(m_nextUpgradeString, next);
    m_currentSpriteSalePrice = companion->RingBreakdownValue();
    if (m_nextUpgradeObject && durable) m_nextUpgradeObject->Owner().SetActive(!durable->IsAtMaxLevel());
}

void SpriteSelectPage::RefreshSpriteImages()
{
    for (auto& selector : m_spriteSlotImageSelectors)
        if (selector)
            selector->SetSprite(GetSprite(m_spriteSlots[size_t(selector->Slot())]),
                                SpriteSlotImageSelector::IsThisSlotUnlocked(selector->Slot()));
    for (auto& image : {m_infoPanelImage, m_buttonPanelImage})
        if (image) image->SetSprite(Selected(), true);
}

void SpriteSelectPage::SetParticleSystemColours()
{
    auto companion = GetSprite(m_spriteSlots[size_t(m_selectedSlot)]);
    auto parent = companion ? companion->Parent() : nullptr;
    for (auto& effect : Owner().GetAllBelow<SpriteColourModifier>(true))
        if (parent)
            effect->SetColours(parent->PrimaryColour(), parent->SecondaryColour());
        else
            effect->ResetColours();
}

} // namespace Krell
