// The pause page: missions or the event that is run for, going on, ending the run, music and sounds.
#pragma once
#include "game/menus/dialogs/confirmation_button.h"

namespace Krell {

class RequestPause : public Component {
    TYPE(RequestPause)
public:
    void Pause();
    void Unpause();
    void Quit(); // the run
};

class PauseScreenContent : public Component {
    TYPE(PauseScreenContent)
public:
    void Enable();        // each time the page is shown
    void HidePauseMenu(); // and hidden
    void SettingsPressed();
    void MissionsPressed();
    void EventsPressed();
    void ToggleMusicVolume();
    void ToggleSfxVolume();
    void ReplayTutorial(); // in the next run

private:
    enum class Panel { Main, Settings };
    void ShowPanel(Panel panel);

    Ref<SceneObject> m_event, m_mission, m_settings;                     // panels: one of them is shown
    Ref<SceneObject> m_eventsButton, m_missionsButton, m_settingsButton; // lead from one to the other
    Ref<SceneObject> m_quitButton;
    bool m_showingEvent = false;                // it is the main panel, in place of the missions
    Ref<ConfirmationButton> m_quitConfirmation; // an event's run isn't given up by a slip
    Ref<Toggle> m_musicToggleOn, m_sfxToggleOn;
};

} // namespace Krell
