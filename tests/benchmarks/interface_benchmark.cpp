// The front end, a whole frame at a time, without the drawing itself.
#include "engine/device/device.h"
#include "engine/objects/world.h"
#include "engine/ui/scroll_view.h"
#include "tests/benchmarks/game_in_memory.h"
#include "tests/engine/allocation_count.h"
#include <benchmark/benchmark.h>

namespace Krell {
namespace {

struct Pages : Game {
    Pages() : Game(folder) {}
    void Settle()
    {
        for (int i = 0; i < 5 || DialogSystem::Instance().IsTransitioning(); ++i) engine.Step(1 / 60.0);
    }
    // The page with the most on it.
    void ShowCountries()
    {
        DialogSystem::Instance().ShowPage(DialogPageIdentifier::country_selection);
        Settle();
        for (int i = 0; i < 120; ++i) engine.Step(1 / 60.0);
    }
    static inline MemoryFolder folder;
};

void AFrameInWhichNothingChanges(benchmark::State& state)
{
    Pages pages;
    pages.ShowCountries();
    size_t allocations = AllocationCount();
    for (auto _ : state) pages.engine.Step(1 / 60.0);
    state.counters["allocations"] =
        benchmark::Counter(double(AllocationCount() - allocations), benchmark::Counter::kAvgIterations);
}
BENCHMARK(AFrameInWhichNothingChanges)->Unit(benchmark::kMicrosecond);

// With a new size of the screen all that is seen is laid out and its meshes are built anew.
void AFrameInWhichEverythingChanges(benchmark::State& state)
{
    Pages pages;
    pages.ShowCountries();
    for (auto _ : state) {
        auto device = Device();
        device.screenWidth ^= 1;
        SetDevice(device);
        pages.engine.Step(1 / 60.0);
    }
}
BENCHMARK(AFrameInWhichEverythingChanges)->Unit(benchmark::kMicrosecond);

void AFrameOfScrolling(benchmark::State& state)
{
    Pages pages;
    pages.ShowCountries();
    auto list = DialogSystem::Instance().CurrentPage()->Owner().GetBelow<ScrollView>();
    float position = 1, step = -0.002f;
    for (auto _ : state) {
        if (position + step < 0 || position + step > 1) step = -step;
        list->SetVerticalPosition(position += step);
        pages.engine.Step(1 / 60.0);
    }
}
BENCHMARK(AFrameOfScrolling)->Unit(benchmark::kMicrosecond);

void OpenAndCloseADialog(benchmark::State& state)
{
    Pages pages;
    auto once = [&] {
        DialogSystem::Instance().ShowPage(DialogPageIdentifier::rate_us);
        pages.Settle();
        DialogSystem::Instance().CloseCurrentPage();
        pages.Settle();
    };
    auto objects = [&] { // when overlays have gone, too
        for (int i = 0; i < 60; ++i) pages.engine.Step(1 / 60.0);
        return double(World::Get().objectCount);
    };
    once();
    double before = objects();
    for (auto _ : state) once();
    state.counters["objectsLeft"] = objects() - before;
}
BENCHMARK(OpenAndCloseADialog)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Krell
