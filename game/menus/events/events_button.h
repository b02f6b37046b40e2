// EventsButtonContentHandler: what the landing page's way to the events says, in turn: that there is something to win,
// which event ends first, and how long that still goes on.
#pragma once
#include "engine/animation/animator.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/profile/events/event.h"

namespace Krell {

class EventsButtonContentHandler : public Component {
    TYPE(EventsButtonContentHandler)
public:
    enum class EventsButtonMode { WinGRN, EventName, TimerCountdown, Max };

    // Sweeps a second of a name that is wider than its place.
    static float ScrollSpeed(float viewport, float content, int oscillations, float cycleTime, float readingSpeed);

    void OnEnable() override;

private:
    Routine Cycle();
    Routine ShowName();
    Routine ShowTime();
    void UpdateDisplayElements(EventsButtonMode mode);
    bool FindBestEventToDisplay();
    void FillViewport(float width);

    Ref<SceneObject> m_winGRN, m_eventNameDetails, m_eventTimerDetails; // one of them is seen
    Ref<SceneObject> m_scrollViewport, m_scrollContent;                 // of the name
    Ref<Text> m_eventNameDetailsText, m_eventTimerDetailsText;
    float m_cycleTime = 3, m_readingSpeed = 1; // seconds; how much a long name slows its way
    int m_numberOfOscillations = 2;
    float m_textScrollStartEndPause = 0.5f;
    Ref<ScrollView> m_scrollRect;
    Ref<Animator> m_buttonCallout;
    std::string m_buttonCalloutAnimation;

    std::shared_ptr<Event> m_bestEvent;
};
ENUM(EventsButtonContentHandler::EventsButtonMode, WinGRN, EventName, TimerCountdown, Max)

// On a button that leads to the page of the event whose run ended last, whichever event the page has shown before.
class EventButton : public Component {
    TYPE(EventButton)
public:
    int Index() const { return m_index; }
    void OnClick();

private:
    int m_index = 0; // negative: that event
};

} // namespace Krell
