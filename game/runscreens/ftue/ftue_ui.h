// What screens show for the tutorial.
//
// FTUEUIComponent switches a piece of a screen on and off with the tutorial's phases.
// FTUETutorialMessageCycler shows one of several messages, and the next one when it appears again; or the first one to
// a runner in the air and the second one to a runner on the ground.
#pragma once
#include "engine/objects/callback_list.h"
#include "game/foundation/character_defines.h"
#include "game/ui/page_systems.h"
#include "game/views/tutorial_view.h"

namespace Krell {

class FTUEUIComponent : public Component {
    TYPE(FTUEUIComponent)
public:
    void UpdateActivation();
    void ResetAndRevaluate();                                              // tells its state again
    bool CanBeReached() const { return DialogSystem::Instance().Empty(); } // what lies below a dialog can't

    void OnEnable() override;

private:
    using Phase = TutorialView::Phase;
    bool ShouldBeActive() const;
    bool IsWaiting() const; // none of its phases has come yet
    void Tell(bool active);
    void Event_OnPhaseStart();
    void Event_OnPhaseComplete();
    void Event_PlayerStateLoadComplete(const Value&) { ResetAndRevaluate(); }

    Phase m_PhasesActiveOn{};                     // any of them
    CharacterDefines::Type m_requiredCharacter{}; // who has to lead the team; None: anybody
    bool m_ActiveIfReplayingGameplayTutorial = false, m_inactiveWhileReplaying = false; // whatever the phase
    CallbackList m_onActivate, m_onDeactivate, m_onWaiting;
    bool m_active = false;
};

class FTUETutorialMessageCycler : public Component {
    TYPE(FTUETutorialMessageCycler)
public:
    static Ref<FTUETutorialMessageCycler> LastActive(); // whose message was the last to be dismissed

    void OnCreate() override;
    void OnEnable() override { ChooseForRunner(); }
    void OnFrame() override;
    void OnDisable() override;

private:
    void ChooseForRunner();
    void Turn(int steps);
    void Event_RewindTutorialMessage(); // the player has to do it again: the same message once more
    std::vector<Ref<SceneObject>> m_mesageElements;
    int m_index = 0;
    bool m_firstIsForTheAir = false;
};

} // namespace Krell
