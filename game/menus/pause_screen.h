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
    void Enable(); // each time the page is shown
    bool ShowQuitButton() const;
    void ToggleMusicVolume();
    void ToggleSfxVolume();

private:
    Ref<SceneObject> m_mission, m_event;        // panels: one of them is shown
    Ref<ConfirmationButton> m_quitConfirmation; // an event's run isn't given up by a slip
    Ref<Toggle> m_musicToggleOn, m_sfxToggleOn;
};

} // namespace Krell
