// What people write into definitions, and what they are told when it is wrong.
#include "engine/files/files.h"
#include "game/core/output.h"
#include "game/core/qx_coroutine.h"
#include "game/machines/fsm_class_factory.h"
#include "game/machines/fsm_storage.h"
#include "game/machines/graph_hints.h"
#include "tests/engine/game_loop.h"
#include <gmock/gmock.h>

namespace Ostrel {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;

// A test hands definitions to Construct, the routine runs over some frames of the loop, and
// TakeResult leaves the machines and errors in the fields. Both fields are overwritten by the next
// call, so a result has to be checked or copied before anything else is constructed.
struct FactoryTest : testing::Test {
    void TakeResult(FSMClassFactory::FSMs result, FSMClassFactory::Errors found)
    {
        fsms = std::move(result);
        errors = std::move(found);
        // The comparison wants the same texts in the same order and number, so an additional line
        // in the log fails the test as well. Clearing comes afterwards, so that the next result is
        // compared with its own log lines alone.
        EXPECT_THAT(loop.errors, ElementsAreArray(errors)); // each is logged, too
        loop.errors.clear();
    }
    // Definitions may be JSON text or the object that GenerateJSONMultipleFSMsClass returns. The
    // result arrives through the callback within five frames; were it to take longer, the fields
    // would still hold the result of the call before.
    template<class Definitions> void Construct(const Definitions& definitions, FSMClassFactory::Options options = {})
    {
        auto take = [this](auto& result, auto& found) { TakeResult(result, found); };
        QXCoroutine::Instance()->StartRoutine(FSMClassFactory::ConstructFSMs(definitions, take, std::nullopt, options));
        loop.Frames(5);
    }
    // One machine with these members, its texts in single quotes.
    void ConstructOne(std::string members)
    {
        // Escaped quotes are turned as well: 'CtorArgs':'{\'State\':\'B\'}' becomes
        // "CtorArgs":"{\"State\":\"B\"}", a JSON text within the JSON. A member whose value needs
        // a real single quote can't be passed this way.
        std::ranges::replace(members, '\'', '"');
        Construct(R"({"FSMs":[{"Name":"M",)" + members + "}]}");
    }

    // Declared first and therefore destroyed last: the machines in fsms are let go while the loop
    // is still there.
    GameLoop loop;
    FSMClassFactory::FSMs fsms;
    FSMClassFactory::Errors errors;
};

// Comes behind the particular errors of a machine that could not be built, so the tests append it
// instead of repeating it in each row.
const std::string kSummary =
    "Failed to construct FSM 'M' from JSON. Check that sub FSM, states, and transitions are constructed and named "
    "correctly.";

TEST_F(FactoryTest, EachMistakeIsToldByName)
{
    // Each row holds the members of machine M and the particular errors in the order in which they
    // are told. In the second row both ends of a state's transition are missing, and the state is
    // named before the transition.
    const std::pair<const char*, std::vector<std::string>> broken[] = {
        {"'DefaultState':'Start'", {"Failed to find default state 'Start'."}},
        {"'States':[{'Class':'FSMState','Name':'A','StateTransitions':[{'Transition':'t','ToState':'B'}]}]",
         {"Failed to find state 'B' when creating state transitions for state 'A'.",
          "Failed to find transition 't' when creating state transitions for state 'A'."}},
        {"'Transitions':[{'Class':'FSMTransitionLogicOp','Name':'both',"
         "'CtorArgs':'{\\'LogicOp\\':\\'LogicAND\\',\\'ChildTransitionNames\\':[\\'t\\']}'}]",
         {"Failed to create transition 'FSMTransitionLogicOp - both'. Check dependencies are setup correctly."}},
        {"'Transitions':[{'Class':'FSMTransitionLogicOp','Name':'both','CtorArgs':'{\\'LogicOp\\':\\'LogicNAND\\'}'}]",
         {"Exception when creating transition 'FSMTransitionLogicOp - both'. ''LogicNAND' is no FSMLogicOp'."}},
        {"'Transitions':[{'Class':'FSMTransitionNever','Name':'t'}]",
         {"Exception when creating transition 'FSMTransitionNever - t'. 'Failed to construct transition with class "
          "name "
          "'FSMTransitionNever' as no class with that name is registered in the class-factory'."}},
        {"'States':[{'Class':'FSMStateSubFSM','Name':'In','CtorArgs':'{\\'SubFSMName\\':\\'M\\'}'}]",
         {"Exception when creating state 'FSMStateSubFSM - In'. 'The sub-machine 'M' runs 'M' itself: the two would "
          "never end'."}},
    };
    for (auto& [members, expected] : broken) {
        ConstructOne(members);
        auto all = expected;
        all.push_back(kSummary);
        EXPECT_EQ(errors, all);
        // The rows share the name M, so none may find a machine of the row before in the manager.
        FSMManager::GetManager().ClearAllFSMs();
    }
    // Text that breaks off is one error for the whole, without a summary for a machine, as no
    // machine was read.
    Construct("{\"FSMs\":[");
    EXPECT_EQ(errors.size(), 1u);
    EXPECT_TRUE(fsms.empty());
}

TEST_F(FactoryTest, EntriesMayReferToLaterOnes)
{
    // The references run forward in three ways: the group names states behind it, the states name
    // a transition from a later list, and that transition names a state again. No single pass in
    // the order of the text could resolve them.
    ConstructOne("'States':[{'Class':'FSMStateGroup','Name':'Both','CtorArgs':'{\\'States\\':[\\'A\\',\\'B\\']}',"
                 "'StateTransitions':[{'Transition':'t','ToState':'A'},{'Transition':'t','ToState':'B'}]},"
                 "{'Class':'FSMState','Name':'A'},{'Class':'FSMState','Name':'B'}],"
                 "'Transitions':[{'Class':'FSMTransitionHasFinished','Name':'t','CtorArgs':'{\\'State\\':\\'B\\'}'}]");
    EXPECT_TRUE(errors.empty());
    IFSMState* both;
    ASSERT_TRUE(fsms["M"]->StateExists("Both", both));
    auto& edges = both->GetStateTransitions();
    // The two edges share the transition t but keep their own targets, in the order in which they
    // were written.
    EXPECT_EQ(edges[0].ToState->ToString() + edges[1].ToState->ToString(), "AB");

    // A state of a sub-machine that is defined behind the one that uses it.
    Construct(R"({"FSMs":[
        {"Name":"Outer","DefaultState":"In","States":[{"Class":"FSMStateSubFSM","Name":"In",
            "CtorArgs":"{\"SubFSMName\":\"Inner\",\"DefaultState\":\"Second\"}"}]},
        {"Name":"Inner","DefaultState":"First","States":[
            {"Class":"FSMState","Name":"First"},{"Class":"FSMState","Name":"Second"}]}]})");
    FSMUser user;
    // Entering Outer enters its state In, which starts Inner as well. The DefaultState among the
    // arguments of In goes before Inner's own, hence Second and not First.
    fsms["Outer"]->InitialiseUser(user);
    EXPECT_EQ(fsms["Inner"]->GetActiveState(user)->ToString(), "Second");
}

TEST_F(FactoryTest, ARepeatedNameIsToldAndOneOfThemCounts)
{
    // This call answers at once, without a routine, and writes into errors directly, so TakeResult
    // does not compare the log here.
    auto fsm = FSMClassFactory::ConstructFSM(
        R"({"Name":"M","States":[{"Class":"FSMState","Name":"A"},{"Class":"FSMStateFinished","Name":"A"}]})", errors);
    ASSERT_TRUE(fsm);
    // The machine is built in spite of the repetition. Which of the two states stays is left open.
    EXPECT_EQ(fsm->States().Count(), 1u);
    DEVELOPMENT(loop.ExpectError("The state machine 'M' has more than one state named 'A'");)
}

TEST_F(FactoryTest, ManyMachinesMayShareTheirSubMachines)
{
    std::string text = R"({"FSMs":[{"Name":"0"})"; // each runs the one before it in two states: 2^40 ways down
    for (int i = 1; i < 40; ++i) {
        // For i = 1 this gives "CtorArgs":"{\"SubFSMName\":\"0\"}". Both states of a machine use
        // the same text and so the same sub-machine.
        std::string arguments = R"("CtorArgs":"{\"SubFSMName\":\")" + ToText(i - 1) + R"(\"}")";
        text += R"(,{"Name":")" + ToText(i) + R"(","States":[{"Class":"FSMStateSubFSM","Name":"A",)" + arguments +
                R"(},{"Class":"FSMStateSubFSM","Name":"B",)" + arguments + "}]}";
    }
    Construct(text + "]}");
    EXPECT_TRUE(errors.empty());
    // A machine that is reached on many ways is written once: 39 and the 39 below it make 40. A
    // walk that followed each way separately would not come to an end in reasonable time.
    EXPECT_EQ(FSMClassFactory::GenerateJSONMultipleFSMsClass(fsms["39"].get()).FSMs.size(), 40u);

    auto all = FSMClassFactory::GenerateJSONMultipleFSMsClass(nullptr);
    // The names must be free again, or constructing from the export would be refused for machines
    // that already exist.
    FSMManager::GetManager().ClearAllFSMs();
    Construct(all);
    EXPECT_TRUE(errors.empty());
    EXPECT_EQ(fsms.size(), 40u);
}

TEST_F(FactoryTest, AMachineOfTheSameNameIsRefusedReusedOrReplaced)
{
    ConstructOne("'DefaultState':''");
    // Keeping this reference also keeps the first machine alive, so a later one can't get its
    // address and pass for it in the comparisons below.
    auto first = fsms["M"];
    ConstructOne("'DefaultState':''");
    EXPECT_THAT(errors, ElementsAre("FSM with the following id already exists in the FSMManager: 'M'"));
    Construct(R"({"FSMs":[{"Name":"M"}]})", {.reuseExistingFSMs = true});
    EXPECT_EQ(fsms["M"], first);
    Construct(R"({"FSMs":[{"Name":"M"}]})", {.isOverwriteOk = true});
    EXPECT_NE(fsms["M"], first);

    auto& manager = FSMManager::GetManager();
    FSMRef loaded;
    // Releasing the replacement answers false because the name is still taken, now by the first
    // machine. That one was taken when it was constructed and again when it was reused, so two
    // releases by name follow, and the second answers true. TryGetFSM in between adds no hold.
    EXPECT_FALSE(manager.ReleaseFSM(*fsms["M"]));
    EXPECT_TRUE(manager.TryGetFSM("M", loaded));
    EXPECT_EQ(loaded, first);              // it has its place again
    EXPECT_FALSE(manager.ReleaseFSM("M")); // it was taken twice
    EXPECT_TRUE(manager.ReleaseFSM("M"));
    EXPECT_FALSE(manager.FSMExists("M"));

    // Create enters a machine in the manager by itself, and the second argument lets the newer one
    // take a name in use. Passing the machine instead of its name says which of the two is meant.
    auto older = FiniteStateMachine::Create("M"), newer = FiniteStateMachine::Create("M", true);
    EXPECT_TRUE(manager.TryAcquireFSM("M", loaded));
    EXPECT_FALSE(manager.ReleaseFSM("M")); // of the two, the manager can't know which
    EXPECT_FALSE(manager.ReleaseFSM(*older));
    EXPECT_TRUE(manager.ReleaseFSM(*newer));
}

TEST_F(FactoryTest, TheLaterOfTwoMachinesOfOneNameCounts)
{
    Construct(R"({"FSMs":[{"Name":"M","States":[{"Class":"FSMState","Name":"A"}]},
                          {"Name":"M","States":[{"Class":"FSMState","Name":"B"}]}]})",
              {.isOverwriteOk = true});
    EXPECT_TRUE(errors.empty());
    IFSMState* state;
    EXPECT_TRUE(fsms["M"]->StateExists("B", state));
    EXPECT_FALSE(fsms["M"]->StateExists("A", state));
    // One release is enough: the earlier M, replaced within the same text, left no hold behind.
    EXPECT_TRUE(FSMManager::GetManager().ReleaseFSM("M"));
}

TEST_F(FactoryTest, IncludesComeFirstAndOnce)
{
    // Paths count from the folder of the file that includes them, so b.json reaches a.json through
    // "../". The two include each other, a circle that has to end.
    loop.content.Write("packaged/a.json", R"({"Includes":["inner/b.json","missing.json"],"FSMs":[{"Name":"A"}]})");
    loop.content.Write("packaged/inner/b.json", R"({"Includes":["../a.json","c.json"],"FSMs":[{"Name":"B"}]})");
    loop.content.Write("packaged/inner/c.json", R"({"FSMs":[{"Name":"C"}]})");
    // TakeResult won't do here, as the log holds more lines than the errors that are handed over.
    auto take = [this](auto& result, auto& found) {
        fsms = result;
        errors = found;
    };
    QXCoroutine::Instance()->StartRoutine(FSMClassFactory::ConstructFSMsFromFile(std::nullopt, "a.json", take, {}));
    loop.Frames(10);
    auto missing = (loop.content.Path() / "packaged/missing.json").string();
    EXPECT_THAT(errors, ElementsAre("Failed to read FSM JSON file or file is empty: '" + missing + "'."));
    // The missing file costs nothing but itself: A, B and C are all built.
    EXPECT_EQ(fsms.size(), 3u);
    loop.ExpectError(errors.at(0));
    loop.ExpectError(missing + "\" could not be read");
    DEVELOPMENT(loop.ExpectError("a.json are included once more");)
}

// An editor finds by these what it shows: a renamed field must not lose its hint.
TEST_F(FactoryTest, HintsSpeakOfWhatThereIs)
{
    for (auto& hint : GraphHints()) {
        auto* state = FSMClass<IFSMState>::Find(hint.Class);
        auto* transition = FSMClass<IFSMTransition>::Find(hint.Class);
        // FSMTransition passes even if neither list knows it. A hint with a field needs a class
        // that was found, since its arguments are looked up below.
        EXPECT_TRUE(state || transition || hint.Class == "FSMTransition") << hint.Class;
        if (hint.Field.empty()) continue;
        auto& arguments = state ? state->JSONCtorArgsType() : transition->JSONCtorArgsType();
        EXPECT_TRUE(arguments.FindField(hint.Field)) << hint.Class << "." << hint.Field;
        // A popup names a second field besides the one it belongs to, and that must exist among
        // the same arguments.
        if (auto* popup = std::get_if<FiniteStateMachinePopupAttribute>(&hint.Attribute)) {
            EXPECT_TRUE(arguments.FindField(popup->ManualEntryFieldName));
        }
        if (auto* popup = std::get_if<FiniteStateMachineChildStatePopupAttribute>(&hint.Attribute)) {
            EXPECT_TRUE(arguments.FindField(popup->FieldName));
        }
    }
}

} // namespace
} // namespace Ostrel
