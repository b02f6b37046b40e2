#include "game/menus/landing_screen.h"
#include "game/menus/characters/character_select_page.h"

namespace Krell {

DESCRIBE(LandingScreen, Component)
{
    MEMBERS(m_characterSelectLeft, m_characterSelectCentre, m_characterSelectRight, OnCharacterLeftClicked,
            OnCharacterCentreClicked, OnCharacterRightClicked)
}

using Velox::UI::Content::CharacterSelectPage;
using enum CharacterSelectPage::SelectMode;
void LandingScreen::OnCharacterLeftClicked() { CharacterSelectPage::SetScreenSelectMode(CharacterLeft); }
void LandingScreen::OnCharacterCentreClicked() { CharacterSelectPage::SetScreenSelectMode(CharacterCentre); }
void LandingScreen::OnCharacterRightClicked() { CharacterSelectPage::SetScreenSelectMode(CharacterRight); }

void LandingScreen::OnCreate()
{
    if (m_characterSelectLeft) m_characterSelectLeft->onClick.Add(*this, &LandingScreen::OnCharacterLeftClicked);
    if (m_characterSelectCentre) m_characterSelectCentre->onClick.Add(*this, &LandingScreen::OnCharacterCentreClicked);
    if (m_characterSelectRight) m_characterSelectRight->onClick.Add(*this, &LandingScreen::OnCharacterRightClicked);
}

} // namespace Krell
