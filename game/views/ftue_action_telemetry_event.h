// FTUEActionTelemetryEvent: a step of the tutorial that is worth telling the analysts. Content puts it beside what the
// player does; the tutorial's manager sends it.
#pragma once
#include "game/views/tutorial_view.h"

namespace Krell {

class FTUEActionTelemetryEvent : public Component {
    TYPE(FTUEActionTelemetryEvent)
public:
    void TriggerFTUEActionTelemetryEvent() { TutorialView::Current().SendStep(*this); }

    std::string m_StepID, m_StepName;
    int m_EventPriority = 0;
    bool m_OnlyTriggerOnce = true;        // for each profile
    bool m_requiresFTUEToBeActive = true; // one of these phases:
    TutorialView::Phase m_PhasesToSendOn{};
};

} // namespace Krell
