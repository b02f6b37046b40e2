// The transitions that definitions can name. They keep nothing themselves: their timers stand in the user's storage.
// Values are named as in fsm_states.h; a missing one counts as 0, false or no text.
#pragma once
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/machines/fsm_states.h"

namespace Ostrel {

// A member by its name in any case, or by its number. The text becomes the exact name.
template<DescribedEnum E> E ParseMember(std::string& text)
{
    // A number decides alone: when the text parses as one, names are not tried. Otherwise "
    // lessthan " is trimmed and matches LessThan whatever its case.
    auto number = Parse<int64_t>(text);
    for (auto& member : EnumOf<E>().Members())
        if (number ? member.value == *number : EqualIgnoringCase(member.name, Trim(text))) {
            // Written back so that arguments and names carry one spelling. Callers who need the
            // original text must pass a copy.
            text = member.name;
            return E(member.value);
        }
    // Reached by an unknown name and also by a number without a member, such as 9 for
    // FSMCompareNumber. In a member initialiser this stops the construction of the transition.
    throw std::runtime_error("'" + text + "' is no " + std::string(EnumOf<E>().Name()));
}

class FSMTransitionAlways : public FSMTransition {
public:
    using FSMTransition::FSMTransition;

protected:
    bool DoUpdate(IFSMUser&, const FSMUpdateContext&) override { return true; }
};

// --- values ----------------------------------------------------------------------------------------------------------
enum class FSMCompareBool { TrueCausesTransition, FalseCausesTransition };
// Definitions may give the number instead of the name, 0 for the first, so a new order would
// change the meaning of definitions that do.
ENUM(FSMCompareBool, TrueCausesTransition, FalseCausesTransition)
struct FSMTransitionCheckBoolArgs {
    // FSMWithVariable::VariableOf reads these three by name, so the arguments of each class built
    // on it must have them.
    std::string Name, Node, FSM;
    std::string Compare;
    // Matters to others when the variable is shared: once removed, it is missing for them too.
    bool RemoveValueOnLeave = false;
};
RECORD(FSMTransitionCheckBoolArgs, Name, Node, FSM, Compare, RemoveValueOnLeave)
class FSMTransitionCheckBool : public FSMWithVariable<FSMTransition, FSMTransitionCheckBoolArgs> {
public:
    using FSMWithVariable::FSMWithVariable;
    // By value, as ParseMember rewrites the text it is given.
    static std::string NameFor(JSONCtorArgs arguments);

protected:
    void DoOnLeave(IFSMUser& user, const FSMStateChangeAction* action) override;
    bool DoUpdate(IFSMUser& user, const FSMUpdateContext& context) override;

private:
    // Initialised after the base, when m_args is already filled. Parsing once here spares DoUpdate
    // the text, puts the exact name into m_args.Compare and makes a bad one fail at construction.
    const FSMCompareBool Compare = ParseMember<FSMCompareBool>(m_args.Compare);
};

struct FSMTransitionCheckExistsArgs {
    std::string Name, Node, FSM;
    // When true, fires while the variable is missing.
    bool Invert = false;
};
RECORD(FSMTransitionCheckExistsArgs, Name, Node, FSM, Invert)
class FSMTransitionCheckExists : public FSMWithVariable<FSMTransition, FSMTransitionCheckExistsArgs> {
public:
    using FSMWithVariable::FSMWithVariable;

protected:
    bool DoUpdate(IFSMUser& user, const FSMUpdateContext& context) override;
};

// As numbers in definitions: 0 for GreaterThan up to 4 for Equal.
enum class FSMCompareNumber { GreaterThan, GreaterThanEqual, LessThan, LessThanEqual, Equal };
ENUM(FSMCompareNumber, GreaterThan, GreaterThanEqual, LessThan, LessThanEqual, Equal)
struct FSMTransitionCheckFloatArgs {
    std::string Name, Node, FSM;
    float TriggerPoint = 0, Tolerance = 0; // Equal: nearer than the tolerance, so never with 0
    std::string Compare;
};
RECORD(FSMTransitionCheckFloatArgs, Name, Node, FSM, TriggerPoint, Tolerance, Compare)
struct FSMTransitionCheckIntArgs {
    std::string Name, Node, FSM;
    // There is no Tolerance beside it on purpose: FSMTransitionCheckNumber takes arguments that
    // have one for the float kind.
    int32_t TriggerPoint = 0;
    std::string Compare;
};
RECORD(FSMTransitionCheckIntArgs, Name, Node, FSM, TriggerPoint, Compare)
template<class Arguments> class FSMTransitionCheckNumber : public FSMWithVariable<FSMTransition, Arguments> {
public:
    using FSMWithVariable<FSMTransition, Arguments>::FSMWithVariable;
    static std::string NameFor(Arguments arguments);

protected:
    bool DoUpdate(IFSMUser& user, const FSMUpdateContext& context) override;

private:
    // Has to follow the base's constructor, like the one in FSMTransitionCheckBool; the rewritten
    // text ends up in m_args.
    const FSMCompareNumber Compare = ParseMember<FSMCompareNumber>(this->m_args.Compare);
};
using FSMTransitionCheckFloat = FSMTransitionCheckNumber<FSMTransitionCheckFloatArgs>;
using FSMTransitionCheckInt = FSMTransitionCheckNumber<FSMTransitionCheckIntArgs>;

template<class T> struct FSMTransitionInRangeArgs {
    std::string Name, Node, FSM;
    // Both ends belong to the range: 2 to 4 fires for 2, 3 and 4. With Low above High nothing
    // fits, so it never fires.
    T Low{}, High{};
};
RECORD(FSMTransitionInRangeArgs<float>, Name, Node, FSM, Low, High)
RECORD(FSMTransitionInRangeArgs<int32_t>, Name, Node, FSM, Low, High)
template<class T> class FSMTransitionCheckInRange : public FSMWithVariable<FSMTransition, FSMTransitionInRangeArgs<T>> {
public:
    using FSMWithVariable<FSMTransition, FSMTransitionInRangeArgs<T>>::FSMWithVariable;
    static std::string NameFor(const FSMTransitionInRangeArgs<T>& arguments);

protected:
    bool DoUpdate(IFSMUser& user, const FSMUpdateContext& context) override;
};
using FSMTransitionCheckFloatInRange = FSMTransitionCheckInRange<float>;
using FSMTransitionCheckIntInRange = FSMTransitionCheckInRange<int32_t>;

enum class FSMCompareString { EqualCaseSensitive, EqualCaseInsensitive };
ENUM(FSMCompareString, EqualCaseSensitive, EqualCaseInsensitive)
struct FSMTransitionCheckStringArgs {
    std::string Name, Node, FSM;
    FSMText TriggerOn = ""; // none: fires while there is no text
    std::string Compare;
};
RECORD(FSMTransitionCheckStringArgs, Name, Node, FSM, TriggerOn, Compare)
// Asking for a missing text stores that there is none: from then on FSMTransitionCheckExists finds it.
class FSMTransitionCheckString : public FSMWithVariable<FSMTransition, FSMTransitionCheckStringArgs> {
public:
    using FSMWithVariable::FSMWithVariable;
    static std::string NameFor(JSONCtorArgs arguments);

protected:
    bool DoUpdate(IFSMUser& user, const FSMUpdateContext& context) override;

private:
    // Kept as a value so that DoUpdate, which runs again and again, doesn't have to compare names.
    const FSMCompareString Compare = ParseMember<FSMCompareString>(m_args.Compare);
};

// --- states and other transitions ------------------------------------------------------------------------------------
struct FSMTransitionHasFinishedArgs {
    std::string State; // blank: never fires
};
RECORD(FSMTransitionHasFinishedArgs, State)
class FSMTransitionHasFinished : public FSMWith<FSMTransition, FSMTransitionHasFinishedArgs> {
public:
    static bool CanConstruct(FiniteStateMachine& fsm, const JSONCtorArgs& arguments);
    FSMTransitionHasFinished(FiniteStateMachine& fsm, FSMIdentifier id, JSONCtorArgs arguments)
        : FSMWith(fsm, id, std::move(arguments))
    {
        // Looks the name up once and fills State; from then on updates use the pointer and not the
        // name.
        fsm.StateExists(m_args.State, State);
    }
    // For machines built in code. The name is taken from the state, so m_args and State agree;
    // without a state the name is blank and the transition never fires.
    FSMTransitionHasFinished(FiniteStateMachine& fsm, FSMIdentifier id, IFSMState* state)
        : FSMWith(fsm, id, {state ? state->ToString() : ""}), State(state)
    {}

protected:
    // The state is asked about this user: FSMStateFinished says yes at once, FSMStateSubFSM when
    // the sub-machine's current state has finished.
    bool DoUpdate(IFSMUser& user, const FSMUpdateContext&) override { return State && State->HasFinished(user); }

private:
    // A plain pointer that owns nothing, so the state has to live as long as this transition is
    // updated.
    IFSMState* State;
};

struct FSMTransitionWithChildrenArgs {
    // Kept in step with ChildTransitions by AddChildTransition, entry for entry.
    std::vector<std::string> ChildTransitionNames;
};
RECORD(FSMTransitionWithChildrenArgs, ChildTransitionNames)
// Tells its children when a state is entered and left, and never fires itself.
template<class Arguments> class FSMTransitionParent : public FSMWith<FSMTransition, Arguments> {
public:
    // Children have to be in the machine before their parent. An empty list passes.
    static bool CanConstruct(FiniteStateMachine& fsm, const Arguments& arguments)
    {
        return std::ranges::all_of(arguments.ChildTransitionNames,
                                   [&](auto& name) { return fsm.Transitions().Find(FSMIdentifier(name)); });
    }
    FSMTransitionParent(FiniteStateMachine& fsm, FSMIdentifier id, Arguments arguments)
        : FSMWith<FSMTransition, Arguments>(fsm, id, std::move(arguments))
    {
        IFSMTransition* child;
        // The list is taken out first because AddChildTransition writes each name back into it.
        // Looping over the member itself would append to the vector being walked and double the
        // names. With A and B it starts empty, then holds A, then A and B; a name that isn't found
        // drops out.
        for (auto& name : std::exchange(this->m_args.ChildTransitionNames, {}))
            if (fsm.TransitionExists(name, child)) AddChildTransition(child);
    }
    // Children named in the arguments come first, as the other constructor adds them before these
    // two.
    FSMTransitionParent(FiniteStateMachine& fsm, FSMIdentifier id, IFSMTransition* transitionA,
                        IFSMTransition* transitionB, Arguments arguments = {})
        : FSMTransitionParent(fsm, id, std::move(arguments))
    {
        AddChildTransition(transitionA);
        AddChildTransition(transitionB);
    }
    void AddChildTransition(IFSMTransition* transition) // none is ignored
    {
        if (!transition) return;
        ChildTransitions.push_back(transition);
        // Children added in code are recorded by name too, just like those from a definition.
        this->m_args.ChildTransitionNames.push_back(transition->ToString());
    }

protected:
    // Children take part only through their parent here: without this call a timer among them
    // would go on from its old time.
    void DoOnEnter(IFSMUser& user, const FSMStateChangeAction* action) override
    {
        for (auto* child : ChildTransitions) child->OnEnter(user, action);
    }
    // Lets children clear up after themselves, as timers do with their variables.
    void DoOnLeave(IFSMUser& user, const FSMStateChangeAction* action) override
    {
        for (auto* child : ChildTransitions) child->OnLeave(user, action);
    }
    // Not owned. One added twice stands here twice, so FSMTransitionLogicOp asks it twice and
    // counts it twice.
    std::vector<IFSMTransition*> ChildTransitions;
};
using FSMTransitionWithChildren = FSMTransitionParent<FSMTransitionWithChildrenArgs>;

enum class FSMLogicOp { LogicAND, LogicOR, LogicXOR, LogicNOT }; // all, any, exactly one, none of them
ENUM(FSMLogicOp, LogicAND, LogicOR, LogicXOR, LogicNOT)
struct FSMTransitionLogicOpArgs {
    std::string LogicOp;
    std::vector<std::string> ChildTransitionNames;
};
RECORD(FSMTransitionLogicOpArgs, LogicOp, ChildTransitionNames)
class FSMTransitionLogicOp : public FSMTransitionParent<FSMTransitionLogicOpArgs> {
public:
    using FSMTransitionParent::FSMTransitionParent;
    // The operation goes in as its name and is parsed back by the initialiser of LogicOp, so
    // m_args looks as it would from a definition.
    FSMTransitionLogicOp(FiniteStateMachine& fsm, FSMIdentifier id, FSMLogicOp logicOp, IFSMTransition* transitionA,
                         IFSMTransition* transitionB)
        : FSMTransitionParent(fsm, id, transitionA, transitionB, {.LogicOp = std::string(NameOf(logicOp))})
    {}

protected:
    bool DoUpdate(IFSMUser& user, const FSMUpdateContext& context) override;

private:
    // When this is parsed, the base has already added the children; a bad name still throws.
    const FSMLogicOp LogicOp = ParseMember<FSMLogicOp>(m_args.LogicOp);
};

// --- time ------------------------------------------------------------------------------------------------------------
// Base of the timers: counts the seconds in a state, under a name of this transition alone.
template<class Arguments> class FSMTransitionTimer : public FSMWith<FSMTransition, Arguments> {
public:
    // The pointer to member lets each derived class say which field of its arguments holds the
    // variable's name. The field is read from m_args, since arguments has been moved from by then.
    FSMTransitionTimer(FiniteStateMachine& fsm, FSMIdentifier id, Arguments arguments,
                       std::string Arguments::*variableName)
        : FSMWith<FSMTransition, Arguments>(fsm, id, std::move(arguments)),
          ElapsedVariableName(VariableOr(variableName, "elapsedSeconds"))
    {}
    float GetElapsedSeconds(IFSMUser& user, float adjustment = 0) const // after adding to them
    {
        // Writes even when the adjustment is 0, so merely asking creates a missing variable. With
        // 1.5 stored and 0.25 added, 1.75 is stored and returned.
        return user.Storage().AdjustFSMValue(ElapsedVariableName, adjustment);
    }
    // The float parameter settles the stored type: SetElapsedSeconds(user, 0) stores a float, the
    // only type GetElapsedSeconds can read back.
    void SetElapsedSeconds(IFSMUser& user, float value) const
    {
        user.Storage().SetFSMValue(ElapsedVariableName, value);
    }

protected:
    // Starts from 0 on each entry, also when the last stay left a value behind.
    void DoOnEnter(IFSMUser& user, const FSMStateChangeAction*) override { SetElapsedSeconds(user, 0); }
    void DoOnLeave(IFSMUser& user, const FSMStateChangeAction*) override
    {
        user.Storage().RemoveFSMValue(ElapsedVariableName);
    }
    // Gives the variable its name: the one from the arguments, else the standard one. Usable only
    // after the FSMWith base is built, because both m_args and GetVarName come from there.
    FSMVarName VariableOr(std::string Arguments::*variableName, const char* standard) const
    {
        auto& name = this->m_args.*variableName;
        return this->GetVarName(name.empty() ? FSMIdentifier(standard) : FSMIdentifier(name));
    }
    const FSMVarName ElapsedVariableName;
};

struct FSMTransitionTimeoutArgs {
    float TimeoutSeconds = 0;
    std::string VariableName; // "elapsedSeconds" when empty
};
RECORD(FSMTransitionTimeoutArgs, TimeoutSeconds, VariableName)
// Fires after so many seconds in a state.
class FSMTransitionTimeout : public FSMTransitionTimer<FSMTransitionTimeoutArgs> {
public:
    // Passes on which field names the variable; the base does the rest.
    FSMTransitionTimeout(FiniteStateMachine& fsm, FSMIdentifier id, JSONCtorArgs arguments)
        : FSMTransitionTimer(fsm, id, std::move(arguments), &JSONCtorArgs::VariableName)
    {}

protected:
    bool DoUpdate(IFSMUser& user, const FSMUpdateContext& context) override
    {
        // Each call adds the time of the update, so asking twice in one update would count it
        // twice. With a timeout of 1 and steps of 0.25, the sums are 0.25, 0.5, 0.75 and 1, and
        // the fourth fires. A timeout of 0 fires at the first.
        return GetElapsedSeconds(user, context.DeltaTime) >= m_args.TimeoutSeconds;
    }
};

struct FSMTransitionTimeoutRandomArgs {
    float MinTimeoutSeconds = 0, MaxTimeoutSeconds = 0;
    // The standard names differ, so that the elapsed time and its limit don't share one variable.
    std::string ElapsedVariableName, TimeoutVariableName; // "elapsedSeconds", "timeoutSeconds"
};
RECORD(FSMTransitionTimeoutRandomArgs, MinTimeoutSeconds, MaxTimeoutSeconds, ElapsedVariableName, TimeoutVariableName)
// The same, with a time drawn anew whenever a state is entered.
class FSMTransitionTimeoutRandom : public FSMTransitionTimer<FSMTransitionTimeoutRandomArgs> {
public:
    // The base is built first and has m_args ready, which VariableOr needs for the second name.
    FSMTransitionTimeoutRandom(FiniteStateMachine& fsm, FSMIdentifier id, JSONCtorArgs arguments)
        : FSMTransitionTimer(fsm, id, std::move(arguments), &JSONCtorArgs::ElapsedVariableName),
          TimeoutVariableName(VariableOr(&JSONCtorArgs::TimeoutVariableName, "timeoutSeconds"))
    {}
    // A missing limit is stored as 0 and returned, so an update without a drawn limit fires at
    // once.
    float GetTimeoutSeconds(IFSMUser& user) const { return user.Storage().GetFSMValue(TimeoutVariableName, 0.f, true); }
    void SetTimeoutSeconds(IFSMUser& user, float value) const
    {
        // Must stay a float: storage refuses to put one number type over another, and
        // GetTimeoutSeconds reads a float.
        user.Storage().SetFSMValue(TimeoutVariableName, value);
    }

protected:
    // Both this and DoOnLeave also call the base's version, which looks after the elapsed time.
    void DoOnEnter(IFSMUser& user, const FSMStateChangeAction* action) override;
    void DoOnLeave(IFSMUser& user, const FSMStateChangeAction* action) override;
    bool DoUpdate(IFSMUser& user, const FSMUpdateContext& context) override
    {
        // The limit stays the same until the state is entered again. With 2.5 drawn and steps of 1
        // second, the sums 1 and 2 don't fire and 3 does.
        return GetElapsedSeconds(user, context.DeltaTime) >= GetTimeoutSeconds(user);
    }

private:
    // Names the user's variable for the limit; the limit itself is never kept in the transition.
    const FSMVarName TimeoutVariableName;
};

} // namespace Ostrel
