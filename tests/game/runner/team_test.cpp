#include "engine/input/input.h"
#include "engine/log/trace.h"
#include "game/runner/team/character_loader.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

using enum CharacterDefines::Type;
using Velox::Player::Team;

LineUp Types()
{
    auto& team = *Team::Instance();
    return {team.GetCharacterType(0), team.GetCharacterType(1), team.GetCharacterType(2)};
}
std::array<uint64_t, 3> Runners()
{
    auto& team = *Team::Instance();
    return {team.GetCharacter(0).Id(), team.GetCharacter(1).Id(), team.GetCharacter(2).Id()};
}

TEST(TeamTest, KeepsWhoFits)
{
    GameStart game;
    game.UntilMenu("landing");
    auto& team = *Team::Instance();
    auto& loader = *CharacterLoader::Instance();
    SaveTeam({Korvo, Jorrin, Brund});
    loader.SetupDefault();
    loader.PerformCharacterLoading();
    auto first = Runners();
    loader.PerformCharacterLoading();
    EXPECT_EQ(Runners(), first);

    team.laneSelection = 0; // the middle one becomes a light runner, the left one a full one
    loader.PerformCharacterLoading();
    auto second = Runners();
    EXPECT_NE(second[0], first[0]);
    EXPECT_NE(second[1], first[1]);
    EXPECT_EQ(second[2], first[2]);
    EXPECT_EQ(Types(), (LineUp{Korvo, Jorrin, Brund}));
    game.loop.Frames(1);
    EXPECT_EQ(team.Owner().GetAllBelow<Character>(true).size(), 3u);
}

TEST(TeamTest, SomebodyAlwaysRuns)
{
    GameStart game;
    game.UntilMenu("landing");
    auto& loader = *CharacterLoader::Instance();
    SaveTeam({None, Lira, None});
    loader.SetSpecialCharacterLineUp({Korvo, CharacterDefines::Type(99), None});
    loader.PerformCharacterLoading();
    game.loop.ExpectError("special line-up");
    EXPECT_EQ(Types(), (LineUp{None, Lira, None}));

    // Nobody runs in two lanes: he could be chosen and left behind at once.
    loader.SetSpecialCharacterLineUp({Jorrin, Jorrin, Brund});
    loader.PerformCharacterLoading();
    game.loop.ExpectError("names somebody twice");
    EXPECT_EQ(Types(), (LineUp{None, Jorrin, Brund}));

    SaveTeam({None, None, None});
    loader.SetRegularCharacterLineUp();
    loader.SetupDefault();
    loader.PerformCharacterLoading();
    EXPECT_EQ(Types(), (LineUp{None, Jorrin, None}));
}

void RunToSwap(RunStart& run)
{
    auto isSwapping = [&] { return run.Team().TeamSwapState() == Team::SwapState::Selecting; };
    ASSERT_TRUE(run.Until(isSwapping, 240));
}

// On a fast display he may be chosen before his first physics step.
TEST(TeamTest, TheChosenOneStaysOnTheTrackAtEveryFrameRate)
{
    RunStart run({Korvo, Jorrin, Brund});
    run.SteerByItself();
    for (int shift : {0, 1}) { // in each second frame there is no step
        ASSERT_NO_FATAL_FAILURE(RunToSwap(run));
        run.loop.Frames(60 + shift, 1 / 120.0);
        Team::SwitchCharacter(0);
        run.Team().FreezeGame();
        for (int i = 0; i < 600; ++i) {
            run.loop.Frames(1, 1 / 120.0);
            auto& runner = run.Runner();
            if (run.Team().TeamSwapState() == Team::SwapState::Ending && runner.TrackRunner()) {
                ASSERT_LT(Distance(runner.BodyPosition(), runner.TrackRunner()->Position), 10) << shift;
            }
        }
    }
}

TEST(TeamTest, NobodyIsSteeredWhileTheNextStageIsLoaded)
{
    RunStart run({Korvo, Jorrin, Brund});
    run.SteerByItself();
    ASSERT_NO_FATAL_FAILURE(RunToSwap(run));
    Team::SwitchCharacter(1);
    run.Team().FreezeGame();
    auto isHeld = [] { return RunStart::Movement().TrackerPaused; };
    ASSERT_TRUE(run.Until(isHeld));
    for (int frame = 0; isHeld(); ++frame) {
        for (bool isDown : {true, false}) Input::Feed(frame % 2 ? Key::Left : Key::Up, isDown);
        run.loop.Frames(1);
        if (!isHeld()) break;
        ASSERT_FALSE(run.Runner().IsChangingLanes()) << frame;
        ASSERT_FALSE(run.Movement().IsAboutToChangeState()) << frame;
    }
}

TEST(TeamTest, TheChosenOneRunsOnInTheNextZone)
{
    Trace::Start();
    RunStart run({Korvo, Jorrin, Brund});
    run.SteerByItself();
    LineUp expected{Korvo, Jorrin, Brund};
    for (int choice : {0, 2, 1, 0}) {
        SCOPED_TRACE("choice " + std::to_string(choice));
        ASSERT_NO_FATAL_FAILURE(RunToSwap(run));
        run.Runner().SetMagnetMode(true, Magnetizer::MagneticObject::Rings);
        auto magnetsEnded = TimesRaised("OnMagnetEnded"), swaps = TimesRaised("EndTeamSwap");
        auto chosen = TimesRaised("TeamSwapCharacterSelected");
        int nextZone = TrackResourcesManager::Instance()->GetNextZone();
        Team::SwitchCharacter(choice); // as soon as it can be done
        Team::SwitchCharacter(1);      // too late
        run.Team().FreezeGame();
        ASSERT_TRUE(run.Until([&] { return TimesRaised("TeamSwapCharacterSelected") > chosen; }, 30));
        Input::Feed(Key::Down, true);
        Input::Feed(Key::Down, false);
        run.loop.Frames(4);
        EXPECT_TRUE(run.Movement().IsRolling) << "he listens at once";
        ASSERT_TRUE(run.Until([&] { return TimesRaised("EndTeamSwap") > swaps; }, 30));
        std::swap(expected[size_t(choice)], expected[1]);
        EXPECT_EQ(Types(), expected);
        EXPECT_EQ(TrackResourcesManager::Instance()->CurrentZoneIndex(), nextZone);
        EXPECT_EQ(TimesRaised("OnMagnetEnded") - magnetsEnded, choice != 1);
        auto& runner = run.Runner();
        EXPECT_LT(Distance(runner.BodyPosition(), runner.TrackRunner()->Position), 1);
        EXPECT_LT(runner.BodyPosition().Length(), 300);
        EXPECT_FALSE(runner.Hibernate);
        for (int slot : {0, 2}) EXPECT_TRUE(run.Team().GetCharacter(slot)->Hibernate);
        float z = runner.BodyPosition().z;
        run.loop.Frames(30);
        EXPECT_GT(run.Runner().BodyPosition().z, z + 4);
    }
    Trace::Stop();
}

TEST(TeamTest, ARunThatEndsInTheMiddleOfASwapLeavesNothingBehind)
{
    RunStart run({Korvo, Jorrin, Brund});
    run.SteerByItself();
    ASSERT_NO_FATAL_FAILURE(RunToSwap(run));
    Team::SwitchCharacter(0);
    run.Team().FreezeGame();
    auto isFrozen = [] { return Time::Scale() == 0; };
    ASSERT_TRUE(run.Until(isFrozen));
    run.Runner().KillPlayer();
    run.loop.Frames(2);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(run.Team().TeamSwapState(), Team::SwapState::None);
    run.UntilMenu("results");
    run.StartFreeRun();
    float z = run.Runner().BodyPosition().z;
    run.loop.Frames(60);
    EXPECT_GT(run.Runner().BodyPosition().z, z + 5);
}

} // namespace
} // namespace Krell
