// What multiplies a score: the team, a power-up, and what a video brings.
#include "game/profile/progression/counting.h"
#include "game/run/scoring.h"
#include "game/run/turbo_charger.h"
#include "game/store/ads/advertisement.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

using enum CharacterDefines::Type;

TEST(MultipliersTest, TheTeamAndTheDoublerCountAtTheMomentOfTheBooking)
{
    struct Case {
        const char* what;
        LineUp team;
        ScoreCriteria criteria;
        bool doubler;
        int64_t expected; // for ten units
    };
    for (auto& c : {Case{"nobody is good at it", {None, Brund, None}, ScoreCriteria::Hoop, false, 1000},
                    {"doubled", {None, Brund, None}, ScoreCriteria::Hoop, true, 2000},
                    {"the runner's own", {None, Brund, None}, ScoreCriteria::EnemiesDestroyed, false, 3800},
                    {"two of the team", {Graff, Brund, None}, ScoreCriteria::EnemiesDestroyed, false, 5300},
                    {"smashed obstacles", {None, Jorrin, None}, ScoreCriteria::Smash, false, 500}}) {
        SCOPED_TRACE(c.what);
        RunStart run(c.team);
        auto& scoring = *Scoring::Instance();
        if (c.doubler) run.Runner().SetScoreDoublerMode(true);
        auto kept = c.criteria == ScoreCriteria::Smash ? ScoreCriteria::ObstacleDestroyed : c.criteria;
        int64_t before = scoring.GetTotalScoreFromCriteria(kept);
        scoring.AddScore(c.criteria, 10);
        EXPECT_EQ(scoring.GetTotalScoreFromCriteria(kept) - before, c.expected);
    }
}

TEST(MultipliersTest, AVideoBringsOneForAnHour)
{
    GameStart game({}, [](EngineOptions& options) { options.settings["edition"] = "store"; });
    game.UntilMenu("landing");
    auto& charger = *TurboCharger::Instance();
    // The first ones come in a fixed order.
    charger.GetType().FindField("m_prizeWinningSequence")->Set(charger, std::vector{0, 1, 2, 0});
    int64_t videos = 0;
    for (float multiplier : {2.f, 3.f, 5.f, 5.f}) { // a smaller prize takes nothing away
        game.Until([&] { return charger.IsTurboChargeAdReadyForThisUser(); });
        charger.WatchAdForTurboCharge();
        ++videos;
        game.Until([&] { return Counted(PlayerStat::TurboChargeRewarded_TotalProfile) == videos; });
        EXPECT_EQ(charger.GetCurrentTurboChargeAdditionalMultiplier(), multiplier);
    }
    EXPECT_GT(charger.GetRemainingTurboChargeTime(), TimeSpan::FromMinutes(59));
    auto moveClock = [](int64_t minutes) {
        QXTime::UpdateTimeFromTrustedSource(QXTime::GetUnixTimestampMilliseconds() + minutes * 60'000, true);
    };
    for (int64_t minutes : {30, 24 * 60}) { // the clock was ahead
        moveClock(-minutes);
        game.loop.Frames(1);
        EXPECT_NEAR(charger.GetRemainingTurboChargeTime().TotalMinutes(), 60, 1);
    }
    moveClock(61);
    EXPECT_FALSE(charger.HasTurboChargeAdditionalMultiplier());
}

} // namespace
} // namespace Krell
