#include "game/run/stage_score_multiplier.h"
#include "engine/app/random.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"

namespace Krell {

DESCRIBE(StageScoreMultiplier, SingletonComponent)
{
    MEMBERS(m_possibleCriterias, m_possibleMultipliers, m_possibleCriteriasDescriptions, m_duration)
    PRIVATE_MEMBERS(Event_EnterTunnel, Event_ExitTunnel)
}

void StageScoreMultiplier::OnCreate()
{
    SceneSingleton::OnCreate();
    QXEventDispatch::RegisterInterest("EnterTunnel", this);
    QXEventDispatch::RegisterInterest("ExitTunnel", this);
}

float StageScoreMultiplier::GetCurrentMultiplier(ScoreCriteria criteria) const
{
    return m_current.criteria == criteria && m_durationLeft > 0 ? m_current.multiplier : 1;
}

void StageScoreMultiplier::Event_EnterTunnel()
{
    if (m_possibleCriterias.empty()) return;
    size_t i = size_t(Random::Int(0, int(m_possibleCriterias.size())));
    m_next = {m_possibleCriterias[i], i < m_possibleMultipliers.size() ? m_possibleMultipliers[i] : 1,
              i < m_possibleCriteriasDescriptions.size() ? m_possibleCriteriasDescriptions[i] : TextId()};
}

void StageScoreMultiplier::Event_ExitTunnel()
{
    m_current = m_next;
    m_durationLeft = m_duration;
    m_next = {};
}

void StageScoreMultiplier::OnFrame() { m_durationLeft = std::max(0.f, m_durationLeft - Time::Delta()); }

} // namespace Krell
