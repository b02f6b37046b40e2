// The pause page's buttons and switches.
//
// So far: missions or the event that is run for, going on, ending the run, music and sounds.
#pragma once
#include "engine/ui/widget.h"
#include "game/namespaces.h"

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
    Ref<SceneObject> m_mission, m_event; // panels: one of them is shown
    Ref<Toggle> m_musicToggleOn, m_sfxToggleOn;
};

} // namespace Krell
