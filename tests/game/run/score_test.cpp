// What a run is worth, by the rules and values that ship: bookings, combos, rings and the end.
#include "game/foundation/event_dispatch.h"
#include "game/run/combo.h"
#include "game/run/scoring.h"
#include "game/views/run_view.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using enum ScoreCriteria;
using Combos = Krell::Combo; // the criterion has the same name
using QXEventDispatch::GenerateEvent;

class Scorer final : public Object, public RunView {
    TYPE(Scorer)
public:
    CharacterDefines::Type GetCharacterInSlot(int) const override { return type; }
    CharacterDefines::Type type{};
};
DESCRIBE(Scorer, Object) {}

struct ScoreTest : testing::Test {
    ScoreTest() { game.UntilMenu("landing"); }
    // Without anybody who runs: nothing scores but what the test books.
    void StartRun() { GenerateEvent("StartRunning"); }
    void EndRun()
    {
        WithPlayerStateWriter(
            "end", [](PlayerStateWriter& writer) { GenerateEvent("EndRunning", &writer, std::string("Completed")); });
    }
    GameStart game;
    GameLoop& loop = game.loop;
};

TEST_F(ScoreTest, QuickKillsMakeACombo)
{
    auto& scoring = *Scoring::Instance();
    auto& combo = *Combos::Instance();
    StartRun();
    std::vector<std::string> told;
    auto start = combo.OnComboStart.Add([&](ScoreCriteria, int score) { told.push_back("start " + ToText(score)); });
    auto grows = combo.OnComboIncrease.Add([&](ScoreCriteria, int score) { told.push_back(ToText(score)); });
    auto level = combo.OnComboLevelIncrease.Add([&](int reached) { told.push_back("level " + ToText(reached)); });
    auto end = combo.OnComboEnd.Add([&] { told.push_back("end"); });
    for (int kill = 0; kill < 6; ++kill) {
        scoring.AddScore(EnemiesDestroyed, 1);
        scoring.AddScore(RingsCollected, 0); // neither rings nor nothing at all extend it
        loop.Frames(30);
    }
    EXPECT_EQ(scoring.GetTotalScoreFromCriteria(EnemiesDestroyed), 600);
    EXPECT_EQ(scoring.GetTotalScoreFromCriteria(ScoreCriteria::Combo), 60 + 100 + 140 + 180 + 220 + 260);
    loop.Frames(40); // 1.16 s since the last one
    scoring.AddScore(EnemiesDestroyed, 1);
    EXPECT_EQ(combo.ComboCount(), 1);
    EXPECT_EQ(combo.MaxComboAmountThisRun(), 6);
    std::vector<std::string> expected{"level 1", "start 60", "100",     "level 2", "140",     "level 3", "180",
                                      "level 4", "220",      "level 5", "260",     "level 6", "end",     "level 1"};
    EXPECT_EQ(told, expected);
}

TEST_F(ScoreTest, WhoeverRunsAndWhateverHeDoesCounts)
{
    ASSERT_EQ(EnumOf<ScoreCriteria>().Members().size(), ScoreCriteriaCount);
    Scorer runner;
    RunView::SetCurrent(&runner);
    auto& scoring = *Scoring::Instance();
    StartRun();
    for (auto& member : EnumOf<CharacterDefines::Type>().Members()) {
        runner.type = CharacterDefines::Type(member.value);
        for (auto& criterion : EnumOf<ScoreCriteria>().Members()) {
            int64_t before = scoring.GetTotalScore();
            scoring.AddScore(ScoreCriteria(criterion.value), 1);
            EXPECT_GT(scoring.GetTotalScore(), before) << member.name << ": " << criterion.name;
        }
        EXPECT_GT(scoring.GetCharacterScore(runner.type), 0) << member.name;
    }
}

TEST_F(ScoreTest, RingsAreBankedByStageAndPaidOnce)
{
    auto& scoring = *Scoring::Instance();
    StartRun();
    auto gold = [] { return PlayerState::Instance()->Values().Rings; };
    int before = gold();
    GenerateEvent("ExitTunnel"); // stage 2
    scoring.AddScore(RingsCollected, 40);
    GenerateEvent("StartBankRings");
    EXPECT_EQ(scoring.CurrentHeldRings(), 0);
    scoring.AddScore(RingsCollected, 5); // held at the end: as many as they are
    int64_t score = scoring.GetTotalScore();
    EndRun();
    EXPECT_EQ(gold() - before, 85);
    EXPECT_TRUE(scoring.NewBestScore());
    EXPECT_EQ(scoring.BestScore(), score);
    EXPECT_NE(PlayerState::Instance()->Values().BestScoreSnapShotPlayerData1, 0) << "nobody made it";

    // Neither a second end nor late bookings change what is recorded.
    EndRun();
    scoring.AddScore(EnemiesDestroyed, 1);
    EXPECT_EQ(gold() - before, 85);
    EXPECT_EQ(scoring.GetTotalScore(), score);
    StartRun();
    EXPECT_EQ(scoring.GetTotalScore(), 0);
    EXPECT_EQ(scoring.PreviousBestScore(), score);
}

} // namespace
} // namespace Krell
