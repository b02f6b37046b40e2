// FTUESequence: steps that follow one another while the tutorial is in a phase. What a step shows and what ends it is
// authored; at its end the sequence may complete the phase.
#pragma once
#include "engine/objects/callback_list.h"
#include "game/views/tutorial_view.h"

namespace Krell {

class FTUESequenceStep : public Component {
    TYPE(FTUESequenceStep)
public:
    void Start();    // by its sequence
    void Complete(); // by a button, the end of a motion, …; does nothing before the step has started
    void Reset() { IsComplete = false; }

    bool IsComplete = false;
    CallbackList m_onStart, m_onComplete;

private:
    bool m_active = false;
};

class FTUESequence : public Component {
    TYPE(FTUESequence)
public:
    void Complete(); // before its steps are through

    void OnEnable() override;
    void OnFrame() override;

private:
    using Phase = TutorialView::Phase;
    bool IsDue() const;
    void Start();
    void StartStep();
    void Event_OnPhaseStart();
    void Event_OnPhaseComplete();

    Phase m_activePhase{}, m_PhasesInactiveOn{};
    bool m_autoCompletePhase = false;
    CallbackList m_onSequenceStart, m_onSequenceComplete, m_onSequenceWaiting; // waiting: the phase is still to come
    std::vector<Ref<FTUESequenceStep>> m_steps;
    int m_currentStepIndex = 0;
    bool m_stepActive = false, m_seqenceActive = false;
};

} // namespace Krell
