#include "game/ui/transitions.h"
#include "game/foundation/game_clock.h"

namespace Krell {

DESCRIBE(GuiPageTransition, Component) {}
DESCRIBE(FadeTransition, GuiPageTransition) {}
DESCRIBE(MenuBloomTransition, SingletonComponent) { MEMBERS(m_maxAlpha, FinishTransition) }
DESCRIBE(RequestBloomTransition, Component)
{
    MEMBERS(m_page, m_transitionTime, m_stopAtWhite, RequestTransition, FinishTransition)
}
DESCRIBE(DelayedCallbackEvent, Component) { MEMBERS(m_event, m_delayTime, m_blockMultipleTriggers, Trigger) }
DESCRIBE(AnimatableEvent, Component) { MEMBERS(m_namedEvents, TriggerEvent) }

// --- transitions -----------------------------------------------------------------------------------------------------

Routine GuiPageTransition::ProcessTransitionOut(Ref<GuiGroup>) { co_return; }
Routine GuiPageTransition::ProcessTransitionIn(Ref<GuiGroup>) { co_return; }

Routine GuiPageTransition::Run(Ref<GuiGroup> group, bool in)
{
    if (in)
        co_await ProcessTransitionIn(group);
    else
        co_await ProcessTransitionOut(group);
    if (!group) co_return;
    if (in)
        group->ShowComplete();
    else
        group->HideComplete();
}

static Session<Ref<FadeTransition>> s_fade;
Ref<FadeTransition> FadeTransition::Instance() { return *s_fade; }
void FadeTransition::OnCreate() { s_fade = Ref<FadeTransition>(this); }

static float OwnOrUsual(float own, const GuiGroup& group)
{
    if (own >= 0) return own;
    if (dynamic_cast<const DialogPage*>(&group)) return 0.2f;
    return dynamic_cast<const OverlayPage*>(&group) ? 0.1f : 0.3333f;
}
float FadeTransition::GetTransitionInTime(const GuiGroup& group) { return OwnOrUsual(group.ShowDuration(), group); }
float FadeTransition::GetTransitionOutTime(const GuiGroup& group) { return OwnOrUsual(group.HideDuration(), group); }

Routine FadeTransition::ProcessTransitionIn(Ref<GuiGroup> group)
{
    Ref<CanvasGroup> canvas = group ? group->PageCanvasGroup() : nullptr;
    if (!canvas) co_return;
    float time = GetTransitionInTime(*group);
    canvas->alpha = 0; // a wholly transparent frame first
    co_await NextFrame();
    for (float t = 0; t < 1;) {
        if (!group || !canvas) co_return;
        t = time > 0 ? t + TimeDelta::Independent() / time : 1;
        canvas->alpha = Clamp01(t);
        co_await NextFrame();
    }
    if (canvas) canvas->alpha = 1;
}

Routine FadeTransition::ProcessTransitionOut(Ref<GuiGroup> group)
{
    Ref<CanvasGroup> canvas = group ? group->PageCanvasGroup() : nullptr;
    if (!canvas) co_return;
    float time = GetTransitionOutTime(*group);
    for (float t = 0; t < 1;) {
        if (!group || !canvas) co_return;
        t = time > 0 ? t + TimeDelta::Independent() / time : 1;
        canvas->alpha = 1 - Clamp01(t);
        co_await NextFrame();
    }
    if (canvas) canvas->alpha = 0;
}

// --- the bloom -------------------------------------------------------------------------------------------------------

void MenuBloomTransition::OnCreate()
{
    SceneSingleton::OnCreate();
    m_canvasGroup = Get<CanvasGroup>();
}
void MenuBloomTransition::SetAlpha(float share)
{
    if (m_canvasGroup) m_canvasGroup->alpha = Clamp01(share) * m_maxAlpha;
}
void MenuBloomTransition::StartTransition(float halfDuration, bool stopAtWhite)
{
    if (m_enabled) return;
    m_enabled = true;
    m_stalled = stopAtWhite;
    StartRoutine(Bloom(halfDuration));
}
Routine MenuBloomTransition::Bloom(float half)
{
    float t = 0;
    for (; t < half; t += TimeDelta::Independent()) {
        SetAlpha(t / half);
        co_await NextFrame();
    }
    SetAlpha(1);
    auto released = [this] { return !m_stalled; };
    co_await Until(released);
    for (; t > 0; t -= TimeDelta::Independent()) {
        SetAlpha(t / half);
        co_await NextFrame();
    }
    SetAlpha(0);
    m_enabled = false;
}

void RequestBloomTransition::RequestTransition()
{
    auto bloom = MenuBloomTransition::Instance();
    if (!bloom) return;
    Ref<GuiPage> page = m_page ? m_page : Get<GuiPage>();
    bloom->StartTransition(m_transitionTime > 0 || !page ? m_transitionTime : page->PageTransitionDelay(),
                           m_stopAtWhite);
}
void RequestBloomTransition::FinishTransition()
{
    if (auto bloom = MenuBloomTransition::Instance()) bloom->FinishTransition();
}

// --- authored callbacks ----------------------------------------------------------------------------------------------

void DelayedCallbackEvent::Trigger()
{
    if (!m_blockMultipleTriggers || !m_triggerActive) StartRoutine(Wait());
}
Routine DelayedCallbackEvent::Wait()
{
    m_triggerActive = true;
    if (m_delayTime > 0) co_await RealSeconds(m_delayTime);
    m_event.Fire();
    m_triggerActive = false;
}

void AnimatableEvent::TriggerEvent(const std::string& name)
{
    if (name.empty()) return;
    for (auto& event : m_namedEvents)
        if (event.m_eventName == name) event.m_event.Fire();
}

} // namespace Krell
