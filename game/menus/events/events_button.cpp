#include "game/menus/events/events_button.h"
#include "engine/app/time.h"
#include "game/profile/events/events_controller.h"

namespace Krell {

using enum EventsButtonContentHandler::EventsButtonMode;

DESCRIBE(EventsButtonContentHandler, Component)
{
    MEMBERS(m_winGRN, m_eventNameDetails, m_eventTimerDetails, m_scrollViewport, m_scrollContent,
            m_eventNameDetailsText, m_eventTimerDetailsText, m_cycleTime, m_readingSpeed, m_numberOfOscillations,
            m_textScrollStartEndPause, m_scrollRect, m_buttonCallout, m_buttonCalloutAnimation)
}

DESCRIBE(EventButton, Component)
{
    MEMBERS(m_index, OnClick)
    READONLY(Index, Index)
}

void EventButton::OnClick()
{
    if (m_index < 0) EventsController::m_shownEvent = nullptr;
}

void EventsButtonContentHandler::OnEnable()
{
    if (m_buttonCallout && !m_buttonCalloutAnimation.empty()) m_buttonCallout->Play(m_buttonCalloutAnimation);
    StartRoutine(Cycle());
}

bool EventsButtonContentHandler::FindBestEventToDisplay()
{
    auto events = EventsController::Instance();
    m_bestEvent = events ? events->GetEventForLandingScreenEventButton() : nullptr;
    return m_bestEvent != nullptr;
}

void EventsButtonContentHandler::UpdateDisplayElements(EventsButtonMode mode)
{
    auto button = Get<Button>();
    bool isShown = !button || button->interactable;
    if (m_winGRN) m_winGRN->SetActive(isShown && mode == WinGRN);
    if (m_eventNameDetails) m_eventNameDetails->SetActive(isShown && mode == EventName);
    if (m_eventTimerDetails) m_eventTimerDetails->SetActive(isShown && mode == TimerCountdown);
}

Routine EventsButtonContentHandler::Cycle()
{
    for (;;) {
        UpdateDisplayElements(WinGRN);
        co_await Seconds(std::max(m_cycleTime, 0.1f));
        if (FindBestEventToDisplay()) co_await StartRoutine(ShowName());
        if (FindBestEventToDisplay()) co_await StartRoutine(ShowTime());
    }
}

// --- the name: one that is too long goes to and fro ------------------------------------------------------------------

float EventsButtonContentHandler::ScrollSpeed(float viewport, float content, int oscillations, float cycleTime,
                                              float readingSpeed)
{
    float sweeps = float(std::max(oscillations, 1)), base = viewport * sweeps / cycleTime;
    return sweeps / (cycleTime + readingSpeed * ((content - viewport) / (base == 0 ? 1 : base)));
}

static float WidthOf(const Ref<SceneObject>& object)
{
    auto* rect = object ? object->GetRect() : nullptr;
    return rect ? rect->Width() : 0;
}

// A short name stands in the middle.
void EventsButtonContentHandler::FillViewport(float width)
{
    if (m_eventNameDetailsText) m_eventNameDetailsText->fitWidth = false;
    if (auto* rect = m_scrollContent ? m_scrollContent->GetRect() : nullptr) rect->SetSize({width, rect->Height()});
}

Routine EventsButtonContentHandler::ShowName()
{
    UpdateDisplayElements(EventName);
    if (m_eventNameDetailsText) {
        m_eventNameDetailsText->text = m_bestEvent->Title();
        m_eventNameDetailsText->fitWidth = true;
    }
    if (m_scrollRect) m_scrollRect->SetHorizontalPosition(0);
    co_await EndOfFrame(); // the text's width is known
    float viewport = WidthOf(m_scrollViewport), content = WidthOf(m_scrollContent);
    if (content <= viewport || !m_scrollRect) {
        FillViewport(viewport);
        co_await Seconds(m_cycleTime);
        co_return;
    }
    float speed = ScrollSpeed(viewport, content, m_numberOfOscillations, m_cycleTime, m_readingSpeed);
    co_await Seconds(m_textScrollStartEndPause);
    for (float way = 0; way <= float(std::max(m_numberOfOscillations, 1)); way += speed * Time::Delta()) {
        if (m_scrollRect) m_scrollRect->SetHorizontalPosition(1 - std::abs(std::fmod(way, 2.f) - 1));
        co_await NextFrame();
    }
    co_await Seconds(m_textScrollStartEndPause);
}

// --- the time --------------------------------------------------------------------------------------------------------

Routine EventsButtonContentHandler::ShowTime()
{
    UpdateDisplayElements(TimerCountdown);
    for (double start = Time::Real(); m_bestEvent && Time::Real() - start < m_cycleTime;) {
        if (m_eventTimerDetailsText) m_eventTimerDetailsText->text = m_bestEvent->TimeStatus();
        co_await Seconds(1);
    }
}

} // namespace Krell
