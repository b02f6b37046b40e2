#include "game/runscreens/results/results_page.h"
#include "engine/base/format.h"
#include "game/foundation/language.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/scoring.h"

namespace Krell {

DESCRIBE(ResultsPage, Component)
{
    READONLY(Score, Score)
    READONLY(BestScore, BestScore)
    READONLY(Distance, Distance)
    READONLY(RingsBanked, RingsBanked)
}

static int64_t Counted(PlayerStat stat)
{
    auto stats = PlayerStats::Instance();
    return stats ? stats->GetStat(stat) : 0;
}

int64_t ResultsPage::Score() const { return Scoring::NotNull() ? Scoring::Instance()->GetTotalScore() : 0; }
int64_t ResultsPage::BestScore() const { return Scoring::NotNull() ? Scoring::Instance()->BestScore() : 0; }
std::string ResultsPage::Distance() const
{
    auto strings = QXLanguage::Strings();
    return strings ? Format(strings->GetString(LanguageStringIdentifier::EVENT_PROGRESS_DISTANCE).value_or("{0}"),
                            Counted(PlayerStat::DistanceRun_Run))
                   : "";
}
int64_t ResultsPage::RingsBanked() const { return Counted(PlayerStat::RingsBanked_Run); }

} // namespace Krell
