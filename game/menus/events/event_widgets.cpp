#include "game/menus/events/event_widgets.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/menus/events/event_info.h"

namespace Krell {

using enum LanguageStringIdentifier;

DESCRIBE(EventDialogUIButton, Component) { MEMBERS(m_contentController, ShowEventInfo) }
DESCRIBE(EventDialogUITimer, Component) { MEMBERS(m_timeLeftLabelText, m_isLabelDuration, m_contentController) }
DESCRIBE(EventBox, Component)
{
    MEMBERS(m_resetAnimationName, m_iconDaily, m_iconProgress, m_iconGlobal, m_iconRanking, m_textDesc)
}
DESCRIBE(EventPopUp, Component) { MEMBERS(m_hurryUp, m_timesUp, Setup) }

// --- in dialogs ------------------------------------------------------------------------------------------------------

void EventDialogUIButton::OnStart()
{
    m_button = GetBelow<Button>(true);
    if (m_button) m_button->onClick.Add(*this, &EventDialogUIButton::ShowEventInfo);
}
void EventDialogUIButton::ShowEventInfo()
{
    if (!m_event && m_contentController) m_event = m_contentController->CurrentEvent();
    if (m_event) EventInfo::Open(m_event);
}

void EventDialogUITimer::OnStart()
{
    auto events = EventsController::Instance();
    if (!m_event && events) m_event = events->GetEventWithInterstitial();
    if (!m_timeLeftLabelText) m_timeLeftLabelText = GetBelow<Text>(true);
    ShowDuration();
}
void EventDialogUITimer::OnEnable()
{
    if (!m_timeLeftLabelText) m_timeLeftLabelText = GetBelow<Text>(true);
    if (m_contentController) m_event = m_contentController->CurrentEvent();
    ShowDuration();
}
void EventDialogUITimer::ShowDuration()
{
    if (m_event && m_isLabelDuration && m_timeLeftLabelText)
        m_timeLeftLabelText->text = TextOf(LABEL_SPECIAL_EVENT_DURATION, m_event->Duration().Days());
}
void EventDialogUITimer::OnFrame()
{
    if (m_isLabelDuration) return;
    if (!m_event && m_contentController) m_event = m_contentController->CurrentEvent();
    if (m_event && m_timeLeftLabelText) m_timeLeftLabelText->text = m_event->TimeRemainingSimple();
}

// --- elsewhere -------------------------------------------------------------------------------------------------------

void EventBox::OnEnable()
{
    auto animator = Get<Animator>();
    if (animator && !m_resetAnimationName.empty()) animator->Play(m_resetAnimationName);
    auto event = *EventsController::m_lastActiveEvent;
    if (!event) return;
    using enum Event::Classification;
    std::pair<Ref<SceneObject>*, Event::Classification> icons[] = {
        {&m_iconDaily, Daily}, {&m_iconProgress, Progress}, {&m_iconGlobal, Global}, {&m_iconRanking, Ranking}};
    for (auto& [icon, kind] : icons)
        if (*icon) (*icon)->SetActive(event->EventClassification() == kind);
    if (m_textDesc)
        m_textDesc->text = event->AllProgressRewardsCompleted() ? TextOf(EVENT_COMPLETE_HUD) : event->Info();
}

void EventPopUp::Setup()
{
    auto type = *EventsController::m_nextPopUp;
    if (m_hurryUp.IsValid()) m_hurryUp.Set(type == EventPopUpType::HurryUp);
    if (m_timesUp.IsValid()) m_timesUp.Set(type == EventPopUpType::TimesUp);
}

} // namespace Krell
