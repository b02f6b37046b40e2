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

// The time that the processor gave to this thread, or a neighbour's work would count as ours. Frames run on one thread;
// what workers do beside it holds none of them up.
int64_t ThreadNanoseconds()
{
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return now.tv_sec * 1'000'000'000 + now.tv_nsec;
}

constexpr int kHour = 60 * 60 * 60; // frames
using Times = std::vector<int64_t>;
struct RideTimes {
    Times steps, frames, loadingFrames;
};
RideTimes* s_ride = nullptr; // only while it is timed: asking the time costs more than an empty frame
int64_t s_stepBegun = 0;
void BeginStep()
{
    if (s_ride) s_stepBegun = ThreadNanoseconds();
}
void EndStep()
{
    if (s_ride) s_ride->steps.push_back(ThreadNanoseconds() - s_stepBegun);
}
const FramePart s_stepParts[] = {{Phase::Step, "a benchmark", &BeginStep, -2'000'000},
                                 {Phase::StepRoutines, "a benchmark", &EndStep, 2'000'000}};

// Even the processor's time holds what the machine itself did meanwhile, milliseconds now and then. It hardly does so
// twice in the same place of two equal rides: of each two times the shorter one counts.
void LongestFigure(benchmark::State& state, const std::string& what, const Times& once, const Times& again,
                   double limit)
{
    if (once.size() != again.size()) state.SkipWithError("the second ride was another one than the first");
    int64_t longest = 0;
    for (size_t i = 0; i < std::min(once.size(), again.size()); ++i)
        longest = std::max(longest, std::min(once[i], again[i]));
    Figure(state, what, double(longest), limit);
}

// Each tunnel leads to another zone, which is read from files and whose pools grow for some segments. Settled are
// frames when nothing has been made for ten seconds. Even then a list may become longer than it ever was, now and then:
// 0.7 to 1.05 times in 1,000 frames, as the ride goes.
void Ride(benchmark::State& state)
{
    std::vector<RideTimes> rides;
    double settled = 0, asking = 0;
    for (auto _ : state) {
        state.PauseTiming();
        GameStart game({}, [](EngineOptions& options) { options.firstScene = "s_ride"; });
        auto isRunning = [] { return TracksManager::NotNull() && TracksManager::Instance()->IsRunning(); };
        game.Until(isRunning, 60);
        auto speed = TrackResourcesManager::Instance()->GetSpeedDescriptor();
        speed->m_progress = speed->GetMaxProgress();
        game.loop.Frames(kHour / 4);
        auto& ride = rides.emplace_back();
        for (auto* times : {&ride.steps, &ride.frames, &ride.loadingFrames})
            times->reserve(kHour); // or it would count as an allocation of the game's
        s_ride = &ride;
        int quiet = 0;
        state.ResumeTiming();
        for (int i = 0; i < kHour; ++i) {
            size_t before = AllocationCount(), objects = Objects::Count();
            int64_t begun = ThreadNanoseconds();
            game.loop.engine->Step(1 / 60.0);
            bool isLoading = TracksManager::Instance()->IsLoading() ||
                             Velox::Player::Team::Instance()->TeamSwapState() != Velox::Player::Team::SwapState::None;
            (isLoading ? ride.loadingFrames : ride.frames).push_back(ThreadNanoseconds() - begun);
            quiet = isLoading || Objects::Count() != objects ? 0 : quiet + 1;
            if (quiet < 600) continue;
            ++settled;
            asking += AllocationCount() != before;
        }
        s_ride = nullptr;
    }
    auto &once = rides.front(), &again = rides.back();
    LongestFigure(state, "longest physics step ns", once.steps, again.steps, 1e6);
    LongestFigure(state, "longest frame ns", once.frames, again.frames, 2e6);
    LongestFigure(state, "longest frame, reading a zone ns", once.loadingFrames, again.loadingFrames, 16e6);
    Figure(state, "allocating frames in 1,000 settled ones", asking * 1000 / settled, 1.5);
    Limit(state, 3600e9 / 200);
}
BENCHMARK(Ride)->Name("an hour of track at full speed")->Iterations(2);

} // namespace
} // namespace Krell
