// The grid of the SpriteSelectPage: a cell for each companion, then the empty places, then a row that can be bought.
#include "game/menus/companions/sprite_select_page.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/store/vendor.h"

namespace Krell {

const SpriteSelectPage::Cell* SpriteSelectPage::GetCell(int gridIndex) const
{
    return gridIndex >= 0 && gridIndex < int(m_cells.size()) ? &m_cells[size_t(gridIndex)] : nullptr;
}
void SpriteSelectPage::GridItemTriggerEvent(int gridIndex, GridEvent event) const
{
    if (auto* cell = GetCell(gridIndex); cell && cell->events) cell->events->TriggerEvent(event);
}
void SpriteSelectPage::GridItemSetEquip(int gridIndex, bool equipped)
{
    GridItemTriggerEvent(gridIndex, equipped ? GridEvent::OnEquipped : GridEvent::OnRemoved);
    if (auto* cell = GetCell(gridIndex)) cell->item->m_isInRoster = equipped;
    (equipped ? m_onSpriteEquipped : m_onSpriteUnequipped).Fire();
}
void SpriteSelectPage::Lock(int gridIndex, GridEvent because) const
{
    if (auto* cell = GetCell(gridIndex)) cell->item->m_locked = true;
    GridItemTriggerEvent(gridIndex, because);
}
void SpriteSelectPage::Unlock(int gridIndex) const
{
    if (auto* cell = GetCell(gridIndex)) cell->item->m_locked = false;
    GridItemTriggerEvent(gridIndex, GridEvent::OnEnabled);
}

int SpriteSelectPage::GetGridIndex(int inventoryIndex) const
{
    auto found = std::ranges::find(m_inventoryIndices, inventoryIndex);
    return inventoryIndex < 0 || found == m_inventoryIndices.end() ? -1 : int(found - m_inventoryIndices.begin());
}
int SpriteSelectPage::GetInventoryIndex(int gridIndex) const
{
    return gridIndex >= 0 && gridIndex < int(m_inventoryIndices.size()) ? m_inventoryIndices[size_t(gridIndex)] : -1;
}
Ref<SpriteInstance> SpriteSelectPage::GetSprite(int gridIndex) const
{
    auto inventory = SpriteInventory::Instance();
    return inventory ? inventory->GetSprite(GetInventoryIndex(gridIndex)) : nullptr;
}
Ref<DurableSpriteInstance> SpriteSelectPage::SelectedDurable() const
{
    auto companion = Selected();
    return companion ? companion.As<DurableSpriteInstance>() : nullptr;
}

// The most important first, and of these the grown ones.
static bool ComesBefore(const SpriteInstance& a, const SpriteInstance& b)
{
    auto rank = [](const SpriteInstance& companion) {
        bool durable = companion.Type() == SpriteDefines::SpriteType::Durable;
        return std::tuple(companion.Parent()->SortWeighting(), durable, durable ? companion.GetAbstractLevel() : 0);
    };
    return rank(a) > rank(b);
}

void SpriteSelectPage::BuildInventory()
{
    ClearInventory();
    auto inventory = SpriteInventory::Instance();
    if (!inventory) return;
    // Whoever is meant stays the same, wherever he stands afterwards.
    std::vector<int*> kept{&m_selectedGridIndex};
    for (auto* slots : {&m_spriteSlots, &m_spriteSlotsAtStart})
        for (int& gridIndex : *slots) kept.push_back(&gridIndex);
    for (int* index : kept) *index = GetInventoryIndex(*index);

    m_inventoryIndices.clear();
    for (int i = 0; i < inventory->GetNumSprites(); ++i)
        if (inventory->GetSprite(i)) m_inventoryIndices.push_back(i);
    int owned = int(m_inventoryIndices.size()), unlocked = inventory->NumUnlockedSlots();
    std::stable_sort(m_inventoryIndices.begin(), m_inventoryIndices.begin() + std::clamp(unlocked, 0, owned),
                     [&](int a, int b) { return ComesBefore(*inventory->GetSprite(a), *inventory->GetSprite(b)); });
    for (int gridIndex = 0; gridIndex < owned; ++gridIndex) {
        auto companion = GetSprite(gridIndex);
        bool durable = companion->Type() == SpriteDefines::SpriteType::Durable;
        CreateGridItem(durable ? SpriteGridItem::Type::Durable : SpriteGridItem::Type::Consumable, companion);
        if (gridIndex >= unlocked) Lock(gridIndex, GridEvent::OnDisabledSlotsFull);
    }
    for (int* index : kept) *index = GetGridIndex(*index);

    for (int place = owned; place < unlocked; ++place) CreateNewEmptySlot(m_places >= 0 && place >= m_places);
    m_places = unlocked;
    AddRowFiller();
}

bool SpriteSelectPage::IsRowForSale(int places)
{
    auto vendor = Vendor::Instance();
    auto inventory = SpriteInventory::Instance();
    auto row = vendor ? vendor->GetProduct(Vendor::ProductNames::SpriteInventoryRowProductName) : nullptr;
    return row && inventory && SpriteSlotImageSelector::AreCompanionsOpen() &&
           inventory->NumUnlockedSlots() < row->GetCostIndexCount() * places;
}

void SpriteSelectPage::AddRowFiller()
{
    if (!HasRowForSale()) return;
    for (int missing = m_gridRowSize - int(m_cells.size()) % m_gridRowSize; missing > 0; --missing) {
        CreateNewEmptySlot(false);
        Lock(int(m_cells.size()) - 1, GridEvent::OnDisabledSlotsFull);
    }
    m_setAddRow = true;
}

void SpriteSelectPage::CreateGridItem(SpriteGridItem::Type type, Ref<SpriteInstance> companion)
{
    if (!m_spriteButtonTemplate || !m_spriteGrid) return;
    auto& object = Copy(*m_spriteButtonTemplate, &m_spriteGrid->Owner());
    object.SetLocalScale(Vector3(1, 1, 1));
    object.SetActive(true);
    m_cells.push_back({Ref<SceneObject>(&object), object.GetBelow<SpriteGridItem>(true),
                       object.GetBelow<SpriteGridItemEvents>(true), object.GetBelow<SpriteImageSelector>(true)});
    auto& cell = m_cells.back();
    int gridIndex = int(m_cells.size()) - 1;
    cell.item->m_itemType = type;
    if (type == SpriteGridItem::Type::Durable) cell.item->m_itemLevel = companion->GetAbstractLevel() + 1;
    if (cell.image) cell.image->SetSprite(companion, true);
    GridItemTriggerEvent(gridIndex, type == SpriteGridItem::Type::Empty        ? GridEvent::OnEmpty
                                    : type == SpriteGridItem::Type::Consumable ? GridEvent::OnIsConsumable
                                    : type == SpriteGridItem::Type::Durable    ? GridEvent::OnIsDurable
                                                                               : GridEvent::OnAddSlot);
}

void SpriteSelectPage::CreateNewEmptySlot(bool fireEvent)
{
    CreateGridItem(SpriteGridItem::Type::Empty, nullptr);
    if (fireEvent) GridItemTriggerEvent(int(m_cells.size()) - 1, GridEvent::OnNewlyCreatedSlot);
}

void SpriteSelectPage::ClearInventory()
{
    m_cells.clear();
    if (!m_spriteGrid) return;
    auto& grid = m_spriteGrid->Owner();
    while (auto cell = grid.Child(0)) { // destroyed ones would count until the frame is over
        cell->SetActive(false);
        cell->SetParent(nullptr);
        Destroy(*cell);
    }
}
void SpriteSelectPage::RebuildInventory()
{
    ClearInventory();
    m_buildInventory = true;
}

// On the last cell of the row that is for sale: across its empty places, or below the faces of those who wait for room.
void SpriteSelectPage::SetAddRowButton()
{
    for (auto& cell : m_cells)
        if (auto old = std::exchange(cell.item->m_addRowButtonChild, nullptr)) Destroy(*old);
    auto inventory = SpriteInventory::Instance();
    int first = inventory ? inventory->NumUnlockedSlots() : 0;
    auto* cell = inventory ? GetCell(first + m_gridRowSize - 1) : nullptr;
    if (!cell || !m_addRowButton) return;
    auto& button = Copy(*m_addRowButton, cell->object.Get());
    if (auto* rect = button.GetRect())
        rect->SetAnchoredPosition({rect->AnchoredPosition().x, GetSprite(first) ? -m_spriteGrid->cellSize.y / 4 : 0});
    button.SetLocalScale(Vector3(1, 1, 1));
    button.SetActive(true);
    cell->item->m_addRowButtonChild = &button;
}

} // namespace Krell
