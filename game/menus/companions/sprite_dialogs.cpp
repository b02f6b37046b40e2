#include "game/menus/companions/sprite_dialogs.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/menus/companions/companion_texts.h"
#include "game/menus/companions/sprite_select_page.h"
#include "game/menus/companions/sprite_slot_widgets.h"
#include "game/menus/product_price_helper.h"
#include "game/profile/inventory/prize_box_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/ui/parts.h"

namespace Krell {

using TextId = LanguageStringIdentifier;

DESCRIBE(SpriteDropDialog, DialogPage)
{
    MEMBERS(m_onConsumableAwarded, m_onDurableAwarded, m_title, m_level, m_ability, m_image, OnDoneButton)
}
DESCRIBE(SpriteEvolveDialog, Component) { MEMBERS(m_title, m_ability, m_level, m_xpReward, m_experience, m_image, OnShow) }
DESCRIBE(SpriteSlot, DialogPage)
{
    MEMBERS(m_productID, m_slot2Title, m_slot2Desc, m_slot3Title, m_slot3Desc, m_priceHelper, PurchaseButtonClicked)
    PROPERTY(CostIndex, CostIndex, SetCostIndex)
    READONLY(ProductID, ProductID)
}
DESCRIBE(DialogSpriteInventory, Component)
{
    MEMBERS(m_content, OnShow, OnConfirmed)
    READONLY(Name, Name)
    READONLY(Ability, Ability)
    READONLY(Level, Level)
    READONLY(HasLevel, HasLevel)
    READONLY(SalePrice, SalePrice)
    READONLY(Row, Row)
    READONLY(Image, Image)
}

// --- who came --------------------------------------------------------------------------------------------------------

void SpriteDropDialog::Show(const Value& parameters)
{
    DialogPage::Show(parameters);
    auto& companion = *SpriteWon;
    if (!companion) return;
    Write(m_title, TextOf(TextId::LABEL_SPRITE_WON, CompanionTexts::Name(*companion)));
    Write(m_ability, CompanionTexts::Ability(*companion, CompanionTexts::Effect(*companion)));
    Write(m_image, companion->DisplayImage());
    if (companion->Type() == SpriteDefines::SpriteType::Durable) {
        m_onDurableAwarded.Fire();
        Write(m_level, CompanionTexts::Level(*companion));
    } else
        m_onConsumableAwarded.Fire();
}

void SpriteDropDialog::HideComplete()
{
    if (auto boxes = PrizeBoxManager::Instance()) boxes->AwardNextPrizeInBox(AnalyticsReason::SpritePrizeBox);
    DialogPage::HideComplete();
}

void SpriteDropDialog::OnDoneButton()
{
    DialogSystem::Instance().CloseCurrentPage();
    auto& menu = MenuSystem::Instance();
    if (!menu.CurrentPage()) {
        menu.MoveToPage(MenuPageIdentifier::landing);
    } else if (menu.CurrentPageID() == int32_t(MenuPageIdentifier::sprite_drop)) {
        SpriteSelectPage::AutoSelectSprite(*SpriteWon); // it opens some frames later
        menu.MoveToPreviousPage();
    }
}

// --- who evolved -----------------------------------------------------------------------------------------------------

void SpriteEvolveDialog::OnShow(const Value& data)
{
    if (auto* properties = data.As<DialogProperties>()) SetDialogProperties(*properties);
}

void SpriteEvolveDialog::SetDialogProperties(const DialogProperties& properties)
{
    Write(m_title, TextOf(TextId::LABEL_SPRITE_EVOLVED, properties.m_name));
    Write(m_ability, properties.m_ability);
    Write(m_level, std::to_string(properties.m_level));
    Write(m_xpReward, NumberText(properties.m_xpReward));
    SafeSetActive(m_experience, properties.m_xpReward > 0);
    Write(m_image, properties.m_image);
}

// --- another place ---------------------------------------------------------------------------------------------------

int SpriteSlot::NextCostIndex()
{
    int unlocked = 0;
    for (int slot = 0; slot < SpriteDefines::MaxLoadedSprites; ++slot)
        unlocked += SpriteSlotImageSelector::IsThisSlotUnlocked(slot);
    return unlocked - 1;
}

void SpriteSlot::PrepareDialog(int slotNum, Ref<SceneObject> slotObj)
{
    m_slot = slotNum;
    m_SlotObject = slotObj;
    m_costIndex = NextCostIndex();
}

void SpriteSlot::Show(const Value& parameters)
{
    DialogPage::Show(parameters);
    if (m_priceHelper) m_priceHelper->RefreshFields();
    for (auto& text : {m_slot2Title, m_slot2Desc})
        if (text) text->SetActive(m_costIndex == 0);
    for (auto& text : {m_slot3Title, m_slot3Desc})
        if (text) text->SetActive(m_costIndex == 1);
}

void SpriteSlot::PurchaseButtonClicked()
{
    auto vendor = Vendor::Instance();
    if (!vendor || m_slot < 0 || !IsShowing() || SpriteSlotImageSelector::IsThisSlotUnlocked(m_slot)) return;
    DialogSystem::Instance().CloseCurrentPage();
    PurchaseContext purchase(m_productID);
    purchase.Reason = AnalyticsReason::SpriteSlotPurchase;
    purchase.Renew = [slot = m_slot](PurchaseContext& now) {
        now.PurchaseIndex = NextCostIndex();
        return !SpriteSlotImageSelector::IsThisSlotUnlocked(slot);
    };
    vendor->AttemptPurchase(
        purchase, [slot = m_slot, object = m_SlotObject](bool success, PlayerStateWriter* writer, VendorContext&) {
            if (!success) return true;
            Unlock(slot, object, *writer);
            if (auto page = SpriteSelectPage::Instance()) page->SlotChanged(slot); // the next companion goes there
            return true;
        });
}

void SpriteSlot::Unlock(int slot, Ref<SceneObject> slotObject, PlayerStateWriter& writer)
{
    writer.PlayerState().SetSpriteSlotUnlocked(slot, true);
    if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(PlayerStats::GenericStat::SpritesUnlocked, 1);
    QXEventDispatch::GenerateEvent("OnUnlockSprite");
    if (auto selector = slotObject ? slotObject->Get<SpriteSlotImageSelector>() : nullptr) selector->Refresh();
    if (auto locks = Objects::FindFirst<SpriteSlotLock>()) locks->ReassessSlotButtons();
}

// --- questions -------------------------------------------------------------------------------------------------------

void DialogSpriteInventory::OnShow(const Value& data)
{
    auto* properties = data.As<DisplayProperties>();
    m_properties = properties ? *properties : DisplayProperties();
    for (size_t mode = 0; mode < m_content.size(); ++mode)
        if (m_content[mode]) m_content[mode]->SetActive(int(mode) == int(m_properties.m_displayMode));
}

void DialogSpriteInventory::OnConfirmed()
{
    // Once: the dialog is still there while it closes.
    if (auto callback = std::exchange(m_properties.m_confirmationCallback, nullptr)) callback();
}

void DialogSpriteInventoryHelper::OpenDialogSpriteInventory(DialogSpriteInventory::DisplayProperties properties)
{
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::sprite_inventory_popups, std::move(properties));
}

} // namespace Krell
