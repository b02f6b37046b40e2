#include "game/foundation/state_machine.h"
#include "engine/app/time.h"
#include "game/foundation/time_scaler.h"

namespace Krell {

StateMachineBase::StateMachineBase(Object& owner, const EnumInfo& states) : m_owner(&owner), m_states(states)
{
    for (auto* member : states.ByUnsignedValue()) {
        StateInfo info{Find("Update_", member->name),
                       Find("AfterUpdate_", member->name),
                       Find("Enter_", member->name),
                       Find("Exit_", member->name),
                       {}};
        if (!m_handlers.emplace(int(member->value), std::move(info)).second)
            throw std::logic_error("Two states of " + std::string(states.Name()) + " have the same value");
    }
}

const Method* StateMachineBase::Find(std::string_view prefix, std::string_view state) const
{
    return m_owner->GetType().FindMethod(std::string(prefix) + std::string(state));
}

void StateMachineBase::RegisterExtendedMethod(std::string_view operation)
{
    if (std::find(m_operations.begin(), m_operations.end(), operation) != m_operations.end())
        throw std::logic_error("The operation " + std::string(operation) + " is registered twice");
    m_operations.emplace_back(operation);
    for (auto* member : m_states.ByUnsignedValue())
        m_handlers.at(int(member->value)).extended.push_back(Find(std::string(operation) + "_", member->name));
}

StateMachineBase::StateInfo* StateMachineBase::Current()
{
    auto found = m_handlers.find(m_state);
    if (found == m_handlers.end())
        throw std::logic_error(std::string(m_states.Name()) + " has no state " + std::to_string(m_state));
    return &found->second;
}

void StateMachineBase::Call(const Method* method)
{
    if (method && method->Call(*m_owner, {}) != CallResult::Ok)
        throw std::logic_error(std::string(method->name) + " must not take an argument");
}

bool StateMachineBase::CallExtended(std::string_view operation, const Value& argument, Value& result)
{
    if (m_operations.empty()) return false;
    auto found = std::find(m_operations.begin(), m_operations.end(), operation);
    if (found == m_operations.end())
        throw std::out_of_range("No operation " + std::string(operation) + " is registered");
    auto* method = Current()->extended[size_t(found - m_operations.begin())];
    if (!method) return false;
    std::span<const Value> arguments(&argument, argument.IsNone() ? 0 : 1);
    if (method->Call(*m_owner, arguments, &result) != CallResult::Ok)
        throw std::logic_error(std::string(method->name) + " does not take what it was called with");
    return true;
}

void StateMachineBase::UpdateStateChanges(bool forceStateChange)
{
    if (TimeScaler::Game() == 0 && !forceStateChange) return;
    if (m_state == m_pendingState && !m_retriggerIfSame && m_stateStarted) return;
    Call(Current()->exit);
    // Read only now: leaving the old state may have chosen another target.
    m_previousState = std::exchange(m_state, m_pendingState);
    m_timeInState = 0;
    m_retriggerIfSame = false;
    if (auto* enter = Current()->enter) {
        Call(enter);
        m_stateStarted = true;
    }
}

void StateMachineBase::Update()
{
    if (TimeScaler::Game() == 0) return;
    m_timeInState += Time::Delta();
    Call(Current()->update);
}

void StateMachineBase::AfterUpdate()
{
    if (TimeScaler::Game() != 0) Call(Current()->afterUpdate);
}

} // namespace Krell
