#include "game/menus/landing_screen.h"
#include "game/menus/characters/character_select_page.h"
#include "game/profile/events/events_controller.h"

namespace Krell {

DESCRIBE(LandingScreen, Component)
{
    MEMBERS(m_characterSelectLeft, m_characterSelectCentre, m_characterSelectRight, m_eventNotification, m_eventCount,
            OnCharacterLeftClicked, OnCharacterCentreClicked, OnCharacterRightClicked, RefreshEventsNotification)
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
    if (auto events = EventsController::Instance())
        m_eventsChanged = events->OnBannersChanged.Add([this] { RefreshEventsNotification(); });
}

void LandingScreen::RefreshEventsNotification()
{
    auto events = EventsController::Instance();
    int count = events ? events->GetNewEventCount() : 0;
    if (m_eventNotification.IsValid()) m_eventNotification.Set(count > 0);
    if (count > 0 && m_eventCount.IsValid()) m_eventCount.Set(ToText(count));
}

} // namespace Krell
