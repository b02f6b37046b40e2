#include "game/machines/fsm_transitions.h"
#include "engine/app/random.h"
#include "engine/base/format.h"

namespace Ostrel {

static const FSMClass<IFSMTransition> s_transitions[] = {FSM_CLASS(FSMTransitionAlways),
                                                         FSM_CLASS(FSMTransitionCheckBool),
                                                         FSM_CLASS(FSMTransitionCheckExists),
                                                         FSM_CLASS(FSMTransitionCheckFloat),
                                                         FSM_CLASS(FSMTransitionCheckFloatInRange),
                                                         FSM_CLASS(FSMTransitionCheckInt),
                                                         FSM_CLASS(FSMTransitionCheckIntInRange),
                                                         FSM_CLASS(FSMTransitionCheckString),
                                                         FSM_CLASS(FSMTransitionHasFinished),
                                                         FSM_CLASS(FSMTransitionLogicOp),
                                                         FSM_CLASS(FSMTransitionTimeout),
                                                         FSM_CLASS(FSMTransitionTimeoutRandom),
                                                         FSM_CLASS(FSMTransitionWithChildren)};

// --- values ----------------------------------------------------------------------------------------------------------

std::string FSMTransitionCheckBool::NameFor(const JSONCtorArgs& arguments)
{
    return Format("CheckBool_{0}_{1}", VariableOf(arguments).ToString(), arguments.Compare);
}
void FSMTransitionCheckBool::DoOnLeave(IFSMUser& user, const FSMStateChangeAction*)
{
    if (m_args.RemoveValueOnLeave) user.Storage().RemoveFSMValue(VarName);
}
bool FSMTransitionCheckBool::DoUpdate(IFSMUser& user, const FSMUpdateContext&)
{
    return user.Storage().GetFSMValue<bool>(VarName) == (Compare == FSMCompareBool::TrueCausesTransition);
}

bool FSMTransitionCheckExists::DoUpdate(IFSMUser& user, const FSMUpdateContext&)
{
    return user.Storage().HasFSMValue(VarName) != m_args.Invert;
}

template<class Arguments> std::string FSMTransitionCheckNumber<Arguments>::NameFor(const Arguments& arguments)
{
    auto variable = FSMTransitionCheckNumber::VariableOf(arguments).ToString();
    if constexpr (requires { arguments.Tolerance; }) {
        auto name = Format("CheckFloat_{0}_{1}_{2}", variable, arguments.Compare, arguments.TriggerPoint);
        return arguments.Compare == "Equal" ? name + "_" + ToText(arguments.Tolerance) : name;
    } else
        return Format("CheckInt_{0}_{1}_{2}", variable, arguments.Compare, arguments.TriggerPoint);
}
template<class Arguments> bool FSMTransitionCheckNumber<Arguments>::DoUpdate(IFSMUser& user, const FSMUpdateContext&)
{
    const auto point = this->m_args.TriggerPoint;
    const auto value = user.Storage().GetFSMValue<std::remove_const_t<decltype(point)>>(this->VarName);
    switch (Compare) {
    case FSMCompareNumber::GreaterThan: return value > point;
    case FSMCompareNumber::GreaterThanEqual: return value >= point;
    case FSMCompareNumber::LessThan: return value < point;
    case FSMCompareNumber::LessThanEqual: return value <= point;
    case FSMCompareNumber::Equal: break;
    }
    if constexpr (requires { this->m_args.Tolerance; })
        return std::abs(value - point) < this->m_args.Tolerance;
    else
        return value == point;
}
template class FSMTransitionCheckNumber<FSMTransitionCheckFloatArgs>;
template class FSMTransitionCheckNumber<FSMTransitionCheckIntArgs>;

template<class T> std::string FSMTransitionCheckInRange<T>::NameFor(const FSMTransitionInRangeArgs<T>& arguments)
{
    return Format("Check{0}InRange_{1}_{2}_{3}", std::integral<T> ? "Int" : "Float",
                  FSMTransitionCheckInRange::VariableOf(arguments).ToString(), arguments.Low, arguments.High);
}
template<class T> bool FSMTransitionCheckInRange<T>::DoUpdate(IFSMUser& user, const FSMUpdateContext&)
{
    T value = user.Storage().GetFSMValue<T>(this->VarName);
    return this->m_args.Low <= value && value <= this->m_args.High;
}
template class FSMTransitionCheckInRange<float>;
template class FSMTransitionCheckInRange<int32_t>;

std::string FSMTransitionCheckString::NameFor(const JSONCtorArgs& arguments)
{
    return Format("CheckString_{0}_{1}_{2}", VariableOf(arguments).ToString(), arguments.Compare, arguments.TriggerOn);
}
bool FSMTransitionCheckString::DoUpdate(IFSMUser& user, const FSMUpdateContext&)
{
    auto text = user.Storage().GetFSMValue<FSMText>(VarName, std::nullopt, true);
    if (!text) return false;
    return Compare == FSMCompareString::EqualCaseInsensitive ? EqualIgnoringCase(*text, m_args.TriggerOn)
                                                             : *text == m_args.TriggerOn;
}

// --- states and other transitions ------------------------------------------------------------------------------------

bool FSMTransitionHasFinished::CanConstruct(FiniteStateMachine& fsm, const JSONCtorArgs& arguments)
{
    return IsBlank(arguments.State) || fsm.FindState(arguments.State);
}

bool FSMTransitionLogicOp::DoUpdate(IFSMUser& user, const FSMUpdateContext& context)
{
    // Each is asked, so that all timers go on.
    auto firing = std::ranges::count_if(ChildTransitions, [&](auto* child) { return child->Update(user, context); });
    switch (LogicOp) {
    case FSMLogicOp::LogicAND: return size_t(firing) == ChildTransitions.size();
    case FSMLogicOp::LogicOR: return firing > 0;
    case FSMLogicOp::LogicXOR: return firing == 1;
    case FSMLogicOp::LogicNOT: return firing == 0;
    }
    return false;
}

// --- time ------------------------------------------------------------------------------------------------------------

static FSMIdentifier NameOr(const std::string& name, const char* standard)
{
    return name.empty() ? FSMIdentifier(standard) : FSMIdentifier(name);
}

FSMTransitionTimeout::FSMTransitionTimeout(FiniteStateMachine& fsm, FSMIdentifier id, JSONCtorArgs arguments)
    : FSMWith(fsm, id, std::move(arguments)), VariableName(GetVarName(NameOr(m_args.VariableName, "elapsedSeconds")))
{}

FSMTransitionTimeoutRandom::FSMTransitionTimeoutRandom(FiniteStateMachine& fsm, FSMIdentifier id,
                                                       JSONCtorArgs arguments)
    : FSMWith(fsm, id, std::move(arguments)),
      ElapsedVariableName(GetVarName(NameOr(m_args.ElapsedVariableName, "elapsedSeconds"))),
      TimeoutVariableName(GetVarName(NameOr(m_args.TimeoutVariableName, "timeoutSeconds")))
{}
void FSMTransitionTimeoutRandom::DoOnEnter(IFSMUser& user, const FSMStateChangeAction*)
{
    SetTimeoutSeconds(user, Random::Float(m_args.MinTimeoutSeconds, m_args.MaxTimeoutSeconds));
    SetElapsedSeconds(user, 0);
}
void FSMTransitionTimeoutRandom::DoOnLeave(IFSMUser& user, const FSMStateChangeAction*)
{
    user.Storage().RemoveFSMValue(TimeoutVariableName);
    user.Storage().RemoveFSMValue(ElapsedVariableName);
}

} // namespace Ostrel
