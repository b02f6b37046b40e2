/*
 * Keeps all of a user's values in a single map by variable name; active states and history are
 * ordinary entries there, under reserved ids. A machine calls SetActiveState or RemoveActiveState,
 * which change the entry first and then pass an action to AddToHistory. SetFSMValue checks the
 * type of numbers and bools on writing, and a read that finds the wrong type ends in FailToRead.
 */
#include "game/machines/fsm_storage.h"
#include "game/core/output.h"

namespace Ostrel {

DESCRIBE(FSMUser, Object, IFSMUser) {}

static constexpr FSMVarName kStateHistory(FSMStorage::StateHistoryId),
    kStateHistoryMaxCount(FSMStorage::StateHistoryMaxCountId);
static FSMVarName ActiveStateIn(const FiniteStateMachine& fsm)
{
    // The machine's id makes this one entry per machine; the history needs a single entry, being a
    // map by machine itself.
    return {FSMStorage::ActiveStateId, FSMNameLookup::DefaultId, fsm.FSMId()};
}

// --- values ----------------------------------------------------------------------------------------------------------

static std::string_view KindOf(const FSMValue& value)
{
    // In the order of FSMValue's alternatives, since index() picks the word. The assertion
    // compares only the count, so a changed order has to be followed here by hand.
    static constexpr std::string_view kinds[] = {"none",    "a bool",   "an int16_t", "an int32_t", "an int64_t",
                                                 "a float", "a double", "a text",     "a state",    "a history"};
    static_assert(std::size(kinds) == std::variant_size_v<FSMValue>);
    return kinds[value.index()];
}
bool FSMStorage::IsBoxed(const FSMValue& value)
{
    return std::visit([](auto& held) { return std::is_arithmetic_v<std::decay_t<decltype(held)>>; }, value);
}

void IFSMStorage::FailToRead(const FSMVarName& varName, const FSMValue& stored, const FSMValue& wanted)
{
    auto failure = Format("{0} can't be read as {1}", KindOf(stored), KindOf(wanted));
    QXOutput::LogError("Failed to retrieve FSM value with name '" + varName.ToString() + "' due to exception '" +
                       failure + "'");
    throw std::runtime_error(failure);
}

void FSMStorage::SetFSMValue(const FSMVarName& varName, FSMValue value)
{
    auto [entry, isNew] = m_objects.try_emplace(varName);
    // Only an incoming number or bool is checked: a float over an int32_t throws and leaves the
    // entry as it was, a text takes its place. A new entry still holds nothing, so isNew lets it
    // pass.
    if (!isNew && IsBoxed(value) && entry->second.index() != value.index())
        throw std::runtime_error(Format("{0} can't be written to '{1}', which holds {2}", KindOf(value),
                                        varName.ToString(), KindOf(entry->second)));
    entry->second = std::move(value);
}

// --- active states and history ---------------------------------------------------------------------------------------

FSMStorage::FSMStorage(int32_t stateHistoryMaxCount)
{
    if (stateHistoryMaxCount < 1) return;
    SetFSMValue(kStateHistoryMaxCount, stateHistoryMaxCount);
    SetFSMValue(kStateHistory, std::make_shared<FSMHistories>());
}

int32_t FSMStorage::StateHistoryMaxCount() { return GetFSMValueOnly<int32_t>(kStateHistoryMaxCount); }
const FSMHistories* FSMStorage::StateHistory() const
{
    std::shared_ptr<FSMHistories> histories;
    TryGetFSMValue(kStateHistory, histories);
    return histories.get();
}
const FSMHistory* FSMStorage::GetStateHistory(const FiniteStateMachine& fsm) const
{
    auto* histories = StateHistory();
    auto found = histories ? histories->find(fsm.FSMId()) : FSMHistories::const_iterator();
    return histories && found != histories->end() ? &found->second : nullptr;
}

void FSMStorage::Clear()
{
    // The map is empty before the old values are destroyed, so a destructor that comes back here
    // meets no half-cleared map.
    auto old = std::exchange(m_objects, {}); // goes with the last hold on a machine, perhaps
}
void FSMStorage::ClearStateHistory()
{
    if (auto histories = GetFSMValueOnly<std::shared_ptr<FSMHistories>>(kStateHistory))
        for (auto& [fsm, history] : *histories) history.clear();
}

void FSMStorage::SetActiveState(const FiniteStateMachine& fsm, const FSMStateChangeAction& action)
{
    SetFSMValue(ActiveStateIn(fsm), action.ToState);
    AddToHistory(fsm, action);
}
void FSMStorage::RemoveActiveState(const FiniteStateMachine& fsm, const FSMStateChangeAction& action)
{
    RemoveFSMValue(ActiveStateIn(fsm));
    auto removed = FSMStateChangeAction::Create(FSMActionReason::RemoveActiveState, nullptr, nullptr, nullptr, &action);
    AddToHistory(fsm, *removed.Get());
}
IFSMState* FSMStorage::GetActiveState(const FiniteStateMachine& fsm)
{
    // Asking stores an empty reference when there is none, so the name exists from then on.
    return GetFSMValue<FSMStateRef>(ActiveStateIn(fsm), nullptr, true).get();
}

void FSMStorage::AddToHistory(const FiniteStateMachine& fsm, const FSMStateChangeAction& action)
{
    auto count = StateHistoryMaxCount(); // a state of a machine may set any
    auto histories = GetFSMValueOnly<std::shared_ptr<FSMHistories>>(kStateHistory);
    if (count < 1 || !histories) return;
    // Makes room before adding: with a count of 5 and five entries, the oldest goes. If the count
    // was lowered from 5 to 2, four go and the new one is the second.
    auto& history = (*histories)[fsm.FSMId()];
    while (history.size() >= size_t(count)) history.erase(history.begin());
    history.emplace_back(&action);
}

} // namespace Ostrel
