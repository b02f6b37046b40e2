// Runners on their lanes: steady over joints and behind the track's end, from lane to lane, and back from a gap.
#include "game/runner/beam_runner.h"
#include "game/runner/track_runner.h"
#include "tests/game/track/track_world.h"

namespace Krell {
namespace {

using Lane = TrackPiece::Lane;
using Direction = TrackRunner::Direction;
constexpr float kStep = 20 / 60.f; // units

struct RunnerWorld : TrackWorld {
    RunnerWorld()
    {
        StandardZone();
        auto knot = [](float z, std::string type = "Track") {
            return Json{{"m_localtransform", {{"position", {0, 0, z}}}},
                        {"m_type", type},
                        {"m_controlPointPrev", {0, 0, -2}},
                        {"m_controlPointNext", {0, 0, 2}}};
        };
        Json knots = {knot(0), knot(12, "Gap"), knot(18), knot(30)};
        Json gap = Template("Hole", {Component("TrackPiece", {{"m_type", "Gap"}}),
                                     Component("LightWeightSpline", {{"m_knots", knots}})});
        Zone("Common", {gap, Piece("Beam", {{"m_isGrapnel", true}})}, {});
        Zone("Zone1",
             {Piece("Flat", {{"m_type", "Straight"}}), Piece("Ramp", {{"m_type", "HalfUp"}}, {0, 2, 30}),
              Piece("Turn", {{"m_type", "TurnRight"}}, {6.4f, 0, 30})},
             {});
    }
    void Main(const std::vector<Plan>& plans)
    {
        List("Main", {Section("Mixed", Json::object(), plans)});
        Start();
        for (size_t i = 0; i < plans.size(); ++i) Build();
        loop.errors.clear(); // this zone has no decorations
    }
    TrackRunner RunnerOn(Lane lane)
    {
        Curve curve({{0, 0}, {0.2f, 1}});
        Vector3 start(1.6f * float(int(lane) - 1), 0, 0);
        return {*mainTrack, lane, start, TrackResourcesManager::Instance()->GetSpeedDescriptor(), curve, curve};
    }
};
struct TrackRunnerTest : testing::Test, RunnerWorld {
    static void Steps(TrackRunner& runner, int count)
    {
        for (int i = 0; i < count; ++i) runner.Update(runner.Position);
    }
};

TEST(TrackEndTest, IsPassedStraightOnUntilTheTrackGoesOn)
{
    struct Case {
        const char* last; // the piece on which it ends
        float x;
    };
    for (auto& c : {Case{"Straight", 1.6f}, {"HalfUp", 1.6f}, {"TurnRight", 8}}) {
        SCOPED_TRACE(c.last);
        RunnerWorld world;
        world.Main({{}, {.lanes = {"Straight", "Straight", c.last}}, {}});
        auto& track = *world.mainTrack;
        auto runner = world.RunnerOn(Lane::Right);
        runner.Update({});
        for (int i = 0; i < 240; ++i) {
            if (i == 130) track.DespawnSegmentAtIndex(2); // as behind a fork
            Vector3 before = runner.Position;
            runner.Update(before);
            ASSERT_NEAR(Distance(runner.Position, before), kStep, 0.01f) << "at " << before.z;
        }
        EXPECT_FALSE(runner.LaneValid());
        EXPECT_NEAR(runner.Position.x, c.x, 0.01f);
        EXPECT_NEAR(runner.getLaneTransform(Lane::Middle).m_location.x, c.x - 1.6f, 0.01f);

        runner.SetToMiddleLaneOnNextSegment = true;
        world.Build(Lane::Right);
        runner.Update({});
        EXPECT_TRUE(runner.LaneValid());
        EXPECT_EQ(runner.GetCurrentLane(), Lane::Middle);
        EXPECT_EQ(runner.GetCurrentSegment(), track.GetLastSegment());
        EXPECT_NEAR(runner.Position.x, c.x, 0.01f) << "the new segment lies where the lane ended";
    }
}

TEST_F(TrackRunnerTest, LanesAreSwitchedOneAtATime)
{
    Main({{}, {.lanes = {"Straight", "Straight", "TurnRight"}}, {}});
    auto runner = RunnerOn(Lane::Left);
    EXPECT_FALSE(runner.SwitchLanes(Direction::Left, false));
    EXPECT_TRUE(runner.SwitchLanes(Direction::Right, false));
    EXPECT_FALSE(runner.SwitchLanes(Direction::Right, false)) << "kept for later";
    EXPECT_FALSE(runner.SwitchLanes(Direction::Right, false)) << "and only once";
    Steps(runner, 6);
    EXPECT_NEAR(runner.Position.x, -0.8f, 0.01f) << "half-way";
    Steps(runner, 7);
    EXPECT_EQ(runner.GetCurrentLane(), Lane::Middle);
    EXPECT_TRUE(runner.ChangingLanes());
    Steps(runner, 3);
    float x = runner.Position.x;
    EXPECT_TRUE(runner.SwitchLanes(Direction::Left, false)) << "back again";
    Steps(runner, 1);
    EXPECT_LT(std::abs(runner.Position.x - x), 0.15f) << "from where he is";
    Steps(runner, 12);
    EXPECT_FALSE(runner.ChangingLanes());
    EXPECT_NEAR(runner.Position.x, 0, 0.001f);

    EXPECT_TRUE(runner.SwitchLanes(Direction::Left, true));
    EXPECT_FALSE(runner.SwitchLanes(Direction::Right, false)) << "nobody reverses a forced switch";
    Steps(runner, 13);
    EXPECT_EQ(runner.GetCurrentLane(), Lane::Left);
    runner.ForceMoveToLane(Lane::Right);
    Steps(runner, 60);
    EXPECT_EQ(runner.GetCurrentLane(), Lane::Middle);
    EXPECT_EQ(runner.GetCurrentSegment(), mainTrack->m_segments[1]);
    EXPECT_FALSE(runner.SwitchLanes(Direction::Right, false)) << "that lane turns away";
}

TEST_F(TrackRunnerTest, HighLanesAreOutOfReachUnlessHePassesBelow)
{
    Main({{.lanes = {"Straight", "Straight", "Straight"}, .levels = {0, 0, 1}}});
    auto& high = mainTrack->m_segments[0]->GetPiece(Lane::Right)->Owner();
    auto reaches = [&](float height, float allowance = 0) {
        high.SetLocalPosition({1.6f, height, 0});
        mainTrack->m_segments[0]->GenerateEndPoints();
        return RunnerOn(Lane::Middle).SwitchLanes(Direction::Right, false, allowance);
    };
    EXPECT_TRUE(reaches(0.15f));
    EXPECT_FALSE(reaches(0.5f));
    EXPECT_TRUE(reaches(0.5f, 0.35f)) << "in a jump";
    EXPECT_TRUE(reaches(-2));
    EXPECT_FALSE(reaches(2));
    TrackRunner::s_fallUnderTrack = true;
    EXPECT_TRUE(reaches(2));
    EXPECT_FALSE(reaches(0.5f));
}

TEST_F(TrackRunnerTest, SnapsOntoTheTrackButNotIntoAGap)
{
    Main({{.lanes = {"Straight", "Gap", "Straight"}}, {}});
    auto runner = RunnerOn(Lane::Middle);
    runner.RecalculatePosition(*mainTrack, {0.8f, 0, 29.9f}, Lane::Any);
    EXPECT_EQ(runner.GetCurrentLane(), Lane::Middle) << "the lower one of two that are as near";
    runner.RecalculatePosition({0, 3, 14});
    EXPECT_NEAR(runner.Position.z, 14, 0.05f);
    EXPECT_EQ(runner.Position.y, 0);
    EXPECT_TRUE(runner.IsTargetLaneCurrentPositionGap(Lane::Middle));
    runner.AdvanceCurrentLaneToNearestNonGap({0, 0, 14});
    EXPECT_NEAR(runner.Position.z, 18, 0.001f);
    EXPECT_FALSE(runner.IsTargetLaneCurrentPositionGap(Lane::Middle));
    EXPECT_NEAR(runner.getLaneTransform(Lane::Left).m_location.z, 18, 0.05f);
}

TEST_F(TrackRunnerTest, TheBeamIsRiddenToItsEnd)
{
    Main({{.lanes = {"", "Straight", ""}}, {.lanes = {"", "Straight", ""}}});
    BeamRunner beam({0, -3, 10}, mainTrack->m_segments[0]);
    EXPECT_NEAR(beam.m_position.z, 10, 0.05f);
    EXPECT_NEAR(beam.m_tracker.SplineRatio(), 1 / 3.f, 0.01f);
    int steps = 0;
    for (; beam.Valid(); ++steps) {
        beam.FindNextSpline(*mainTrack);
        if (beam.Advance(20)) beam.MoveOntoNextSegment(*mainTrack);
    }
    EXPECT_NEAR(float(steps), 50 / kStep, 2);
    EXPECT_NEAR(beam.m_position.z, 60, 0.001f);
}

} // namespace
} // namespace Krell
