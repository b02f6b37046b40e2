/*
 * Fires callbacks that depend on the team page: by the mode noted when the component was enabled,
 * or by the evolve point of the selected character.
 */
#include "game/menus/characters/character_select_events.h"

namespace Velox::UI::Content {

DESCRIBE(CharacterSelectEvents, Component)
{
    MEMBERS(m_selectedMode, m_enabled, m_OnActivationLeft, m_OnActivationCentre, m_OnActivationRight, FireEvents)
}
DESCRIBE(CharacterEvolveEvents, Component) { MEMBERS(m_OnEvolve1, m_OnEvolve2, m_OnDeactivate) }

void CharacterSelectEvents::OnAfterFrame()
{
    if (!m_enabled) return;
    // Cleared before firing, so that a callback may ask for another round.
    m_enabled = false;
    using enum CharacterSelectPage::SelectMode;
    switch (m_selectedMode) {
    case CharacterLeft: m_OnActivationLeft.Fire(); return;
    case CharacterCentre: m_OnActivationCentre.Fire(); return;
    case CharacterRight: m_OnActivationRight.Fire(); return;
    }
}

void CharacterEvolveEvents::OnEnable()
{
    // Stays 0 without a page or an evolve point, and then neither list fires.
    int point = 0;
    if (auto page = CharacterSelectPage::Instance()) page->GetEvolvePoint(point);
    if (point == 1) m_OnEvolve1.Fire();
    if (point == 2) m_OnEvolve2.Fire();
}

} // namespace Velox::UI::Content
