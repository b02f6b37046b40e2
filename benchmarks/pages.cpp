// What each page of the front end costs, one after the other through the real page stacks: its opening with its scene,
// each frame of its transition, and its rest. Every page is found by itself. KRELL_PAGES=all lists them one by one,
// KRELL_PAGES=NAME opens only that one.
#include "benchmarks/figures.h"
#include "game/boot/gui_initializer.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "tests/engine/allocation_count.h"
#include "tests/game/game_start.h"
#include <ctime>

namespace Krell {
namespace {

using namespace benchmarks;

double Processor() // of this thread, in nanoseconds
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e9 + double(time.tv_nsec);
}

struct Cost {
    double opening = 1e12;        // the frames in which its scene comes alive and it is shown
    double frame = 1e12;          // the dearest of the others until it rests
    double allocations = 1000000; // in a frame at rest
    void Keep(const Cost& other)  // neighbours on this machine only ever make things look dearer
    {
        opening = std::min(opening, other.opening);
        frame = std::min(frame, other.frame);
        allocations = std::min(allocations, other.allocations);
    }
};

class Pages : GameStart {
public:
    Pages() { UntilMenu("landing"), loop.Frames(120); }
    ~Pages() { loop.errors.clear(); } // some pages miss what they are usually opened with

    // Its first opening in this start of the game: that is what a player waits for.
    Cost Open(const std::string& page)
    {
        Cost cost{0, 0};
        GuiInitializer::OpenPage(page);
        for (int n = 0; n < 20 || (n < 300 && IsMoving()); ++n) {
            double& dearest = n == 0 || !Scenes::Loading().empty() ? cost.opening : cost.frame;
            double before = Processor();
            loop.engine->Step(1 / 60.0);
            dearest = std::max(dearest, Processor() - before);
        }
        loop.Frames(120);
        for (int n = 0; n < 3; ++n) { // a clock on the page may tick once
            size_t before = AllocationCount();
            loop.Frames(10);
            cost.allocations = std::min(cost.allocations, double(AllocationCount() - before) / 10);
        }
        Leave(page);
        return cost;
    }

private:
    static bool IsMoving()
    {
        return MenuSystem::Instance().IsTransitioning() || DialogSystem::Instance().IsTransitioning();
    }
    void Leave(const std::string& page)
    {
        if (auto overlay = ValueOf<OverlayPageIdentifier>(page)) OverlaySystem::Instance().HidePage(*overlay);
        for (int i = 0; i < 5 && !DialogSystem::Instance().Empty(); ++i) {
            DialogSystem::Instance().CloseAllPages();
            loop.Frames(40);
        }
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing);
        loop.Frames(60);
    }
};

template<class E> void OpenAll(benchmark::State& state)
{
    const char* wanted = getenv("KRELL_PAGES");
    bool all = wanted && wanted == std::string("all");
    std::map<std::string, Cost> costs;
    for (auto _ : state) {
        Pages pages;
        for (auto& member : EnumOf<E>().Members()) {
            std::string name(member.name);
            if (name != "None" && name != "landing" && (!wanted || all || name == wanted))
                costs[name].Keep(pages.Open(name));
        }
    }
    auto dearest = [&](const char* what, double Cost::*part, double limit) {
        if (costs.empty()) return;
        auto top = std::ranges::max_element(costs, {}, [part](auto& cost) { return cost.second.*part; });
        Figure(state, std::string(what) + " (" + top->first + ")" + (limit > 1000 ? " ns" : ""), top->second.*part,
               limit);
    };
    for (auto& [name, cost] : costs)
        if (all)
            std::printf("    %-30s opening %5.2f ms, frame %5.2f ms, allocations %g\n", name.c_str(),
                        cost.opening / 1e6, cost.frame / 1e6, cost.allocations);
    dearest("1 opening", &Cost::opening, 8e6);
    dearest("2 frame of a transition", &Cost::frame, 4e6);
    // A binding to a long computed text needs an interval.
    dearest("3 allocations in a frame at rest", &Cost::allocations, 0.5);
}
BENCHMARK(OpenAll<MenuPageIdentifier>)->Name("dearest menu page")->Iterations(3);
BENCHMARK(OpenAll<DialogPageIdentifier>)->Name("dearest dialog")->Iterations(3);
BENCHMARK(OpenAll<OverlayPageIdentifier>)->Name("dearest overlay")->Iterations(3);

} // namespace
} // namespace Krell
