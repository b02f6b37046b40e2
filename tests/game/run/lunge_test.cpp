// The lunge: its meter, how long it lasts, and the attack that some runners have with it.
#include "engine/log/trace.h"
#include "game/run/lunge_attack_controller.h"
#include "game/run/lungeing.h"
#include "game/runner/cameras/camera_state_machine.h"
#include "game/runscreens/hud/character_switch_page.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

using enum CharacterDefines::Type;

TEST(LungeTest, TenOrbsFillItForFiveSeconds)
{
    Trace::Start();
    RunStart run({None, Jorrin});
    run.SteerByItself();
    auto count = [](std::string_view event) {
        return std::ranges::count_if(Trace::Entries(),
                                     [&](auto& e) { return e.kind == "event" && e.text.starts_with(event); });
    };
    auto& lunge = *Lungeing::Instance();
    lunge.ResetState();
    for (int orb = 0; orb < 12; ++orb) lunge.IncreaseCharge(10);
    run.loop.Frames(5);
    EXPECT_EQ(count("OnLungeFilled"), 1);
    lunge.RequestLunge();
    run.loop.Frames(2);
    ASSERT_TRUE(lunge.IsLungeing());
    EXPECT_EQ(lunge.IncreaseCharge(10), lunge.GetChargeProgress() * 100) << "orbs add nothing meanwhile";
    run.loop.Frames(4 * 60);
    EXPECT_TRUE(lunge.IsLungeing());
    // It ends where no gap follows.
    EXPECT_TRUE(run.Until([&] { return count("OnLungeEnded") == 1; }, 20));
    EXPECT_FALSE(lunge.IsLungeing());
    Trace::Stop();

    lunge.ResetState();
    for (int orb = 0; orb < 6; ++orb) lunge.IncreaseCharge(18);
    lunge.DepleteLungeMeter();
    EXPECT_EQ(lunge.IncreaseCharge(18), 26) << "what was left over isn't lost";
}

TEST(LungeTest, WhoTakesOverInATunnelLungesOn)
{
    RunStart run({Wrenna, Jorrin}, [](EngineOptions& options) { options.seed = 3; });
    run.SteerByItself();
    auto& lunge = *Lungeing::Instance();
    using SwapState = Velox::Player::Team::SwapState;
    auto isIn = [&](SwapState state) { return run.Team().TeamSwapState() == state; };
    auto isSwapping = [&] {
        if (!lunge.IsLungeing()) lunge.RequestInstantLunge();
        return isIn(SwapState::Starting) && lunge.IsLungeing(); // it may end in the very frame
    };
    ASSERT_TRUE(run.Until(isSwapping, 400));
    float charge = lunge.GetChargeProgress();
    ASSERT_TRUE(run.Until([&] { return isIn(SwapState::Selecting); }));
    Objects::FindFirst<CharacterSwitchPage>()->SelectCharacterInLane(0);
    ASSERT_TRUE(run.Until([&] { return isIn(SwapState::None); }));
    EXPECT_EQ(run.Team().CurrentCharacterType(), Wrenna);
    EXPECT_EQ(lunge.GetChargeProgress(), charge);
    EXPECT_TRUE(run.Runner().Owner().GetBelow<Animator>()->GetBool(Animator::Hash("Enable_Lungeing")));
    int setup = -1;
    ASSERT_TRUE(LungeAttackController::Instance()->GetCurrentCharacterSetupID(setup));
    EXPECT_TRUE(LungeAttackController::Instance()->IsActiveForCharacter(setup)) << "what she smashes turns into rings";
}

TEST(LungeTest, WaitsUntilTheRunnerHasGotUp)
{
    RunStart run({None, Korvo}); // who comes back by himself
    run.SteerByItself();
    auto& lunge = *Lungeing::Instance();
    lunge.FillLungeMeter();
    run.Movement().ForceDeath();
    ASSERT_TRUE(run.Until([&] { return run.Movement().IsResurrecting(); }));
    lunge.RequestLunge();
    ASSERT_TRUE(run.Until([&] { return lunge.IsLungeing(); }));
    EXPECT_FALSE(run.Movement().IsResurrecting());
}

TEST(LungeTest, IsOverForEverybodyOnceItIsCancelled)
{
    Trace::Start();
    RunStart run;
    run.SteerByItself();
    Lungeing::Instance()->RequestInstantLunge();
    ASSERT_TRUE(run.Until([] { return Lungeing::IsUnderWay(); }, 20));
    Lungeing::Instance()->Cancel();
    run.loop.Frames(2);
    EXPECT_EQ(TimesRaised("OnLungeEnded"), 1);
    EXPECT_FALSE(CameraStateMachine::Instance()->IsInState(CameraStates::Lungeing));
}

TEST(LungeTest, TheAttackEndsForWhoeverBeganIt)
{
    RunStart run({Jorrin, Wrenna});
    auto& attack = *LungeAttackController::Instance();
    int setup = -1;
    ASSERT_TRUE(attack.GetCurrentCharacterSetupID(setup));
    QXEventDispatch::GenerateEvent("OnLungeActivated");
    EXPECT_TRUE(attack.IsActiveForCharacter(setup));
    run.Team().SwapCharacterSlots(0, 1);
    QXEventDispatch::GenerateEvent("OnLungeEnded");
    run.Team().SwapCharacterSlots(0, 1);
    EXPECT_FALSE(attack.IsActiveForCharacter(setup));
}

} // namespace
} // namespace Krell
