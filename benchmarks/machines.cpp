// State machines written as text.
#include "benchmarks/figures.h"
#include "game/machines/fsm_transitions.h"
#include "tests/engine/game_loop.h"

namespace Ostrel {
namespace {

using namespace benchmarks;

// Three states of a second each: in every frame some of the users move on.
void UpdateUsers(benchmark::State& state)
{
    GameLoop loop;
    auto fsm = FiniteStateMachine::Create("Lamp");
    FSMState* lights[] = {&fsm->Add<FSMState>("Red"), &fsm->Add<FSMState>("Green"), &fsm->Add<FSMState>("Yellow")};
    for (int i = 0; i < 3; ++i)
        lights[i]->AddTransition(fsm->Add<FSMTransitionTimeout>(lights[i]->ToString(), {.TimeoutSeconds = 1}),
                                 *lights[(i + 1) % 3]);
    std::vector<std::unique_ptr<FSMUser>> users;
    for (int i = 0; i < 1000; ++i) {
        fsm->InitialiseUser(*users.emplace_back(std::make_unique<FSMUser>()), nullptr, lights[i % 3]);
        fsm->Update(*users.back(), {float(i % 60) / 60});
    }
    for (auto _ : state)
        for (auto& user : users) fsm->Update(*user, {1 / 60.f});
    Limit(state, 0.2e6);
}
BENCHMARK(UpdateUsers)->Name("a frame of 1,000 users of a state machine");

} // namespace
} // namespace Ostrel
