// SpriteSelectPage: the companions that the player owns, and the three places beside the runner.
//
// Three ways to count companions meet here. A *grid index* is a cell's position, a *slot* one of the three places, and
// an *inventory index* a position in the SpriteInventory; m_inventoryIndices leads from the first to the last. The page
// works on its own copy of the slots and saves it when it is left, and whenever companions go.
//
// The page's own file builds the grid and equips; selling and more room stand in sprite_select_trade.cpp, levels and
// evolutions in sprite_select_evolve.cpp.
#pragma once
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "game/foundation/language_string_identifier.h"
#include "game/menus/companions/sprite_evolve_requirements.h"
#include "game/menus/companions/sprite_grid_item.h"
#include "game/menus/companions/sprite_slot_widgets.h"
#include "game/ui/gui_group.h"

namespace Krell {

struct VendorContext;

class SpriteSelectPage : public MenuPage {
    TYPE(SpriteSelectPage)
public:
    static constexpr int kPlacesInRow = 4;
    static Ref<SpriteSelectPage> Instance();
    // Both are kept until the page is seen: its scene comes and goes.
    static void SetDesiredSlot(int slot);
    static void AutoSelectSprite(std::shared_ptr<SpriteInstance> companion);

    // --- what buttons call
    void SlotChanged(int slot); // a tap on the selected place empties it
    bool OnInteractionButton(int gridIndex);
    void OnEquipButton();
    void OnSellSpriteButton();
    void OnSellSpriteConfirmed();
    void OnAddSlotButton();
    void OnAddSlotConfirmed();
    void OnAddRowButton();
    void OnAddRowConfirmed();
    void DialogGeneralInformationConfirm(); // leaves, with the places as they were last saved
    void OnUpgradeClicked();
    void OnEvolveClicked();
    void OnEvolveIngredientClicked(int ingredient); // -1: closes the panel
    void OnConfirmEvolveClicked();
    void OnConfirmPayForEvolveClicked();

    void SaveTeam(PlayerStateWriter& writer);
    void RebuildInventory(); // when the frame is over
    bool IsSlotEmpty(int slot) const;
    bool IsEquipped(int gridIndex, int* slot = nullptr) const;     // the first place that has him
    int GetGridIndex(int inventoryIndex) const;                    // -1: not there
    Ref<SpriteInstance> GetEvolveIngredient(int ingredient) const; // who was chosen
    bool IsFilling(int ingredient) const { return m_evolvePanelActive && ingredient == m_evolveIngredient; }
    int NextIngredient() const; // which box to tap when the one being filled is full; -1: none
    Ref<DurableSpriteInstance> CurrentUpgradingSprite() const { return m_currentUpgradingSprite; }

    // --- for bindings
    int SelectedSlot() const { return m_selectedSlot; }
    static bool IsRowForSale(int places = kPlacesInRow); // a row that has so many
    bool HasRowForSale() const { return IsRowForSale(m_gridRowSize); }
    bool CanSell() const;
    std::string TimeToNextDrop() const; // empty once it waits to be opened
    int NextRow() const; // which row of the grid is for sale, and with it its price

    bool EvolvePanelActive() const { return m_evolvePanelActive; }
    bool LacksIngredient() const; // nobody here would do for the box being filled
    bool IsFullyGrown() const;    // the selected one
    const std::string& CurrentSpriteName() const { return m_currentSpriteName; }
    const std::string& CurrentSpriteAbility() const { return m_currentSpriteAbility; }
    const std::string& NextSpriteAbility() const { return m_nextSpriteAbility; }
    const std::string& NextUpgradeAbility() const { return m_nextUgradeAbility; }
    const std::string& CurrentSpriteLevel() const { return m_currentSpriteLevel; }
    int CurrentSpriteSalePrice() const { return m_currentSpriteSalePrice; }
    int CurrentSpriteUpgradeIndex() const { return m_currentSpriteUpgradeIndex; }

    void Show(const Value& parameters = {}) override;
    void Hide() override;
    void OnCreate() override;
    void OnFrame() override;
    void OnAfterFrame() override;
    void OnPause(bool paused) override;
    void OnQuit() override { SaveIfChanged(); }

    struct PipUIData {
        Ref<SceneObject> m_spriteLevelPips, m_spriteLevelPipLevelText;
        Ref<engine::Text> m_spriteLevelPipLevelValue;
    };

private:
    using GridEvent = SpriteGridItemEvents::Event;
    using SlotEvent = SpriteSlotController::Event;
    static constexpr int Slots = SpriteDefines::MaxLoadedSprites;
    struct Cell {
        Ref<SceneObject> object; // child i of the grid
        Ref<SpriteGridItem> item;
        Ref<SpriteGridItemEvents> events;
        Ref<SpriteImageSelector> image;
    };

    // --- the grid
    void BuildInventory();
    void ClearInventory();
    void CreateGridItem(SpriteGridItem::Type type, Ref<SpriteInstance> companion);
    void CreateNewEmptySlot(bool fireEvent);
    void AddRowFiller();
    void SetAddRowButton();
    const Cell* GetCell(int gridIndex) const;
    void GridItemTriggerEvent(int gridIndex, GridEvent event) const;
    void GridItemSetEquip(int gridIndex, bool equipped);
    void Lock(int gridIndex, GridEvent because) const;
    void Unlock(int gridIndex) const;
    int GetInventoryIndex(int gridIndex) const;
    Ref<SpriteInstance> GetSprite(int gridIndex) const;
    Ref<SpriteInstance> Selected() const { return GetSprite(m_selectedGridIndex); }
    Ref<DurableSpriteInstance> SelectedDurable() const;
    void SelectNewcomer();
    void ScrollToSelected(bool instant) const;

    // --- selecting and equipping
    void ReadSlots();
    void OpenDesiredSlot();
    void SelectSprite(int gridIndex, int slot);
    void DeSelectSlot(int slot);
    void TriggerSlotEvent(int slot, SlotEvent event) const;
    void MarkEquipped(bool equipped);
    void SaveIfChanged();
    void DoEquip(int gridIndex, int slot);
    void DoUnequip(int slot);
    void ToggleDuplicateBehaviourSprites(bool disable);
    bool HasRivalInOtherSlot(int gridIndex) const;
    void OnTeamChanged();
    void WriteTexts();
    void RefreshSpriteImages();
    void SetParticleSystemColours();

    // --- selling and more room
    void RemoveSprite(int gridIndex, PlayerStateWriter& writer);
    void OnSpriteRemoved(int gridIndex);

    // --- levels and evolutions
    void UpdateSpriteLevel();
    void RefreshEvolveRecipes(bool refreshIngredients);
    void RefreshEvolveButton();
    void ChooseIngredient(int gridIndex);
    void FilterInventory();
    bool PassesFilter(int gridIndex) const;
    bool EvolvePaymentConfirmed(bool success, PlayerStateWriter* writer, const VendorContext& context);

    std::vector<Cell> m_cells;
    std::vector<int> m_inventoryIndices;
    std::array<int, Slots> m_spriteSlots{-1, -1, -1}, m_spriteSlotsAtStart{-1, -1, -1};
    int m_selectedSlot = SpriteSlotImageSelector::InitialUnlockSlot, m_selectedGridIndex = -1, m_spriteToSellIndex = -1;
    int m_places = -1; // unlocked ones in the grid; -1 before it was built
    bool m_dirty = false, m_setAddRow = false, m_buildInventory = false;
    std::string m_currentSpriteName = "Sprite Name", m_currentSpriteAbility = "Sprite Ability",
                m_nextSpriteAbility = "Sprite Ability", m_nextUgradeAbility = "Next Upgrade Ability",
                m_currentSpriteLevel = "LVL";
    int m_currentSpriteSalePrice = 1000, m_currentSpriteUpgradeIndex = 0;
    int m_gridRowSize = kPlacesInRow;

    bool m_evolvePanelActive = false;
    std::optional<SpriteEvolveIngredient> m_evolveFilter;
    int m_evolveIngredient = -1;                         // which one is being chosen
    std::optional<std::vector<int>> m_evolveIngredients; // grid indices, -1 for nobody yet
    Ref<DurableSpriteInstance> m_currentUpgradingSprite;
    bool m_paying = false;     // one step for one press
    uint64_t m_upgradedIn = 0; // frame

    Ref<SceneObject> m_spriteButtonTemplate, m_addRowButton; // copied for each cell; inactive
    Ref<GridLayout> m_spriteGrid;
    Ref<ScrollView> m_spriteGridScrollRect;
    Ref<SpriteImageSelector> m_infoPanelImage, m_buttonPanelImage;
    std::vector<Ref<SpriteSlotImageSelector>> m_spriteSlotImageSelectors;
    std::vector<Ref<SpriteSlotController>> m_spriteSlotControllers;
    Ref<SceneObject> m_upgradeLevelButton, m_evolveLevelButton;
    LanguageStringIdentifier m_nextUpgradeString = LanguageStringIdentifier::SPRITE_NEXT_UPGRADE;
    Ref<engine::Text> m_nextUpgradeObject;
    Ref<SpriteEvolveRequirements> m_infoEvolveRequirements, m_evolveEvolveRequirements;
    PropertyReference m_evolveHint, m_evolveButtonInterable, m_evolveGarnetRingCost;
    std::vector<PipUIData> m_spriteLevelPipData;
    CallbackList m_onDurableSpriteSelected, m_onConsumableSpriteSelected, m_onNoSpriteSelected, m_onSpriteSold,
        m_onSpriteEquipped, m_onSpriteUnequipped, m_onUpgradeConfirmed, m_onSpriteEvolved;
};
RECORD(SpriteSelectPage::PipUIData, m_spriteLevelPips, m_spriteLevelPipLevelText, m_spriteLevelPipLevelValue)

class SpriteStorePage : public MenuPage {
    TYPE(SpriteStorePage)
};

} // namespace Krell
