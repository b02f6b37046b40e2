// What the SpriteSelectPage sells, and what it buys back.
#include "game/menus/companions/companion_texts.h"
#include "game/menus/companions/sprite_dialogs.h"
#include "game/menus/companions/sprite_select_page.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/store/vendor.h"
#include "game/ui/page_systems.h"
#include "game/views/tutorial_view.h"

namespace Krell {

using Question = DialogSpriteInventory::DisplayProperties;

static Question Ask(Ref<SpriteSelectPage> page, DialogSpriteInventory::Mode mode, auto confirmed)
{
    Question question;
    question.m_displayMode = mode;
    question.m_confirmationCallback = [page, confirmed] {
        if (page) confirmed(*page);
    };
    return question;
}

// --- selling a companion ---------------------------------------------------------------------------------------------

// The lessons need the first companion until he has run.
bool SpriteSelectPage::CanSell() const
{
    using enum TutorialView::Phase;
    auto& tutorial = TutorialView::Current();
    return !tutorial.IsPhaseActive(FTUE_Sprite_Equip_First_sprite) && !tutorial.IsPhaseActive(FTUE_Run_With_Sprite);
}

void SpriteSelectPage::OnSellSpriteButton()
{
    auto companion = Selected();
    if (!companion || m_evolvePanelActive || !CanSell()) return;
    m_spriteToSellIndex = m_selectedGridIndex;
    auto question = Ask(Ref<SpriteSelectPage>(this), DialogSpriteInventory::Mode::SpriteConfirmation,
                        [](SpriteSelectPage& page) { page.OnSellSpriteConfirmed(); });
    question.m_price = companion->RingBreakdownValue();
    question.m_image = companion->DisplayImage();
    if (auto durable = SelectedDurable()) question.m_level = durable->GetLevel() + 1;
    question.m_name = m_currentSpriteName;
    question.m_ability = m_currentSpriteAbility;
    question.m_salePrice = m_currentSpriteSalePrice;
    DialogSpriteInventoryHelper::OpenDialogSpriteInventory(std::move(question));
}

void SpriteSelectPage::OnSellSpriteConfirmed()
{
    auto companion = GetSprite(m_spriteToSellIndex);
    auto vendor = Vendor::Instance();
    if (!companion || !vendor) return;
    m_onSpriteSold.Fire();
    WithPlayerStateWriter("OnSellSpriteConfirmed", [&](PlayerStateWriter& writer) {
        RewardContext price(Vendor::ProductNames::GoldRingProductName, companion->RingBreakdownValue(),
                            AnalyticsReason::SpriteSold);
        if (vendor->RewardContent(price, writer)) RemoveSprite(m_spriteToSellIndex, writer);
    });
    DialogSystem::Instance().CloseCurrentPage();
    m_spriteToSellIndex = -1;
}

void SpriteSelectPage::RemoveSprite(int gridIndex, PlayerStateWriter& writer)
{
    if (auto inventory = SpriteInventory::Instance()) inventory->Remove(GetInventoryIndex(gridIndex), writer);
    OnSpriteRemoved(gridIndex);
    OnTeamChanged();
    SaveTeam(writer);
    RebuildInventory();
}

void SpriteSelectPage::OnSpriteRemoved(int gridIndex)
{
    int removed = GetInventoryIndex(gridIndex);
    m_inventoryIndices.erase(m_inventoryIndices.begin() + gridIndex);
    for (int& index : m_inventoryIndices)
        if (index >= removed) --index;
    m_inventoryIndices.push_back(-1);

    auto follow = [gridIndex](int& index) { index = index == gridIndex ? -1 : index > gridIndex ? index - 1 : index; };
    if (m_evolveIngredients) std::ranges::for_each(*m_evolveIngredients, follow);
    if (m_selectedGridIndex == gridIndex) GridItemSetEquip(gridIndex, false);
    follow(m_selectedGridIndex);
    for (int& place : m_spriteSlots) {
        if (place < gridIndex) continue;
        GridItemSetEquip(place, false);
        follow(place);
        if (place >= 0) GridItemSetEquip(place, true);
    }
}

// --- a place beside the runner ---------------------------------------------------------------------------------------

void SpriteSelectPage::OnAddSlotButton()
{
    DialogSpriteInventoryHelper::OpenDialogSpriteInventory(
        Ask(Ref<SpriteSelectPage>(this), DialogSpriteInventory::Mode::SlotConfirmation,
            [](SpriteSelectPage& page) { page.OnAddSlotConfirmed(); }));
}

void SpriteSelectPage::OnAddSlotConfirmed()
{
    DialogSystem::Instance().CloseCurrentPage();
    Vendor::Instance()->AttemptPurchase(Vendor::ProductNames::SpriteInventorySlotProductName, 0, true,
                                        [](bool success, PlayerStateWriter* writer, VendorContext&) {
                                            for (int slot = 0; success && slot < Slots; ++slot) {
                                                if (SpriteSlotImageSelector::IsThisSlotUnlocked(slot)) continue;
                                                SpriteSlot::Unlock(slot, nullptr, *writer);
                                                return true;
                                            }
                                            return false; // there is none left: nothing is taken
                                        });
}

// --- a row of the grid -----------------------------------------------------------------------------------------------

int SpriteSelectPage::NextRow() const
{
    auto inventory = SpriteInventory::Instance();
    return inventory && m_gridRowSize > 0 ? inventory->NumUnlockedSlots() / m_gridRowSize : 0;
}

void SpriteSelectPage::OnAddRowButton()
{
    if (!HasRowForSale()) return;
    auto question = Ask(Ref<SpriteSelectPage>(this), DialogSpriteInventory::Mode::RowConfirmation,
                        [](SpriteSelectPage& page) { page.OnAddRowConfirmed(); });
    question.m_row = NextRow();
    DialogSpriteInventoryHelper::OpenDialogSpriteInventory(std::move(question));
}

void SpriteSelectPage::OnAddRowConfirmed()
{
    if (m_gridRowSize <= 0) return;
    DialogSystem::Instance().CloseCurrentPage();
    PurchaseContext purchase(Vendor::ProductNames::SpriteInventoryRowProductName);
    purchase.Renew = [places = m_gridRowSize](PurchaseContext& now) {
        now.PurchaseIndex = SpriteInventory::Instance()->NumUnlockedSlots() / places;
        return Vendor::Instance()->GetProduct(now.ProductID)->GetSupportsProductCostIndex(now.PurchaseIndex);
    };
    Vendor::Instance()->AttemptPurchase(purchase, [page = Ref<SpriteSelectPage>(this), places = m_gridRowSize](
                                                      bool success, PlayerStateWriter* writer, VendorContext&) {
        if (!success) return true;
        SpriteInventory::Instance()->UnlockSlots(places, *writer);
        if (page) page->RebuildInventory();
        return true;
    });
}

} // namespace Krell
