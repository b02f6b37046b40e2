// Leafs through the catalogue of companions: gives, removes, upgrades and equips the one shown.
#include "game/devtools/debugmenu/debug_button.h"
#include "game/profile/companions/sprite_database.h"
#include "game/profile/companions/sprite_drop_manager.h"
#include "game/profile/companions/sprite_inventory.h"

namespace Velox::DebugMenu {

// m_sprites is filled once, at creation, and m_spriteIndex marks the entry shown. The handlers
// that act on the shown companion check IsReady(), make their change and then call SpriteChanged()
// to bring texts and buttons in line. What the player owns isn't kept here: Owned() asks the
// inventory anew, so no index grows stale between two clicks.
class SpriteDebugHandler : public Component {
    TYPE(SpriteDebugHandler)
public:
    void OnCreate() override;
    void SpriteChanged();
    std::string GetSpriteLevelText(const SpriteDefinition& definition) const;

    void OnSelectSpriteClicked();
    void OnPurchaseSpriteClicked();
    void OnRemoveSpriteClicked();
    void OnUpgradeSpriteClicked();
    void OnEquipSpriteClicked();
    void OnUnequipSpriteClicked();
    void OnResetSpriteClicked();
    void OnClearInventoryClicked();
    void OnDecreaseDropTimeClicked();

private:
    // There is a companion to show, and somewhere to keep it.
    bool IsReady() const { return !m_sprites.empty() && SpriteInventory::Instance() && PlayerState::Instance(); }
    // Needs a filled list, so callers check IsReady() first. OnSelectSpriteClicked manages
    // without, since its loop doesn't run for an empty list.
    const SpriteDefinition& Current() const { return m_sprites[size_t(m_spriteIndex)]; }
    bool IsDurable() const { return Current().Type == SpriteDefines::SpriteType::Durable; }
    // Of several equal companions this finds the first, so removing and equipping act on that
    // copy.
    int Owned() const { return SpriteInventory::Instance()->FindFirstIndexOf(Current()); } // -1: none
    // Takes an inventory index, or -1 to empty the slot.
    void PutIntoSlot(int slot, int index, PlayerStateWriter& writer);

    Ref<Button> m_selectSpriteButton, m_purchaseSpriteButton, m_removeSpriteButton, m_upgradeSpriteButton,
        m_equipSpriteButton, m_unequipSpriteButton, m_resetSpriteButton, m_clearInventoryButton,
        m_decreaseDropTimeButton;
    Ref<Text> m_spriteTypeText, m_currentSpriteText, m_spriteLevelText;
    int m_spriteIndex = 0;
    std::vector<SpriteDefinition> m_sprites;
};
DESCRIBE(SpriteDebugHandler, Component)
{
    MEMBERS(m_selectSpriteButton, m_purchaseSpriteButton, m_removeSpriteButton, m_upgradeSpriteButton,
            m_equipSpriteButton, m_unequipSpriteButton, m_resetSpriteButton, m_clearInventoryButton,
            m_decreaseDropTimeButton)
    MEMBERS(m_spriteTypeText, m_currentSpriteText, m_spriteLevelText, SpriteChanged)
    MEMBERS(OnSelectSpriteClicked, OnPurchaseSpriteClicked, OnRemoveSpriteClicked, OnUpgradeSpriteClicked,
            OnEquipSpriteClicked, OnUnequipSpriteClicked, OnResetSpriteClicked, OnClearInventoryClicked,
            OnDecreaseDropTimeClicked)
}

void SpriteDebugHandler::OnCreate()
{
    using Self = SpriteDebugHandler;
    HookButtons(*this, {{m_selectSpriteButton, &Self::OnSelectSpriteClicked},
                        {m_purchaseSpriteButton, &Self::OnPurchaseSpriteClicked},
                        {m_removeSpriteButton, &Self::OnRemoveSpriteClicked},
                        {m_upgradeSpriteButton, &Self::OnUpgradeSpriteClicked},
                        {m_equipSpriteButton, &Self::OnEquipSpriteClicked},
                        {m_unequipSpriteButton, &Self::OnUnequipSpriteClicked},
                        {m_resetSpriteButton, &Self::OnResetSpriteClicked},
                        {m_clearInventoryButton, &Self::OnClearInventoryClicked},
                        {m_decreaseDropTimeButton, &Self::OnDecreaseDropTimeClicked}});
    // Without a database the list stays empty, IsReady() is false and the call below blanks the
    // texts.
    if (auto catalogue = SpriteDatabase::Instance()) m_sprites = catalogue->GetAllEnabledSprites();
    SpriteChanged();
}

void SpriteDebugHandler::SpriteChanged()
{
    // Current() would reach into an empty list without this way out. The buttons keep the state
    // they have.
    if (!IsReady()) {
        for (auto& text : {m_spriteTypeText, m_currentSpriteText, m_spriteLevelText}) Write(text, "");
        return;
    }
    Write(m_spriteTypeText, "Type: " + std::string(NameOf(Current().Type)));
    Write(m_currentSpriteText, Current().Name.value_or(""));
    Write(m_spriteLevelText, GetSpriteLevelText(Current()));
    SafeSetActive(m_spriteLevelText, IsDurable());

    int index = Owned();
    // The slot is looked up only for an owned companion, so -1 isn't passed on as an inventory
    // index.
    bool owned = index >= 0, equipped = owned && PlayerState::Instance()->GetSlotForSpriteInventoryIndex(index) >= 0;
    if (!owned || IsDurable()) SafeSetActive(m_purchaseSpriteButton, !owned); // of the others he may have several
    SafeSetActive(m_removeSpriteButton, owned);
    SafeSetActive(m_upgradeSpriteButton, owned && IsDurable());
    SafeSetActive(m_resetSpriteButton, owned && IsDurable());
    // Equip and unequip exclude each other; for a companion that isn't owned both are hidden.
    SafeSetActive(m_equipSpriteButton, owned && !equipped);
    SafeSetActive(m_unequipSpriteButton, equipped);
}

// Expects an inventory, which SpriteChanged has checked through IsReady(). Levels count from 0 but
// are shown from 1: a companion at level 0 reads "Level1". One that the inventory doesn't return
// as a durable gives an empty text.
std::string SpriteDebugHandler::GetSpriteLevelText(const SpriteDefinition& definition) const
{
    auto inventory = SpriteInventory::Instance();
    auto companion = inventory->GetSpriteAsDurable(inventory->FindFirstIndexOf(definition));
    return companion ? "Level" + ToText(companion->GetLevel() + 1) : "";
}

void SpriteDebugHandler::OnSelectSpriteClicked()
{
    auto catalogue = SpriteDatabase::Instance();
    // Steps on to the next companion that is enabled in the game, wrapping at the end: with 5
    // entries, index 4 goes to (4 + 1) % 5 = 0. Each entry is tried at most once, so if none is
    // enabled the index ends where it began. An empty list skips the loop and with it the division
    // by zero.
    for (size_t tried = 0; catalogue && tried < m_sprites.size(); ++tried) {
        m_spriteIndex = (m_spriteIndex + 1) % int(m_sprites.size());
        if (catalogue->IsSpriteEnabledInGame(Current())) break;
    }
    SpriteChanged();
}

void SpriteDebugHandler::OnPurchaseSpriteClicked()
{
    if (!IsReady()) return;
    auto inventory = SpriteInventory::Instance();
    WithPlayerStateWriter("OnPurchaseSpriteClicked", [&](PlayerStateWriter& writer) {
        // Adds a new instance and takes no price for it.
        inventory->Add(inventory->CreateSpriteInstance(Current()), writer);
    });
    SpriteChanged();
}

void SpriteDebugHandler::OnRemoveSpriteClicked()
{
    if (!IsReady()) return;
    WithPlayerStateWriter("OnRemoveSpriteClicked", [&](PlayerStateWriter& writer) {
        // The index is looked up right before its use; -1, for none owned, leaves the inventory as
        // it is.
        if (int index = Owned(); index >= 0) SpriteInventory::Instance()->Remove(index, writer);
    });
    SpriteChanged();
}

void SpriteDebugHandler::OnUpgradeSpriteClicked()
{
    if (!IsReady()) return;
    // Does nothing if the inventory has no durable companion to return for this entry. Unlike the
    // other changes, the upgrade is not given a writer.
    if (auto companion = SpriteInventory::Instance()->GetSpriteAsDurable(Owned())) companion->Upgrade();
    SpriteChanged();
}

// SetSpriteSlots takes the whole set at once, so the present slots are read first and one of them
// is replaced. If three slots hold 4, -1 and 7, putting index 2 into slot 1 hands over 4, 2 and 7.
// The slot must lie between 0 and MaxLoadedSprites - 1, as the array isn't checked.
void SpriteDebugHandler::PutIntoSlot(int slot, int index, PlayerStateWriter& writer)
{
    std::array<int, SpriteDefines::MaxLoadedSprites> slots;
    for (int i = 0; i < int(slots.size()); ++i) slots[i] = PlayerState::Instance()->GetSpriteInventoryIndexInSlot(i);
    slots[size_t(slot)] = index;
    SpriteInventory::Instance()->SetSpriteSlots(slots, writer);
}

void SpriteDebugHandler::OnEquipSpriteClicked()
{
    if (!IsReady()) return;
    auto profile = PlayerState::Instance();
    int slot = 0;
    // Looks for the first slot that is both unlocked and empty. The bound is tested first, so the
    // profile isn't asked about a slot past the last.
    while (slot < SpriteDefines::MaxLoadedSprites &&
           !(profile->GetSpriteSlotUnlocked(slot) && profile->GetSpriteInventoryIndexInSlot(slot) < 0))
        ++slot;
    if (slot == SpriteDefines::MaxLoadedSprites) slot = 1; // the middle one gives way
    WithPlayerStateWriter("OnEquipSpriteClicked", [&](PlayerStateWriter& writer) {
        if (int index = Owned(); index >= 0) PutIntoSlot(slot, index, writer);
    });
    SpriteChanged();
}

void SpriteDebugHandler::OnUnequipSpriteClicked()
{
    if (!IsReady()) return;
    WithPlayerStateWriter("OnUnequipSpriteClicked", [&](PlayerStateWriter& writer) {
        int index = Owned();
        // A companion that isn't owned, or that sits in no slot, ends up as -1 and nothing is
        // written.
        int slot = index < 0 ? -1 : PlayerState::Instance()->GetSlotForSpriteInventoryIndex(index);
        if (slot >= 0) PutIntoSlot(slot, -1, writer);
    });
    SpriteChanged();
}

void SpriteDebugHandler::OnResetSpriteClicked()
{
    if (!IsReady()) return;
    if (IsDurable()) OnUpgradeSpriteClicked(); // shows the purchase, too
    // Fetched by a fresh lookup after the step above; without a companion no writer is opened.
    if (auto companion = SpriteInventory::Instance()->GetSprite(Owned()))
        WithPlayerStateWriter("OnResetSpriteClicked", [&](PlayerStateWriter& writer) { companion->Reset(writer); });
    SpriteChanged();
}

void SpriteDebugHandler::OnClearInventoryClicked()
{
    if (!IsReady()) return;
    WithPlayerStateWriter("OnSpriteClearInventoryButtonClicked",
                          [](PlayerStateWriter& writer) { SpriteInventory::Instance()->ClearInventory(writer); });
}

void SpriteDebugHandler::OnDecreaseDropTimeClicked()
{
    // Each click takes off 3600 seconds, one hour. It needs neither a companion nor an inventory,
    // hence no IsReady().
    if (auto drops = SpriteDropManager::Instance()) drops->DecreaseSpriteDropTime(TimeSpan::FromSeconds(3600));
}

} // namespace Velox::DebugMenu
