// The runner's moves as a player makes them: swipes in, and where it takes him.
#include "engine/animation/animator.h"
#include "engine/log/trace.h"
#include "game/run/bonus_revive_controller.h"
#include "game/run/lungeing.h"
#include "game/run/objects/spring.h"
#include "game/views/tutorial_view.h"
#include "tests/game/runner/runner_world.h"

namespace Krell {
namespace {

using Vector = Vector2;
constexpr Vector kUp{0, 1}, kDown{0, -1}, kLeft{-1, 0}, kRight{1, 0};
using Names = std::vector<std::string_view>;

void Press(Key key)
{
    Input::Feed(key, true);
    Input::Feed(key, false);
}

TEST(MovementTest, WhoMovesInTimeGetsPastAtEverySpeed)
{
    struct Case {
        const char* obstacle;
        Vector swipe;
        float early = 0.4f; // seconds: in the middle of the move he is there
    };
    // Past a mine a hand's breadth is enough, above it and beside it.
    for (auto& c : {Case{"Low", kUp},
                    {"High", kDown},
                    {"Medium", kDown},
                    {"Mine", kUp, 0.21f},
                    {"Mine", kRight, 0.14f},
                    {"Low", {}},
                    {"High", {}},
                    {"Mine", {}}})
        for (float speed : {18.f, 30.f, 45.f, 60.f}) {
            SCOPED_TRACE(std::string(c.obstacle) + " at " + std::to_string(speed));
            RunnerWorld world;
            world.Lay({{}, {}, {.obstacles = {RunnerWorld::Obstacle(c.obstacle, 1, 20)}}, {}, {}, {}});
            world.Run(speed);
            ASSERT_TRUE(world.UntilPlace(80 - speed * c.early));
            world.Swipe(c.swipe);
            bool isHurt = false;
            world.Until([&] {
                isHurt |= world.character->IsDead() || world.character->m_invincibility.Invincible();
                return isHurt || world.character->BodyPosition().z > 100;
            });
            EXPECT_EQ(isHurt, c.swipe == Vector()) << world.Movement().Steps().ToText(60);
        }
}

// The very frame that hears of it moves him: each later one is felt.
TEST(MovementTest, HeAnswersInTheFrameOfTheSwipe)
{
    using State = RunnerWorld::State;
    for (auto [way, answer] : {std::pair{kLeft, State::Running}, {kUp, State::Jumping}, {kDown, State::Rolling}}) {
        RunnerWorld world;
        world.Lay({{}, {}, {}});
        world.Run();
        world.loop.Frames(30);
        float side = world.character->BodyPosition().x;
        Input::Feed(TouchEvent{1, {500, 900}, TouchPhase::Began});
        world.loop.Frames(1);
        Input::Feed(TouchEvent{1, Vector(500, 900) + way * 100, TouchPhase::Moved});
        world.loop.Frames(1);
        EXPECT_EQ(world.Movement().CurrentState(), answer);
        EXPECT_EQ(world.character->BodyPosition().x < side, way == kLeft);
    }
}

// Whenever he begins, and in the outer lanes, too, where the middle of a board is not above him.
TEST(MovementTest, NobodyGetsUpBelowWhatHeRollsUnder)
{
    for (float early = 0.4f; early < 1.1f; early += 0.1f) {
        SCOPED_TRACE(std::to_string(early) + " s early");
        RunnerWorld world;
        world.Lay({{}, {}, {.obstacles = {RunnerWorld::Obstacle("High", 1, 20, "Triple")}}, {}, {}, {}});
        world.Run(25);
        world.Swipe(kRight);
        ASSERT_TRUE(world.UntilPlace(80 - 25 * early));
        world.Swipe(kDown);
        world.UntilPlace(100);
        ASSERT_FALSE(world.character->IsDead()) << world.Movement().Steps().ToText(60);
    }
}

TEST(MovementTest, ASlamEndsInARollAndHitsTheGroundOnce)
{
    for (bool canRoll : {true, false}) {
        RunnerWorld world;
        world.Lay({{}, {}, {}, {}});
        world.Run();
        TutorialView::Current().RollDisabled = false;
        Trace::Start();
        world.Swipe(kUp);
        world.loop.Frames(10);
        world.Swipe(kDown);
        TutorialView::Current().RollDisabled = !canRoll;
        world.loop.Frames(30);
        EXPECT_FALSE(world.Movement().isVulnerabletoEnemies()) << "he comes to them before his slam does";
        world.loop.Frames(40);
        auto landed =
            std::ranges::count_if(Trace::Entries(), [](auto& e) { return e.text.starts_with("OnGroundSlam"); });
        EXPECT_EQ(landed, 1);
        Names expected{"Running", "Jumping", "Slamming", "Rolling", "Running"};
        if (!canRoll) std::erase(expected, "Rolling");
        EXPECT_EQ(world.States(), expected);
        TutorialView::Current().RollDisabled = false;
        Trace::Stop();
    }
}

TEST(MovementTest, EverySwipeFindsItsLane)
{
    struct Case {
        std::string swipes; // a dot lets ten frames pass
        int lane;
    };
    for (auto& c : {Case{"l", 0},
                    {"r", 2},
                    {"l..r", 1},
                    {"l..rr", 2},
                    {"lr", 1},
                    {"l..rrl", 0},
                    {"ll", 0},
                    {"u.r", 2},
                    {"d.ll..r", 1}}) {
        SCOPED_TRACE(c.swipes);
        RunnerWorld world;
        world.Lay({{}, {}, {}, {}});
        world.Run();
        for (char swipe : c.swipes)
            if (swipe == '.')
                world.loop.Frames(10);
            else
                world.Swipe(swipe == 'l' ? kLeft : swipe == 'r' ? kRight : swipe == 'u' ? kUp : kDown);
        world.loop.Frames(60);
        EXPECT_EQ(int(*world.character->CurrentLane()), c.lane);
        EXPECT_NEAR(world.character->BodyPosition().x, 1.6f * float(c.lane - 1), 0.01f);
    }
}

TEST(MovementTest, WhatIsSwipedJustBeforeTheLandingCounts)
{
    using enum RunnerWorld::State;
    struct Case {
        const char* flight;
        std::function<void(RunnerWorld&)> begin;
        Vector swipe;
        Names after; // the flight
    };
    const Case cases[] = {
        {"a fall",
         [](auto& world) {
             world.Swipe(kUp);
             world.UntilState(Falling);
             world.loop.Frames(9);
         },
         kUp,
         {"Falling", "Running", "Jumping"}},
        {"a slam",
         [](auto& world) {
             world.Movement().TriggerSpringJump();
             world.loop.Frames(45);
             world.Swipe(kDown);
             world.loop.Frames(9);
         },
         kUp,
         {"Slamming", "Rolling", "Jumping"}},
        {"a leap from a spring",
         [](auto& world) {
             world.Movement().TriggerSpringJump();
             world.loop.Frames(85);
         },
         kUp,
         {"SpringJump", "Running", "Jumping"}},
        {"a hop between rails",
         [](auto& world) {
             world.UntilPlace(40);
             world.Swipe(kLeft);
         },
         kUp,
         {"RailGrindingLaneChanging", "RailGrinding", "Jumping"}},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.flight);
        RunnerWorld world;
        bool onRails = c.after.front().starts_with("Rail");
        RunnerWorld::Plan plan{.rails = onRails ? "rrr" : "---"};
        world.Lay({{}, plan, plan, plan, plan, plan});
        world.Run();
        c.begin(world);
        world.Swipe(c.swipe);
        world.UntilState(Jumping, 1);
        world.loop.Frames(1);
        auto states = world.States();
        ASSERT_GE(states.size(), 3u);
        EXPECT_EQ(Names(states.end() - 3, states.end()), c.after) << world.Movement().Steps().ToText(30);
    }
}

TEST(MovementTest, AJumpSwipedAsALungeEndsCounts)
{
    using enum RunnerWorld::State;
    RunnerWorld world;
    world.Lay({{}, {}, {}, {}, {}, {}, {}, {}});
    world.Run();
    Velox::Player::CharacterDefaultParameters::Instance()->m_characterParameters.m_lungeDuration = 0.5f;
    auto& lunge = *Lungeing::Instance();
    lunge.RequestInstantLunge();
    ASSERT_TRUE(world.Until([&] { return lunge.IsLungeing() && lunge.GetChargeProgress() < 0.3f; }));
    world.Swipe(kUp);
    EXPECT_TRUE(world.UntilState(Jumping, 0.2f)) << world.Movement().Steps().ToText(30);
}

// As in a tunnel, where somebody else may take over.
TEST(MovementTest, NoSwipeIsKeptWhileHeTakesNone)
{
    using enum RunnerWorld::State;
    RunnerWorld world;
    world.Lay({{}, {}, {}, {}});
    world.Run();
    world.Swipe(kUp);
    ASSERT_TRUE(world.UntilState(Falling));
    world.loop.Frames(9);
    world.Swipe(kUp);
    world.character->SetEnableInput(false);
    world.loop.Frames(60);
    world.character->SetEnableInput(true);
    world.loop.Frames(3);
    EXPECT_EQ(world.Movement().CurrentState(), Running);
}

TEST(MovementTest, WhoComesOffTheBeamOntoASlopeRunsDownIt)
{
    RunnerWorld world;
    RunnerWorld::Plan slope{.lanes = {"HalfDown", "HalfDown", "HalfDown"}};
    world.Lay({{}, slope, slope, slope, {}, {}});
    world.Run();
    ASSERT_TRUE(world.UntilPlace(20));
    world.character->m_rigidBody->SetPosition(world.character->BodyPosition() + Vector3(0, 6, 0));
    world.character->GrapnelFinished();
    ASSERT_TRUE(world.UntilPlace(110));
    EXPECT_EQ(world.States(), (std::vector<std::string_view>{"Running", "Falling", "Running"}))
        << world.Movement().Steps().ToText(300);
}

TEST(MovementTest, AGapIsDeadlyUnlessItIsJumped)
{
    for (bool jumps : {true, false}) {
        RunnerWorld world;
        world.Lay({{}, {.lanes = {"Straight", "Gap", "Straight"}}, {}, {}});
        world.Run();
        ASSERT_TRUE(world.UntilPlace(37));
        if (jumps) world.Swipe(kUp);
        world.loop.Frames(60);
        EXPECT_EQ(world.character->IsDead(), !jumps) << world.Movement().Steps().ToText(60);
        EXPECT_EQ(world.Movement().CurrentState(),
                  jumps ? RunnerWorld::State::Running : RunnerWorld::State::RunIntoGap);
        world.Movement().ForceJump();
        world.loop.Frames(5);
        EXPECT_EQ(world.character->IsDead(), !jumps) << "nobody jumps out of his death";
    }
}

TEST(MovementTest, WhoHasAlmostLeftAHoleLives)
{
    for (int framesBefore : {6, 12}) {
        RunnerWorld world;
        world.Lay({{}, {.lanes = {"Straight", "Gap", "Straight"}}, {}, {}});
        world.Run(20);
        world.UntilPlace(40 - 20 * float(framesBefore) / 60); // the edge is at 40
        Press(Key::Left);
        world.loop.Frames(60);
        EXPECT_FALSE(world.character->IsDead()) << framesBefore << " frames before\n"
                                                << world.Movement().Steps().ToText(60);
    }
}

// He changes his mind, or touches a spring on the way.
TEST(MovementTest, NothingThrowsHimAcrossTheRoad)
{
    for (bool isSpring : {false, true}) {
        RunnerWorld world;
        world.Lay({{}, {}, {}, {}});
        world.Run();
        world.loop.Frames(20);
        Press(Key::Left);
        world.loop.Frames(5);
        auto& spring = SceneObject::Create("Spring");
        spring.Add<Spring>();
        if (isSpring)
            world.character->m_trackCollision.OnContactEnter(spring.Add<BoxCollider>());
        else
            Press(Key::Right);
        for (int i = 0; i < 40; ++i) {
            float before = world.character->BodyPosition().x;
            world.loop.Frames(1);
            ASSERT_NEAR(world.character->BodyPosition().x, before, 0.25f) << world.Movement().Steps().ToText(10);
        }
        EXPECT_EQ(*world.character->CurrentLane(), isSpring ? TrackPiece::Lane::Left : TrackPiece::Lane::Middle);
    }
}

TEST(MovementTest, AHopBetweenRailsIsSeenToItsEnd)
{
    RunnerWorld world;
    RunnerWorld::Plan rails{.rails = "rrr"};
    world.Lay({{}, rails, rails, rails, rails});
    world.Run();
    world.UntilPlace(45);
    Press(Key::Left);
    std::vector<std::string> seen;
    for (int i = 0; i < 40; ++i) {
        world.loop.Frames(1);
        auto state = std::string(world.character->m_animationController.m_animator.at(0)->CurrentState());
        if (seen.empty() || seen.back() != state) seen.push_back(state);
    }
    EXPECT_EQ(seen, std::vector<std::string>({"grind", "hop", "grind"}));
}

TEST(MovementTest, ARevivedRunnerIsSafeForFourSecondsWhateverHitHimBefore)
{
    RunnerWorld world;
    world.Lay({{}, {}, {.lanes = {"Straight", "Gap", "Straight"}}, {}, {}, {}, {}, {}});
    world.Run(20);
    world.UntilPlace(50);
    world.character->DoStumble();
    ASSERT_TRUE(world.UntilState(RunnerWorld::State::DecideResurrection, 10));
    world.Movement().ResurrectNoDialog();
    world.Until([&] { return world.character->m_invincibility.JustRespawned; });
    int frames = 0;
    for (; world.character->m_invincibility.Invincible() && frames < 600; ++frames) world.loop.Frames(1);
    EXPECT_NEAR(frames, 240, 6);
    world.loop.errors.clear(); // this world has no pages to show
}

TEST(MovementTest, ALungeCrossesGapsByItself)
{
    for (float speed : {18.f, 30.f}) {
        RunnerWorld world;
        world.Lay({{}, {.lanes = {"Straight", "Gap", "Straight"}}, {}, {}, {}});
        world.Run(speed);
        Lungeing::Instance()->RequestInstantLunge();
        ASSERT_TRUE(world.UntilPlace(100)) << world.Movement().Steps().ToText(120);
        EXPECT_FALSE(world.character->IsDead());
        auto states = world.States();
        EXPECT_GE(std::ranges::count(states, "LungeFixedJump"), 1) << world.Movement().Steps().ToText(400);
    }
}

// He would have no time left to jump.
TEST(MovementTest, NoLungeEndsRightBeforeAGap)
{
    RunnerWorld world;
    world.Lay({{}, {}, {}, {.lanes = {"Straight", "Gap", "Straight"}}, {}, {}});
    world.Run();
    Velox::Player::CharacterDefaultParameters::Instance()->m_characterParameters.m_lungeDuration = 0.1f;
    ASSERT_TRUE(world.UntilPlace(80));
    Lungeing::Instance()->RequestInstantLunge();
    ASSERT_TRUE(world.UntilPlace(120)) << world.Movement().Steps().ToText(60);
    EXPECT_EQ(world.States(), Names({"Running", "LungeFixedJump", "Running"}));
}

// He jumps against what he should have rolled under, and has no rings.
TEST(MovementTest, WhoTripsLandsOnTheTrack)
{
    RunnerWorld world;
    world.Lay({{}, {.obstacles = {RunnerWorld::Obstacle("High", 1, 20)}}, {}, {}});
    world.Run();
    ASSERT_TRUE(world.UntilPlace(42));
    world.Swipe(kUp);
    ASSERT_TRUE(world.UntilState(RunnerWorld::State::DeathLayingOnTrack)) << world.Movement().Steps().ToText(60);
    EXPECT_EQ(world.States(), Names({"Running", "Jumping", "DeathTrip", "DeathLayingOnTrack"}));
    world.loop.errors.clear(); // this world has no pages to show
}

TEST(MovementTest, WhoComesBackByHimselfRunsOnBehindWhatKilledHim)
{
    struct Case {
        RunnerWorld::Plan killer;
        Names states;
    };
    for (auto& c : {Case{{.lanes = {"Straight", "Gap", "Straight"}}, {"Running", "RunIntoGap"}},
                    Case{{.obstacles = {RunnerWorld::Obstacle("Block", 1, 10)}},
                         {"Running", "DeathRebounding", "DeathLayingOnTrack"}}}) {
        RunnerWorld world;
        world.Lay({{}, c.killer, {}, {}, {}, {}});
        world.Run();
        BonusReviveController::Instance()->Reset(CharacterDefines::Type::Jorrin);
        ASSERT_TRUE(world.UntilPlace(80)) << world.Movement().Steps().ToText(60);
        auto expected = c.states;
        for (auto* state : {"DecideResurrection", "AnimatedResurrecting", "Running"}) expected.push_back(state);
        EXPECT_EQ(world.States(), expected);
        EXPECT_TRUE(world.character->EnableInput());
        world.loop.errors.clear(); // this world has no pages to show
    }
}

TEST(MovementTest, NoSwipeTakesBackADeath)
{
    struct Case {
        RunnerWorld::Plan plan;
        Vector swipe;
    };
    for (auto& c : {Case{{.obstacles = {RunnerWorld::Obstacle("Block", 1, 10)}}, kUp},
                    Case{{.rails = "rrr", .obstacles = {RunnerWorld::Obstacle("Low", 1, 20)}}, kLeft}}) {
        SCOPED_TRACE(c.plan.rails);
        int hitAfter = 0;                   // frames
        for (bool swipes : {false, true}) { // the second time a finger moves in the very frame of the hit
            RunnerWorld world;
            world.Lay({{}, c.plan, {}, {}});
            world.Run();
            if (swipes) {
                world.loop.Frames(hitAfter - 2);
                world.Swipe(c.swipe);
            }
            while (!swipes && !world.Movement().IsDeadState() && hitAfter < 200) {
                world.loop.Frames(1);
                ++hitAfter;
            }
            EXPECT_TRUE(world.Movement().IsDeadState()) << world.Movement().Steps().ToText(10);
        }
    }
}

} // namespace
} // namespace Krell
