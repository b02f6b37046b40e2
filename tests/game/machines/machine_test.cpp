// The order in which a machine calls its states and transitions, and what a user's storage keeps.
#include "game/machines/fsm_transitions.h"
#include "tests/engine/game_loop.h"
#include <gmock/gmock.h>

namespace Ostrel {
namespace {

using testing::ElementsAre;

// Both traced classes write here, so the order between states and transitions shows: "+A" is
// entered, "-A" left, "ab!" fired, and "A 0.5" updated with that much time.
std::vector<std::string> s_trace;

class TracedState : public FSMState {
public:
    using FSMState::FSMState;

protected:
    void DoOnEnter(IFSMUser&, const FSMStateChangeAction*) override { s_trace.push_back("+" + ToString()); }
    // There is no action when a user is taken out of the machine and not moved to another state;
    // "by nobody" marks that in the trace.
    void DoOnLeave(IFSMUser&, const FSMStateChangeAction* action) override
    {
        s_trace.push_back("-" + ToString() + (action ? "" : " by nobody"));
    }
    void DoUpdate(IFSMUser&, const FSMUpdateContext& context) override
    {
        s_trace.push_back(ToString() + " " + ToText(context.DeltaTime));
    }
};
// Fires while its name is in the list.
class TracedTransition : public FSMTransition {
public:
    using FSMTransition::FSMTransition;
    static inline std::set<std::string> s_firing;

protected:
    // Transitions are entered with the state they lead away from. Leaving them is not traced.
    void DoOnEnter(IFSMUser&, const FSMStateChangeAction*) override { s_trace.push_back("+" + ToString()); }
    void DoOnFire(IFSMUser&, const FSMUpdateContext&, const FSMStateChangeAction*) override
    {
        s_trace.push_back(ToString() + "!");
    }
    // Notes the question before answering it, so a trace also shows the transitions that were
    // asked in vain.
    bool DoUpdate(IFSMUser&, const FSMUpdateContext& context) override
    {
        s_trace.push_back(ToString() + " " + ToText(context.DeltaTime));
        return s_firing.contains(ToString());
    }
};

// Edge builds the machine state by state, UpdateWith runs one update and returns what was called
// in it, and Active tells where the user is now. The user is declared last and so is destroyed
// before the machine and the loop.
struct MachineTest : testing::Test {
    // The trace and the firing names are static and would carry over from the test before.
    MachineTest()
    {
        s_trace.clear();
        TracedTransition::s_firing.clear();
    }
    // Looks before adding, so that several edges can share a state. Adding the name again would
    // make a second state of it.
    IFSMState& State(const char* name)
    {
        IFSMState* known;
        return fsm->StateExists(name, known) ? *known : fsm->Add<TracedState>(name);
    }
    // Transitions are asked in the order of these calls. The first state that has an edge becomes
    // the default one, which is A in the tests that name no other.
    void Edge(const char* from, const char* transition, const char* to)
    {
        auto& first = State(from);
        first.AddTransition(fsm->Add<TracedTransition>(transition), State(to));
        if (!fsm->DefaultState) fsm->DefaultState = &first;
    }
    // The names go on firing after the call until the next one replaces them. The time is 0.5 in
    // each update.
    std::string UpdateWith(std::set<std::string> firing)
    {
        s_trace.clear();
        TracedTransition::s_firing = std::move(firing);
        fsm->Update(user, {0.5f});
        return Join(s_trace, ", ");
    }
    std::string Active()
    {
        auto* state = fsm->GetActiveState(user);
        return state ? state->ToString() : "none";
    }

    GameLoop loop;
    FSMRef fsm = FiniteStateMachine::Create("Test");
    FSMUser user;
};

TEST_F(MachineTest, CallsComeInOrder)
{
    Edge("A", "ab", "B");
    Edge("A", "ac", "C");
    Edge("B", "bc", "C");
    Edge("B", "ba", "A");
    EXPECT_EQ(UpdateWith({"ab"}), ""); // he isn't in it yet
    fsm->InitialiseUser(user);

    // One change an update: the new state gets the whole time.
    fsm->DoMultipleTransitions = false;
    EXPECT_EQ(UpdateWith({}), "ab 0.5, ac 0.5, A 0.5");
    // ac is in the list too but isn't even asked, as ab came first. bc has to wait for the next
    // update. The old state is left before the new one's transitions are entered, and these before
    // the state itself.
    EXPECT_EQ(UpdateWith({"ab", "ac", "bc"}), "ab 0.5, ab!, -A, +bc, +ba, +B, B 0.5");
    fsm->InitialiseUser(user, nullptr, &State("A"));

    // A chain: only the first question sees the time, and what is passed through gets an update of none.
    fsm->DoMultipleTransitions = fsm->UpdateTransientStates = true;
    // B is passed through and sees no time at all. C, where the chain stops, gets an update of
    // none on arrival and then the whole 0.5.
    EXPECT_EQ(UpdateWith({"ab", "bc"}), "ab 0.5, ab!, -A, +bc, +ba, +B, B 0, bc 0, bc!, -B, +C, C 0, C 0.5");

    // Back where the update began it ends, entered anew.
    fsm->InitialiseUser(user, nullptr, &State("A"));
    // ab still fires, but it isn't asked again once he is back in A, or he would go round for
    // ever.
    EXPECT_EQ(UpdateWith({"ab", "ba"}), "ab 0.5, ab!, -A, +bc, +ba, +B, B 0, bc 0, ba 0, ba!, -B, +ab, +ac, +A, A 0.5");

    s_trace.clear();
    // He is in A already, so it is left and entered anew, with the update of none that
    // UpdateTransientStates brings. That leaving has an action; the one from ClearUser has none.
    fsm->InitialiseUser(user);
    fsm->ClearUser(user);
    EXPECT_THAT(s_trace, ElementsAre("-A", "+ab", "+ac", "+A", "A 0", "-A by nobody"));
    EXPECT_EQ(Active(), "none");
}

// The circle runs between B and C and never comes back to A, where the update began. So the rule
// that ends an update at its first state doesn't help, and a limit on the number of changes has
// to.
TEST_F(MachineTest, ACircleOfTransitionsEnds)
{
    Edge("A", "ab", "B");
    Edge("B", "bc", "C");
    Edge("C", "cb", "B");
    fsm->InitialiseUser(user);
    UpdateWith({"ab", "bc", "cb"});
    loop.ExpectError("The state machine 'Test' changed its state 1000 times in one update");
    EXPECT_TRUE(loop.errors.empty());
    // In which of the two he stops depends on how the limit counts, so both are accepted. What
    // matters is that the next update finds him in a proper state.
    EXPECT_EQ(UpdateWith({}), Active() == "B" ? "bc 0.5, B 0.5" : "cb 0.5, C 0.5");
}

TEST_F(MachineTest, AUserOutlivesTheMachineHeIsIn)
{
    Edge("A", "ab", "B");
    fsm->InitialiseUser(user);
    UpdateWith({"ab"});
    // Watches without holding. After the next two steps neither the manager nor the test holds the
    // machine, so what keeps it alive is the user's storage.
    std::weak_ptr<FiniteStateMachine> watched = fsm;
    FSMManager::GetManager().ReleaseFSM("Test");
    fsm = nullptr;
    auto* history = user.Storage().GetStateHistory(*watched.lock());
    EXPECT_EQ(history->back()->ToState->ToString(), "B"); // still there to be read
    // Gives up the last hold, and the machine goes with it. The history must not be read after
    // this.
    user.DestroyUser();
    EXPECT_TRUE(watched.expired());
}

TEST_F(MachineTest, HistoriesKeepTheLastChanges)
{
    Edge("A", "ab", "B");
    Edge("B", "ba", "A");
    fsm->InitialiseUser(user);
    // Entering and six changes make A, B, A, B, A, B, A. The last five of these are kept.
    for (int i = 0; i < 3; ++i) UpdateWith({"ab"}), UpdateWith({"ba"});
    std::vector<std::string> states;
    for (auto& action : *user.Storage().GetStateHistory(*fsm)) states.push_back(action->ToState->ToString());
    EXPECT_THAT(states, ElementsAre("A", "B", "A", "B", "A"));

    // A storage made for 0 changes has no history at all, so the answer is a null pointer and not
    // an empty list.
    FSMUser forgetful(std::make_unique<FSMStorage>(0));
    fsm->InitialiseUser(forgetful);
    EXPECT_EQ(forgetful.Storage().GetStateHistory(*fsm), nullptr);

    for (auto& storage : {&user.Storage(), &forgetful.Storage()})
        for (int count : {2'000'000'000, -1}) {
            // The limit is an ordinary value that a user may set to anything. Nothing is compared
            // here: a huge or negative count just must not make the following changes throw.
            storage->SetFSMValue("stateHistoryMaxCount", count);
            UpdateWith({"ab"}), UpdateWith({"ba"});
            fsm->InitialiseUser(forgetful);
        }
}

TEST_F(MachineTest, ValuesKeepTheirType)
{
    EXPECT_NE(FSMIdentifier("aabayIJy").Id(), FSMNameLookup::DefaultId); // whose hash is the number of no name
    auto& storage = user.Storage();
    // A missing value starts from the last argument: 10 + 5 = 15.
    EXPECT_EQ(storage.AdjustFSMValue<int32_t>("count", 5, 10), 15);
    storage.SetFSMValue("small", int16_t(32767));
    // Reckons in the type that is stored and wraps around: 32767 + 1 gives -32768.
    EXPECT_EQ(storage.AdjustFSMValue<int16_t>("small", 1), -32768);

    // Reading a value as another type throws and is logged too. The name in the message is put
    // together from machine, node and name, with null for those not given.
    EXPECT_THROW(storage.GetFSMValueOnly<float>("count"), std::runtime_error);
    loop.ExpectError("Failed to retrieve FSM value with name 'null_null_count' due to exception 'an int32_t can't be "
                     "read as a float'");
    storage.SetFSMValue("name", "Bo");
    // A number does not replace a text, and the refused call leaves the old value as it was.
    EXPECT_THROW(storage.SetFSMValue("name", 3), std::runtime_error);
    EXPECT_EQ(storage.GetFSMValueOnly<FSMText>("name"), "Bo");
    storage.SetFSMValue("count", "many"); // a text takes any place
    EXPECT_EQ(storage.GetFSMValueOnly<FSMText>("count"), "many");

    // Starts as true, so that the call has to write it for the check to pass.
    bool isThere = true;
    EXPECT_FALSE(storage.TryGetFSMValue("missing", isThere));
    EXPECT_FALSE(isThere);
    EXPECT_FALSE(storage.HasFSMValue("missing"));
    EXPECT_FALSE(storage.HasFSMValue<bool>("missing"));

    // The active state is kept among the other values, under the name of its machine, and can be
    // overwritten like them. The machine then throws instead of taking him for a user without a
    // state.
    storage.SetFSMValue({"activeState", "", "Test"}, 3); // holds no state
    EXPECT_THROW(fsm->Update(user, {0.5f}), std::runtime_error);
    loop.ExpectError(
        "Failed to retrieve FSM value with name 'Test_null_activeState' due to exception 'an int32_t can't "
        "be read as a state'");
}

// --- the transitions that ship ---------------------------------------------------------------------------------------

struct Check {
    const char* arguments;
    FSMValue value; // under "x"; none: there is no such value
    bool fires;
};
TEST_F(MachineTest, ChecksCompareWhatIsStored)
{
    // Compare takes names in either case, or their number as text. Missing values count as false
    // or 0, so LessThan 2 fires, while the range from 2 to 4 does not. Ranges include their ends.
    // Equal on floats wants a difference below the tolerance: 0.25 is below 0.5, but with none
    // given not even 2 equals 2. A missing text equals null but not the empty text.
    const std::map<std::string, std::vector<Check>> all = {
        {"FSMTransitionCheckBool",
         {{R"({"Name":"x","Compare":"truecausestransition"})", true, true},
          {R"({"Name":"x","Compare":"1"})", true, false},
          {R"({"Name":"x","Compare":"FalseCausesTransition"})", {}, true}}},
        {"FSMTransitionCheckExists",
         {{R"({"Name":"x"})", 3, true}, {R"({"Name":"x","Invert":true})", {}, true}, {R"({"Name":"x"})", {}, false}}},
        {"FSMTransitionCheckFloat",
         {{R"({"Name":"x","TriggerPoint":2,"Compare":"GreaterThan"})", 2.f, false},
          {R"({"Name":"x","TriggerPoint":2,"Compare":"GreaterThanEqual"})", 2.f, true},
          {R"({"Name":"x","TriggerPoint":2,"Compare":"LessThan"})", {}, true},
          {R"({"Name":"x","TriggerPoint":2,"Tolerance":0.5,"Compare":"Equal"})", 2.25f, true},
          {R"({"Name":"x","TriggerPoint":2,"Compare":"Equal"})", 2.f, false}}},
        {"FSMTransitionCheckInt",
         {{R"({"Name":"x","TriggerPoint":2,"Compare":"Equal"})", 2, true},
          {R"({"Name":"x","TriggerPoint":2,"Compare":"LessThanEqual"})", 3, false}}},
        {"FSMTransitionCheckIntInRange",
         {{R"({"Name":"x","Low":2,"High":4})", 4, true}, {R"({"Name":"x","Low":2,"High":4})", {}, false}}},
        {"FSMTransitionCheckFloatInRange", {{R"({"Name":"x","Low":2,"High":4})", 4.5f, false}}},
        {"FSMTransitionCheckString",
         {{R"({"Name":"x","TriggerOn":"Bo","Compare":"EqualCaseSensitive"})", "bo", false},
          {R"({"Name":"x","TriggerOn":"Bo","Compare":"EqualCaseInsensitive"})", "bO", true},
          {R"({"Name":"x","TriggerOn":"","Compare":"EqualCaseSensitive"})", {}, false},
          {R"({"Name":"x","TriggerOn":null,"Compare":"EqualCaseInsensitive"})", {}, true}}},
    };
    for (auto& [className, checks] : all)
        for (auto& [arguments, value, fires] : checks) {
            // What the check before stored must be gone, or the rows without a value would find
            // it.
            user.Storage().Clear();
            if (value.index()) user.Storage().SetFSMValue("x", value);
            auto* transition = FSMClassFactory::ConstructTransition(*fsm, className, "t", arguments);
            EXPECT_EQ(transition->Update(user, {0.5f}), fires) << className << " " << arguments;
        }

    user.Storage().SetFSMValue("once", true);
    // Without a name of its own it is named after its class and arguments, with null for the
    // machine and node that are not given.
    auto& once = fsm->Add<FSMTransitionCheckBool>({.Name = "once", .Compare = "1", .RemoveValueOnLeave = true});
    EXPECT_EQ(once.ToString(), "CheckBool_null_null_once_FalseCausesTransition");
    once.OnLeave(user, nullptr);
    EXPECT_FALSE(user.Storage().HasFSMValue("once"));
}

TEST_F(MachineTest, CombinationsAskAllTheirChildren)
{
    fsm->Add<TracedTransition>("a");
    fsm->Add<TracedTransition>("b");
    // The digits are the answers when none, only a, only b and both fire. So LogicNOT with "1000"
    // fires when no child does.
    for (auto& [name, expected] : std::map<std::string, std::string>{
             {"LogicAND", "0001"}, {"LogicOR", "0111"}, {"LogicXOR", "0110"}, {"LogicNOT", "1000"}}) {
        auto& both = fsm->Add<FSMTransitionLogicOp>(name, {.LogicOp = name, .ChildTransitionNames = {"a", "b"}});
        std::string results;
        for (auto& firing : std::vector<std::set<std::string>>{{}, {"a"}, {"b"}, {"a", "b"}}) {
            TracedTransition::s_firing = firing;
            s_trace.clear();
            results += both.Update(user, {0.5f}) ? "1" : "0";
            // Both are asked even if the first one settles the answer, as a does for LogicOR.
            EXPECT_THAT(s_trace, ElementsAre("a 0.5", "b 0.5"));
        }
        EXPECT_EQ(results, expected) << name;
    }
}

TEST_F(MachineTest, GroupsAndCombinationsPassEverythingOn)
{
    auto& both = fsm->Add<FSMStateGroup>("Both", &State("A"), &State("B"));
    // A missing child is left out and leaves no gap, as the serialised names show. Children may
    // still be added afterwards.
    auto& any = fsm->Add<FSMTransitionLogicOp>("any", FSMLogicOp::LogicOR, &fsm->Add<TracedTransition>("t"), nullptr);
    any.AddChildTransition(&fsm->Add<FSMTransitionTimeout>("late", {.TimeoutSeconds = 1, .VariableName = "waited"}));
    both.AddTransition(any, fsm->Add<FSMState>("Away"));
    EXPECT_EQ(both.SerialiseRuntimeToJSON() + any.SerialiseRuntimeToJSON(),
              R"({"States":["A","B"]}{"LogicOp":"LogicOR","ChildTransitionNames":["t","late"]})");
    fsm->InitialiseUser(user, nullptr, &both);
    // The timer keeps its time under its own name as the node and within its machine, so timers
    // that use the same variable name don't disturb each other.
    const FSMVarName waited{"waited", "late", "Test"};
    EXPECT_TRUE(user.Storage().HasFSMValue(waited));
    fsm->Update(user, {0.5f});
    fsm->Update(user, {0.5f});
    // The first three come from entering, the next three from the first update. In the second,
    // late reaches 0.5 + 0.5 = 1 and fires, so A and B are left without another update. Away is
    // not traced.
    EXPECT_EQ(Join(s_trace, ", "), "+t, +A, +B, t 0.5, A 0.5, B 0.5, t 0.5, -A, -B");
    EXPECT_EQ(Active(), "Away");
    EXPECT_FALSE(user.Storage().HasFSMValue(waited));
}

TEST_F(MachineTest, TimersBeginAnewWithEachState)
{
    auto& waiting = fsm->Add<FSMState>("Waiting");
    auto& over = fsm->Add<FSMStateSetInt>("Over", {.Name = "times", .Value = 1, .Operation = FSMSetOperation::Add});
    waiting.AddTransition(fsm->Add<FSMTransitionTimeout>("one", {.TimeoutSeconds = 1}), over);
    // With equal limits the random time is certain to be 0.5.
    over.AddTransition(
        fsm->Add<FSMTransitionTimeoutRandom>("half", {.MinTimeoutSeconds = 0.5f, .MaxTimeoutSeconds = 0.5f}), waiting);
    fsm->DefaultState = &waiting;
    fsm->InitialiseUser(user);
    std::string states;
    for (int i = 0; i < 12; ++i) {
        fsm->Update(user, {0.25f});
        states += Active()[0];
    }
    // The fourth quarter completes 1 second and leads to Over, two more lead back. The first wait
    // shows three W and the later one four, because the update that arrives in Waiting already
    // shows it but doesn't count towards its time.
    EXPECT_EQ(states, "WWWOOWWWWOOW");
    EXPECT_EQ(user.Storage().GetFSMValueOnly<int32_t>("times"), 2);
}

// --- the states that ship --------------------------------------------------------------------------------------------

TEST_F(MachineTest, ASubMachineGoesOnOrBeginsAnew)
{
    Edge("A", "ab", "B");
    auto outer = FiniteStateMachine::Create("Outer");
    auto& away = outer->Add<FSMState>("Away");
    for (bool reset : {false, true}) {
        // The second round must not begin with the state that the first one left in the storage.
        user.DestroyUser();
        auto& in = outer->Add<FSMStateSubFSM>("In", fsm, reset);
        outer->InitialiseUser(user, nullptr, &in);
        TracedTransition::s_firing = {"ab"};
        outer->Update(user, {0.5f});
        EXPECT_EQ(Active(), "B");
        s_trace.clear();
        outer->InitialiseUser(user, nullptr, &away);
        // Leaving In leaves B in both cases. Without reset B stays noted as his state in the inner
        // machine and is entered again on return; with reset nothing is noted, and he begins at A.
        EXPECT_EQ(Active(), reset ? "none" : "B");
        outer->InitialiseUser(user, nullptr, &in);
        EXPECT_EQ(Join(s_trace, ", "), reset ? "-B, +ab, +A" : "-B, +B");
    }
}

TEST_F(MachineTest, SetStatesReckon)
{
    // Enters a state directly, without a machine moving the user, as only the effect on the
    // storage matters here.
    auto enter = [&](FSMState& state) { state.OnEnter(user, nullptr); };
    auto& storage = user.Storage();
    enter(fsm->Add<FSMStateSetFloat>("f", {.Name = "f", .Value = 3, .Operation = FSMSetOperation::Multiply}));
    // A missing value counts as 0, and 0 * 3 = 0. The default of -1 would come back if nothing had
    // been stored.
    EXPECT_EQ(storage.GetFSMValueOnly<float>("f", -1), 0);
    storage.SetFSMValue("i", INT32_MAX);
    enter(fsm->Add<FSMStateSetInt>("i", {.Name = "i", .Value = 1, .Operation = FSMSetOperation::Add}));
    // Adding 1 to the largest int wraps around to the smallest.
    EXPECT_EQ(storage.GetFSMValueOnly<int32_t>("i"), INT32_MIN);
    // Equal limits make the roll predictable. The node given here belongs to the place of the
    // value, so it has to be named when reading it.
    auto& roll = fsm->Add<FSMStateDiceRoll>({.Name = "roll", .Node = "Test", .Low = 2.5f, .High = 2.5f});
    EXPECT_EQ(roll.ToString(), "DiceRoll_null_Test_roll_2.5_2.5");
    enter(roll);
    EXPECT_EQ(storage.GetFSMValueOnly<float>({"roll", "Test"}), 2.5f);
}

} // namespace
} // namespace Ostrel
