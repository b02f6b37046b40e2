// A whole run, played by the autopilot.
#include "benchmarks/figures.h"
#include "engine/app/frame.h"
#include "game/runner/team/team.h"
#include "game/track/track_resources_manager.h"
#include "game/track/tracks_manager.h"
#include "tests/engine/allocation_count.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using namespace benchmarks;

// By this processor's time, or a neighbour's work would count as ours.
int64_t ThreadNanoseconds()
{
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return now.tv_sec * 1'000'000'000 + now.tv_nsec;
}
bool s_timesSteps = false; // asking the time costs more than an empty frame
int64_t s_stepBegun = 0, s_longestStep = 0;
void BeginStep()
{
    if (s_timesSteps) s_stepBegun = ThreadNanoseconds();
}
void EndStep()
{
    if (s_timesSteps) s_longestStep = std::max(s_longestStep, ThreadNanoseconds() - s_stepBegun);
}
const FramePart s_stepParts[] = {{Phase::Step, "a benchmark", &BeginStep, -2'000'000},
                                 {Phase::StepRoutines, "a benchmark", &EndStep, 2'000'000}};

// Each tunnel leads to another zone, which is read from files and whose pools grow for some segments. Settled are
// frames when nothing has been made for ten seconds. Even then a list may become longer than it ever was, now and then:
// 0.7 to 1.05 times in 1,000 frames, as the ride goes.
void Ride(benchmark::State& state)
{
    GameStart game({}, [](EngineOptions& options) { options.firstScene = "s_ride"; });
    auto isRunning = [] { return TracksManager::NotNull() && TracksManager::Instance()->IsRunning(); };
    game.Until(isRunning, 60);
    auto speed = TrackResourcesManager::Instance()->GetSpeedDescriptor();
    speed->m_progress = speed->GetMaxProgress();
    constexpr int kHour = 60 * 60 * 60;
    game.loop.Frames(kHour / 4);
    s_timesSteps = true;
    int64_t longestFrame = 0, longestLoading = 0;
    double settled = 0, asking = 0;
    int quiet = 0;
    for (auto _ : state)
        for (int i = 0; i < kHour; ++i) {
            size_t before = AllocationCount(), objects = Objects::Count();
            int64_t begun = ThreadNanoseconds();
            game.loop.engine->Step(1 / 60.0);
            bool isLoading = TracksManager::Instance()->IsLoading() ||
                             Velox::Player::Team::Instance()->TeamSwapState() != Velox::Player::Team::SwapState::None;
            auto& longest = isLoading ? longestLoading : longestFrame;
            longest = std::max(longest, ThreadNanoseconds() - begun);
            quiet = isLoading || Objects::Count() != objects ? 0 : quiet + 1;
            if (quiet < 600) continue;
            ++settled;
            asking += AllocationCount() != before;
        }
    s_timesSteps = false;
    Figure(state, "longest physics step ns", double(s_longestStep), 1e6);
    Figure(state, "longest frame ns", double(longestFrame), 2e6);
    Figure(state, "longest frame, reading a zone ns", double(longestLoading), 16e6);
    Figure(state, "allocating frames in 1,000 settled ones", asking * 1000 / settled, 1.5);
    Limit(state, 3600e9 / 200);
}
BENCHMARK(Ride)->Name("an hour of track at full speed")->Iterations(1);

} // namespace
} // namespace Krell
