// Levels and evolutions on the SpriteSelectPage. While the evolve panel is open, the grid shows whom the chosen box of
// the recipe would take, and a tap puts him there.
#include "game/menus/companions/sprite_dialogs.h"
#include "game/menus/companions/sprite_select_page.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Krell {

using SpriteType = SpriteDefines::SpriteType;

// --- levels ----------------------------------------------------------------------------------------------------------

void SpriteSelectPage::UpdateSpriteLevel()
{
    if (!Selected()) return;
    auto durable = SelectedDurable();
    bool evolves = durable && durable->IsInEvolveLevel(), grows = durable && !evolves && !durable->IsAtMaxLevel();
    if (m_upgradeLevelButton) m_upgradeLevelButton->SetActive(grows);
    if (m_evolveLevelButton) m_evolveLevelButton->SetActive(evolves);
    if (!durable) return;
    int position = durable->PositionInPhase();
    for (int i = 0; i < int(m_spriteLevelPipData.size()); ++i) {
        auto& pip = m_spriteLevelPipData[size_t(i)];
        if (pip.m_spriteLevelPips) pip.m_spriteLevelPips->SetActive(position >= i);
        if (pip.m_spriteLevelPipLevelText) pip.m_spriteLevelPipLevelText->SetActive(position == i);
        if (pip.m_spriteLevelPipLevelValue)
            pip.m_spriteLevelPipLevelValue->text = position == i ? std::to_string(durable->GetLevel() + 1) : "";
    }
}

bool SpriteSelectPage::IsFullyGrown() const
{
    auto durable = SelectedDurable();
    return durable && durable->IsAtMaxLevel();
}

void SpriteSelectPage::OnUpgradeClicked()
{
    auto companion = SelectedDurable();
    if (!companion || m_paying || companion->IsInEvolveLevel() || companion->IsAtMaxLevel()) return;
    if (std::exchange(m_upgradedIn, Time::Frame()) == Time::Frame()) return; // nobody has seen the next price yet
    m_currentUpgradingSprite = companion;
    m_paying = true;
    companion->Upgrade([page = Ref<SpriteSelectPage>(this), companion](bool success, PlayerStateWriter* writer,
                                                                       VendorContext& context) {
        if (page) page->m_paying = false;
        if (!success || !companion) return true;
        companion->CompleteUpgrade(success, writer, context);
        if (!page) return true;
        page->OnTeamChanged();
        if (auto* cell = page->GetCell(page->m_selectedGridIndex)) cell->item->m_itemLevel = companion->GetLevel() + 1;
        page->m_onUpgradeConfirmed.Fire();
        return true;
    });
}

// --- the recipe ------------------------------------------------------------------------------------------------------

void SpriteSelectPage::RefreshEvolveRecipes(bool refreshIngredients)
{
    auto companion = Selected();
    if (!companion) return;
    auto durable = SelectedDurable();
    if (durable && refreshIngredients) {
        auto* recipe = durable->GetEvolveRecipe();
        m_evolveIngredients = recipe ? std::optional(std::vector<int>(recipe->size(), -1)) : std::nullopt;
    }
    for (auto& requirements : {m_infoEvolveRequirements, m_evolveEvolveRequirements})
        if (requirements) requirements->Refresh(companion);
    if (m_evolveHint.IsValid()) m_evolveHint.Set(bool(durable));
}

static bool IsComplete(const std::optional<std::vector<int>>& ingredients)
{
    return ingredients && std::ranges::find(*ingredients, -1) == ingredients->end();
}
void SpriteSelectPage::RefreshEvolveButton()
{
    if (m_evolveButtonInterable.IsValid()) m_evolveButtonInterable.Set(IsComplete(m_evolveIngredients));
}

Ref<SpriteInstance> SpriteSelectPage::GetEvolveIngredient(int ingredient) const
{
    if (!m_evolveIngredients || ingredient < 0 || ingredient >= int(m_evolveIngredients->size())) return nullptr;
    return GetSprite((*m_evolveIngredients)[size_t(ingredient)]);
}

bool SpriteSelectPage::LacksIngredient() const
{
    return m_evolvePanelActive && m_evolveFilter && !GetEvolveIngredient(m_evolveIngredient) &&
           std::ranges::none_of(m_cells, [](auto& cell) { return cell.object && cell.object->IsActiveSelf(); });
}
int SpriteSelectPage::NextIngredient() const
{
    if (!m_evolvePanelActive || !GetEvolveIngredient(m_evolveIngredient)) return -1;
    auto empty = std::ranges::find(*m_evolveIngredients, -1);
    return empty == m_evolveIngredients->end() ? -1 : int(empty - m_evolveIngredients->begin());
}

void SpriteSelectPage::OnEvolveClicked()
{
    if (!SelectedDurable()) return;
    m_evolveFilter.emplace().Set(SpriteType::None, -1);
    m_evolveIngredient = -1;
    FilterInventory();
    RefreshEvolveRecipes(true);
    RefreshEvolveButton();
    if (m_evolveGarnetRingCost.IsValid()) m_evolveGarnetRingCost.Set(std::string("0"));
    m_evolvePanelActive = true;
    TriggerSlotEvent(m_selectedSlot, SlotEvent::OnEvolveStarted);
}

void SpriteSelectPage::OnEvolveIngredientClicked(int ingredient)
{
    auto companion = SelectedDurable();
    auto* recipe = companion ? companion->GetEvolveRecipe() : nullptr;
    if (!recipe || ingredient >= int(recipe->size())) return;
    m_evolveIngredient = ingredient;
    if (ingredient < 0) {
        m_evolveFilter.reset();
        m_evolveIngredients.reset();
        m_evolvePanelActive = false;
        TriggerSlotEvent(m_selectedSlot, SlotEvent::OnEvolveEnded);
        ToggleDuplicateBehaviourSprites(true);
    } else {
        m_evolveFilter = (*recipe)[size_t(ingredient)];
        ToggleDuplicateBehaviourSprites(false);
    }
    FilterInventory();
    RefreshEvolveRecipes(false);
}

void SpriteSelectPage::ChooseIngredient(int gridIndex)
{
    if (!m_evolveFilter || !m_evolveIngredients || m_evolveIngredient < 0 ||
        m_evolveIngredient >= int(m_evolveIngredients->size()) || !PassesFilter(gridIndex))
        return;
    (*m_evolveIngredients)[size_t(m_evolveIngredient)] = gridIndex;
    FilterInventory();
    RefreshEvolveRecipes(false);
    RefreshEvolveButton();
}

void SpriteSelectPage::FilterInventory()
{
    for (int gridIndex = 0; gridIndex < int(m_cells.size()); ++gridIndex) {
        GridItemTriggerEvent(gridIndex, m_evolveFilter ? GridEvent::OnRecipeFilterOn : GridEvent::OnRecipeFilterOff);
        m_cells[size_t(gridIndex)].object->SetActive(!m_evolveFilter || PassesFilter(gridIndex));
    }
}

bool SpriteSelectPage::PassesFilter(int gridIndex) const
{
    auto companion = GetSprite(gridIndex);
    auto inventory = SpriteInventory::Instance();
    auto wanted = m_evolveFilter->RequiredType();
    bool isChosen =
        m_evolveIngredients && std::ranges::find(*m_evolveIngredients, gridIndex) != m_evolveIngredients->end();
    return companion && companion->Type() == wanted && gridIndex < inventory->NumUnlockedSlots() &&
           gridIndex != m_selectedGridIndex && !isChosen && !IsEquipped(gridIndex) &&
           companion->GetAbstractLevel() >= m_evolveFilter->RequiredLevel();
}

// --- the evolution ---------------------------------------------------------------------------------------------------

void SpriteSelectPage::OnConfirmEvolveClicked()
{
    auto companion = SelectedDurable();
    if (!companion || m_paying || !companion->IsInEvolveLevel() || !IsComplete(m_evolveIngredients)) return;
    m_currentUpgradingSprite = companion;
    WithPlayerStateWriter("EvolveWithSpritesConfirmed", [this](PlayerStateWriter& writer) {
        Vendor::Instance()->RewardContent(
            RewardContext(Vendor::ProductNames::SpriteUpgradeProductName, 1, AnalyticsReason::SpriteEvolution), writer,
            [this](bool success, PlayerStateWriter* evolution, VendorContext& context) {
                return EvolvePaymentConfirmed(success, evolution, context);
            });
    });
}

void SpriteSelectPage::OnConfirmPayForEvolveClicked()
{
    auto companion = SelectedDurable();
    if (!companion || m_paying || !companion->IsInEvolveLevel()) return;
    m_currentUpgradingSprite = companion;
    m_paying = true;
    companion->EvolvePayInRings([page = Ref<SpriteSelectPage>(this), companion](bool success, PlayerStateWriter* writer,
                                                                                VendorContext& context) {
        if (page) {
            page->m_paying = false;
            return page->EvolvePaymentConfirmed(success, writer, context);
        }
        if (success && companion) companion->CompleteUpgrade(success, writer, context);
        return true;
    });
}

bool SpriteSelectPage::EvolvePaymentConfirmed(bool success, PlayerStateWriter* writer, const VendorContext& context)
{
    ToggleDuplicateBehaviourSprites(true);
    auto companion = m_currentUpgradingSprite;
    if (!success || !companion) return true;
    companion->CompleteUpgrade(success, writer, context);
    bool paidWithThem = context.Source() == ProvideContentSource::Reward; // else with garnet rings
    for (size_t i = 0; paidWithThem && m_evolveIngredients && i < m_evolveIngredients->size(); ++i) {
        int gridIndex = (*m_evolveIngredients)[i];
        if (GetInventoryIndex(gridIndex) < 0) continue;
        SpriteInventory::Instance()->Remove(GetInventoryIndex(gridIndex), *writer);
        OnSpriteRemoved(gridIndex); // those chosen after him may have moved
    }
    m_onSpriteEvolved.Fire();
    TriggerSlotEvent(m_selectedSlot, SlotEvent::OnEvolveEnded);
    DialogSystem::Instance().EnqueuePage(
        DialogPageIdentifier::sprite_evolve_results,
        SpriteEvolveDialog::DialogProperties{companion->GetLevel() + 1, m_currentSpriteName, m_nextSpriteAbility,
                                             companion->GetAwardedXPForCurrentLevel(), companion->DisplayImage()});
    m_evolveFilter.reset();
    m_evolvePanelActive = false;
    OnTeamChanged();
    SaveTeam(*writer);
    RebuildInventory();
    return true;
}

} // namespace Krell
