// The states that definitions can name. What they write goes to the user's storage under three names: Node and FSM may
// be left out, then everybody who uses that storage shares the value.
#pragma once
#include "engine/content/resources.h"
#include "engine/maths/vector.h"
#include "game/machines/fsm_class_factory.h"
#include "game/machines/fsm_storage.h"

namespace Ostrel {

// Tells that the machine has come to its end: see FSMTransitionHasFinished.
class FSMStateFinished : public FSMState {
public:
    using FSMState::FSMState;
    bool HasFinished(IFSMUser&) override { return true; }
};

// --- values ----------------------------------------------------------------------------------------------------------
// Base of what has a variable in its arguments.
template<class Node, class Arguments> class FSMWithVariable : public FSMWith<Node, Arguments> {
public:
    FSMWithVariable(FiniteStateMachine& fsm, FSMIdentifier id, Arguments arguments)
        : FSMWith<Node, Arguments>(fsm, id, std::move(arguments)), VarName(VariableOf(this->m_args))
    {}

protected:
    static FSMVarName VariableOf(const Arguments& arguments) { return {arguments.Name, arguments.Node, arguments.FSM}; }
    const FSMVarName VarName;
};

struct FSMStateDiceRollArgs {
    std::string Name, Node, FSM;
    float Low = 0, High = 0;
};
RECORD(FSMStateDiceRollArgs, Name, Node, FSM, Low, High)
// When entered: stores a number by chance, both ends included.
class FSMStateDiceRoll : public FSMWithVariable<FSMState, FSMStateDiceRollArgs> {
public:
    using FSMWithVariable::FSMWithVariable;
    static std::string NameFor(const JSONCtorArgs& arguments);

protected:
    void DoOnEnter(IFSMUser& user, const FSMStateChangeAction* action) override;
};

template<class T> struct FSMStateSetValueArgs {
    std::string Name, Node, FSM;
    T Value{};
};
RECORD(FSMStateSetValueArgs<bool>, Name, Node, FSM, Value)
RECORD(FSMStateSetValueArgs<std::string>, Name, Node, FSM, Value)
template<class T> class FSMStateSetValue : public FSMWithVariable<FSMState, FSMStateSetValueArgs<T>> {
public:
    using FSMWithVariable<FSMState, FSMStateSetValueArgs<T>>::FSMWithVariable;

protected:
    void DoOnEnter(IFSMUser& user, const FSMStateChangeAction*) override
    {
        user.Storage().SetFSMValue(this->VarName, this->m_args.Value);
    }
};
using FSMStateSetBool = FSMStateSetValue<bool>;
using FSMStateSetString = FSMStateSetValue<std::string>;

enum class FSMSetOperation { Set, Add, Multiply }; // numbers in definitions
ENUM(FSMSetOperation, Set, Add, Multiply)
template<class T> struct FSMStateSetNumberArgs {
    std::string Name, Node, FSM;
    T Value{};
    FSMSetOperation Operation{};
};
RECORD(FSMStateSetNumberArgs<int32_t>, Name, Node, FSM, Value, Operation)
RECORD(FSMStateSetNumberArgs<float>, Name, Node, FSM, Value, Operation)
// What is missing counts as 0. Whole numbers wrap around.
template<class T> class FSMStateSetNumber : public FSMWithVariable<FSMState, FSMStateSetNumberArgs<T>> {
public:
    using FSMWithVariable<FSMState, FSMStateSetNumberArgs<T>>::FSMWithVariable;

protected:
    void DoOnEnter(IFSMUser& user, const FSMStateChangeAction* action) override;
};
using FSMStateSetInt = FSMStateSetNumber<int32_t>;
using FSMStateSetFloat = FSMStateSetNumber<float>;

// --- the scene -------------------------------------------------------------------------------------------------------
struct FSMStateMoveSceneObjectArgs {
    Vector3 Translation, Rotation; // each second, along and about the object's own axes; degrees
};
RECORD(FSMStateMoveSceneObjectArgs, Translation, Rotation)
// Its users have to be an FSMUserBehaviourSceneObject.
class FSMStateMoveSceneObject : public FSMWith<FSMState, FSMStateMoveSceneObjectArgs> {
public:
    using FSMWith::FSMWith;

protected:
    void DoUpdate(IFSMUser& user, const FSMUpdateContext& context) override;
};

struct FSMStateUsesDataAssetArgs {
    std::string DataAssetNameA, DataAssetNameB; // as for Resources::Load, but loaded already
};
RECORD(FSMStateUsesDataAssetArgs, DataAssetNameA, DataAssetNameB)
// Holds two assets, for states derived from it.
class FSMStateUsesDataAsset : public FSMWith<FSMState, FSMStateUsesDataAssetArgs> {
public:
    FSMStateUsesDataAsset(FiniteStateMachine& fsm, FSMIdentifier id, JSONCtorArgs arguments);
    static Asset<AssetObject> FindByName(std::string_view name);

protected:
    Asset<AssetObject> m_dataAssetA, m_dataAssetB;

private:
    Asset<AssetObject> Take(std::string& name) const;
};

// --- states within states --------------------------------------------------------------------------------------------
struct FSMStateSubFSMArgs {
    bool ManualNameEntry = false; // for the editor
    std::string SubFSMName;
    bool ResetStateOnEnter = false; // else the sub-machine goes on where it was left
    std::string DefaultState;       // of the sub-machine; its own when empty
};
RECORD(FSMStateSubFSMArgs, ManualNameEntry, SubFSMName, ResetStateOnEnter, DefaultState)
// Runs another machine. It has finished when that one's state has.
class FSMStateSubFSM : public FSMWith<FSMState, FSMStateSubFSMArgs> {
public:
    static bool CanConstruct(FiniteStateMachine& fsm, const JSONCtorArgs& arguments);
    FSMStateSubFSM(FiniteStateMachine& fsm, FSMIdentifier id, JSONCtorArgs arguments);
    FSMStateSubFSM(FiniteStateMachine& fsm, FSMIdentifier id, FSMRef subFSM, bool resetStateOnEnter,
                   const IFSMState* defaultState = nullptr);
    bool HasFinished(IFSMUser& user) override;
    std::vector<FSMRef> GetDependencies() const override { return {SubFSM}; }

protected:
    void DoOnEnter(IFSMUser& user, const FSMStateChangeAction* action) override;
    void DoOnLeave(IFSMUser& user, const FSMStateChangeAction* action) override;
    void DoUpdate(IFSMUser& user, const FSMUpdateContext& context) override { SubFSM->Update(user, context); }

private:
    FSMStateSubFSM(FiniteStateMachine& fsm, FSMIdentifier id, FSMRef subFSM, JSONCtorArgs arguments);
    FSMRef SubFSM;
    FSMIdentifier DefaultState; // the sub-machine may get its states later
};

struct FSMStateGroupArgs {
    std::vector<std::string> States;
};
RECORD(FSMStateGroupArgs, States)
// Several states at once. Only the group's own transitions count.
class FSMStateGroup : public FSMWith<FSMState, FSMStateGroupArgs> {
public:
    static bool CanConstruct(FiniteStateMachine& fsm, const JSONCtorArgs& arguments);
    FSMStateGroup(FiniteStateMachine& fsm, FSMIdentifier id, JSONCtorArgs arguments);
    FSMStateGroup(FiniteStateMachine& fsm, FSMIdentifier id, IFSMState* stateA = nullptr, IFSMState* stateB = nullptr);
    void AddState(IFSMState* state); // none is ignored

protected:
    void DoOnEnter(IFSMUser& user, const FSMStateChangeAction* action) override;
    void DoOnLeave(IFSMUser& user, const FSMStateChangeAction* action) override;
    void DoUpdate(IFSMUser& user, const FSMUpdateContext& context) override;

private:
    std::vector<IFSMState*> States;
};

} // namespace Ostrel
