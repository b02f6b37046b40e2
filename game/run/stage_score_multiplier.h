// StageScoreMultiplier: draws the bonus of the next stage, which the page of a team swap announces.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/long_enumerations.h"
#include "game/views/score_criteria.h"

namespace Krell {

class StageScoreMultiplier : public SceneSingleton<StageScoreMultiplier> {
    TYPE(StageScoreMultiplier)
public:
    using TextId = Ostrel::Localisation::LanguageStringIdentifier;

    std::optional<ScoreCriteria> GetCurrentCriteria() const { return m_current.criteria; }
    TextId GetCurrentCriteriaStringIdentifier() const { return m_current.description; }
    float GetCurrentMultiplier(ScoreCriteria criteria) const; // 1 for others, and when its time is over
    std::optional<ScoreCriteria> GetNextCriteria() const { return m_next.criteria; }
    TextId GetNextCriteriaStringIdentifier() const { return m_next.description; }
    float GetNextMultiplierValue() const { return m_next.multiplier; }

    void OnCreate() override;
    void OnFrame() override;

private:
    struct Bonus {
        std::optional<ScoreCriteria> criteria;
        float multiplier = 1;
        TextId description{};
    };
    void Event_EnterTunnel();
    void Event_ExitTunnel();

    std::vector<ScoreCriteria> m_possibleCriterias{ScoreCriteria::RingsCollected, ScoreCriteria::EnemiesDestroyed,
                                                   ScoreCriteria::DistanceCovered, ScoreCriteria::Combo};
    std::vector<float> m_possibleMultipliers{2, 2, 2, 2};
    std::vector<TextId> m_possibleCriteriasDescriptions;
    float m_duration = 600000; // seconds
    Bonus m_current, m_next;
    float m_durationLeft = 0;
};

} // namespace Krell
