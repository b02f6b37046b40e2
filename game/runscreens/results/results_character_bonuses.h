// ResultsCharacterBonuses: which runners of the team raised one part of the score, and by how much.
#pragma once
#include "engine/maths/colour.h"
#include "game/core/scene_singleton.h"
#include "game/views/score_criteria.h"

namespace Krell {

class ResultsCharacterBonuses : public Component {
    TYPE(ResultsCharacterBonuses)
public:
    struct BonusBlockInfo {
        bool m_active = false;
        float m_scoreBonus = 0; // 1.25: a quarter more
        Colour m_gradientStart, m_gradientEnd;
    };

    void GatherInfoForBlocks(); // when the page shows
    bool OnlyOneCharacter() const { return m_numCharsThisLane == 1; }
    template<int Slot> bool Active() const { return m_infoBlocks[Slot].m_active; }
    template<int Slot> float ScoreBonus() const { return m_infoBlocks[Slot].m_scoreBonus; }
    template<int Slot> std::string Percentage() const { return PercentageOf(m_infoBlocks[Slot]); }
    template<int Slot> Colour GradientStart() const { return m_infoBlocks[Slot].m_gradientStart; }
    template<int Slot> Colour GradientEnd() const { return m_infoBlocks[Slot].m_gradientEnd; }

private:
    static std::string PercentageOf(const BonusBlockInfo& block);
    ScoreCriteria m_criteriaLane = ScoreCriteria::Combo;
    std::array<BonusBlockInfo, 3> m_infoBlocks; // by team slot
    int m_numCharsThisLane = 0;
};

} // namespace Krell
