/*
 * Runs state machines that can serve many users, since a user's own storage holds which state is
 * active. Update asks that state for a transition that fires, moves the user through
 * SetActiveState and then updates the state it ended in. Each change is described by an action
 * from a pool, counted by FSMActionRef and given back with the last hold. FSMManager keeps
 * machines by id with one reference for each hold, so an acquire needs a matching release.
 */
#include "game/machines/finite_state_machine.h"
#include "engine/app/session.h"
#include "engine/app/time.h"
#include "engine/profiler/profiler.h"
#include "game/core/output.h"
#include "game/machines/fsm_storage.h"
#include "game/util/object_pool.h"

namespace Ostrel {

// --- changes ---------------------------------------------------------------------------------------------------------

FSMActionRef FSMStateChangeAction::Create(FSMActionReason reason, FSMStateRef fromState, FSMStateRef toState,
                                          IFSMTransition* transitionThatFired, const FSMStateChangeAction* parentAction,
                                          Ref<Object> context, DateTime actionTime)
{
    ObjectPool<FSMStateChangeAction>::InitialisePool(InitialObjectPoolSize);
    auto* action = ObjectPool<FSMStateChangeAction>::Spawn();
    action->Reason = reason;
    action->FromState = std::move(fromState);
    action->ToState = std::move(toState);
    action->TransitionThatFired = transitionThatFired;
    action->ParentAction = parentAction;
    action->Context = context;
    action->ActionTime = actionTime == DateTime() ? Time::DeviceLocal() : actionTime;
    action->ConsoleLog();
    return action;
}

FSMActionRef::FSMActionRef(const FSMStateChangeAction* action) : m_action(action)
{
    if (m_action) ++m_action->m_holds;
}
FSMActionRef::~FSMActionRef()
{
    // With two holds the first release counts down to 1 and stops here; the second reaches 0 and
    // goes on to give the action back.
    if (!m_action || --m_action->m_holds) return;
    auto* action = const_cast<FSMStateChangeAction*>(m_action);
    action->FromState = action->ToState = nullptr; // the last hold on a machine that was released may be here
    action->ParentAction = {};
    ObjectPool<FSMStateChangeAction>::Despawn(action);
}

// --- states and transitions ------------------------------------------------------------------------------------------

int32_t FSMState::FSMId() const { return FSM.FSMId(); }
int32_t FSMTransition::FSMId() const { return FSM.FSMId(); }

void FSMState::OnEnter(IFSMUser& user, const FSMStateChangeAction* action)
{
    // The transitions come before the state's own code, on entering as on leaving.
    for (auto& edge : m_stateTransitions) edge.Transition->OnEnter(user, action);
    DoOnEnter(user, action);
}
void FSMState::OnLeave(IFSMUser& user, const FSMStateChangeAction* action)
{
    for (auto& edge : m_stateTransitions) edge.Transition->OnLeave(user, action);
    DoOnLeave(user, action);
}

FSMActionRef FSMState::ShouldTransition(IFSMUser& user, const FSMUpdateContext& context)
{
    // The order of the list is the priority: the first transition that fires wins, and those after
    // it aren't updated this time.
    for (auto& [transition, toState] : m_stateTransitions) {
        if (!transition->Update(user, context)) continue;
        auto action = FSMStateChangeAction::Create(FSMActionReason::TransitionFired, FSM.Hold(this), FSM.Hold(toState),
                                                   transition);
        transition->OnFire(user, context, action.Get());
        return action;
    }
    return {};
}

// --- the machine -----------------------------------------------------------------------------------------------------

// One for each name, for as long as the engine runs: who watches a machine's times may outlive it.
static ProfilerMarker& MarkerOf(const FSMIdentifier& fsmId)
{
    static Session<std::map<int32_t, ProfilerMarker>> s_markers;
    // try_emplace makes a marker only for a new id, and a map never moves its entries, so the
    // reference stays good while others are added.
    return s_markers->try_emplace(fsmId.Id(), ProfilerCategory::Scripts, "FSM: " + fsmId.Name()).first->second;
}

FiniteStateMachine::FiniteStateMachine(FSMIdentifier fsmId) : m_fsmId(fsmId), m_profilerMarker(MarkerOf(fsmId)) {}
FiniteStateMachine::~FiniteStateMachine() = default;

FSMRef FiniteStateMachine::Create(FSMIdentifier fsmId, bool isOverwriteOk, bool skipAddToManager)
{
    FSMRef fsm(new FiniteStateMachine(fsmId));
    // Throws if the id is taken and overwriting isn't allowed.
    if (!skipAddToManager) FSMManager::GetManager().AddFSM(fsm, isOverwriteOk);
    return fsm;
}

template<class T>
static void Enter(int32_t id, std::unique_ptr<T> node, OrderedMap<int32_t, T*>& byId,
                  std::vector<std::unique_ptr<T>>& all)
{
    // A second node with the same id takes over the lookup, but the first stays in all, so
    // pointers to it remain valid.
    if (auto* place = byId.Find(id))
        *place = node.get();
    else
        byId.Add(id, node.get());
    all.push_back(std::move(node));
}
void FiniteStateMachine::AddState(std::unique_ptr<IFSMState> state)
{
    // Read before the move below, which empties state.
    int32_t id = state->StateId();
    Enter(id, std::move(state), m_ownedStates, m_states);
}
void FiniteStateMachine::AddTransition(std::unique_ptr<IFSMTransition> transition)
{
    int32_t id = transition->TransitionId();
    Enter(id, std::move(transition), m_ownedTransitions, m_transitions);
}

void FiniteStateMachine::InitialiseUser(IFSMUser& user, const FSMStateChangeAction* parentAction, IFSMState* toState)
{
    // DefaultState may be null as well, hence the check before the update below.
    if (!toState) toState = DefaultState;
    auto action =
        FSMStateChangeAction::Create(FSMActionReason::InitialiseUser, nullptr, Hold(toState), nullptr, parentAction);
    SetActiveState(user, *action.Get());
    if (toState && UpdateTransientStates) toState->Update(user, {0, FSMUpdateType::InitialiseUser});
}

void FiniteStateMachine::Update(IFSMUser& user, const FSMUpdateContext& context)
{
    IFSMState* first = GetActiveState(user);
    if (!first) return;
    ProfilerScope time(m_profilerMarker);
    IFSMState* current = first;
    FSMUpdateContext offered = context;
    // An example with multiple transitions and transient updates on and a DeltaTime of 0.1: A
    // fires to B, B is updated with 0 and fires to C, C is updated with 0 and stays. After the
    // loop C gets its full update with 0.1.
    for (int changes = 1;; ++changes) {
        auto action = current->ShouldTransition(user, offered);
        // A transition without a target has fired but moves nobody.
        if (!action || !action->ToState) break;
        SetActiveState(user, *action.Get());
        current = action->ToState.get();
        if (!DoMultipleTransitions) break;
        offered.DeltaTime = 0; // the time has passed once
        // Back where the update began, so a circle ends here after one round; circles that miss
        // the first state are caught by the limit below.
        if (current == first) break;
        if (UpdateTransientStates) current->Update(user, offered);
        if (changes == MostChangesInOneUpdate) {
            QXOutput::LogError(Format("The state machine '{0}' changed its state {1} times in one update and is now in "
                                      "'{2}'. Look for transitions that fire in a circle.",
                                      ToString(), changes, current->ToString()));
            break;
        }
    }
    // Runs after the limit was hit, too, so the state the user ends in gets the real time.
    current->Update(user, context);
}

void FiniteStateMachine::SetActiveState(IFSMUser& user, const FSMStateChangeAction& action)
{
    // Leave, store, enter: OnLeave still finds the old state in the storage and OnEnter the new
    // one. Without a FromState, as in InitialiseUser, the storage says which state to leave, if
    // any.
    if (auto* left = action.FromState ? action.FromState.get() : GetActiveState(user)) left->OnLeave(user, &action);
    user.Storage().SetActiveState(*this, action);
    if (action.ToState) action.ToState->OnEnter(user, &action);
}

IFSMState* FiniteStateMachine::GetActiveState(IFSMUser& user) const { return user.Storage().GetActiveState(*this); }

void FiniteStateMachine::ClearUser(IFSMUser& user, const FSMStateChangeAction* parentAction)
{
    // Must come before the removal, as the storage is asked for the state to leave.
    if (auto* active = GetActiveState(user)) active->OnLeave(user, parentAction);
    auto action = FSMStateChangeAction::Create(FSMActionReason::ClearUser, nullptr, nullptr, nullptr, parentAction);
    user.Storage().RemoveActiveState(*this, *action.Get());
}

std::vector<FSMRef> FiniteStateMachine::GetDependencies() const
{
    std::vector<FSMRef> all;
    auto add = [&all](const std::vector<FSMRef>& some) { all.insert(all.end(), some.begin(), some.end()); };
    for (auto& [id, state] : m_ownedStates) add(state->GetDependencies());
    for (auto& [id, transition] : m_ownedTransitions) add(transition->GetDependencies());
    return all;
}
std::vector<const FiniteStateMachine*> FiniteStateMachine::WithAllDependencies() const
{
    std::vector<const FiniteStateMachine*> all = {this};
    // An index, because push_back may move the vector's memory. The search keeps out known
    // machines, so A using B and B using A ends with both listed once.
    for (size_t i = 0; i < all.size(); ++i) // grows on the way
        for (auto& used : all[i]->GetDependencies())
            if (std::ranges::find(all, used.get()) == all.end()) all.push_back(used.get());
    return all;
}

// --- the manager -----------------------------------------------------------------------------------------------------

DESCRIBE(FSMManager, Object, ISystem) {}

FSMManager& FSMManager::GetManager(const std::string& managerName)
{
    return *ProcessManager::GetSystemAutoCreate<FSMManager>(managerName);
}

void FSMManager::AddFSM(FSMRef fsm, bool isOverwriteOk)
{
    auto* references = m_fsmRefs.Find(fsm->FSMId());
    if (!references) return m_fsmRefs.Add(fsm->FSMId(), {fsm});
    if (!isOverwriteOk)
        throw std::runtime_error("FSM with the following id already exists in the FSMManager: '" + fsm->ToString() +
                                 "'");
    // One entry is one hold, and the same machine may stand here several times. The newest goes to
    // the back, where TryGetFSM looks; older machines with this id stay held.
    references->push_back(std::move(fsm));
}
bool FSMManager::TryGetFSM(FSMIdentifier fsmId, FSMRef& fsm) const
{
    auto* references = m_fsmRefs.Find(fsmId);
    // back() needs a list that isn't empty; ReleaseFSM keeps to that by removing an id with its
    // last reference.
    fsm = references ? references->back() : nullptr;
    return references;
}
bool FSMManager::TryAcquireFSM(FSMIdentifier fsmId, FSMRef& fsm)
{
    if (!TryGetFSM(fsmId, fsm)) return false;
    // The id is already known, so without true this would throw.
    AddFSM(fsm, true);
    return true;
}
bool FSMManager::ReleaseFSM(FSMIdentifier fsmId)
{
    auto* references = m_fsmRefs.Find(fsmId);
    return references && ReleaseFSM(*references->front());
}
bool FSMManager::ReleaseFSM(const FiniteStateMachine& fsm)
{
    auto* references = m_fsmRefs.Find(fsm.FSMId());
    if (!references) return false;
    // With the holds A, A, B, releasing B leaves A, A; releasing a machine of the same id that
    // isn't listed takes the first A.
    auto reference = std::ranges::find(*references, &fsm, &FSMRef::get);
    if (reference == references->end()) reference = references->begin(); // another user gave this one back by its name
    FSMRef last = std::move(*reference); // goes when the list is in order again
    references->erase(reference);
    // True only if this was the last hold. The variable last still keeps the machine alive, so its
    // id can be read.
    return references->empty() && m_fsmRefs.Remove(last->FSMId());
}
void FSMManager::ReleaseFSMs(const std::map<std::string, FSMRef>& fsms)
{
    // The keys don't matter, the machine's own id does. No entry may be null.
    for (auto& [name, fsm] : fsms) ReleaseFSM(*fsm);
}

} // namespace Ostrel
