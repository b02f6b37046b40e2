// The developers' tools. Only a development build has them: tools/build development benchmarks.
#include "benchmarks/figures.h"
#include "game/devtools/log_handler.h"
#include "game/devtools/profiler_console.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using namespace benchmarks;

// The lambda builds the options in the member's own initialiser, since the loop takes them when it
// is made. Five frames then run before a benchmark looks for objects of the first scene.
struct Tools {
    GameLoop loop{[] {
        auto options = GameOptions(std::filesystem::current_path() / "content");
        options.firstScene = "s_developer";
        return options;
    }()};
    Tools() { loop.Frames(5); }
};

void LogMessages(benchmark::State& state)
{
    Tools tools;
    auto handler = Objects::FindFirst<QXLogHandler>();
    int count = 0;
    for (auto _ : state) {
        Log::Info("A message of some length, as the game logs them.");
        // Messages 1 to 9,999 go straight on to the next iteration. The 10,000th stops the clock
        // for one frame and a flush, so neither is charged to logging.
        if (++count % 10'000) continue;
        state.PauseTiming();
        tools.loop.Frames(1);
        handler->LogFlush();
        state.ResumeTiming();
    }
    Limit(state, 2000);
}
BENCHMARK(LogMessages)->Name("logging a message while it is captured");

void ProfilerOverlay(benchmark::State& state)
{
    Tools tools;
    // Argument 0 skips this and measures the closed state, 1 opens the profiler first.
    if (state.range(0)) Objects::FindFirst<QXProfilerConsole>()->OpenProfiler();
    tools.loop.Frames(60);
    for (auto _ : state) tools.loop.engine->Step(1 / 60.0);
    Limit(state, 3e5);
}
BENCHMARK(ProfilerOverlay)->Name("frame with the profiler closed (0) and open (1)")->Arg(0)->Arg(1);

} // namespace
} // namespace Krell
