#include "engine/log/trace.h"
#include "game/profile/progression/counting.h"
#include "game/run/lungeing.h"
#include "game/run/objects/power_up.h"
#include "game/run/objects/ring_streak.h"
#include "game/run/pause_system.h"
#include "game/run/scoring.h"
#include "tests/game/run/boss/boss_run.h"

namespace Krell {
namespace {

TEST(BossTest, ComesByHimselfAndIsHitByHisOwnMine)
{
    Trace::Start();
    BossRun run;
    auto hasBegun = [] {
        return std::ranges::any_of(Trace::Entries(),
                                   [](auto& entry) { return entry.text.starts_with("CutsceneFinished"); });
    };
    EXPECT_TRUE(hasBegun());
    Trace::Stop();
    auto model = run.Boss().Owner().FindChild("Model");
    run.loop.Frames(110);
    EXPECT_FALSE(model->IsActive());
    run.loop.Frames(15);
    EXPECT_TRUE(model->IsActive());

    auto mine = run.NextTarget();
    ASSERT_TRUE(mine);
    run.RollInto(*mine);
    run.Until([&] { return !mine->Get<Collider>()->IsEnabled(); });
    for (auto& marker : Objects::FindAll<BossMine>()) marker->Owner().SetActive(false); // as when its segment goes
    run.Until([] { return Counted(PlayerStat::BossHit_Run) > 0; }, 5);
    EXPECT_EQ(Counted(PlayerStat::BossHit_Run), 1);
    EXPECT_EQ(Counted(PlayerStat::VorbaldHit_Run), 1);
    auto score = Scoring::Instance()->FindCharacterScore(CharacterDefines::Type::Jorrin);
    EXPECT_EQ(score->GetScoringEventsAmount(ScoreCriteria::BossMine), 1);
    EXPECT_FALSE(mine->Get<Collider>()->IsEnabled());

    // He and all that he has thrown go with the run, and so does his pace.
    float his = TrackResourcesManager::Instance()->GetSpeedDescriptor()->GetSpeedAtProgress(0);
    PauseSystem::Instance()->RequestPause(true);
    run.UntilMenu("pause");
    PauseSystem::Instance()->RequestQuit();
    run.loop.Frames(2);
    EXPECT_FALSE(BossLoader::Instance()->IsBossLoaded());
    EXPECT_EQ(BossLoader::Instance()->ProjectilesHolder()->ChildCount(), 0);
    EXPECT_NE(TrackResourcesManager::Instance()->GetSpeedDescriptor()->GetSpeedAtProgress(0), his);
}

// Blue ones fly back, red ones burst. Neither costs him a ring.
TEST(BossTest, NoMineStopsALungeOrAShield)
{
    for (bool isLunge : {true, false}) {
        SCOPED_TRACE(isLunge ? "lunge" : "shield");
        BossRun run;
        auto runInto = [&](BossMineController& mine) {
            run.RunTowards(mine, 10);
            Scoring::Instance()->AddScore(ScoreCriteria::RingsCollected, 5);
            if (isLunge) {
                Lungeing::Instance()->FillLungeMeter();
                Lungeing::Instance()->RequestLunge();
            } else
                run.Runner().SetShieldMode(true);
            run.RunTowards(mine, -1);
            EXPECT_FALSE(mine.Get<Collider>()->IsEnabled());
            EXPECT_GE(Scoring::Instance()->CurrentHeldRings(), 5);
            if (!isLunge) {
                EXPECT_LT(run.Runner().ShieldModeTimeLeft(), 0.3f) << "used up";
            }
            Objects::FindFirst<Autopilot>()->SetEnabled(true);
        };
        runInto(*run.NextTarget<BossPermanentMineController>());
        auto score = Scoring::Instance()->FindCharacterScore(CharacterDefines::Type::Jorrin);
        EXPECT_EQ(score->GetScoringEventsAmount(ScoreCriteria::ObstacleDestroyed), 1);
        runInto(*run.NextTarget());
        run.Until([] { return Counted(PlayerStat::BossHit_Run) > 0; }, 3);
    }
}

TEST(BossTest, PrimesMarkersThreeAndAHalfSecondsAhead)
{
    BossRun run;
    for (auto& level : BossLoader::Instance()->GetSpeedDescriptor()->m_speeds) level.m_minSpeed = level.m_MaxSpeed = 30;
    run.Until([&] { return run.Weapon().NumActiveMines() > 0; }, 20);
    std::set<uint64_t> seen;
    for (auto& marker : run.Weapon().PrimedMines()) seen.insert(marker.Id()); // he came too late for these
    for (int frame = 0; frame < 900; ++frame) {
        run.loop.Frames(1);
        for (auto& marker : run.Weapon().PrimedMines()) {
            float ahead = run.Ahead(*marker);
            EXPECT_GE(ahead, 74.9f);
            if (seen.insert(marker.Id()).second) {
                EXPECT_NEAR(ahead, 105, 1);
            }
        }
    }
    EXPECT_GT(seen.size(), 8u);
}

// The world moves back while mines are in the air.
TEST(BossTest, MinesFlyOnThroughAResetToOrigin)
{
    BossRun run;
    run.Until([&] { return run.Weapon().NumActiveMines() > 2; }, 30);
    auto holder = BossLoader::Instance()->ProjectilesHolder();
    std::map<uint64_t, Vector3> before;
    auto places = [&] {
        std::map<uint64_t, Vector3> places;
        for (auto& mine : holder->Children()) places[mine->Id()] = mine->Position() - run.Runner().CurrentPosition();
        return places;
    };
    before = places();
    auto boss = run.Boss().Owner().Position() - run.Runner().CurrentPosition();
    Matrix4 reset = Matrix4::Translation({3, 1, -run.Runner().CurrentPosition().z});
    for (auto type : {Track::Type::Main, Track::Type::Rails, Track::Type::Grapnel})
        TracksManager::Instance()->GetTrack(type)->MoveBy(reset);
    QXEventDispatch::GenerateEvent("ResetToOrigin", reset);
    run.loop.Frames(1);
    EXPECT_LT(Distance(run.Boss().Owner().Position() - run.Runner().CurrentPosition(), boss), 0.5f);
    for (auto& [mine, place] : places())
        if (before.contains(mine)) {
            EXPECT_LT(Distance(place, before.at(mine)), 1.5f);
        }
}

// Half of all companions have to do with them.
TEST(BossTest, LeavesRoomForPowerUps)
{
    BossRun run;
    EXPECT_TRUE(run.Until([] { return bool(Objects::FindFirst<PowerUp>()); }, 120));
}

// Without gold rings the first slip is the end.
TEST(BossTest, LaysGoldRingsBehindTheStart)
{
    BossRun run;
    run.loop.Frames(20 * 60);
    auto isOfGold = [](auto& streak) {
        return !streak->m_isGrapnelStreak && streak->m_ringPoints.front().RingType() == Ring::Type::Gold;
    };
    auto isLaid = [&] { return std::ranges::any_of(Objects::FindAll<LightWeightRingStreak>(), isOfGold); };
    EXPECT_TRUE(run.Until(isLaid, 60));
}

// There are no junctions on his track, whose rhythm moves the world back.
TEST(BossTest, ALongRunStaysNearTheOrigin)
{
    BossRun run;
    float farthest = 0;
    for (int i = 0; i < 90; ++i) {
        run.loop.Frames(60);
        farthest = std::max(farthest, run.Runner().BodyPosition().z);
    }
    EXPECT_LT(farthest, 1200);
}

TEST(BossTest, MinesThatWaitForADeadRunnerVanish)
{
    BossRun run;
    run.Until([&] { return run.Weapon().NumActiveMines() > 1; }, 30);
    Objects::FindFirst<Autopilot>()->SetEnabled(false);
    run.Runner().m_MainTrackMovementController->TriggerDeathState(false);
    auto holder = BossLoader::Instance()->ProjectilesHolder();
    auto inTheAir = [&] {
        return std::ranges::count_if(holder->Children(),
                                     [](auto& mine) { return !mine->template Get<Collider>()->IsEnabled(); });
    };
    EXPECT_GT(inTheAir(), 0);
    run.loop.Frames(60 * 5);
    EXPECT_EQ(inTheAir(), 0);
    EXPECT_FALSE(run.Weapon().HasPrimedMineReady());
}

} // namespace
} // namespace Krell
