/*
 * Lets the player pause the run, and keeps the button unusable while it is paused. The controller
 * switches the objects of all found buttons off and later on again; on their return OnEnable reads
 * the pause state afresh, as they heard no events meanwhile.
 */
#include "game/runscreens/pause/pause_button.h"
#include "engine/app/session.h"
#include "engine/objects/objects.h"
#include "engine/ui/widget.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/pause_system.h"

namespace Krell {

DESCRIBE(PauseButton, Component)
{
    MEMBERS(Press)
    PRIVATE_MEMBERS(Event_OnGamePause, Event_OnGameUnpause)
}
DESCRIBE(PauseButtonController, Component) { MEMBERS(HidePauseButtons, ShowPauseButtons) }

// Each time it is seen: it may have been hidden while the run was stopped or went on.
void PauseButton::OnEnable()
{
    for (auto* event : {"OnGamePause", "OnGameUnpause"}) QXEventDispatch::RegisterInterest(event, this);
    FollowPause();
}
void PauseButton::OnDisable() { QXEventDispatch::UnregisterAllInterests(this); }

void PauseButton::FollowPause()
{
    auto pause = PauseSystem::Instance();
    if (auto button = Get<Button>()) button->interactable = !(pause && pause->IsPaused());
}
void PauseButton::Press()
{
    if (auto pause = PauseSystem::Instance()) pause->RequestPause(true);
}

// Shared by all controllers, so one may show what another has hidden.
static Session<std::vector<Ref<SceneObject>>> s_hidden;

void PauseButtonController::HidePauseButtons()
{
    auto buttons = Objects::FindAll<PauseButton>();
    // Clearing the list now would leave ShowPauseButtons with nothing to bring back.
    if (buttons.empty()) return; // they are hidden already
    s_hidden->clear();
    for (auto& button : buttons) s_hidden->push_back(&button->Owner());
    for (auto& button : *s_hidden) button->SetActive(false);
}
void PauseButtonController::ShowPauseButtons()
{
    // A button may have been destroyed since it was hidden; its reference is then empty.
    for (auto& button : *s_hidden)
        if (button) button->SetActive(true);
}

} // namespace Krell
