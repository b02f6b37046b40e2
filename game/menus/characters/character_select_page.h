// CharacterSelectPage: here the player puts the team together, buys runners and makes them better. One of the team's
// three places is selected; a runner who is chosen takes it. The team is saved when the page is left.
#pragma once
#include "engine/ui/widget.h"
#include "game/menus/characters/carousel.h"
#include "game/menus/characters/character_content.h"
#include "game/ui/gui_group.h"
#include "game/ui/property_reference.h"

namespace Krell {
class PlayerStateWriter;
}

namespace Velox::UI::Content {

class CharacterSelectPage : public MenuPage {
    TYPE(CharacterSelectPage)
public:
    enum class SelectMode { CharacterLeft, CharacterCentre, CharacterRight }; // also the place in the team
    using Character = CharacterDefines::Type;

    static Ref<CharacterSelectPage> Instance();
    static SelectMode ScreenSelectMode(); // the place that the page opens on
    static void SetScreenSelectMode(SelectMode mode);

    // --- the team
    Character GetCharacterInSlot(int slot) const { return m_characterSlots.at(size_t(slot)); }
    Character CurrentlySelectedCharacter() const { return GetCharacterInSlot(m_currentCharacterSlot); }
    bool InTeam(Character character, int& slot) const;
    bool GetEmptySlot(int& slot) const { return InTeam(Character::None, slot); }
    bool AnySelectedCharacterIsLocked() const;
    void AddToCurrentSlot(Character character);
    void CurrentCharacterSlotChanged(int slot);
    void SaveTeam(PlayerStateWriter* writer); // none: in one of its own
    void SaveTeamFromDoneButton();
    void DialogGeneralInformationConfirm(); // the team as it was, and back

    // --- buying
    void PurchaseCharacter();                      // the selected one
    void UpdatePurchaseState(Character character); // he was bought, and takes the selected place
    void UnpurchasedCharacter() {}                 // for authored buttons
    int SelectedCharacterLevel() const;
    void UpgradeAbilityLevel() { UpgradeAbilityLevelOf(CurrentlySelectedCharacter()); }
    void UpgradeAbilityLevelOf(Character character);
    void UpgradeConfirmed();
    void GetEvolvePoint(int& point) const; // 1 or 2; unchanged elsewhere

    // --- what is shown
    void ShowAbilityLevel() const;
    void RefreshUpgradeAbilityButton();
    void UpdateSlotInformation() const;
    void UpdateCharacterSelected() const;
    void OnShowRunnersButtonClicked();

    void Show(const Value& parameters = {}) override;
    void Hide() override;
    void OnCreate() override;
    void OnPause(bool paused) override;
    void OnQuit() override { OnPause(true); }

private:
    bool UpdateCharacterSlots(Character character); // false: nothing to change
    void OnTeamChanged();
    void TellTeamView() const;    // of the selected place
    Character WhomToShow() const; // in the strip
    void ShowWhoIsOwned();        // there, too
    void UpdateBannerGradients() const;
    void UpdateCarouselBorders() const;
    void ShowButtons(Character character) const;
    void ShowTexts(Character character);

    std::array<Character, 3> m_characterSlots{}, m_characterSlotAtStart{}; // the second: as last saved
    int m_currentCharacterSlot = 1;
    std::vector<Ref<CharacterSlotSpecificContent>> m_characterSlotSpecificContent; // in the team's order
    std::vector<Ref<SceneObject>> m_selectionMarks;                                // one for each place
    Ref<Carousel> m_carousel;
    Connection m_purchased;
    uint64_t m_upgradedIn = 0; // frame

    std::string m_characterName, m_coreAbilityName, m_characterUpgradableAbilityName,
        m_characterUpgradableAbilityNameShort, m_characterUpgradableAbilityValue,
        m_characterUpgradableAbilityValuePrefix, m_characterNextLevelBenefit, m_characterPurchaseCost;

    std::vector<PropertyReference> m_abilityLevelDisplay; // five marks for the level within its stage
    PropertyReference m_purchaseCharacterInteraction, m_purchaseCharacterButton, m_abilityUpgradeButton,
        m_abilityEvolveButton;
    PropertyReference m_purchaseCharacterCost, m_abilityUpgradeCost; // below an object with a ProductPriceHelper
    PropertyReference SubAbility1ColourProperty, SubAbility2ColourProperty;
    Colour SubAbility1LockedColour{1, 1, 1}, SubAbility1UnLockedColour{1, 1, 1}, SubAbility2LockedColour{1, 1, 1},
        SubAbility2UnLockedColour{1, 1, 1};
    Colour m_charBorderColourUnselected{1, 1, 1}, m_charBorderColourInTeam{1, 1, 1};
    Ref<Button> m_abilityUpgradeInteractive, m_showRunnersButton, m_infoButtonInteraction;
    CallbackList m_onShowCharacter, m_onFilledSlotSelected, m_onEmptySlotSelected;
};
ENUM(CharacterSelectPage::SelectMode, CharacterLeft, CharacterCentre, CharacterRight)

} // namespace Velox::UI::Content
