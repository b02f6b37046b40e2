#include "game/runscreens/ftue/ftue_sequence.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

DESCRIBE(FTUESequenceStep, Component) { MEMBERS(IsComplete, m_onStart, m_onComplete, Complete, Reset) }
DESCRIBE(FTUESequence, Component)
{
    MEMBERS(m_activePhase, m_PhasesInactiveOn, m_autoCompletePhase, m_onSequenceStart, m_onSequenceComplete,
            m_onSequenceWaiting, m_steps, Complete)
    PRIVATE_MEMBERS(Event_OnPhaseStart, Event_OnPhaseComplete)
}

void FTUESequenceStep::Start()
{
    IsComplete = false;
    m_active = true;
    m_onStart.Fire();
}
void FTUESequenceStep::Complete()
{
    if (!m_active) return;
    IsComplete = true;
    m_active = false;
    m_onComplete.Fire();
}

bool FTUESequence::IsDue() const
{
    auto& tutorial = TutorialView::Current();
    return tutorial.IsPhaseActive(m_activePhase) && !tutorial.IsAnyPhaseActive(m_PhasesInactiveOn);
}

void FTUESequence::OnEnable()
{
    for (auto* event : {"OnPhaseStart", "OnPhaseComplete"}) QXEventDispatch::RegisterInterest(event, this);
    if (IsDue())
        Start();
    else if (!TutorialView::Current().IsPhaseComplete(m_activePhase))
        m_onSequenceWaiting.Fire();
}

void FTUESequence::Start()
{
    m_currentStepIndex = 0;
    m_stepActive = false;
    m_seqenceActive = true;
    m_onSequenceStart.Fire();
    StartStep();
}
void FTUESequence::StartStep()
{
    auto step = size_t(m_currentStepIndex) < m_steps.size() ? m_steps[size_t(m_currentStepIndex)] : nullptr;
    if (!step) return; // a missing one halts the sequence
    m_stepActive = true;
    step->Start();
}

void FTUESequence::OnFrame()
{
    if (!m_seqenceActive || size_t(m_currentStepIndex) >= m_steps.size()) return;
    auto& step = m_steps[size_t(m_currentStepIndex)];
    if (m_stepActive && step && step->IsComplete) {
        m_stepActive = false;
        if (size_t(++m_currentStepIndex) == m_steps.size()) Complete();
    } else if (!m_stepActive)
        StartStep();
}

void FTUESequence::Complete()
{
    if (!m_seqenceActive) return;
    m_seqenceActive = false;
    m_onSequenceComplete.Fire();
    if (m_autoCompletePhase) TutorialView::Current().CompletePhase(m_activePhase, false);
}

void FTUESequence::Event_OnPhaseStart()
{
    if (!m_seqenceActive && IsDue()) Start();
}
void FTUESequence::Event_OnPhaseComplete()
{
    auto& tutorial = TutorialView::Current();
    if (!m_seqenceActive || tutorial.IsPhaseActive(m_activePhase) || tutorial.IsAnyPhaseActive(m_PhasesInactiveOn)) return;
    m_seqenceActive = false;
    m_onSequenceComplete.Fire();
}

} // namespace Krell
