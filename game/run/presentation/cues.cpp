#include "game/run/presentation/cues.h"
#include "game/run/combo.h"
#include "game/run/scoring.h"
#include "game/views/flow_view.h"

namespace Krell {

DESCRIBE(EventCues, Component) { MEMBERS(m_cues) }
DESCRIBE(ScoreCues, Component) { MEMBERS(m_cues, m_tellsOfCombos) }

template<class C> static void Give(C& cue)
{
    CommonAudio::Play(cue.sound);
    cue.calls.Fire();
}

void EventCues::OnEnable()
{
    for (auto& cue : m_cues) QXEventDispatch::RegisterInterest(cue.event, this);
}
void EventCues::OnEvent(std::string_view eventName)
{
    for (auto& cue : m_cues)
        if (cue.event == eventName) Give(cue);
}

void ScoreCues::OnEnable()
{
    if (auto scoring = Scoring::Instance())
        m_scoreAdded = scoring->OnScoreAdded.Add(
            [this](ScoreCriteria criteria, float quantity, int32_t) { ScoreAdded(criteria, quantity); });
    auto combo = m_tellsOfCombos ? Combo::Instance() : nullptr;
    if (!combo) return;
    // One hit alone is none. Each level sounds two semitones higher, as long as that is pleasant.
    m_comboLevel = combo->OnComboLevelIncrease.Add([](int level) {
        if (Combo::Instance()->ComboCount() > 1)
            CommonAudio::Play(CommonAudio::AudioType::ComboUp, std::pow(2.f, float(std::min(level - 1, 6)) / 6));
    });
    m_comboEnd = combo->OnComboEnd.Add([] {
        if (FlowView::Current().IsRunInProgress() && Combo::Instance()->ComboCount() > 2)
            CommonAudio::Play(CommonAudio::AudioType::ComboLost);
    });
}
void ScoreCues::OnDisable()
{
    m_scoreAdded.Cut();
    m_comboLevel.Cut();
    m_comboEnd.Cut();
}

void ScoreCues::ScoreAdded(ScoreCriteria criteria, float quantity)
{
    if (quantity <= 0) return;
    for (auto& cue : m_cues)
        if (cue.criteria == criteria) Give(cue);
}

} // namespace Krell
