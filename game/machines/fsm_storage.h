// What a user of state machines carries with him: the state he is in for each machine, his last changes, and the values
// that states and transitions keep. In memory only.
//
// Values have exactly the type they were written with: an int32_t can't be read as a float. Numbers and bools are
// changed in place, so that a timer needs memory only once; writing one over a value of another type fails. Texts and
// states replace whatever was there, and may be none.
#pragma once
#include "game/machines/finite_state_machine.h"
#include <variant>

namespace Ostrel {

using FSMText = std::optional<std::string>;         // may be absent
using FSMHistory = std::vector<FSMActionRef>;       // the oldest first
using FSMHistories = std::map<int32_t, FSMHistory>; // by machine
using FSMValue = std::variant<std::monostate, bool, int16_t, int32_t, int64_t, float, double, std::string, FSMStateRef,
                              std::shared_ptr<FSMHistories>>;

class IFSMStorage {
public:
    using Values = std::unordered_map<FSMVarName, FSMValue, FSMVarNameHash>;
    virtual ~IFSMStorage() = default;
    virtual void Clear() = 0;

    // --- where the user stands; for machines
    virtual void SetActiveState(const FiniteStateMachine& fsm, const FSMStateChangeAction& action) = 0;
    virtual void RemoveActiveState(const FiniteStateMachine& fsm, const FSMStateChangeAction& action) = 0;
    virtual IFSMState* GetActiveState(const FiniteStateMachine& fsm) = 0;
    virtual const FSMHistory* GetStateHistory(const FiniteStateMachine& fsm) const = 0; // none when none is kept

    // --- values; a wrong type is an exception
    virtual void SetFSMValue(const FSMVarName& varName, FSMValue value) = 0;
    virtual void RemoveFSMValue(const FSMVarName& varName) = 0;
    virtual const Values& GetCollection() const = 0;
    bool HasFSMValue(const FSMVarName& varName) const { return GetCollection().contains(varName); } // of any type
    template<class T> bool HasFSMValue(const FSMVarName& varName) const
    {
        T value;
        return TryGetFSMValue(varName, value);
    }
    template<class T> bool TryGetFSMValue(const FSMVarName& varName, T& value) const
    {
        auto stored = GetCollection().find(varName);
        value = stored == GetCollection().end() ? T() : ConvertValue<T>(varName, stored->second);
        return stored != GetCollection().end();
    }
    template<class T> T GetFSMValue(const FSMVarName& varName, T defaultValue, bool storeDefault)
    {
        auto stored = GetCollection().find(varName);
        if (stored != GetCollection().end()) return ConvertValue<T>(varName, stored->second);
        if (storeDefault) SetFSMValue(varName, ToValue(defaultValue));
        return defaultValue;
    }
    template<class T> T GetFSMValueOnly(const FSMVarName& varName, T defaultValue = {}) // stores nothing
    {
        return GetFSMValue(varName, std::move(defaultValue), false);
    }
    template<class T>
    void FillFSMValue(const FSMVarName& varName, T& value, std::type_identity_t<T> defaultValue, bool storeDefault)
    {
        value = GetFSMValue<T>(varName, std::move(defaultValue), storeDefault);
    }
    template<class T>
    void FillFSMValueOnly(const FSMVarName& varName, T& value, std::type_identity_t<T> defaultValue = {})
    {
        value = GetFSMValueOnly<T>(varName, std::move(defaultValue));
    }
    // Adds to a number, or to the default when there is none yet, and returns the sum. Whole numbers wrap around.
    template<class T> T AdjustFSMValue(const FSMVarName& varName, T adjustment, T defaultValue = {})
    {
        T value = GetFSMValueOnly<T>(varName, defaultValue);
        if constexpr (std::integral<T>)
            value = T(uint64_t(value) + uint64_t(adjustment));
        else
            value += adjustment;
        SetFSMValue(varName, value);
        return value;
    }
    // A value of GetCollection as what it is; as anything else, it is logged by its name.
    template<class T> static T ConvertValue(const FSMVarName& varName, const FSMValue& stored)
    {
        using Stored = std::conditional_t<std::is_same_v<T, FSMText>, std::string, T>;
        if (auto* value = std::get_if<Stored>(&stored)) return *value;
        if (!std::is_arithmetic_v<T> && stored.index() == 0) return {};
        FailToRead(varName, stored, ToValue(T(Stored())));
    }

private:
    template<class T> static FSMValue ToValue(const T& value)
    {
        if constexpr (std::is_same_v<T, FSMText>)
            return value ? FSMValue(*value) : FSMValue();
        else
            return value;
    }
    [[noreturn]] static void FailToRead(const FSMVarName& varName, const FSMValue& stored, const FSMValue& wanted);
};

class FSMStorage final : public IFSMStorage {
public:
    static constexpr int32_t ActiveStateId = QXCRC32::GenerateInt(FSMReservedNames::ActiveState, QXCRC32::Case::AsIs);
    static constexpr int32_t StateHistoryId = QXCRC32::GenerateInt(FSMReservedNames::StateHistory, QXCRC32::Case::AsIs);
    static constexpr int32_t StateHistoryMaxCountId =
        QXCRC32::GenerateInt(FSMReservedNames::StateHistoryMaxCount, QXCRC32::Case::AsIs);

    explicit FSMStorage(int32_t stateHistoryMaxCount = 5); // changes kept for each machine
    int32_t StateHistoryMaxCount();
    const FSMHistories* StateHistory() const;
    void Clear() override; // all of it, also that a history is to be kept
    void ClearStateHistory();
    void SetActiveState(const FiniteStateMachine& fsm, const FSMStateChangeAction& action) override;
    void RemoveActiveState(const FiniteStateMachine& fsm, const FSMStateChangeAction& action) override;
    IFSMState* GetActiveState(const FiniteStateMachine& fsm) override;
    const FSMHistory* GetStateHistory(const FiniteStateMachine& fsm) const override;
    void SetFSMValue(const FSMVarName& varName, FSMValue value) override;
    void RemoveFSMValue(const FSMVarName& varName) override { m_objects.erase(varName); }
    const Values& GetCollection() const override { return m_objects; }
    static bool IsBoxed(const FSMValue& value); // a number or bool, which is changed in place

private:
    void AddToHistory(const FiniteStateMachine& fsm, const FSMStateChangeAction& action);
    Values m_objects;
};

class FSMUser : public Object, public IFSMUser {
    TYPE(FSMUser)
public:
    explicit FSMUser(std::unique_ptr<IFSMStorage> storage = nullptr)
        : m_storage(storage ? std::move(storage) : std::make_unique<FSMStorage>())
    {}
    IFSMStorage& Storage() override { return *m_storage; }
    void DestroyUser() override { m_storage->Clear(); }

private:
    std::unique_ptr<IFSMStorage> m_storage;
};

// The user as what a state needs him to be; an exception when he isn't.
template<class T> T& GetAs(IFSMUser& user)
{
    if (auto* as = dynamic_cast<T*>(&user)) return *as;
    throw std::runtime_error("This user of a state machine is no " + std::string(TypeOf<T>().Name()));
}

} // namespace Ostrel
