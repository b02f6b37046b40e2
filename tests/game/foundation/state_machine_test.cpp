#include "game/foundation/state_machine.h"
#include "game/foundation/time_scaler.h"
#include "tests/engine/game_loop.h"

namespace Krell {
namespace {

enum class Gait { Walking, Running, Jumping, Resting };
ENUM(Gait, Walking, Running, Jumping, Resting)

class Walker : public Component {
    TYPE(Walker)
public:
    Walker() : machine(*this) { machine.RegisterExtendedMethod("Speed"); }
    void Enter_Walking() { story.push_back("walk"); }
    void Exit_Walking()
    {
        story.push_back("stop walking");
        if (leap) machine.SetState(Gait::Jumping);
    }
    void Update_Walking() { story.push_back("step"); }
    void Enter_Running() { story.push_back("run"); }
    void Exit_Running() { story.push_back("stop running"); }
    void Enter_Jumping() { story.push_back("jump"); }
    float Speed_Running() { return 2.5f; }
    float Speed_Jumping(float factor) { return factor; }
    std::vector<std::string> story;
    bool leap = false;
    StateMachine<Gait> machine;
};
DESCRIBE(Walker, Component)
{
    MEMBERS(Enter_Walking, Exit_Walking, Update_Walking, Enter_Running, Exit_Running, Enter_Jumping, Speed_Running,
            Speed_Jumping)
}

TEST(StateMachineTest, CallsTheOwnerByTheNameOfTheState)
{
    GameLoop loop;
    auto& walker = SceneObject::Create("walker").Add<Walker>();
    auto& machine = walker.machine;
    auto story = [&] { return std::exchange(walker.story, {}); };
    using Lines = std::vector<std::string>;

    machine.UpdateStateChanges(false);
    machine.UpdateStateChanges(false);
    EXPECT_EQ(story(), (Lines{"stop walking", "walk"})) << "the first state is entered once, by leaving itself";

    loop.Frames(1, 0.25);
    machine.Update();
    EXPECT_EQ(story(), Lines{"step"});
    EXPECT_EQ(machine.getTimeInState(), 0.25f);

    machine.SetState(Gait::Running);
    TimeScaler::SetGame(0);
    machine.UpdateStateChanges(false);
    machine.Update();
    EXPECT_TRUE(machine.HasPendingState());
    EXPECT_EQ(story(), Lines()) << "a frozen game freezes the machine";
    machine.UpdateStateChanges(true);
    EXPECT_EQ(story(), (Lines{"stop walking", "run"}));
    TimeScaler::SetGame(1);

    bool valid = false;
    EXPECT_EQ(machine.CallExtendedMethod<float>("Speed", valid), 2.5f);
    EXPECT_TRUE(valid);
    EXPECT_THROW(machine.CallExtendedMethod("Height"), std::out_of_range);

    machine.SetState(Gait::Running, true);
    machine.UpdateStateChanges(false);
    EXPECT_EQ(story(), (Lines{"stop running", "run"}));

    machine.SetState(Gait::Walking);
    machine.UpdateStateChanges(false);
    walker.leap = true;
    machine.SetState(Gait::Running);
    machine.UpdateStateChanges(false);
    EXPECT_EQ(machine.State(), Gait::Jumping) << "leaving a state may choose another target";
    EXPECT_EQ(machine.CallExtendedMethod<float>("Speed", valid, 3.f), 3.f);
    machine.SetState(Gait::Resting);
    machine.UpdateStateChanges(false);
    EXPECT_EQ(machine.CallExtendedMethod<float>("Speed", valid), 0.f);
    EXPECT_FALSE(valid);
}

} // namespace
} // namespace Krell
