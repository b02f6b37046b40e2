// CharacterSelectPage: here the player puts the team together. One of its three places is selected; a runner who is
// chosen takes it. The team is saved when the page is left.
//
// So far: the team. Buying runners and their abilities follows with the systems behind them.
#pragma once
#include "game/menus/characters/carousel.h"
#include "game/menus/characters/character_content.h"
#include "game/ui/gui_group.h"

namespace Krell {
class PlayerStateWriter;
}
namespace Velox::UI {
class Carousel;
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

    Character GetCharacterInSlot(int slot) const { return m_characterSlots.at(size_t(slot)); }
    Character CurrentlySelectedCharacter() const { return GetCharacterInSlot(m_currentCharacterSlot); }
    bool InTeam(Character character, int& slot) const;
    void AddToCurrentSlot(Character character);
    void CurrentCharacterSlotChanged(int slot);
    void SaveTeamFromDoneButton();
    void SaveTeam(PlayerStateWriter* writer);      // none: in one of its own
    void UpdatePurchaseState(Character character); // he was bought, and takes the selected place

    void Show(const Value& parameters = {}) override;
    void Hide() override;
    void OnCreate() override;

private:
    bool UpdateCharacterSlots(Character character); // false: nothing to change
    void OnTeamChanged();
    void MarkTeamInCarousel() const;
    void ShowSelection();
    Ref<Carousel> GetCarousel() const;

    std::array<Character, 3> m_characterSlots{};
    int m_currentCharacterSlot = 1;
    std::vector<Ref<CharacterSlotSpecificContent>> m_characterSlotSpecificContent; // in the team's order
    std::vector<Ref<SceneObject>> m_selectionMarks;                                // one for each place
    Ref<CharacterSpecificContent> m_selectedContent; // of the runner in the selected place
    Ref<Carousel> m_carousel;
    Connection m_purchased;
    CallbackList m_onFilledSlotSelected, m_onEmptySlotSelected;
};
ENUM(CharacterSelectPage::SelectMode, CharacterLeft, CharacterCentre, CharacterRight)

} // namespace Velox::UI::Content
