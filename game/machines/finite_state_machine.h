// Machines of states and transitions. One machine drives any number of users: where each of them stands in it, and all
// that states and transitions remember about him, is kept in his own storage (fsm_storage.h). So a user can stand in
// several machines at once, in one and in the sub-machine of its state, for example.
//
// Machines are made from definitions (fsm_class_factory.h), or by code:
//
//     auto door = FiniteStateMachine::Create("Door");
//     auto& shut = door->Add<FSMState>("Shut");
//     auto& waited = door->Add<FSMTransitionTimeout>("waited", {.TimeoutSeconds = 2});
//     shut.AddTransition(waited, door->Add<FSMState>("Open"));
//     door->DefaultState = &shut;
//     door->InitialiseUser(user);
//     door->Update(user, {Time::Delta()}); // each frame
//
// A machine owns its states and transitions. Whoever holds one of them across a call holds the machine with it: see
// FSMStateRef.
#pragma once
#include "engine/base/date_time.h"
#include "game/core/ordered_map.h"
#include "game/core/process_manager.h"
#include "game/machines/fsm_names.h"
#include <ranges>

namespace engine {
class ProfilerMarker;
}

namespace Ostrel {

class FiniteStateMachine;
class IFSMState;
class IFSMTransition;
class IFSMStorage;

using FSMRef = std::shared_ptr<FiniteStateMachine>;
using FSMStateRef = std::shared_ptr<IFSMState>; // keeps the state's machine

enum class FSMActionReason { InitialiseUser, ClearUser, TransitionFired, RemoveActiveState, Forced };
ENUM(FSMActionReason, InitialiseUser, ClearUser, TransitionFired, RemoveActiveState, Forced)
enum class FSMUpdateType { Update, PhysicsUpdate, AfterUpdate, InitialiseUser, Manual };
ENUM(FSMUpdateType, Update, PhysicsUpdate, AfterUpdate, InitialiseUser, Manual)

struct FSMUpdateContext {
    float DeltaTime; // seconds
    FSMUpdateType UpdateType = FSMUpdateType::Update;
};

class IFSMUser {
public:
    virtual ~IFSMUser() = default;
    virtual IFSMStorage& Storage() = 0;
    virtual void DestroyUser() = 0;
};

// --- changes ---------------------------------------------------------------------------------------------------------
class FSMStateChangeAction;

// A counted hold on the record of a change, which goes back to its pool with the last one. On the main thread only.
class FSMActionRef {
public:
    FSMActionRef() = default;
    FSMActionRef(const FSMStateChangeAction* action);
    FSMActionRef(const FSMActionRef& other) : FSMActionRef(other.m_action) {}
    FSMActionRef(FSMActionRef&& other) noexcept : m_action(std::exchange(other.m_action, nullptr)) {}
    FSMActionRef& operator=(FSMActionRef other) noexcept
    {
        std::swap(m_action, other.m_action);
        return *this;
    }
    ~FSMActionRef();
    const FSMStateChangeAction* Get() const { return m_action; }
    const FSMStateChangeAction* operator->() const { return m_action; }
    explicit operator bool() const { return m_action; }

private:
    const FSMStateChangeAction* m_action = nullptr;
};

// The record of one change of state. It never changes, so that histories hold the very record.
class FSMStateChangeAction {
public:
    static constexpr int InitialObjectPoolSize = 40;
    static FSMActionRef Create(FSMActionReason reason, FSMStateRef fromState, FSMStateRef toState,
                               IFSMTransition* transitionThatFired = nullptr,
                               const FSMStateChangeAction* parentAction = nullptr, Ref<Object> context = {},
                               DateTime actionTime = {}); // now when it is none
    void ConsoleLog() const {} // each record comes by here: a place for a breakpoint or a print of your own

    FSMActionReason Reason{};
    FSMStateRef FromState, ToState;                // may be none
    IFSMTransition* TransitionThatFired = nullptr; // of FromState's machine
    FSMActionRef ParentAction;                     // the change that caused this one, in an outer machine
    DateTime ActionTime;                           // local
    Ref<Object> Context;                           // for callers of their own: the machines give none

private:
    friend FSMActionRef;
    mutable int m_holds = 0;
};

// --- states and transitions ------------------------------------------------------------------------------------------
struct FSMStateTransition {
    IFSMTransition* Transition;
    IFSMState* ToState;
};

class IFSMState {
public:
    virtual ~IFSMState() = default;
    virtual int32_t FSMId() const = 0;
    virtual int32_t StateId() const = 0;
    virtual std::string ToString() const = 0;
    // The action may be none: whoever clears a user need not give one.
    virtual void OnEnter(IFSMUser& user, const FSMStateChangeAction* action) = 0;
    virtual void OnLeave(IFSMUser& user, const FSMStateChangeAction* action) = 0;
    virtual void Update(IFSMUser& user, const FSMUpdateContext& context) = 0;
    virtual bool HasFinished(IFSMUser& user) = 0;
    virtual void AddTransition(IFSMTransition& transition, IFSMState& transitionTo) = 0;
    virtual FSMActionRef ShouldTransition(IFSMUser& user, const FSMUpdateContext& context) = 0; // none: stay
    virtual const std::vector<FSMStateTransition>& GetStateTransitions() const = 0;
    virtual std::string SerialiseRuntimeToJSON() const = 0; // the arguments of its definition
    virtual std::vector<FSMRef> GetDependencies() const = 0;
};

class IFSMTransition {
public:
    virtual ~IFSMTransition() = default;
    virtual int32_t FSMId() const = 0;
    virtual int32_t TransitionId() const = 0;
    virtual std::string ToString() const = 0;
    virtual void OnEnter(IFSMUser& user, const FSMStateChangeAction* action) = 0;
    virtual void OnLeave(IFSMUser& user, const FSMStateChangeAction* action) = 0;
    virtual void OnFire(IFSMUser& user, const FSMUpdateContext& context, const FSMStateChangeAction* action) = 0;
    virtual bool Update(IFSMUser& user, const FSMUpdateContext& context) = 0; // true: fires
    virtual std::string SerialiseRuntimeToJSON() const = 0;
    virtual std::vector<FSMRef> GetDependencies() const = 0;
};

// What all states have in common, and by itself a state that does nothing. Derived ones override the Do... hooks.
class FSMState : public IFSMState, public FSMNameLookup {
public:
    FSMState(FiniteStateMachine& fsm, FSMIdentifier stateId) : FSM(fsm), m_stateId(stateId) {}
    int32_t FSMId() const final;
    int32_t StateId() const final { return m_stateId; }
    std::string ToString() const final { return m_stateId; }
    void OnEnter(IFSMUser& user, const FSMStateChangeAction* action) final; // its transitions first: timers start anew
    void OnLeave(IFSMUser& user, const FSMStateChangeAction* action) final;
    void Update(IFSMUser& user, const FSMUpdateContext& context) final { DoUpdate(user, context); }
    void AddTransition(IFSMTransition& transition, IFSMState& transitionTo) final // asked in the order of adding
    {
        m_stateTransitions.push_back({&transition, &transitionTo});
    }
    FSMActionRef ShouldTransition(IFSMUser& user, const FSMUpdateContext& context) final;
    const std::vector<FSMStateTransition>& GetStateTransitions() const final { return m_stateTransitions; }

    bool HasFinished(IFSMUser&) override { return false; }
    std::string SerialiseRuntimeToJSON() const override { return {}; }
    std::vector<FSMRef> GetDependencies() const override { return {}; }

protected:
    virtual void DoOnEnter(IFSMUser&, const FSMStateChangeAction*) {}
    virtual void DoOnLeave(IFSMUser&, const FSMStateChangeAction*) {}
    virtual void DoUpdate(IFSMUser&, const FSMUpdateContext&) {}
    FSMVarName GetVarName(FSMIdentifier name) const { return {name, StateId(), FSMId()}; } // of this state alone

    FiniteStateMachine& FSM;

private:
    FSMIdentifier m_stateId;
    std::vector<FSMStateTransition> m_stateTransitions;
};

class FSMTransition : public IFSMTransition, public FSMNameLookup {
public:
    FSMTransition(FiniteStateMachine& fsm, FSMIdentifier transitionId) : FSM(fsm), m_transitionId(transitionId) {}
    int32_t FSMId() const final;
    int32_t TransitionId() const final { return m_transitionId; }
    std::string ToString() const final { return m_transitionId; }
    void OnEnter(IFSMUser& user, const FSMStateChangeAction* action) final { DoOnEnter(user, action); }
    void OnLeave(IFSMUser& user, const FSMStateChangeAction* action) final { DoOnLeave(user, action); }
    void OnFire(IFSMUser& user, const FSMUpdateContext& context, const FSMStateChangeAction* action) final
    {
        DoOnFire(user, context, action);
    }
    bool Update(IFSMUser& user, const FSMUpdateContext& context) final { return DoUpdate(user, context); }
    std::string SerialiseRuntimeToJSON() const override { return {}; }
    std::vector<FSMRef> GetDependencies() const override { return {}; }

protected:
    virtual void DoOnEnter(IFSMUser&, const FSMStateChangeAction*) {}
    virtual void DoOnLeave(IFSMUser&, const FSMStateChangeAction*) {}
    virtual void DoOnFire(IFSMUser&, const FSMUpdateContext&, const FSMStateChangeAction*) {}
    virtual bool DoUpdate(IFSMUser&, const FSMUpdateContext&) { return false; }
    FSMVarName GetVarName(FSMIdentifier name) const { return {name, TransitionId(), FSMId()}; }

    FiniteStateMachine& FSM;

private:
    FSMIdentifier m_transitionId;
};

// --- the machine -----------------------------------------------------------------------------------------------------
class FiniteStateMachine : public std::enable_shared_from_this<FiniteStateMachine>, public FSMNameLookup {
public:
    // An update in which more than so many transitions fire is taken for one that never ends.
    static constexpr int MostChangesInOneUpdate = 1000;

    // Enters it in the manager, unless told otherwise. Throws when the name is taken and overwriting isn't allowed.
    static FSMRef Create(FSMIdentifier fsmId, bool isOverwriteOk = false, bool skipAddToManager = false);
    ~FiniteStateMachine();
    int32_t FSMId() const { return m_fsmId; }
    const std::string& ToString() const { return m_fsmId; }
    engine::ProfilerMarker& Marker() const { return m_profilerMarker; } // of its updates: "FSM: " and its name

    bool DoMultipleTransitions = true;  // follow chains of transitions within one update
    bool UpdateTransientStates = false; // states passed through on the way get an update of their own, of no time
    IFSMState* DefaultState = nullptr;

    // A further one of the same name takes the place of the first.
    void AddState(std::unique_ptr<IFSMState> state);
    void AddTransition(std::unique_ptr<IFSMTransition> transition);
    // Makes and adds one: from its record of arguments, or as another constructor of it wants.
    template<class T> T& Add(FSMIdentifier id) { return Own(std::make_unique<T>(*this, id)); }
    template<class T, class First = typename T::JSONCtorArgs, class... More>
    T& Add(FSMIdentifier id, First first, More... more)
    {
        return Own(std::make_unique<T>(*this, id, std::move(first), std::move(more)...));
    }
    // Named after its arguments: "CheckBool_null_null_isOpen_TrueCausesTransition".
    template<class T> T& Add(typename T::JSONCtorArgs arguments)
    {
        std::string name = T::NameFor(arguments);
        return Add<T>(name, std::move(arguments));
    }
    bool StateExists(FSMIdentifier stateIdentifier, IFSMState*& state) const // else it is none
    {
        return Find(m_ownedStates, stateIdentifier, state);
    }
    bool TransitionExists(FSMIdentifier transitionIdentifier, IFSMTransition*& transition) const
    {
        return Find(m_ownedTransitions, transitionIdentifier, transition);
    }
    const OrderedMap<int32_t, IFSMState*>& States() const { return m_ownedStates; }
    const OrderedMap<int32_t, IFSMTransition*>& Transitions() const { return m_ownedTransitions; }
    FSMStateRef Hold(IFSMState* state) { return state ? FSMStateRef(shared_from_this(), state) : nullptr; }

    // To the given state, or to the default one; out of the one he is in first.
    void InitialiseUser(IFSMUser& user, const FSMStateChangeAction* parentAction = nullptr,
                        IFSMState* toState = nullptr);
    void Update(IFSMUser& user, const FSMUpdateContext& context);
    void SetActiveState(IFSMUser& user, const FSMStateChangeAction& action);
    IFSMState* GetActiveState(IFSMUser& user) const; // none: he isn't in this machine
    void ClearUser(IFSMUser& user, const FSMStateChangeAction* parentAction = nullptr);

    std::vector<FSMRef> GetDependencies() const; // machines that its states and transitions use, with repetitions
    std::vector<const FiniteStateMachine*> WithAllDependencies() const; // itself first, then at any depth, each once

private:
    explicit FiniteStateMachine(FSMIdentifier fsmId);
    template<class T> T& Own(std::unique_ptr<T> node)
    {
        T& owned = *node;
        if constexpr (std::derived_from<T, IFSMState>)
            AddState(std::move(node));
        else
            AddTransition(std::move(node));
        return owned;
    }
    template<class T> static bool Find(const OrderedMap<int32_t, T*>& nodes, FSMIdentifier id, T*& node)
    {
        auto* found = nodes.Find(id);
        node = found ? *found : nullptr;
        return found;
    }

    FSMIdentifier m_fsmId;
    OrderedMap<int32_t, IFSMState*> m_ownedStates;
    OrderedMap<int32_t, IFSMTransition*> m_ownedTransitions;
    std::vector<std::unique_ptr<IFSMState>> m_states; // also those whose place was taken: somebody may be in one
    std::vector<std::unique_ptr<IFSMTransition>> m_transitions;
    engine::ProfilerMarker& m_profilerMarker;
};

// The loaded machines by name, with a reference for each who uses one. Of several machines of one name the last that
// came counts; the one before has the place again when nobody uses that any more.
class FSMManager : public Object, public ISystem {
    TYPE(FSMManager)
public:
    static FSMManager& GetManager(const std::string& managerName = {});

    void AddFSM(FSMRef fsm, bool isOverwriteOk);
    void ClearAllFSMs() { m_fsmRefs.Clear(); }
    bool FSMExists(FSMIdentifier fsmId) const { return m_fsmRefs.Find(fsmId.Id()); }
    bool TryGetFSM(FSMIdentifier fsmId, FSMRef& fsm) const;
    bool TryAcquireFSM(FSMIdentifier fsmId, FSMRef& fsm); // the same, and counts as one more user
    bool ReleaseFSM(FSMIdentifier fsmId);                 // true when it was the last user of that name
    bool ReleaseFSM(const FiniteStateMachine& fsm);
    void ReleaseFSMs(const std::map<std::string, FSMRef>& fsms); // each once
    auto FSMs() const                                            // those that count, one for each name
    {
        return m_fsmRefs | std::views::transform([](auto& entry) -> const FSMRef& { return entry.value.back(); });
    }

private:
    OrderedMap<int32_t, std::vector<FSMRef>> m_fsmRefs; // the oldest first, never empty
};

} // namespace Ostrel
