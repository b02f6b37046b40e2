/*
 * Turns JSON definitions into machines and machines back into definitions. Reading goes from file
 * to text to record; the includes of a record are constructed first, then its own machines are
 * created empty and filled. All routines of one construction share a Construction, which gathers
 * machines and errors, and Finish hands both to the caller's callback once everything has been
 * tried. Errors are collected rather than thrown, and a growing error list is how the steps learn
 * that something failed. Writing takes one machine with its dependencies, or every machine that
 * counts in the manager.
 */
#include "game/machines/fsm_class_factory.h"
#include "engine/base/text.h"
#include "engine/files/files.h"
#include "game/core/output.h"
#include "game/util/json_extensions.h"

namespace Ostrel::FSMClassFactory {

// References among states and transitions may point ahead: each pass makes those whose targets exist by then.
static constexpr int kPasses = 10;

// Callers compare the size of the list before and after to tell success from failure, so an error
// that is only logged would pass for success.
static void Record(Errors& errors, const std::string& error)
{
    QXOutput::LogError(error);
    errors.push_back(error);
}

// --- one machine -----------------------------------------------------------------------------------------------------

template<class Node>
static Node* ConstructNode(std::string_view kind, FiniteStateMachine& fsm, const std::string& className,
                           FSMIdentifier id, const std::string& jsonCtorArgs)
{
    // The constructor may give none when something that it refers to doesn't exist yet, and
    // ConstructPending then tries again. An unknown class throws instead, since no further pass
    // could help.
    if (auto* known = FSMClass<Node>::Find(className)) return known->ConstructInstanceMethod(fsm, id, jsonCtorArgs);
    throw std::runtime_error(Format("Failed to construct {0} with class name '{1}' as no class with that name is "
                                    "registered in the class-factory",
                                    kind, className));
}
IFSMState* ConstructState(FiniteStateMachine& fsm, const std::string& className, FSMIdentifier id,
                          const std::string& jsonCtorArgs)
{
    return ConstructNode<IFSMState>("state", fsm, className, id, jsonCtorArgs);
}
IFSMTransition* ConstructTransition(FiniteStateMachine& fsm, const std::string& className, FSMIdentifier id,
                                    const std::string& jsonCtorArgs)
{
    return ConstructNode<IFSMTransition>("transition", fsm, className, id, jsonCtorArgs);
}

// Takes those off the list that exist now; what is left waits for something else, if it isn't the last pass.
template<class Node, class Definition>
static void ConstructPending(std::string_view kind, FiniteStateMachine& fsm, std::vector<const Definition*>& pending,
                             bool isLastPass, Errors& errors)
{
    std::erase_if(pending, [&](const Definition* entry) {
        std::string name = "'" + entry->Class + " - " + entry->Name + "'";
        try {
            // Only whether there is a node matters here: the machine is asked for it by name when
            // the transitions are wired.
            if (ConstructNode<Node>(kind, fsm, entry->Class, entry->Name, entry->CtorArgs)) return true;
            if (isLastPass)
                Record(errors, Format("Failed to create {0} {1}. Check dependencies are setup correctly.", kind, name));
        } catch (const std::exception& failure) {
            // An exception is recorded in whichever pass it comes, and ConstructFSM starts no
            // further pass after it. The entries left in this pass still get their try, so their
            // errors show up too.
            Record(errors, Format("Exception when creating {0} {1}. '{2}'.", kind, name, failure.what()));
        }
        return false;
    });
}

// The edges of all of them go to one, and nobody would see why.
template<class Definition>
static void WarnOfRepeatedNames(std::string_view kind, const std::string& fsm, const std::vector<Definition>& entries)
{
    // Holds views into the names of the entries, which outlive it. Three entries of one name give
    // two warnings, and construction goes on.
    std::set<std::string_view> names;
    for (auto& entry : entries)
        if (!names.insert(entry.Name).second)
            QXOutput::GetWarningScopedStringBuilder().Append(
                Format("The state machine '{0}' has more than one {1} named '{2}'", fsm, kind, entry.Name));
}

// Adds the edges of one state in the order of the definition, which is the order in which the
// state asks its transitions. It needs all states and transitions of the machine to exist already;
// the count in before is the one taken before they were made.
static void WireTransitions(FiniteStateMachine& fsm, const JSONStateClass& definition, Errors& errors, size_t before)
{
    auto fail = [&](std::string_view kind, const std::string& name) {
        Record(errors, Format("Failed to find {0} '{1}' when creating state transitions for state '{2}'.", kind, name,
                              definition.Name));
    };
    IFSMState* state;
    fsm.StateExists(definition.Name, state);
    for (auto& edge : definition.StateTransitions) {
        IFSMState* toState;
        IFSMTransition* transition;
        if (!fsm.StateExists(edge.ToState, toState)) fail("state", edge.ToState);
        if (!fsm.TransitionExists(edge.Transition, transition)) fail("transition", edge.Transition);
        // Both pointers are set only if neither lookup failed. After the first error no more edges
        // are added, for this state or later ones, but the lookups go on so that all missing names
        // are reported in one run.
        if (errors.size() == before) state->AddTransition(*transition, *toState);
    }
}

// Fills the given machine, or a new one when it is none, and returns none on any error. All nodes
// are made before any edge is wired, since edges may lead to states that are defined later.
FSMRef ConstructFSM(const JSONFiniteStateMachineClass& definition, Errors& errors, FSMRef fsm, bool isOverwriteOk)
{
    auto fail = [&](const std::string& error) {
        Record(errors, error);
        return nullptr;
    };
    if (definition.Name.empty()) return fail("Failed to construct FSM as the name is null or empty.");
    try {
        if (!fsm) fsm = FiniteStateMachine::Create(definition.Name, isOverwriteOk);
    } catch (const std::exception& failure) {
        return fail(failure.what());
    }
    fsm->DoMultipleTransitions = definition.DoMultipleTransitions;
    fsm->UpdateTransientStates = definition.UpdateTransientStates;

    DEVELOPMENT(WarnOfRepeatedNames("state", definition.Name, definition.States);
                WarnOfRepeatedNames("transition", definition.Name, definition.Transitions);)

    const size_t before = errors.size(); // those of other machines don't count
    std::vector<const JSONStateClass*> states;
    std::vector<const JSONTransitionClass*> transitions;
    for (auto& state : definition.States) states.push_back(&state);
    for (auto& transition : definition.Transitions) transitions.push_back(&transition);
    // States go before transitions in each pass. If state A needs transition t, and t needs state
    // B, the first pass makes B and t and the second makes A. A chain of ten states, each needing
    // the next in the list, just fits: the first pass makes the last of them, the tenth pass the
    // first. In the tenth pass whatever is still left records an error, which ends the loop.
    for (int pass = 1; errors.size() == before && !(states.empty() && transitions.empty()); ++pass) {
        ConstructPending<IFSMState>("state", *fsm, states, pass == kPasses, errors);
        ConstructPending<IFSMTransition>("transition", *fsm, transitions, pass == kPasses, errors);
    }
    if (errors.size() != before) return nullptr;

    // StateExists writes straight into DefaultState, and sets it to none when the name isn't
    // found. An empty name leaves it as it was.
    if (!definition.DefaultState.empty() && !fsm->StateExists(definition.DefaultState, fsm->DefaultState))
        return fail("Failed to find default state '" + definition.DefaultState + "'.");
    for (auto& state : definition.States) WireTransitions(*fsm, state, errors, before);
    return errors.size() == before ? fsm : nullptr;
}
FSMRef ConstructFSM(const std::string& definition, Errors& errors, FSMRef fsm, bool isOverwriteOk)
{
    JSONFiniteStateMachineClass read;
    if (std::string reason; !FromJsonText(definition, read, &reason)) {
        Record(errors, reason);
        return nullptr;
    }
    return ConstructFSM(read, errors, std::move(fsm), isOverwriteOk);
}

// --- all machines of a file ------------------------------------------------------------------------------------------

namespace {
// What one construction has come to so far, with all files that it includes.
struct Construction {
    Options options;
    // Each entry stands for one use in the manager, made by Create or TryAcquireFSM, which whoever
    // receives the result has to release.
    FSMs fsms;
    Errors errors;
    std::set<std::string> files; // taken already: those that include each other would never end
};
using ConstructionRef = std::shared_ptr<Construction>;
} // namespace

// A later machine takes the place of one of the same name, which nobody could release any more.
static void Keep(FSMs& fsms, const std::string& name, const FSMRef& fsm)
{
    // For a new name the slot is empty and nothing is released. If an include and the file itself
    // both reuse a loaded "Door", it was counted twice, and one of the two uses is given back
    // here. The release goes by machine, not by name, because the name may already stand for the
    // later one.
    if (auto earlier = std::exchange(fsms[name], fsm)) FSMManager::GetManager().ReleaseFSM(*earlier);
}

static void ConstructAll(Construction& all, const JSONMultipleFSMs& definitions)
{
    // All of them exist before the first is filled, so that a state may use a machine that is defined later.
    std::vector<std::pair<const JSONFiniteStateMachineClass*, FSMRef>> created;
    for (auto& definition : definitions.FSMs) {
        FSMRef fsm;
        try {
            // A reused machine isn't put in the list of created ones, as it is filled already and
            // would get its states and edges again.
            if (!all.options.reuseExistingFSMs || !FSMManager::GetManager().TryAcquireFSM(definition.Name, fsm)) {
                fsm = FiniteStateMachine::Create(definition.Name, all.options.isOverwriteOk);
                created.emplace_back(&definition, fsm);
            }
            Keep(all.fsms, definition.Name, fsm);
        } catch (const std::exception& failure) {
            Record(all.errors, failure.what());
        }
    }
    // One that fails doesn't stop the rest, so a single run reports the errors of all. The failed
    // machine stays in the result too, for the receiver to release with the others.
    for (auto& [definition, fsm] : created)
        if (!ConstructFSM(*definition, all.errors, fsm, all.options.isOverwriteOk))
            Record(all.errors, "Failed to construct FSM '" + definition->Name +
                                   "' from JSON. Check that sub FSM, states, and transitions are constructed and named "
                                   "correctly.");
}

// Declared ahead because the routines call each other in a circle: file, text, record, and a file
// again for each include.
static Routine ProcessJSON(ConstructionRef all, std::string text, Files::Path file);

static Routine ConstructFile(ConstructionRef all, std::optional<std::string> folder, std::string relativePath)
{
    // Normalised so that different spellings of one path are recognised:
    // "machines/doors/../common.json" and "machines/common.json" become the same entry. This works
    // on the text of the path alone and doesn't look at the disk.
    Files::Path file = ((folder ? Files::Path(*folder) : Files::Packaged()) / relativePath).lexically_normal();
    // Entered before the file is read, so that when A includes B and B includes A, the second
    // visit to A ends here. A file included from two places is constructed once as well.
    if (!all->files.insert(file.string()).second) {
        DEVELOPMENT(QXOutput::LogWarning("The state machines of " + file.string() + " are included once more"));
        co_return;
    }
    // Shared with the callback, so the text stays valid for as long as the callback does. If
    // nothing is read it remains empty, which ProcessJSON takes as a failure.
    auto text = std::make_shared<std::string>();
    JSONExtensions::TextCallback keep = [text](const std::string& read) { *text = read; };
    co_await JSONExtensions::ImportJsonFile(folder, relativePath, keep);
    co_await ProcessJSON(all, *text, file);
}

// The parameters are taken by value because a routine can outlive the caller's variables; the loop
// below goes over its own copy across every wait.
static Routine ConstructRecord(ConstructionRef all, JSONMultipleFSMs definitions, std::optional<std::string> folder)
{
    // Includes are finished one after another before the file's own machines, so those can refer
    // to included ones, and take their place if the names are the same and overwriting is allowed.
    for (auto& include : definitions.Includes) co_await ConstructFile(all, folder, include);
    ConstructAll(*all, definitions);
}
static Routine ConstructText(ConstructionRef all, std::string text, std::optional<std::string> folder)
{
    JSONMultipleFSMs definitions;
    std::string reason;
    // Only this text is given up. A file that includes it goes on with its own machines, but the
    // error stays in the shared list.
    if (!FromJsonText(text, definitions, &reason)) {
        Record(all->errors, reason);
        co_return;
    }
    co_await ConstructRecord(all, definitions, folder);
}
static Routine ProcessJSON(ConstructionRef all, std::string text, Files::Path file)
{
    if (text.empty()) {
        Record(all->errors, "Failed to read FSM JSON file or file is empty: '" + file.string() + "'.");
        co_return;
    }
    // Includes are looked up beside the file that names them: if "machines/all.json" includes
    // "doors/door.json", and that includes "lock.json", the last is "machines/doors/lock.json".
    std::optional<std::string> folder = file.parent_path().string();
    co_await ConstructText(all, text, folder);
}

static ConstructionRef Begin(Options options)
{
    auto all = std::make_shared<Construction>();
    all->options = options;
    return all;
}
// Calls back after success and after recorded errors alike, so the receiver must look at the
// errors before it uses the machines.
static Routine Finish(ConstructionRef all, Routine construction, ResultCallback result)
{
    co_await std::move(construction);
    result(all->fsms, all->errors);
}
// The three ways in differ only in where they join the chain. Text and records without a folder
// have their includes looked up below the packaged files.
Routine ConstructFSMs(std::string definitions, ResultCallback result, std::optional<std::string> folder,
                      Options options)
{
    auto all = Begin(options);
    return Finish(all, ConstructText(all, std::move(definitions), std::move(folder)), std::move(result));
}
Routine ConstructFSMs(JSONMultipleFSMs definitions, ResultCallback result, std::optional<std::string> folder,
                      Options options)
{
    auto all = Begin(options);
    return Finish(all, ConstructRecord(all, std::move(definitions), std::move(folder)), std::move(result));
}
// Joins at the file itself, which thereby counts as taken, so an include that leads back to it
// isn't constructed again.
Routine ConstructFSMsFromFile(std::optional<std::string> folder, std::string relativePath, ResultCallback result,
                              Options options)
{
    auto all = Begin(options);
    return Finish(all, ConstructFile(all, std::move(folder), std::move(relativePath)), std::move(result));
}

// --- writing ---------------------------------------------------------------------------------------------------------

template<class Definition, class Node> static Definition Describe(const Node& node)
{
    Definition definition;
    // A node whose class isn't registered is written with an empty class name.
    if (auto* known = FSMClass<Node>::Of(node)) definition.Class = known->Name;
    definition.Name = node.ToString();
    definition.CtorArgs = node.SerialiseRuntimeToJSON();
    return definition;
}

JSONFiniteStateMachineClass GenerateJSONFiniteStateMachineClass(const FiniteStateMachine& fsm)
{
    JSONFiniteStateMachineClass definition;
    definition.Name = fsm.ToString();
    definition.DoMultipleTransitions = fsm.DoMultipleTransitions;
    definition.UpdateTransientStates = fsm.UpdateTransientStates;
    // Without a default state the name stays empty, which ConstructFSM reads as none wanted.
    if (fsm.DefaultState) definition.DefaultState = fsm.DefaultState->ToString();
    // The machine lists one state for each name, so those whose place was taken are not written.
    // Edges are written by name and in their order, which keeps the order of asking when they are
    // read back.
    for (auto& [id, state] : fsm.States()) {
        auto& entry = definition.States.emplace_back(Describe<JSONStateClass>(*state));
        for (auto& [transition, toState] : state->GetStateTransitions())
            entry.StateTransitions.push_back({transition->ToString(), toState->ToString(), {}});
    }
    for (auto& [id, transition] : fsm.Transitions())
        definition.Transitions.push_back(Describe<JSONTransitionClass>(*transition));
    return definition;
}

JSONMultipleFSMs GenerateJSONMultipleFSMsClass(const FiniteStateMachine* fsm, JSONMultipleFSMs definitions)
{
    // Only the machines are replaced; whatever else the caller put into the record, such as its
    // includes, is passed on.
    definitions.FSMs.clear();
    auto add = [&](auto& some) { definitions.FSMs.push_back(GenerateJSONFiniteStateMachineClass(*some)); };
    // One machine is written together with all that it depends on, itself first, so that its
    // sub-machines are in the record too.
    if (fsm)
        std::ranges::for_each(fsm->WithAllDependencies(), add);
    else
        std::ranges::for_each(FSMManager::GetManager().FSMs(), add);
    return definitions;
}

void SerialiseFSMsToFile(const FiniteStateMachine* fsm, const std::string& path, bool replace,
                         const std::string& extension)
{
    // The first condition that fails gives the reason, and only a successful write returns early.
    // Everything else, a failed write included, reaches the log at the end.
    std::string reason;
    if (IsBlank(path))
        reason = "path is empty or whitespace";
    else if (!path.ends_with(extension))
        reason = "file extension is not '" + extension + "'";
    else if (!replace && Files::Exists(path))
        reason = "file exists at " + path;
    else {
        Files::CreateFolder(Files::Path(path).parent_path());
        if (Files::WriteAtomic(path, ToJsonText(GenerateJSONMultipleFSMsClass(fsm), true), &reason)) return;
    }
    QXOutput::LogError("Unable to serialise FSM, " + reason);
}

} // namespace Ostrel::FSMClassFactory
