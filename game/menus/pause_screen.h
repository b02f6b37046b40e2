// The pause page's buttons and switches.
//
// So far: missions, going on, ending the run, music and sounds. Events follow with the systems behind them.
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
    Ref<SceneObject> m_mission; // the missions' panel
    Ref<Toggle> m_musicToggleOn, m_sfxToggleOn;
};

} // namespace Krell
