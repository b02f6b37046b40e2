// Who sees and swipes like a person gets through, on the hardest track, too.
#include "game/profile/progression/player_stats.h"
#include "game/ui/page_systems.h"
#include "tests/game/runner/fair_player.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

std::string Place(RunStart& run, uint64_t seed, int frame)
{
    return "seed " + std::to_string(seed) + ", after " + std::to_string(frame / 60) + " s on " +
           run.Runner().LastKnownSegment()->Owner().Name() + "\n" + run.Movement().Steps().ToText(5);
}

// One seed's run; tells where he was hurt.
int PlayFairly(uint64_t seed, std::string& places)
{
    using enum CharacterDefines::Type;
    using Velox::Player::Team;
    RunStart run({Korvo, Jorrin, Brund}, [&](EngineOptions& options) { options.seed = seed; });
    // Soon at the last level, which takes its time: at its end everybody falls some day.
    auto& levels = TrackResourcesManager::Instance()->GetSpeedDescriptor()->m_speeds;
    for (auto& level : std::span(levels).first(levels.size() - 1)) level.m_Duration = 12;
    FairPlayer player;
    int count = 0;
    bool wasHurt = false;
    for (int frame = 0; frame < 120 * 60; ++frame) {
        if (run.Team().TeamSwapState() == Team::SwapState::Selecting) {
            Team::SwitchCharacter(frame % Team::NumSlots);
            run.Team().FreezeGame();
        }
        player.Play(run.Runner(), frame / 60.0);
        run.loop.Frames(1);
        auto& runner = run.Runner();
        bool isHurt = runner.IsDead() || runner.m_invincibility.Invincible();
        if (isHurt && !wasHurt) {
            ++count;
            places += Place(run, seed, frame);
        }
        wasHurt = isHurt;
        if (!DialogSystem::Instance().IsOpen() || !runner.IsDead()) continue;
        DialogSystem::Instance().CloseAllPages();
        run.Team().FreeRevive("Test");
    }
    return count;
}

TEST(FairnessTest, AnAttentivePlayerGetsThrough)
{
    int hurt = 0;
    std::string places;
    for (uint64_t seed : {1, 2, 3}) hurt += PlayFairly(seed, places);
    EXPECT_LE(hurt, 2) << places; // he isn't perfect: once in half an hour
}

// A run without an end would measure patience: at the highest speed everybody falls some day. Half of them do so within
// ten minutes, the last of thirty within the hour.
TEST(FairnessTest, NobodyRunsForEver)
{
    int ended = 0;
    std::string places;
    for (uint64_t seed = 12; seed < 17 && ended < 2; ++seed) {
        RunStart run({}, [&](EngineOptions& options) { options.seed = seed; });
        // He is at the highest speed after three minutes, not twelve.
        for (auto& level : TrackResourcesManager::Instance()->GetSpeedDescriptor()->m_speeds) level.m_Duration /= 4;
        constexpr int kMinute = 60 * 60;
        FairPlayer player;
        int frame = 0;
        for (; frame < 60 * kMinute && !run.Runner().IsDead(); ++frame) {
            player.Play(run.Runner(), frame / 60.0);
            run.loop.Frames(1);
        }
        if (run.Runner().IsDead() && frame >= 3 * kMinute) ++ended;
        places += Place(run, seed, frame);
    }
    EXPECT_EQ(ended, 2) << places;
}

// Something stands in his way every hundred metres or so, unless a spring, the beam or a shield carries him on.
TEST(FairnessTest, WhoNeverMovesDoesntGetFar)
{
    std::vector<int64_t> ways;
    for (uint64_t seed = 1; seed <= 9; ++seed) {
        RunStart run({}, [&](EngineOptions& options) { options.seed = seed; });
        for (int frame = 0; frame < 120 * 60 && !run.Runner().IsDead(); ++frame) run.loop.Frames(1);
        ways.push_back(PlayerStats::Instance()->GetStat(PlayerStat::DistanceRun_Run));
    }
    std::ranges::sort(ways);
    EXPECT_LT(ways[ways.size() / 2], 200);
}

} // namespace
} // namespace Krell
