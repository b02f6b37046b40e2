/*
 * Reads the present value of a criterion, either from one counted statistic or live from the
 * score, the combo or the runner's level, and says where a measurement of it begins. Values are
 * read anew at each call.
 */
#include "game/profile/progression/mission_criteria.h"
#include "game/foundation/text_of.h"
#include "game/profile/progression/player_stats.h"
#include "game/views/flow_view.h"
#include "game/views/run_view.h"

namespace Krell {

using enum MissionCriteria::CriteriaType;

static int64_t LevelOfRunner()
{
    auto profile = PlayerState::Instance();
    auto runner = RunView::Current().GetCurrentCharacter();
    if (!profile || runner == CharacterDefines::Type::None) return 0;
    return int64_t(profile->GetCharacterState(runner).UpgradableLevel) + 1;
}

MissionCriteria::MissionCriteria() : m_playerStat(PlayerStat::DistanceRun_Run) {}

int64_t MissionCriteria::GetProgress() const
{
    if (m_usePlayerStat) {
        auto stats = PlayerStats::Instance();
        return stats ? stats->GetStat(m_playerStat) : 0;
    }
    switch (m_type) {
    case CriteriaScore: return FlowView::Current().GetCurrentScore();
    case CriteriaComboLength: return FlowView::Current().GetLongestCombo();
    case CriteriaCharacterLevel: return LevelOfRunner();
    default: return 0;
    }
}

// A measurement of a statistic begins at its present value, so that only growth counts. Score,
// combo and level count whole: a runner whose UpgradableLevel is 3 stands at 4 at once, measured
// from 0.
int64_t MissionCriteria::GetStartingProgress() const
{
    bool startsAtZero = m_type == CriteriaScore || m_type == CriteriaComboLength || m_type == CriteriaCharacterLevel;
    return startsAtZero ? 0 : GetProgress();
}

std::string MissionCriteria::InfoText() const { return TextOf(m_infoText); }
std::string MissionCriteria::GoalText() const { return TextOf(m_goalText); }

} // namespace Krell
