// What Brund, Ossik and Graff do to robots and mines from afar, in a run of the whole game.
#include "engine/content/resources.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/objects/enemy.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

using enum CharacterDefines::Type;

struct AbilityRun : RunStart {
    explicit AbilityRun(CharacterDefines::Type runner)
        : RunStart(LineUp{None, runner}, [](EngineOptions& options) { options.seed = 4; }) // no spring throws him
    {
        Velox::Player::CharacterDefaultParameters::Instance()->m_characterParameters.m_debugInvincible = true;
        loop.Frames(200); // the scene at the start is over
        Enemy::KillOverDistance(Runner().CurrentPosition(), 400);
    }
    // Beside the track, where nobody runs into it.
    static Ref<Enemy> Put(float aside, float ahead)
    {
        auto source = Resources::Load<Template>("Track/objects/EnemyCrab")->Root().Get<Enemy>();
        auto segment = Runner().CurrentTrack()->GetNextSegment(Runner().CurrentSegment()); // stays for a while
        auto enemy = Enemy::Spawn(*source, {*TrackResourcesManager::ObjectPools(), *segment, segment->Section, true});
        enemy->Owner().SetPosition(Runner().CurrentPosition() + Vector3(aside, 0, ahead));
        enemy->Get<TrackObject>()->m_laneValid = false;
        return enemy;
    }
    // Seconds until it is gone; -1 when it is still there after a good one.
    float LifeOf(const Ref<Enemy>& enemy)
    {
        for (int i = 0; i < 75; ++i) {
            if (!enemy->Owner().IsActive()) return float(i) / 60;
            loop.Frames(1);
        }
        return -1;
    }
    void Roll()
    {
        Movement().ForceRoll();
        loop.Frames(2);
        EXPECT_TRUE(Movement().IsRolling);
    }
    static int64_t Counted(PlayerStat stat) { return PlayerStats::Instance()->GetStat(stat); }
};

TEST(AbilitiesTest, BrundsWaveTakesASecondToItsEnd)
{
    AbilityRun run(Brund);
    auto near = run.Put(7.5f, 0), far = run.Put(16, 0);
    QXEventDispatch::GenerateEvent("OnGroundSlam");
    EXPECT_NEAR(run.LifeOf(near), 0.5f, 0.04f);
    EXPECT_LT(run.LifeOf(far), 0);

    // Whoever comes back in the same object in the meantime is another one.
    auto gone = run.Put(12, 0);
    QXEventDispatch::GenerateEvent("OnGroundSlam");
    gone->Get<TrackObject>()->Despawn();
    auto other = run.Put(40, 0);
    ASSERT_EQ(&other->Owner(), &gone->Owner());
    EXPECT_LT(run.LifeOf(other), 0);
}

TEST(AbilitiesTest, OthersHaveTheirOwnSlams)
{
    AbilityRun run(Jorrin);
    auto near = run.Put(7.5f, 0);
    QXEventDispatch::GenerateEvent("OnGroundSlam");
    QXEventDispatch::GenerateEvent("OnEnterRoll");
    EXPECT_LT(run.LifeOf(near), 0);
}

TEST(AbilitiesTest, GraffsWaveCatchesWhoComesIntoItForASecond)
{
    AbilityRun run(Graff);
    run.Roll();
    run.loop.Frames(28);
    EXPECT_NEAR(run.LifeOf(run.Put(8, 0)), 0.5f, 0.06f);
    run.loop.Frames(60);
    EXPECT_LT(run.LifeOf(run.Put(8, 0)), 0);
}

TEST(AbilitiesTest, AMineThatOssikHitsSetsOffItsNeighbours)
{
    AbilityRun run(Ossik);
    // Nothing but three mines on the next two segments: 10 apart, and one too far from the others.
    auto segment = run.Runner().CurrentSegment();
    auto track = run.Runner().CurrentTrack();
    for (auto& each : track->m_segments) each->DeactivatePlaceables();
    auto next = track->GetNextSegment(segment);
    std::vector<Ref<TrackObstacle>> mines;
    for (auto [lane, z] :
         {std::pair(TrackPiece::Lane::Middle, 5.f), {TrackPiece::Lane::Left, 15.f}, {TrackPiece::Lane::Left, 29.f}})
        mines.push_back(next->AddObstacleByParametersOnRuntime(
            TrackObstacle::Type::Mine, TrackObstacle::Placement::Single, lane,
            {(float(lane) - 1) * TrackPiece::Width, 0, z}, *next->GetPiece(lane)));
    ASSERT_TRUE(mines[0] && mines[1] && mines[2]);
    run.Until([&] { return mines[0]->Owner().Position().z - run.Runner().CurrentPosition().z < 30; }, 5);
    run.Roll();
    ASSERT_TRUE(run.Until([&] { return !mines[0]->Owner().IsActive(); }, 1));
    EXPECT_TRUE(mines[1]->Owner().IsActive());
    run.loop.Frames(45);
    EXPECT_FALSE(mines[1]->Owner().IsActive());
    run.loop.Frames(70);
    EXPECT_FALSE(mines[2]->Owner().IsActive());
    EXPECT_EQ(run.Counted(PlayerStat::MinesDestroyed_Run), 3) << "each counts once";
}

} // namespace
} // namespace Krell
