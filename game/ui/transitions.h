// How groups appear and disappear, and small helpers that fire authored callbacks later or by name.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/ui/gui_group.h"

namespace Krell {

// Runs on its own object and tells the group when it is done, unless that has been destroyed.
class GuiPageTransition : public Component {
    TYPE(GuiPageTransition)
public:
    void StartTransitionIn(Ref<GuiGroup> group) { StartRoutine(Run(group, true)); }
    void StartTransitionOut(Ref<GuiGroup> group) { StartRoutine(Run(group, false)); }

protected:
    virtual Routine ProcessTransitionOut(Ref<GuiGroup> group);
    virtual Routine ProcessTransitionIn(Ref<GuiGroup> group);

private:
    Routine Run(Ref<GuiGroup> group, bool in);
};

class FadeTransition : public GuiPageTransition {
    TYPE(FadeTransition)
public:
    static Ref<FadeTransition> Instance(); // the one created last
    static float GetTransitionInTime(const GuiGroup& group);
    static float GetTransitionOutTime(const GuiGroup& group);
    void OnCreate() override;

protected:
    Routine ProcessTransitionOut(Ref<GuiGroup> group) override;
    Routine ProcessTransitionIn(Ref<GuiGroup> group) override;
};

// Brightens the whole screen between two menu pages. One at a time: a request during one is dropped.
class MenuBloomTransition : public SceneSingleton<MenuBloomTransition> {
    TYPE(MenuBloomTransition)
public:
    void StartTransition(float halfDuration, bool stopAtWhite);
    void FinishTransition() { m_stalled = false; } // releases one that is held at its brightest
    void OnCreate() override;

private:
    Routine Bloom(float halfDuration);
    void SetAlpha(float share);
    float m_maxAlpha = 1;
    Ref<CanvasGroup> m_canvasGroup;
    bool m_enabled = false, m_stalled = false;
};

class RequestBloomTransition : public Component {
    TYPE(RequestBloomTransition)
public:
    void RequestTransition();
    void FinishTransition();

private:
    Ref<GuiPage> m_page; // the one on the own object when not set
    float m_transitionTime = 0.25f;
    bool m_stopAtWhite = true;
};

class DelayedCallbackEvent : public Component {
    TYPE(DelayedCallbackEvent)
public:
    void Trigger();
    void OnDisable() override { m_triggerActive = false; } // the wait has ended without firing

private:
    Routine Wait();
    CallbackList m_event;
    float m_delayTime = 0; // seconds of real time
    bool m_blockMultipleTriggers = false, m_triggerActive = false;
};

struct NamedCallbackEvent {
    std::string m_eventName;
    CallbackList m_event;
};
RECORD(NamedCallbackEvent, m_eventName, m_event)

class AnimatableEvent : public Component {
    TYPE(AnimatableEvent)
public:
    void TriggerEvent(const std::string& name); // from animations

private:
    std::vector<NamedCallbackEvent> m_namedEvents;
};

} // namespace Krell
