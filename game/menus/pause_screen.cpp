/*
 * Passes the requests of the pause buttons on to PauseSystem and fills the pause page.
 * RequestPause keeps no state, and its calls do nothing while there is no PauseSystem.
 * PauseScreenContent::Enable chooses between the mission panel and the event panel and sets the
 * toggles from GlobalSettings; the two toggle methods carry the state of the toggles back the
 * other way.
 */
#include "game/menus/pause_screen.h"
#include "game/menus/missions/mission_box.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/progression/mission_manager.h"
#include "game/run/global_settings.h"
#include "game/run/pause_system.h"

namespace Krell {

DESCRIBE(RequestPause, Component) { MEMBERS(Pause, Unpause, Quit) }
DESCRIBE(PauseScreenContent, Component)
{
    MEMBERS(m_mission, m_event, m_quitConfirmation, m_musicToggleOn, m_sfxToggleOn, Enable, ToggleMusicVolume,
            ToggleSfxVolume)
    READONLY(ShowQuitButton, ShowQuitButton)
}

void RequestPause::Pause()
{
    if (auto pause = PauseSystem::Instance()) pause->RequestPause(true);
}
void RequestPause::Unpause()
{
    if (auto pause = PauseSystem::Instance()) pause->RequestUnpause();
}

void RequestPause::Quit()
{
    if (auto pause = PauseSystem::Instance()) pause->RequestQuit();
}

bool PauseScreenContent::ShowQuitButton() const
{
    auto pause = PauseSystem::Instance();
    return pause && pause->ShowQuitButton();
}

void PauseScreenContent::Enable()
{
    using Velox::UI::Content::MissionBox;
    auto boxes = m_mission ? m_mission->GetAllBelow<MissionBox>(true) : std::vector<Ref<MissionBox>>();
    for (auto& box : boxes) box->Refresh(true);
    auto events = EventsController::Instance();
    // Needs the event panel too: without one, an enrolled event leaves the missions on show.
    bool showsEvent = m_event && events && events->HasEnrolledEvent();
    if (m_event) m_event->SetActive(false); // it reads the event when it is switched on
    if (m_event) m_event->SetActive(showsEvent);
    if (m_mission) m_mission->SetActive(!showsEvent);
    if (m_quitConfirmation) m_quitConfirmation->SetConfirmRequired(showsEvent);
    if (auto missions = MissionManager::Instance()) missions->StoreCompletedMissionProgress(nullptr);
    auto settings = GlobalSettings::Instance();
    if (!settings) return;
    // Any volume above 0 shows as on, 0.3 as well as 1. The silent call is for filling in the
    // page, where the player has changed nothing.
    if (m_musicToggleOn) m_musicToggleOn->SetOnSilently(settings->MusicVolume() > 0);
    if (m_sfxToggleOn) m_sfxToggleOn->SetOnSilently(settings->SfxVolume() > 0);
}

void PauseScreenContent::ToggleMusicVolume()
{
    auto settings = GlobalSettings::Instance();
    // Writes full volume or none, so a volume of 0.3 that is switched off and on again comes back
    // as 1.
    if (settings && m_musicToggleOn) settings->ChangeMusicVolume(m_musicToggleOn->IsOn() ? 1.f : 0.f);
}
void PauseScreenContent::ToggleSfxVolume()
{
    auto settings = GlobalSettings::Instance();
    if (settings && m_sfxToggleOn) settings->ChangeSfxVolume(m_sfxToggleOn->IsOn() ? 1.f : 0.f);
}

} // namespace Krell
