#include "game/profile/progression/player_stats.h"
#include "game/run/objects/ring_explosion.h"
#include "game/run/power_up_manager.h"
#include "game/run/scoring.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

using Type = PowerUp::Type;

// How many of a hundred placements become what.
template<class F> std::map<std::optional<Type>, double> Shares(F&& pick)
{
    constexpr int kDraws = 100'000;
    std::map<std::optional<Type>, double> shares;
    for (int i = 0; i < kDraws; ++i) shares[pick()] += 100.0 / kDraws;
    return shares;
}

TEST(PowerUpsTest, ComeUpAsOftenAsTheirChancesSay)
{
    RunStart run;
    auto& manager = *PowerUpManager::Instance();
    auto& placement = SceneObject::Create("Placement").Add<PowerUp>();
    run.SteerByItself();
    ASSERT_TRUE(run.Until([] { return TracksManager::Instance()->CanSpawnGrapnel(); }, 120));
    auto shares = Shares([&] { return manager.PickRandomPowerUp(true, placement); });
    for (auto kind : {Type::Grapnel, Type::Magnet, Type::Shield, Type::ScoreDoubler})
        EXPECT_NEAR(shares[kind], 10, 0.4);
    EXPECT_NEAR(shares[std::nullopt], 60, 0.7);

    placement.m_randomIncludesMagnet = false;
    shares = Shares([&] { return manager.PickRandomPowerUp(false, placement); });
    EXPECT_EQ(shares[Type::Grapnel] + shares[Type::Magnet], 0) << "no beam beside the main track, no magnet wanted";
    EXPECT_NEAR(shares[std::nullopt], 80, 0.6);

    EXPECT_NEAR(Shares([&] { return manager.PickGRNOrBundles(); })[Type::GarnetRing], 5, 0.3);
    manager.GRNSpawned();
    manager.GRNCollected(); // one still lies on the track: that makes two in this run
    shares = Shares([&] { return manager.PickGRNOrBundles(); });
    EXPECT_EQ(shares[Type::GarnetRing], 0);
    EXPECT_NEAR(shares[Type::RingsLarge], 10, 0.4);
    EXPECT_NEAR(shares[Type::RingsSmall], 15, 0.5);
}

TEST(PowerUpsTest, EachPremiumRingIsGrantedOnce)
{
    RunStart run;
    auto& manager = *PowerUpManager::Instance();
    auto owned = [] { return PlayerState::Instance()->GetGarnetRings(); };
    int before = owned();
    manager.GRNCollected();
    run.Runner().GenerateOnPlayerDeathEvent();
    EXPECT_EQ(owned() - before, 1);
    run.Runner().GenerateOnPlayerDeathEvent(); // after a revive that nobody counted
    EXPECT_EQ(owned() - before, 1);
    manager.GRNCollected();
    run.Runner().KillPlayer(); // as a mission ends a run, without a death
    EXPECT_EQ(owned() - before, 2);
    EXPECT_EQ(PlayerState::Instance()->Values().NumGRNCollectedToday, 2);
}

TEST(PowerUpsTest, ADayThatAWrongClockBeganInAYearIsOver)
{
    RunStart run;
    auto& manager = *PowerUpManager::Instance();
    auto passes = [](int64_t days) {
        QXTime::UpdateTimeFromTrustedSource(QXTime::GetUnixTimestampMilliseconds() + days * 86'400'000, true);
        PowerUpManager::Instance()->PickGRNOrBundles();
    };
    passes(365);
    manager.GRNCollected();
    passes(0);
    EXPECT_EQ(manager.GRNCollectedToday(), 1);
    passes(-365);
    EXPECT_EQ(manager.GRNCollectedToday(), 0);
}

TEST(PowerUpsTest, ALossShowsSomeOfTheRings)
{
    RunStart run;
    auto lost = [] { return PlayerStats::Instance()->GetStat(PlayerStat::DroppedRings_Run); };
    Scoring::Instance()->AddScore(ScoreCriteria::RingsCollected, 35);
    auto& explosions = *RingExplosion::Instance();
    auto& next = explosions.FindFreeExplosion();
    run.Runner().TakeSoftHit(false);
    EXPECT_EQ(Scoring::Instance()->CurrentHeldRings(), 0);
    EXPECT_EQ(next.rings.size(), 20u);
    EXPECT_EQ(lost(), 1);
    run.loop.Frames(30);
    for (int i = 0; i < 3; ++i) RingExplosion::TriggerRingLoss(5);
    EXPECT_EQ(next.rings.size(), 5u) << "the oldest one makes room";
    run.loop.Frames(200);
    EXPECT_FALSE(next.active);
}

} // namespace
} // namespace Krell
