// LandingPage: the home page, with the team and the start of a run.
//
// So far: the team and free runs; companions, the newsletter and the prompts follow with the systems behind them.
#pragma once
#include "game/menus/characters/character_content.h"
#include "game/ui/gui_group.h"

namespace Velox::UI::Content {

class LandingPage : public MenuPage {
    TYPE(LandingPage)
public:
    void Show(const Value& parameters = {}) override;
    void ShowComplete() override;
    void Hide() override;

    void StartGame();

private:
    void RefreshCharacters();
    std::array<Ref<CharacterSlotSpecificContent>, 3> m_characterSlots;
};

} // namespace Velox::UI::Content
