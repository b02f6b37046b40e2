/*
 * Decides whether transitions fire: the DoUpdate methods read the user's value, or ask other
 * transitions, and compare the result with the arguments. The NameFor methods make a name from
 * those same arguments. For a random timeout, entering draws the limit into the user's storage,
 * updates compare the elapsed time with it, and leaving removes it. The table at the top lists the
 * classes, and the templates are instantiated here for the types that have an alias in the header.
 */
#include "game/machines/fsm_transitions.h"
#include "engine/app/random.h"
#include "engine/base/format.h"

namespace Ostrel {

// The bases FSMTransitionParent and FSMTransitionTimer are left out; of the templates, each alias
// has its own entry.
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

std::string FSMTransitionCheckBool::NameFor(JSONCtorArgs arguments)
{
    // Called for what it does to the text: "0" and "truecausestransition" both become
    // "TrueCausesTransition", so different spellings give one name. It works on this method's own
    // copy.
    ParseMember<FSMCompareBool>(arguments.Compare);
    return Format("CheckBool_{0}_{1}", VariableOf(arguments).ToString(), arguments.Compare);
}
void FSMTransitionCheckBool::DoOnLeave(IFSMUser& user, const FSMStateChangeAction*)
{
    if (m_args.RemoveValueOnLeave) user.Storage().RemoveFSMValue(VarName);
}
bool FSMTransitionCheckBool::DoUpdate(IFSMUser& user, const FSMUpdateContext&)
{
    // A missing value reads as false and isn't stored, so FalseCausesTransition fires before
    // anything was written.
    return user.Storage().GetFSMValueOnly<bool>(VarName) == (Compare == FSMCompareBool::TrueCausesTransition);
}

bool FSMTransitionCheckExists::DoUpdate(IFSMUser& user, const FSMUpdateContext&)
{
    // Any type will do, also a text stored as absent; Invert turns the answer round.
    return user.Storage().HasFSMValue(VarName) != m_args.Invert;
}

template<class Arguments> std::string FSMTransitionCheckNumber<Arguments>::NameFor(Arguments arguments)
{
    ParseMember<FSMCompareNumber>(arguments.Compare);
    auto variable = FSMTransitionCheckNumber::VariableOf(arguments).ToString();
    // Only the float arguments have a Tolerance, and that member alone tells the two kinds apart,
    // here and in DoUpdate.
    if constexpr (requires { arguments.Tolerance; }) {
        auto name = Format("CheckFloat_{0}_{1}_{2}", variable, arguments.Compare, arguments.TriggerPoint);
        // The other comparisons don't use the tolerance, so it is named for Equal only.
        return arguments.Compare == "Equal" ? name + "_" + ToText(arguments.Tolerance) : name;
    } else
        return Format("CheckInt_{0}_{1}_{2}", variable, arguments.Compare, arguments.TriggerPoint);
}
template<class Arguments> bool FSMTransitionCheckNumber<Arguments>::DoUpdate(IFSMUser& user, const FSMUpdateContext&)
{
    const auto point = this->m_args.TriggerPoint;
    // Takes its type from TriggerPoint, and storage converts nothing: an int32_t check on a stored
    // float throws.
    std::remove_const_t<decltype(point)> value;
    user.Storage().FillFSMValueOnly(this->VarName, value);
    switch (Compare) {
    case FSMCompareNumber::GreaterThan: return value > point;
    case FSMCompareNumber::GreaterThanEqual: return value >= point;
    case FSMCompareNumber::LessThan: return value < point;
    case FSMCompareNumber::LessThanEqual: return value <= point;
    case FSMCompareNumber::Equal: break;
    }
    // The distance must be smaller than the tolerance: with a point of 1 and a tolerance of 0.25,
    // 1.125 fires and 1.25 doesn't. Whole numbers must match exactly.
    if constexpr (requires { this->m_args.Tolerance; })
        return std::abs(value - point) < this->m_args.Tolerance;
    else
        return value == point;
}
// The method bodies stand in this file, so other files can link only to the types instantiated
// here. A new arguments type needs its own line.
template class FSMTransitionCheckNumber<FSMTransitionCheckFloatArgs>;
template class FSMTransitionCheckNumber<FSMTransitionCheckIntArgs>;

template<class T> std::string FSMTransitionCheckInRange<T>::NameFor(const FSMTransitionInRangeArgs<T>& arguments)
{
    return Format("Check{0}InRange_{1}_{2}_{3}", std::integral<T> ? "Int" : "Float",
                  FSMTransitionCheckInRange::VariableOf(arguments).ToString(), arguments.Low, arguments.High);
}
template<class T> bool FSMTransitionCheckInRange<T>::DoUpdate(IFSMUser& user, const FSMUpdateContext&)
{
    // Missing counts as 0, so a range from -1 to 1 fires without any value.
    T value = user.Storage().GetFSMValueOnly<T>(this->VarName);
    return this->m_args.Low <= value && value <= this->m_args.High;
}
template class FSMTransitionCheckInRange<float>;
template class FSMTransitionCheckInRange<int32_t>;

std::string FSMTransitionCheckString::NameFor(JSONCtorArgs arguments)
{
    ParseMember<FSMCompareString>(arguments.Compare);
    return Format("CheckString_{0}_{1}_{2}", VariableOf(arguments).ToString(), arguments.Compare,
                  arguments.TriggerOn.value_or(""));
}
bool FSMTransitionCheckString::DoUpdate(IFSMUser& user, const FSMUpdateContext&)
{
    FSMText text;
    user.Storage().FillFSMValue(VarName, text, std::nullopt, true);
    // Case can be ignored only between two texts. Otherwise the optionals are compared, where none
    // equals none and never equals a text.
    return Compare == FSMCompareString::EqualCaseInsensitive && text && m_args.TriggerOn
               ? EqualIgnoringCase(*text, *m_args.TriggerOn)
               : text == m_args.TriggerOn;
}

// --- states and other transitions ------------------------------------------------------------------------------------

bool FSMTransitionHasFinished::CanConstruct(FiniteStateMachine& fsm, const JSONCtorArgs& arguments)
{
    // A named state has to be in the machine already; a blank name needs none.
    return IsBlank(arguments.State) || fsm.States().Find(FSMIdentifier(arguments.State));
}

bool FSMTransitionLogicOp::DoUpdate(IFSMUser& user, const FSMUpdateContext& context)
{
    // Each is asked, so that all timers go on.
    auto firing = std::ranges::count_if(ChildTransitions, [&](auto* child) { return child->Update(user, context); });
    // With three children of which one fires, OR and XOR fire; with two firing, only OR does.
    // Without children AND and NOT fire, as 0 equals 0, while OR and XOR don't.
    switch (LogicOp) {
    case FSMLogicOp::LogicAND: return size_t(firing) == ChildTransitions.size();
    case FSMLogicOp::LogicOR: return firing > 0;
    case FSMLogicOp::LogicXOR: return firing == 1;
    case FSMLogicOp::LogicNOT: return firing == 0;
    }
    return false;
}

// --- time ------------------------------------------------------------------------------------------------------------

void FSMTransitionTimeoutRandom::DoOnEnter(IFSMUser& user, const FSMStateChangeAction* action)
{
    // The draw goes to the user's storage, not into a member, because many users may share this
    // transition and each needs his own limit.
    SetTimeoutSeconds(user, Random::Float(m_args.MinTimeoutSeconds, m_args.MaxTimeoutSeconds));
    FSMTransitionTimer::DoOnEnter(user, action);
}
void FSMTransitionTimeoutRandom::DoOnLeave(IFSMUser& user, const FSMStateChangeAction* action)
{
    // Both variables go: the limit here, the elapsed time in the base.
    user.Storage().RemoveFSMValue(TimeoutVariableName);
    FSMTransitionTimer::DoOnLeave(user, action);
}

} // namespace Ostrel
