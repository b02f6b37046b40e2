#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "game/run/objects/spring.h"
#include "game/run/objects/track_furniture.h"
#include "game/run/scoring.h"
#include "game/runner/character/animation_events.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/views/tutorial_view.h"
#include "tests/game/runner/run_start.h"

namespace Krell {

TEST(BeamTest, CarriesHimToASafeLanding)
{
    RunStart run;
    run.SteerByItself();
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        TutorialView::Current().ActivatePhase(writer, TutorialView::Phase::Tutorial_Grapnel);
    });
    auto showsHowToSteer = [] { return OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::ftue_grapnel); };
    auto isOnBeam = [&] { return run.Runner().isOnGrapnel(); };
    ASSERT_TRUE(run.Until(isOnBeam, 600));
    auto fromBeam = [&] {
        Vector3 point;
        Quaternion rotation;
        EXPECT_TRUE(run.Runner().GetGrapnelTransform(point, rotation));
        return run.Runner().BodyPosition() - point;
    };
    float start = fromBeam().y;
    EXPECT_LT(start, -20);
    EXPECT_LT(fromBeam().z, -15) << "he flies on meanwhile";
    run.loop.Frames(5);
    EXPECT_LT(fromBeam().y, start + 3) << "he is pulled up, not put there";
    run.loop.Frames(4 * 60);
    EXPECT_LT(Distance(fromBeam(), {0, -3, -3}), 0.2f);
    EXPECT_TRUE(showsHowToSteer());
    Input::FeedTilt({1, 0, 0});
    run.loop.Frames(60);
    EXPECT_GT(fromBeam().x, 1);

    auto touchdowns = [] { return Scoring::Instance()->GetTotalScoreFromCriteria(ScoreCriteria::Touchdown); };
    auto before = touchdowns();
    auto isDown = [&] { return !run.Runner().isOnGrapnel() && touchdowns() > before; };
    ASSERT_TRUE(run.Until(isDown, 15));
    EXPECT_FALSE(run.Runner().TrackRunner()->IsGap());
    EXPECT_FALSE(showsHowToSteer());
    auto score = touchdowns();
    run.loop.Frames(60);
    EXPECT_EQ(touchdowns(), score);
}

TEST(BeamTest, TheFastestHaveTimeToActWhereTheyComeDown)
{
    RunStart run({CharacterDefines::Type::None, CharacterDefines::Type::Jorrin},
                 [](EngineOptions& options) { options.seed = 14; });
    constexpr float kSpeed = 41;
    for (auto& level : TrackResourcesManager::Instance()->GetSpeedDescriptor()->m_speeds) {
        level.m_minSpeed = level.m_MaxSpeed = kSpeed;
        level.m_Duration = 4;
    }
    run.SteerByItself();
    auto& runner = run.Runner();
    ASSERT_TRUE(run.Until([&] { return runner.isOnGrapnel(); }, 100));
    using State = Velox::Player::MainTrackMovementController::State;
    ASSERT_TRUE(run.Until([&] { return run.Movement().CurrentState() == State::Running; }));
    std::vector<Ref<TrackObstacle>> near;
    runner.CurrentTrack()->GetObstaclesNear(runner.CurrentSegment(), runner.BodyPosition(), 0.7f * kSpeed,
                                            TrackPiece::Lane::Any, true, false, near);
    for (auto& obstacle : near) EXPECT_FALSE(obstacle->Owner().IsActive()) << obstacle->Owner().Name();
}

TEST(BeamTest, NothingOnTheGroundTakesHimOffItsWay)
{
    RunStart run;
    run.SteerByItself();
    ASSERT_TRUE(run.Until([&] { return run.Runner().IsJumpingToGrapnel(); }, 600));
    auto& things = SceneObject::Create("Things");
    for (auto* thing : {&things.Add<Spring>().Owner(), &SceneObject::Create("Pad", &things).Add<Lungepad>().Owner()})
        run.Runner().m_trackCollision.OnContactEnter(thing->Add<BoxCollider>());
    EXPECT_TRUE(run.Until([&] { return run.Runner().isOnGrapnel(); }, 2));
}

TEST(BeamTest, WhoFindsNoneRunsOn)
{
    RunStart run;
    run.SteerByItself();
    run.Movement().TriggerJumpToGrapnel();
    run.loop.Frames(5 * 60);
    auto body = run.Runner().Owner().GetBelow<Velox::Player::CharacterAnimationEvents>();
    EXPECT_NE(body->Get<Animator>()->CurrentState(), "hang");
}

} // namespace Krell
