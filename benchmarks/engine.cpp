// The engine's own costs, per frame and per operation.
#include "benchmarks/figures.h"
#include "engine/content/resources.h"
#include "engine/json/json.h"
#include "tests/engine/allocation_count.h"
#include "tests/engine/game_loop.h"

namespace engine {
namespace {

using namespace benchmarks;

// The load for these benchmarks: one addition a frame, and routines that wait for a frame, a time
// or another routine.
class Spinner : public Component {
    TYPE(Spinner)
public:
    void OnFrame() override { m_angle += m_speed * Time::Delta(); }
    Routine Blink()
    {
        // It never returns, so each routine started from it costs exactly one wake in every frame.
        for (;;) co_await NextFrame();
    }
    Routine Sleep(double seconds) { co_await Seconds(seconds); }
    Routine Join(RoutineHandle other) { co_await other; }
    float m_speed = 1, m_angle = 0;
    Ref<Spinner> m_next;
};
// m_next is described so that a template can set it from text such as "..:Spinner", which makes
// each copy resolve a reference.
DESCRIBE(Spinner, Component) { MEMBERS(m_speed, m_next) }

// Three frames run first, so that what is allocated only at the start is not counted. The limit of
// 0 means that a single allocation during the measured frames fails the run.
void Frames(benchmark::State& state, GameLoop& loop)
{
    loop.Frames(3);
    size_t before = AllocationCount();
    for (auto _ : state) loop.engine->Step(1 / 60.0);
    Figure(state, "allocations", double(AllocationCount() - before), 0);
}

void EmptyFrame(benchmark::State& state)
{
    GameLoop loop;
    Frames(state, loop);
    Limit(state, 1150);
}
BENCHMARK(EmptyFrame)->Name("empty frame");

void TenThousandComponents(benchmark::State& state)
{
    GameLoop loop;
    for (int i = 0; i < 10000; ++i) SceneObject::Create("spinner").Add<Spinner>();
    Frames(state, loop);
    Limit(state, 125e3);
}
BENCHMARK(TenThousandComponents)->Name("frame with 10,000 active components");

void CopyAndDestroy(benchmark::State& state)
{
    GameLoop loop;
    Json leaf{{"name", "leaf"}, {"components", Json::array({{{"type", "Spinner"}, {"m_next", "..:Spinner"}}})}};
    Json branch = leaf, root = leaf;
    // The branch gets its four leaves before it is pushed, because pushing copies the value as it
    // is then. Root, branches and leaves make 1 + 4 + 4 * 4 = 21 objects.
    for (int i = 0; i < 4; ++i) branch["children"].push_back(leaf);
    for (int i = 0; i < 4; ++i) root["children"].push_back(branch);
    // The root has no parent within the template, so its reference upwards is taken out.
    root["components"][0].erase("m_next");
    loop.content.Write("resources/Tree.template.json", Json{{"objects", Json::array({root})}}.dump());
    auto tree = Resources::Load<Template>("Tree");
    for (auto _ : state) {
        Destroy(Copy(tree));
        // The step belongs to the iteration, so work that a destruction leaves to the next frame
        // is timed with it. It passes no game time.
        loop.engine->Step(0);
    }
    Limit(state, 15e3);
}
BENCHMARK(CopyAndDestroy)->Name("copying and destroying a template of 21 objects");

void ReadRef(benchmark::State& state)
{
    GameLoop loop;
    constexpr int kCount = 1000;
    std::vector<Ref<Spinner>> all;
    for (int i = 0; i < kCount; ++i) all.push_back(&SceneObject::Create("").Add<Spinner>());
    for (auto _ : state)
        for (auto& ref : all) benchmark::DoNotOptimize(ref->m_speed);
    // One iteration reads all 1,000 references, so 2 ns for each allows 2,000 ns for the
    // iteration.
    Limit(state, 2, kCount);
}
BENCHMARK(ReadRef)->Name("reading through a Ref");

void WaitingRoutines(benchmark::State& state)
{
    GameLoop loop;
    auto& host = SceneObject::Create("host").Add<Spinner>();
    auto longest = host.StartRoutine(host.Sleep(1e9));
    // Each round adds one sleeper with a deadline of its own and one routine that joins the
    // longest. None of them comes due while the benchmark runs, so the frames show the cost of
    // waiting alone.
    for (int i = 0; i < 5000; ++i) {
        host.StartRoutine(host.Sleep(1e9 + i));
        host.StartRoutine(host.Join(longest));
    }
    Frames(state, loop);
    Limit(state, 1250); // an empty frame with one component
}
BENCHMARK(WaitingRoutines)->Name("frame with 10,000 routines that wait for time or another");

void WakeRoutines(benchmark::State& state)
{
    GameLoop loop;
    auto& host = SceneObject::Create("host").Add<Spinner>();
    constexpr int kCount = 10000;
    for (int i = 0; i < kCount; ++i) host.StartRoutine(host.Blink());
    Frames(state, loop);
    // The whole frame is divided by the 10,000 routines: 200 ns each allows 2 ms a frame.
    Limit(state, 200, kCount);
}
BENCHMARK(WakeRoutines)->Name("waking a routine");

} // namespace
} // namespace engine
