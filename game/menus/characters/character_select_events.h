// CharacterSelectEvents: fires a list of calls for the slot on which the team page was opened.
// CharacterEvolveEvents: fires one while the selected character is about to evolve.
#pragma once
#include "game/menus/characters/character_select_page.h"

namespace Velox::UI::Content {

class CharacterSelectEvents : public Component {
    TYPE(CharacterSelectEvents)
public:
    void FireEvents() { m_enabled = true; } // at the end of this frame's updates
    void OnEnable() override { m_selectedMode = CharacterSelectPage::ScreenSelectMode(); }
    void OnAfterFrame() override;

private:
    CharacterSelectPage::SelectMode m_selectedMode = CharacterSelectPage::SelectMode::CharacterCentre;
    bool m_enabled = false;
    CallbackList m_OnActivationLeft, m_OnActivationCentre, m_OnActivationRight;
};

class CharacterEvolveEvents : public Component {
    TYPE(CharacterEvolveEvents)
public:
    void OnEnable() override;
    void OnDisable() override { m_OnDeactivate.Fire(); }

private:
    CallbackList m_OnEvolve1, m_OnEvolve2, m_OnDeactivate;
};

} // namespace Velox::UI::Content
