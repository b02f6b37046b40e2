// What a player has after so many runs: the balance as it is played, not as it is reckoned. docs/progress.md shows the
// result. Minutes for a month of evenings: KRELL_CAREER=300 tools/benchmark --benchmark_filter=career
#include "tests/game/career.h"
#include <benchmark/benchmark.h>
#include <cstdio>

namespace Krell {
namespace {

void Tell(const Career& career, const Person& person)
{
    auto& profile = Career::Profile();
    std::printf("%-8s %4d runs: level %2d, %zu runners, %zu companions, %2zu missions, garnet rings won %4d, gold %6d, "
                "best score %7lld, %3.0f s a run\n",
                person.name, career.runs, profile.GetXPLevel() + 1, Career::Runners().size(),
                profile->SpriteInventoryState.size(), career.missions.size(), career.garnetsWon, career.goldWon,
                static_cast<long long>(profile->BestScore), career.seconds / career.runs);
}

void PlayCareer(benchmark::State& state, const Person& person)
{
    constexpr int told[] = {1, 3, 10, 30, 100, 300};
    auto length = std::getenv("KRELL_CAREER");
    int runs = length ? std::atoi(length) : 10;
    for (auto _ : state) {
        TemporaryFolder folder;
        Career career(person, folder.Path(), 1);
        while (career.runs < runs)
            career.PlayDay(10, [&] {
                if (std::ranges::count(told, career.runs)) Tell(career, person);
            });
        for (auto& [mission, tries] : career.missions)
            if (tries > 10) std::printf("%-8s waited %d runs for %s\n", person.name, tries, mission.c_str());
    }
}
BENCHMARK_CAPTURE(PlayCareer, beginner, Beginner)->Name("career of a beginner")->Iterations(1);
BENCHMARK_CAPTURE(PlayCareer, usual, UsualPlayer)->Name("career of a usual player")->Iterations(1);
BENCHMARK_CAPTURE(PlayCareer, good, GoodPlayer)->Name("career of a good player")->Iterations(1);

} // namespace
} // namespace Krell
