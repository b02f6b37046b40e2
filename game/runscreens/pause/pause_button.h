// PauseButton: stops the run. Not again before the run goes on.
#pragma once
#include "engine/objects/component.h"
#include "game/namespaces.h"

namespace Krell {

class PauseButton : public Component {
    TYPE(PauseButton)
public:
    void Press();

    void OnEnable() override;
    void OnDisable() override;

private:
    void Event_OnGamePause() { FollowPause(); }
    void Event_OnGameUnpause() { FollowPause(); }
    void FollowPause();
};

// Takes all pause buttons off the screen while something else has the word.
class PauseButtonController : public Component {
    TYPE(PauseButtonController)
public:
    void HidePauseButtons();
    void ShowPauseButtons(); // those that were hidden last
};

} // namespace Krell
