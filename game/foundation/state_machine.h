// StateMachine: calls its owner's functions by the name of the current state.
//
// For a state Jumping of the enumeration T these are Enter_Jumping, Update_Jumping, AfterUpdate_Jumping and
// Exit_Jumping, and whatever else is registered: RegisterExtendedMethod("UpdateInput") binds UpdateInput_Jumping. All
// are declared in the owner's DESCRIBE. One that is missing is simply not called.
//
// A class that others derive from makes it in OnCreate: a constructor doesn't know their functions yet.
//
// SetState only asks; UpdateStateChanges carries it out. While the game's own time stands still nothing is called.
#pragma once
#include "game/namespaces.h"

namespace Krell {

class StateMachineBase {
public:
    void RegisterExtendedMethod(std::string_view operation);

    // Calls the current state's function for the operation, if it has one. An operation that was never registered,
    // while others are, is an error.
    void CallExtendedMethod(std::string_view operation, const Value& argument = {})
    {
        Value result;
        CallExtended(operation, argument, result);
    }
    // `validResult` is false, and the result R's default, when the state has no such function.
    template<class R> R CallExtendedMethod(std::string_view operation, bool& validResult, const Value& argument = {})
    {
        Value result;
        validResult = CallExtended(operation, argument, result);
        if (!validResult) return R();
        auto* value = result.template As<R>();
        if (!value) throw std::logic_error("The result of " + std::string(operation) + " has another type");
        return *value;
    }

    int getState() const { return m_state; }
    int getPreviousState() const { return m_previousState; }
    float getTimeInState() const { return m_timeInState; }

    // The last request before an update wins. `retriggerIfSame` leaves and enters the current state anew.
    void SetState(int newState, bool retriggerIfSame)
    {
        m_pendingState = newState;
        m_retriggerIfSame = retriggerIfSame;
    }
    bool HasPendingState() const { return m_pendingState != m_state; }
    int GetPendingState() const { return m_pendingState; }

    void UpdateStateChanges(bool forceStateChange);
    void Update();
    void AfterUpdate();

protected:
    StateMachineBase(Object& owner, const EnumInfo& states);

private:
    struct StateInfo {
        const Method *update, *afterUpdate, *enter, *exit;
        std::vector<const Method*> extended; // in the order of m_operations
    };
    const Method* Find(std::string_view prefix, std::string_view state) const;
    StateInfo* Current();
    void Call(const Method* method);
    bool CallExtended(std::string_view operation, const Value& argument, Value& result);

    Ref<Object> m_owner;
    const EnumInfo& m_states;
    std::unordered_map<int, StateInfo> m_handlers;
    std::vector<std::string> m_operations;
    float m_timeInState = 0;
    int m_pendingState = 0, m_state = 0, m_previousState = 0;
    bool m_retriggerIfSame = false, m_stateStarted = false;
};

template<class T> class StateMachine : public StateMachineBase {
    static_assert(std::is_enum_v<T>, "T must be an enumerated type");

public:
    explicit StateMachine(Object& owner) : StateMachineBase(owner, EnumOf<T>()) {}
    using StateMachineBase::SetState;
    void SetState(T newState, bool retriggerIfSame = false) { SetState(int(newState), retriggerIfSame); }
    T State() const { return T(getState()); }
};

} // namespace Krell
