#include "engine/objects/callback_list.h"
#include "engine/log/guard.h"

namespace engine {

CallbackList::CallbackList(const CallbackList& other) : m_authored(other.m_authored) {}
CallbackList& CallbackList::operator=(const CallbackList& other)
{
    if (this != &other) m_authored = other.m_authored;
    return *this;
}
CallbackList::~CallbackList()
{
    if (m_self) *m_self = nullptr;
}

std::shared_ptr<CallbackList::Listeners> CallbackList::Changed()
{
    auto copy = m_listeners ? std::make_shared<Listeners>(*m_listeners) : std::make_shared<Listeners>();
    std::erase_if(*copy, [](auto& l) { return l.thunk && !l.target; });
    m_listeners = copy;
    return copy;
}

Connection CallbackList::Add(std::function<void(const Value&)> listener)
{
    if (!m_self) m_self = std::make_shared<CallbackList*>(this);
    uint64_t number = ++m_number;
    Changed()->push_back({number, std::move(listener), {}, {}, nullptr});
    return Connection([self = m_self, number] {
        if (*self) std::erase_if(*(*self)->Changed(), [number](auto& l) { return l.number == number; });
    });
}
Connection CallbackList::Add(std::function<void()> listener)
{
    return Add(std::function<void(const Value&)>([listener = std::move(listener)](const Value&) { listener(); }));
}

void CallbackList::AddPair(Object* target, AnyMethod method, Thunk thunk)
{
    Changed()->push_back({0, nullptr, target, method, thunk});
}
void CallbackList::RemovePair(Object& target, AnyMethod method)
{
    auto listeners = Changed();
    auto same = [&](auto& l) {
        return l.thunk && l.target == &target && l.method.word[0] == method.word[0] && l.method.word[1] == method.word[1];
    };
    auto found = std::find_if(listeners->begin(), listeners->end(), same);
    if (found != listeners->end()) listeners->erase(found);
}
void CallbackList::RemoveAll()
{
    m_authored.clear();
    m_listeners = nullptr;
}

void CallbackList::Swap(CallbackList& other)
{
    std::swap(m_authored, other.m_authored);
    std::swap(m_listeners, other.m_listeners);
    std::swap(m_self, other.m_self);
    std::swap(m_number, other.m_number);
    if (m_self) *m_self = this;
    if (other.m_self) *other.m_self = &other;
}

void CallbackList::AddAuthored(Authored entry) { m_authored.push_back(std::move(entry)); }
void CallbackList::RemapObjects(const ObjectMap& map)
{
    for (auto& entry : m_authored) {
        ValueTypeOf<Ref<Object>>().remap(&entry.target, map);
        if (auto* object = entry.constant.AsObject())
            if (Object* copy = map.Find(object)) entry.constant = Value(copy);
    }
}

void CallbackList::Fire(const Value& value) const
{
    // Both lists are held for the length of the firing: what a listener changes counts from the next one.
    auto listeners = m_listeners;
    size_t count = m_authored.size();
    std::vector<Authored> authored;
    if (count > 1) authored = m_authored;
    for (size_t i = 0; i < count; ++i) {
        Authored entry = count > 1 ? authored[i] : m_authored[0];
        if (!entry.target) continue;
        const Value& argument = entry.hasConstant ? entry.constant : value;
        size_t parameters = size_t(entry.method->Count());
        Guard(entry.target->GetType().Name(), [&] {
            if (entry.method->Call(*entry.target, {&argument, parameters}) != CallResult::Ok)
                throw std::invalid_argument("A callback passes an argument that " + entry.target->GetType().FullName() +
                                            "." + std::string(entry.method->name) + " does not take.");
        });
    }
    if (listeners)
        for (auto& listener : *listeners) {
            if (!listener.thunk)
                Guard("a callback", [&] { listener.function(value); });
            else if (auto* target = listener.target.Get())
                Guard(target->GetType().Name(), [&] { listener.thunk(*target, listener.method, value); });
        }
}

} // namespace engine
