// One run after another in one process, as somebody plays who never closes the game: what grows?
#include "benchmarks/figures.h"
#include "engine/audio/sound_device.h"
#include "engine/input/input.h"
#include "engine/window/off_screen.h"
#include "game/runscreens/revive_dialog.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/runner/run_start.h"
#include <malloc.h>
#include <random>

namespace Krell {
namespace {

using namespace benchmarks;

bool IsLanded()
{
    auto page = MenuSystem::Instance().CurrentPage();
    return page && page->Identifier() == "landing" && page->IsShowing() && DialogSystem::Instance().Empty();
}

void Tap(Key key)
{
    Input::Feed(key, true);
    Input::Feed(key, false);
}

// Back to the landing page, through results, prizes and whatever else wants to be seen.
void GoHome(GameStart& game)
{
    for (int i = 1; i < 60 * 60 && !IsLanded(); ++i) {
        game.loop.Frames(1);
        auto page = MenuSystem::Instance().CurrentPage();
        if (page && page->Identifier() == "mission_prize") // its prizes want a finger; they wait in the inbox, too
            MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing, true);
        else if (i % 30 == 0)
            Tap(Key::Escape);
    }
    if (!IsLanded()) ADD_FAILURE() << "No way back to the landing page";
}

// The autopilot steers, a child grabs into its wheel, and every third death is forgiven.
void Play(GameStart& game, std::minstd_rand& chance)
{
    constexpr Key moves[] = {Key::Left, Key::Right, Key::Up, Key::Down};
    GameFlow::Instance()->StartFreeRun();
    game.Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
    for (int i = 0; GameFlow::Instance()->RunInProgress(); ++i) {
        if (auto move = chance() % 16; i % 15 == 0 && move < 4) Tap(moves[move]);
        game.loop.Frames(1);
        auto dialog = DialogSystem::Instance().CurrentPage();
        if (!dialog || !dialog->IsShowing() || i % 30) continue;
        if (chance() % 3 == 0 && i < 5 * 60 * 60) {
            DialogSystem::Instance().CloseAllPages();
            Velox::Player::Team::Instance()->FreeRevive("Benchmark");
        } else if (auto revive = dialog->Get<ReviveDialog>()) // the back key doesn't answer it
            revive->DontRevive();
    }
}

struct Evening {
    GameStart game;
    std::minstd_rand chance;

    Evening()
    {
        using enum CharacterDefines::Type;
        game.UntilMenu("landing");
        SaveTeam({Korvo, Jorrin, Brund});
        auto& pilot = SceneObject::Create("Autopilot").Add<Autopilot>();
        pilot.m_isInvincible = false;
        Scenes::KeepAcrossLoads(pilot.Owner());
    }
    // The least memory in use after one of them: the last zone stays loaded, and some are larger than others.
    size_t PlayRuns(int count)
    {
        auto least = std::numeric_limits<size_t>::max();
        for (int run = 0; run < count; ++run) {
            Play(game, chance);
            GoHome(game);
            least = std::min(least, mallinfo2().uordblks);
        }
        return least;
    }
};

void Runs(benchmark::State& state)
{
    Evening evening;
    evening.PlayRuns(25); // pools and caches have settled
    auto memory = evening.PlayRuns(25), later = memory;
    auto objects = Objects::Count();
    for (auto _ : state) {
        evening.PlayRuns(175);
        later = evening.PlayRuns(25);
    }
    Figure(state, "more objects", double(Objects::Count()) - double(objects), 200);
    Figure(state, "more memory, kB a run", (double(later) - double(memory)) / 200e3, 10);
    Limit(state, 1e9, 200);
}
BENCHMARK(Runs)->Name("a run and the way back")->Iterations(1);

// What the process holds, and not only what it uses: a phone ends who holds too much.
double ResidentMegabytes()
{
    std::ifstream file("/proc/self/statm");
    size_t all = 0, resident = 0;
    file >> all >> resident;
    return double(resident * size_t(getpagesize())) / 1e6;
}

void RunsWithSound(benchmark::State& state)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    malloc_trim(0); // what others have left
    if (!SoundDevice::Open()) return state.SkipWithError("no sound");
    Evening evening; // closes the device at its end
    for (auto _ : state) evening.PlayRuns(40);
    Figure(state, "memory, MB", ResidentMegabytes(), 150);
}
BENCHMARK(RunsWithSound)->Name("forty runs with sound")->Iterations(1);

// Every second of half an hour is drawn, with shadows and pages.
void Draws(benchmark::State& state)
{
    std::optional<OffScreen> screen;
    try {
        screen.emplace();
    } catch (const WindowError& problem) {
        return state.SkipWithError(problem.what());
    }
    screen->SetOn(false);
    GameStart game({}, [](EngineOptions& options) {
        options.firstScene = "s_ride";
        options.device.screenWidth = 180;
        options.device.screenHeight = 320;
    });
    game.Until([] { return TracksManager::NotNull() && TracksManager::Instance()->IsRunning(); }, 60);
    int calls = 0, triangles = 0;
    for (auto _ : state)
        for (int second = 0; second < 30 * 60; ++second) {
            game.loop.Frames(59);
            screen->SetOn(true);
            game.loop.Frames(1);
            screen->SetOn(false);
            calls = std::max(calls, Drawing::Statistics().calls);
            triangles = std::max(triangles, Drawing::Statistics().triangles);
        }
    Figure(state, "most draw calls", calls, 100);
    Figure(state, "most triangles", triangles, 150'000);
}
BENCHMARK(Draws)->Name("what a run draws")->Iterations(1);

} // namespace
} // namespace Krell
