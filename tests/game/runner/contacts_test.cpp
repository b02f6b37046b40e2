#include "game/run/cutscene.h"
#include "game/run/lungeing.h"
#include "game/run/objects/enemy.h"
#include "game/run/objects/obstacle_collision.h"
#include "game/run/objects/track_furniture.h"
#include "game/run/pause_system.h"
#include "game/run/scoring.h"
#include "game/track/track_obstacle.h"
#include "game/views/tutorial_view.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

using Velox::Player::Character;

// What the runner touches.
Collider& Make(const std::string& what)
{
    auto& object = SceneObject::Create(what);
    if (what == "enemy") object.Add<Enemy>();
    if (what == "attack") object.Add<EnemyAttack>();
    if (what == "pad") object.Add<Lungepad>();
    if (what == "enemy" || what == "attack" || what == "pad") return object.Add<BoxCollider>();
    object.Add<TrackObstacle>().m_type = what == "mine" ? TrackObstacle::Type::Mine : TrackObstacle::Type::Block;
    auto& part = SceneObject::Create("collider", &object);
    part.Add<ObstacleCollision>().m_collisionType =
        what == "wall" ? ObstacleCollision::Density::Hard : ObstacleCollision::Density::Soft;
    return part.Add<BoxCollider>();
}

class Lessons : public Component, public TutorialView {
    TYPE(Lessons)
public:
    bool GameplayTutorialInProgress() const override { return true; }
};
DESCRIBE(Lessons, Component) {}

void PutInto(const std::string& state, RunStart& run)
{
    auto& runner = run.Runner();
    if (state != "poor") Scoring::Instance()->AddScore(ScoreCriteria::RingsCollected, 5);
    if (state == "shielded") runner.SetShieldMode(true);
    if (state == "invincible") runner.m_invincibility.SetInvincible(true);
    if (state == "rolling") run.Movement().ForceRoll();
    if (state == "resting") runner.SetEnableInput(false);
    if (state == "lunging") Lungeing::Instance()->RequestInstantLunge();
    if (state == "learning") TutorialView::SetCurrent(&SceneObject::Create("Lessons").Add<Lessons>());
    if (state == "dead") run.Movement().ForceDeath();
    run.loop.Frames(2);
}

// In words: what it did to him, and whether the thing is gone.
std::string RunInto(const std::string& what, RunStart& run)
{
    Collider& collider = Make(what);
    auto& root = collider.Owner().Root();
    run.Runner().m_trackCollision.OnContactEnter(collider);
    run.loop.Frames(2);
    std::string result = run.Runner().IsDead()                       ? "dies"
                         : run.Runner().m_invincibility.Invincible() ? "stumbles"
                                                                     : "runs on";
    if (Scoring::Instance()->CurrentHeldRings() == 5) result += " with rings";
    if (!root.IsActive()) result += ", destroys it";
    if (!collider.IsEnabled()) result += ", uses it up";
    DestroyNow(root);
    return result;
}

TEST(ContactsTest, WhatHappensDependsOnWhatHeDoes)
{
    struct Case {
        std::string touched, state, result;
    };
    const Case cases[] = {
        {"enemy", "running", "stumbles"},
        {"enemy", "poor", "dies"},
        {"enemy", "rolling", "runs on with rings, destroys it"},
        {"enemy", "shielded", "runs on with rings, destroys it"},
        {"enemy", "invincible", "stumbles with rings"},
        {"enemy", "lunging", "runs on with rings, destroys it"},
        {"enemy", "dead", "dies with rings"},
        {"attack", "running", "stumbles"},
        {"attack", "rolling", "stumbles"},
        {"attack", "lunging", "runs on with rings"},
        {"attack", "dead", "dies with rings"},
        {"wall", "running", "dies with rings"},
        {"wall", "rolling", "dies with rings"},
        {"wall", "shielded", "runs on with rings, destroys it"},
        {"wall", "invincible", "stumbles with rings"},
        {"wall", "resting", "runs on with rings"},
        {"wall", "lunging", "runs on with rings, destroys it"},
        {"wall", "dead", "dies with rings"},
        {"bump", "running", "stumbles"},
        {"bump", "poor", "dies"},
        {"bump", "shielded", "runs on with rings, destroys it"},
        {"mine", "running", "stumbles, destroys it"},
        {"pad", "running", "runs on with rings, uses it up"},
        {"pad", "dead", "dies with rings"},
        {"wall", "learning", "runs on with rings"}, // to the end of the test
        {"bump", "learning", "runs on with rings"},
    };
    RunStart run;
    DestroyNow(*IntroCutscene::Instance()); // he runs from the first step on
    for (auto& c : cases) {
        SCOPED_TRACE(c.touched + " while " + c.state);
        QXEventDispatch::GenerateEvent("StartRunning");
        PutInto(c.state, run);
        EXPECT_EQ(RunInto(c.touched, run), c.result);
    }
}

TEST(ContactsTest, WhoStumbledIsSeenWhileTheRunIsPaused)
{
    RunStart run;
    auto isSeen = [&] {
        auto parts = run.Runner().m_invincibility.m_playerMesh->GetAllBelow<Renderer>();
        return !parts.empty() && std::ranges::all_of(parts, [](auto& part) { return part->IsEnabled(); });
    };
    run.Runner().DoStumble();
    ASSERT_TRUE(run.Until([&] { return !isSeen(); })); // he flickers
    PauseSystem::Instance()->RequestPause(true);
    run.loop.Frames(2);
    EXPECT_TRUE(isSeen());
    PauseSystem::Instance()->RequestUnpause();
    run.Until([&] {
        EXPECT_TRUE(isSeen());
        return !PauseSystem::Instance()->IsPaused();
    });
    EXPECT_TRUE(run.Until([&] { return !isSeen(); })); // and goes on
}

TEST(ContactsTest, AShieldOutlivesWhatALungeSmashes)
{
    RunStart run;
    for (auto* what : {"enemy", "wall"}) {
        PutInto("shielded", run);
        PutInto("lunging", run);
        RunInto(what, run);
        run.loop.Frames(30);
        EXPECT_TRUE(run.Runner().IsInShieldMode()) << what;
    }
}

} // namespace
} // namespace Krell
