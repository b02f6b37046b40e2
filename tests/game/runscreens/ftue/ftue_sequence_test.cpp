// What the tutorial shows, over the phases.
#include "game/runscreens/ftue/ftue_sequence.h"
#include "game/foundation/event_dispatch.h"
#include "game/runscreens/ftue/ftue_ui.h"
#include "tests/engine/game_loop.h"

namespace Krell {
namespace {

using enum TutorialView::Phase;

class Phases : public Component, public TutorialView {
    TYPE(Phases)
public:
    bool IsPhaseActive(Phase phase) const override { return int(phase) && (active & int(phase)) == int(phase); }
    bool IsPhaseComplete(Phase phase) const override { return completed & int(phase); }
    bool IsAnyPhaseActive(Phase phases) const override { return active & int(phases); }
    void CompletePhase(Phase phase, bool) override
    {
        active &= ~int(phase);
        completed |= int(phase);
        QXEventDispatch::GenerateEvent("OnPhaseComplete");
    }
    int active = 0, completed = 0;
};
DESCRIBE(Phases, Component) {}

class Listener : public Component {
    TYPE(Listener)
public:
    void Hear(std::string what) { heard += what + " "; }
    std::string heard;
};
DESCRIBE(Listener, Component) { MEMBERS(Hear) }

const char* scene = R"({ "objects": [
 { "name": "Listener", "components": [ { "type": "Listener" } ] },
 { "name": "Sequence", "components": [ { "type": "FTUESequence", "m_activePhase": "FTUE_Start", "m_PhasesInactiveOn": "FTUE_Events",
    "m_autoCompletePhase": true, "m_steps": [ "One:FTUESequenceStep", "Two:FTUESequenceStep" ],
    "m_onSequenceWaiting": [ { "target": "/Listener:Listener", "call": "Hear", "value": "waiting" } ],
    "m_onSequenceStart": [ { "target": "/Listener:Listener", "call": "Hear", "value": "start" } ],
    "m_onSequenceComplete": [ { "target": "/Listener:Listener", "call": "Hear", "value": "end" } ] } ],
  "children": [
   { "name": "One", "components": [ { "type": "FTUESequenceStep", "m_onStart": [ { "target": "/Listener:Listener", "call": "Hear", "value": "one" } ] } ] },
   { "name": "Two", "components": [ { "type": "FTUESequenceStep", "m_onStart": [ { "target": "/Listener:Listener", "call": "Hear", "value": "two" } ] } ] } ] },
 { "name": "Messages", "components": [ { "type": "FTUETutorialMessageCycler", "m_mesageElements": [ "A", "B" ] } ],
  "children": [ { "name": "A" }, { "name": "B", "active": false } ] } ] })";

struct FTUESequenceTest : testing::Test {
    FTUESequenceTest()
    {
        phases = &SceneObject::Create("Phases").Add<Phases>();
        TutorialView::SetCurrent(phases.Get());
        loop.content.Write("scenes/tutorial.json", scene);
    }
    void Load()
    {
        Scenes::Load("tutorial");
        loop.Frames(2);
        listener = Objects::FindObject("Listener")->Get<Listener>();
    }
    FTUESequenceStep& Step(const char* name) { return *Objects::FindObject("Sequence")->FindChild(name)->Get<FTUESequenceStep>(); }
    GameLoop loop;
    Ref<Phases> phases;
    Ref<Listener> listener;
};

TEST_F(FTUESequenceTest, GoesStepByStepAndCompletesItsPhase)
{
    Load();
    EXPECT_EQ(listener->heard, "waiting ");
    Step("One").Complete(); // hasn't started
    phases->active = int(FTUE_Start) | int(FTUE_Events);
    QXEventDispatch::GenerateEvent("OnPhaseStart");
    EXPECT_EQ(listener->heard, "waiting ") << "another phase is in the way";
    phases->active = int(FTUE_Start);
    QXEventDispatch::GenerateEvent("OnPhaseStart");
    loop.Frames(3);
    EXPECT_EQ(listener->heard, "waiting start one ");
    Step("One").Complete();
    loop.Frames(2);
    EXPECT_EQ(listener->heard, "waiting start one two ");
    Step("Two").Complete();
    loop.Frames(1);
    EXPECT_EQ(listener->heard, "waiting start one two end ");
    EXPECT_TRUE(phases->IsPhaseComplete(FTUE_Start));
}

TEST_F(FTUESequenceTest, EndsWithItsPhase)
{
    phases->active = int(FTUE_Start);
    Load();
    phases->CompletePhase(FTUE_Start, true);
    EXPECT_EQ(listener->heard, "start one end ");
}

TEST_F(FTUESequenceTest, AMessageThatWasDismissedComesBackOnce)
{
    Load();
    auto messages = Objects::FindObject("Messages");
    auto shown = [&] { return messages->FindChild("A")->IsActiveSelf() ? "A" : "B"; };
    auto dismiss = [&] {
        messages->SetActive(false);
        messages->SetActive(true);
    };
    EXPECT_STREQ(shown(), "A");
    dismiss();
    EXPECT_STREQ(shown(), "B");
    for (int again = 0; again < 2; ++again) QXEventDispatch::GenerateEvent("RewindTutorialMessage");
    EXPECT_STREQ(shown(), "A");
}

} // namespace
} // namespace Krell
