#include "game/run/objects/enemy.h"
#include "game/util/enum_text.h"
#include "tests/game/track/track_world.h"

namespace Krell {
namespace {

// A runner at the origin; a crab 10 ahead on his left, a bee 20 straight ahead, a bomber 28 ahead on his right.
struct EnemyTest : testing::Test, TrackWorld {
    EnemyTest()
    {
        StandardZone();
        std::vector<Json> enemies;
        auto add = [&](const std::string& kind, int lane, float z) {
            auto* name = std::array{"Left", "Middle", "Right"}[size_t(lane)];
            enemies.push_back(Part(
                kind, lane, z, {Component("TrackObject", {{"m_lane", name}}), Component("Enemy", {{"m_kind", kind}})}));
            ObjectPool("Enemy" + kind, {Component("Enemy", {{"m_kind", kind}})});
        };
        add("Crab", 0, 10);
        add("Bee", 1, 20);
        add("BeeWithAttack", 2, 28);
        List("Main", {Section("Enemies", Json::object(), {{.objects = enemies}})});
        Start();
        Build();
        RunnerView::SetCurrent(runner);
    }
    static std::string Names(const std::vector<Ref<Enemy>>& enemies)
    {
        std::string names;
        for (auto& enemy : enemies) names += std::string(EnumToString(enemy->m_kind)) + " ";
        return names;
    }
};

TEST_F(EnemyTest, AreFoundByDistanceLaneAndArc)
{
    using enum TrackPiece::Lane;
    EXPECT_EQ(Names(Enemy::GetEnemyWithinDistance({}, 20, Any)), "Crab ") << "nearer than the distance";
    EXPECT_EQ(Names(Enemy::GetEnemiesWithinArc({}, {}, 0, 20, Any)), "Crab Bee ") << "at the distance, too";
    EXPECT_EQ(Names(Enemy::GetEnemyWithinDistance({}, 99, Right)), "BeeWithAttack ");
    EXPECT_EQ(Names(Enemy::GetEnemiesWithinArc({}, {0, 0, 1}, 5, 99, Any)), "Bee BeeWithAttack ");
    EXPECT_EQ(Names(Enemy::GetEnemiesWithinArc({}, {0, 0, -1}, 90, 99, Any)), "");
    float distance = 0;
    EXPECT_TRUE(Enemy::GetClosestEnemyOfType({}, 20, Enemy::Kind::Bee, Middle, distance));
    EXPECT_FLOAT_EQ(distance, 20);
    EXPECT_FALSE(Enemy::GetClosestEnemyOfType({}, 99, Enemy::Kind::Bee, Left, distance));
}

TEST_F(EnemyTest, DieOnceAndAreForgotten)
{
    auto bee = Enemy::GetEnemyWithinDistance({}, 99, TrackPiece::Lane::Middle).at(0);
    int life = bee->SpawnCount();
    EXPECT_EQ(Enemy::KillOverDistance({}, 21), 2);
    EXPECT_EQ(Enemy::KillOverDistance({}, 21), 0);
    bee->Get<TrackObject>()->Despawn();
    Build();
    EXPECT_NE(bee->SpawnCount(), life) << "whoever strikes later has to see that it is another one";
}

TEST_F(EnemyTest, AttackWhenTheRunnerIsASecondAway)
{
    auto bomber = Enemy::GetEnemyWithinDistance({}, 99, TrackPiece::Lane::Right).at(0);
    auto& weapon = SceneObject::Create("Weapon", &bomber->Owner());
    weapon.Add<EnemyAttack>();
    bomber->Get<TrackObject>()->Despawn();
    Build(); // takes the same object, now armed
    auto armed = weapon.GetAbove<Enemy>();
    ASSERT_TRUE(armed && armed->Owner().IsActive());
    runner->Owner().SetPosition(armed->Owner().Position() - Vector3(0, 0, 20.5f)); // at 20 units a second
    loop.Frames(2);
    EXPECT_FALSE(weapon.IsActive());
    runner->Owner().SetPosition(armed->Owner().Position() - Vector3(0, 0, 19.5f));
    loop.Frames(2);
    EXPECT_TRUE(weapon.IsActive());
}

} // namespace
} // namespace Krell
