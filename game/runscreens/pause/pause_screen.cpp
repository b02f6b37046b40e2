/*
 * Runs the pause page: RequestPause passes the player's wishes on to the pause system, and
 * PauseScreenContent fills the page and switches its panels. Enable has to run at each opening,
 * since it decides between event and missions, and ShowPanel, the buttons and the quit
 * confirmation all go by that choice. HidePauseMenu is its counterpart and takes the banner away.
 */
#include "game/runscreens/pause/pause_screen.h"
#include "game/menus/missions/mission_box.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/progression/mission_manager.h"
#include "game/run/global_settings.h"
#include "game/run/pause_system.h"
#include "game/runscreens/ftue/ftue_manager.h"
#include "game/store/ads/krell_ad_settings.h"
#include "game/ui/parts.h"

namespace Krell {

DESCRIBE(RequestPause, Component) { MEMBERS(Pause, Unpause, Quit) }
DESCRIBE(PauseScreenContent, Component)
{
    MEMBERS(m_quitConfirmation, m_event, m_mission, m_settings, m_eventsButton, m_missionsButton, m_settingsButton,
            m_quitButton, m_musicToggleOn, m_sfxToggleOn)
    MEMBERS(Enable, HidePauseMenu, SettingsPressed, MissionsPressed, EventsPressed, ToggleMusicVolume, ToggleSfxVolume, ReplayTutorial)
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

// --- the panels ------------------------------------------------------------------------------------------------------

void PauseScreenContent::ShowPanel(Panel panel)
{
    // The main panel is either the event or the missions, never both. In the settings just one
    // button leads back, the one that matches m_showingEvent.
    bool isMain = panel == Panel::Main;
    SafeSetActive(m_event, isMain && m_showingEvent);
    SafeSetActive(m_mission, isMain && !m_showingEvent);
    SafeSetActive(m_settings, !isMain);
    SafeSetActive(m_settingsButton, isMain);
    SafeSetActive(m_eventsButton, !isMain && m_showingEvent);
    SafeSetActive(m_missionsButton, !isMain && !m_showingEvent);
}
void PauseScreenContent::SettingsPressed() { ShowPanel(Panel::Settings); }
// Both ways back ask for the same panel; m_showingEvent settles which of the two appears.
void PauseScreenContent::MissionsPressed() { ShowPanel(Panel::Main); }
void PauseScreenContent::EventsPressed() { ShowPanel(Panel::Main); }

void PauseScreenContent::Enable()
{
    using Velox::UI::Content::MissionBox;
    auto boxes = m_mission ? m_mission->GetAllBelow<MissionBox>(true) : std::vector<Ref<MissionBox>>();
    for (auto& box : boxes) box->Refresh(true);
    auto events = EventsController::Instance();
    // Must be known before ShowPanel below, which picks the main panel by it.
    m_showingEvent = events && events->HasEnrolledEvent();
    SafeSetActive(m_event, false); // it reads the event when it is switched on
    ShowPanel(Panel::Main);
    // Set both ways, so that a demand from an earlier opening doesn't outlast its event.
    if (m_quitConfirmation) m_quitConfirmation->SetConfirmRequired(m_showingEvent);
    auto pause = PauseSystem::Instance();
    // Without a pause system there is no quit button either.
    SafeSetActive(m_quitButton, pause && pause->ShowQuitButton());
    if (auto missions = MissionManager::Instance()) missions->StoreCompletedMissionProgress(nullptr);
    AdvertUtility::ShowBannerAdvert(BannerType::MediumRectangle, AdBannerPlacement::PauseMenu);
    auto settings = GlobalSettings::Instance();
    // Stands after the panels and the banner, which don't need the settings; only the toggles are
    // left as they were.
    if (!settings) return;
    // Any volume above 0 counts as on, so 0.4 ticks the toggle. It is set silently because
    // ToggleMusicVolume would turn that 0.4 into 1.
    if (m_musicToggleOn) m_musicToggleOn->SetOnSilently(settings->MusicVolume() > 0);
    if (m_sfxToggleOn) m_sfxToggleOn->SetOnSilently(settings->SfxVolume() > 0);
}

// Has to name the same banner type that Enable shows.
void PauseScreenContent::HidePauseMenu() { AdvertUtility::HideBannerAdvert(BannerType::MediumRectangle); }

// --- the settings ----------------------------------------------------------------------------------------------------

void PauseScreenContent::ReplayTutorial()
{
    if (auto tutorial = FTUEManager::Instance()) tutorial->ReplayTutorial();
}
void PauseScreenContent::ToggleMusicVolume()
{
    auto settings = GlobalSettings::Instance();
    // Knows only full and silent: switching off and on again ends at 1, whatever the volume was
    // before.
    if (settings && m_musicToggleOn) settings->ChangeMusicVolume(m_musicToggleOn->IsOn() ? 1.f : 0.f);
}
void PauseScreenContent::ToggleSfxVolume()
{
    auto settings = GlobalSettings::Instance();
    // As with the music, a volume in between is lost once the toggle is used.
    if (settings && m_sfxToggleOn) settings->ChangeSfxVolume(m_sfxToggleOn->IsOn() ? 1.f : 0.f);
}

} // namespace Krell
