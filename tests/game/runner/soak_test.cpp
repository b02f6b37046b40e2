#include "engine/input/input.h"
#include "engine/log/trace.h"
#include "game/ui/page_systems.h"
#include "tests/game/runner/run_start.h"
#include <random>

namespace Krell {
namespace {

// Ten minutes with somebody who swipes at random, into whose wheel the autopilot grabs, and who comes back from each
// death.
std::vector<std::string> PlayAtRandom(uint64_t seed)
{
    using enum CharacterDefines::Type;
    Trace::Start();
    RunStart run({Korvo, Jorrin, Brund}, [&](EngineOptions& options) { options.seed = seed; });
    run.SteerByItself(false);
    std::minstd_rand chance{uint32_t(seed)};
    size_t objects = 0;
    int swaps = 0;
    float farthest = 0;
    for (int frame = 0; frame < 10 * 60 * 60; ++frame) {
        constexpr Key moves[] = {Key::Left, Key::Right, Key::Up, Key::Down};
        if (auto move = chance() % 8; frame % 15 == 0 && move < 4) {
            Input::Feed(moves[move], true);
            Input::Feed(moves[move], false);
        }
        bool wasSwapping = run.Team().TeamSwapState() == Velox::Player::Team::SwapState::Ending;
        run.loop.Frames(1);
        swaps += wasSwapping && run.Team().TeamSwapState() == Velox::Player::Team::SwapState::None;
        if (DialogSystem::Instance().IsOpen() && run.Runner().IsDead()) {
            DialogSystem::Instance().CloseAllPages();
            run.Team().FreeRevive("Test");
        }
        farthest = std::max(farthest, run.Runner().BodyPosition().Length());
        if (frame == 5 * 60 * 60) objects = Objects::Count();
    }
    EXPECT_GE(swaps, 3);
    EXPECT_LT(farthest, 4000);
    EXPECT_LT(Objects::Count(), objects * 1.1);
    std::vector<std::string> events;
    for (auto& entry : Trace::Entries())
        if (entry.kind == "event") events.push_back(entry.text);
    Trace::Stop();
    return events;
}

TEST(SoakTest, RunsOnAndTwiceTheSame)
{
    auto first = PlayAtRandom(3), second = PlayAtRandom(3);
    EXPECT_GT(first.size(), 300u);
    EXPECT_TRUE(first == second) << "from event " << std::ranges::mismatch(first, second).in1 - first.begin();
    PlayAtRandom(4);
}

} // namespace
} // namespace Krell
