/*
 * Runs profiler recorders over a few frames of the game loop and compares the samples they keep
 * with what each frame did. A recorder finds its source by category and name or takes a marker
 * directly, and gathers only between start and stop.
 */
#include "engine/profiler/profiler.h"
#include "tests/engine/game_loop.h"

namespace engine {
namespace {

TEST(ProfilerTest, RecordersKeepOneFigureAFrame)
{
    GameLoop loop;
    static ProfilerMarker baking(ProfilerCategory::Scripts, "Baking");
    ProfilerRecorder objects(ProfilerCategory::Memory, "Scene Object Count", 3), oven(baking, 5),
        steps(ProfilerCategory::Scripts, "FixedBehaviourUpdate", 2),
        unknown(ProfilerCategory::Render, "Scene Object Count");
    EXPECT_FALSE(unknown.IsValid());
    // The unknown one is started too: that has to be harmless and leave it without samples.
    for (auto* recorder : {&objects, &oven, &steps, &unknown}) recorder->Start();
    loop.Frames(1);
    for (int i = 0; i < 4; ++i) {
        SceneObject::Create("cake");
        for (int part = 0; part < 2; ++part) ProfilerScope time(baking);
        loop.Frames(1);
    }
    // Five frames gave 0, 1, 2, 3, 4 objects; room for three keeps the newest, oldest first.
    EXPECT_EQ(objects.Samples(), (std::vector<int64_t>{2, 3, 4}));
    EXPECT_EQ(objects.Unit(), ProfilerUnit::Count);
    ASSERT_EQ(oven.Samples().size(), 5u);
    // The frame before any baking counts as 0 and isn't left out.
    EXPECT_EQ(oven.Samples()[0], 0);
    EXPECT_GT(oven.Last(), 0);
    EXPECT_GT(steps.Last(), 0);

    ProfilerRecorder moved = std::move(objects);
    loop.Frames(1);
    moved.Stop();
    loop.Frames(1);
    // The frame after the move adds another 4 and pushes out the 2; the one after the stop adds
    // nothing.
    EXPECT_EQ(moved.Samples(), (std::vector<int64_t>{3, 4, 4}));
    EXPECT_TRUE(unknown.Samples().empty());
}

} // namespace
} // namespace engine
