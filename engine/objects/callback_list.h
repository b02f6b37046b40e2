// CallbackList: who is called when something happens, a button press for example. Entries authored in content come
// first, then listeners of code, all in order.
//
// Firing works on the list as it stood: a listener added meanwhile is first called next time, one removed is still
// called in this firing, unless its object has been destroyed. One that fails is logged, and the others are called.
#pragma once
#include "engine/base/connection.h"
#include "engine/reflect/type.h"

namespace engine {

namespace detail {
template<class C> AnyMethod ToAnyMethod(void (C::*method)()) { return std::bit_cast<AnyMethod>(method); }
} // namespace detail

class CallbackList {
public:
    // As content writes it: a method by name on an object, with at most one constant.
    struct Authored {
        Ref<Object> target;
        const Method* method = nullptr;
        Value constant;
        bool hasConstant = false;
    };

    CallbackList() = default;
    CallbackList(const CallbackList& other); // listeners of code stay with the original
    CallbackList& operator=(const CallbackList& other);
    ~CallbackList();

    // Ends with the returned connection.
    Connection Add(std::function<void()> listener);
    Connection Add(std::function<void(const Value&)> listener); // takes what the list was fired with

    // Ends with the target; removed by naming the same pair again.
    template<class C> void Add(C& target, void (C::*method)())
    {
        AddPair(&target, detail::ToAnyMethod(method), [](Object& object, AnyMethod m, const Value&) {
            (static_cast<C&>(object).*std::bit_cast<void (C::*)()>(m))();
        });
    }
    template<class C> void Remove(C& target, void (C::*method)()) { RemovePair(target, detail::ToAnyMethod(method)); }
    void RemoveAll(); // authored entries, too
    // Exchanges everything, listeners of code and their connections included: to take a button's list over.
    void Swap(CallbackList& other);

    void AddAuthored(Authored entry);
    void RemapObjects(const ObjectMap& map);

    // The value reaches listeners that take one, and authored methods with a parameter and no constant.
    void Fire(const Value& value = {}) const;
    bool IsEmpty() const { return m_authored.empty() && (!m_listeners || m_listeners->empty()); }

private:
    using Thunk = void (*)(Object&, AnyMethod, const Value&);
    struct Listener {
        uint64_t number = 0; // of a connection, or 0
        std::function<void(const Value&)> function;
        Ref<Object> target; // of a pair
        AnyMethod method{};
        Thunk thunk = nullptr;
    };
    using Listeners = std::vector<Listener>;
    void AddPair(Object* target, AnyMethod method, Thunk thunk);
    void RemovePair(Object& target, AnyMethod method);
    std::shared_ptr<Listeners> Changed(); // a fresh copy, so that a firing under way keeps its own

    std::vector<Authored> m_authored;
    std::shared_ptr<const Listeners> m_listeners;
    std::shared_ptr<CallbackList*> m_self; // what connections hold on to
    uint64_t m_number = 0;
};

} // namespace engine
