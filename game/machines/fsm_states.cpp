#include "game/machines/fsm_states.h"
#include "engine/app/random.h"
#include "game/core/output.h"
#include "game/machines/fsm_user_behaviour.h"

namespace Ostrel {

static const FSMClass<IFSMState> s_states[] = {
    FSM_CLASS(FSMState),          FSM_CLASS(FSMStateSubFSM),       FSM_CLASS(FSMStateDiceRoll),
    FSM_CLASS(FSMStateFinished),  FSM_CLASS(FSMStateGroup),        FSM_CLASS(FSMStateMoveSceneObject),
    FSM_CLASS(FSMStateSetBool),   FSM_CLASS(FSMStateSetFloat),     FSM_CLASS(FSMStateSetInt),
    FSM_CLASS(FSMStateSetString), FSM_CLASS(FSMStateUsesDataAsset)};

// --- values ----------------------------------------------------------------------------------------------------------

std::string FSMStateDiceRoll::NameFor(const JSONCtorArgs& arguments)
{
    return Format("DiceRoll_{0}_{1}_{2}", VariableOf(arguments).ToString(), arguments.Low, arguments.High);
}
void FSMStateDiceRoll::DoOnEnter(IFSMUser& user, const FSMStateChangeAction*)
{
    user.Storage().SetFSMValue(VarName, Random::Float(m_args.Low, m_args.High));
}

template<class T> void FSMStateSetNumber<T>::DoOnEnter(IFSMUser& user, const FSMStateChangeAction*)
{
    using Wrapping = std::conditional_t<std::integral<T>, uint32_t, T>;
    auto current = Wrapping(user.Storage().GetFSMValue<T>(this->VarName, 0, true));
    auto value = Wrapping(this->m_args.Value);
    switch (this->m_args.Operation) {
    case FSMSetOperation::Set: current = value; break;
    case FSMSetOperation::Add: current += value; break;
    case FSMSetOperation::Multiply: current *= value; break;
    default:
        throw std::out_of_range(this->ToString() + ": there is no operation " + ToText(int(this->m_args.Operation)));
    }
    user.Storage().SetFSMValue(this->VarName, T(current));
}
template class FSMStateSetNumber<int32_t>;
template class FSMStateSetNumber<float>;

// --- the scene -------------------------------------------------------------------------------------------------------

void FSMStateMoveSceneObject::DoUpdate(IFSMUser& user, const FSMUpdateContext& context)
{
    auto& object = GetAs<FSMUserBehaviourSceneObject>(user).Owner();
    object.SetPosition(object.Position() + object.DirectionToWorld(m_args.Translation * context.DeltaTime));
    object.SetLocalRotation(object.LocalRotation() * Quaternion::Euler(m_args.Rotation * context.DeltaTime));
}

FSMStateUsesDataAsset::FSMStateUsesDataAsset(FiniteStateMachine& fsm, FSMIdentifier id, JSONCtorArgs arguments)
    : FSMWith(fsm, id, std::move(arguments)), m_dataAssetA(Take(m_args.DataAssetNameA)),
      m_dataAssetB(Take(m_args.DataAssetNameB))
{}
Asset<AssetObject> FSMStateUsesDataAsset::Take(std::string& name) const
{
    if (name.empty()) return nullptr;
    auto asset = FindByName(name);
    if (!asset) {
        QXOutput::LogError(Format("Referenced data asset '{0}' not found. Used by FSM state '{1}'. Add to FSM's "
                                  "referenced data asset array",
                                  name, ToString()));
        name.clear();
    }
    return asset;
}
// Pictures, sounds and the like have endings of their own, and may share the name.
static bool IsDataAsset(const AssetObject& asset)
{
    for (auto* kind = ResourceKind::first; kind; kind = kind->next)
        if (&kind->type() == &asset.GetType()) return false;
    return true;
}
Asset<AssetObject> FSMStateUsesDataAsset::FindByName(std::string_view name)
{
    for (auto& asset : Resources::Loaded())
        if (asset->Name() == name && IsDataAsset(*asset)) return asset;
    return nullptr;
}

// --- states within states --------------------------------------------------------------------------------------------

static FSMRef FindMachine(const std::string& name)
{
    FSMRef fsm;
    FSMManager::GetManager().TryGetFSM(name, fsm);
    return fsm;
}
bool FSMStateSubFSM::CanConstruct(FiniteStateMachine&, const JSONCtorArgs& arguments)
{
    return FindMachine(arguments.SubFSMName) != nullptr;
}
FSMStateSubFSM::FSMStateSubFSM(FiniteStateMachine& fsm, FSMIdentifier id, JSONCtorArgs arguments)
    : FSMStateSubFSM(fsm, id, FindMachine(arguments.SubFSMName), arguments)
{}
FSMStateSubFSM::FSMStateSubFSM(FiniteStateMachine& fsm, FSMIdentifier id, FSMRef subFSM, bool resetStateOnEnter,
                               const IFSMState* defaultState)
    : FSMStateSubFSM(fsm, id, subFSM,
                     {.SubFSMName = subFSM ? subFSM->ToString() : "",
                      .ResetStateOnEnter = resetStateOnEnter,
                      .DefaultState = defaultState ? defaultState->ToString() : ""})
{}
FSMStateSubFSM::FSMStateSubFSM(FiniteStateMachine& fsm, FSMIdentifier id, FSMRef subFSM, JSONCtorArgs arguments)
    : FSMWith(fsm, id, std::move(arguments)), SubFSM(std::move(subFSM)), DefaultState(m_args.DefaultState)
{
    if (!SubFSM) throw std::runtime_error("There is no state machine '" + m_args.SubFSMName + "'");
    if (auto used = SubFSM->WithAllDependencies(); std::ranges::find(used, &fsm) != used.end())
        throw std::runtime_error("The sub-machine '" + m_args.SubFSMName + "' runs '" + fsm.ToString() +
                                 "' itself: the two would never end");
    m_args.ManualNameEntry = false;
}

void FSMStateSubFSM::DoOnEnter(IFSMUser& user, const FSMStateChangeAction* action)
{
    auto* state = SubFSM->GetActiveState(user);
    if (state && !m_args.ResetStateOnEnter) return state->OnEnter(user, action);
    SubFSM->StateExists(DefaultState, state);
    SubFSM->InitialiseUser(user, action, state);
}
void FSMStateSubFSM::DoOnLeave(IFSMUser& user, const FSMStateChangeAction* action)
{
    if (m_args.ResetStateOnEnter)
        SubFSM->ClearUser(user, action);
    else if (auto* active = SubFSM->GetActiveState(user))
        active->OnLeave(user, action);
}
bool FSMStateSubFSM::HasFinished(IFSMUser& user)
{
    auto* active = SubFSM->GetActiveState(user);
    return active && active->HasFinished(user);
}

bool FSMStateGroup::CanConstruct(FiniteStateMachine& fsm, const JSONCtorArgs& arguments)
{
    return std::ranges::all_of(arguments.States, [&](auto& name) { return fsm.States().Find(FSMIdentifier(name)); });
}
FSMStateGroup::FSMStateGroup(FiniteStateMachine& fsm, FSMIdentifier id, JSONCtorArgs arguments) : FSMStateGroup(fsm, id)
{
    IFSMState* state;
    for (auto& name : arguments.States)
        if (fsm.StateExists(name, state)) AddState(state);
}
FSMStateGroup::FSMStateGroup(FiniteStateMachine& fsm, FSMIdentifier id, IFSMState* stateA, IFSMState* stateB)
    : FSMWith(fsm, id, {})
{
    AddState(stateA);
    AddState(stateB);
}
void FSMStateGroup::AddState(IFSMState* state)
{
    if (!state) return;
    States.push_back(state);
    m_args.States.push_back(state->ToString());
}
void FSMStateGroup::DoOnEnter(IFSMUser& user, const FSMStateChangeAction* action)
{
    for (auto* state : States) state->OnEnter(user, action);
}
void FSMStateGroup::DoOnLeave(IFSMUser& user, const FSMStateChangeAction* action)
{
    for (auto* state : States) state->OnLeave(user, action);
}
void FSMStateGroup::DoUpdate(IFSMUser& user, const FSMUpdateContext& context)
{
    for (auto* state : States) state->Update(user, context);
}

} // namespace Ostrel
