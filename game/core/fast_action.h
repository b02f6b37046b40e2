// FastAction: an ordered list of listeners that take the given arguments.
//
//     FastAction<int> m_onDamage;                                    // no list yet: a valid empty one for every call
//     m_onDamage += Callback<int>(this, &Hud::OnDamage);             // makes the list; twice the same is called twice
//     m_onDamage += FastAction<int>::UniqueAction{onDamage};         // unless it is in the list
//     m_onDamage.Invoke(3);
//     m_onDamage -= Callback<int>(this, &Hud::OnDamage);             // none again when the last listener has left
//
// Copies refer to the same list. Changes take effect at once, also inside Invoke: a listener added there is still
// called; when one removes itself, the next one is passed over.
#pragma once
#include "engine/base/callback.h"
#include "game/namespaces.h"
#include <algorithm>

namespace Ostrel {

class IFastAction {
public:
    virtual int GetInvocationListCount() const = 0;

protected:
    ~IFastAction() = default;
};

template<class... A> class FastAction final : public IFastAction {
public:
    using Listener = engine::Callback<A...>;
    struct UniqueAction {
        Listener listener;
    };

    FastAction() = default;
    FastAction(std::nullptr_t) {}
    static FastAction Create() // an empty list, as opposed to none
    {
        FastAction list;
        list.m_invocationList = std::make_shared<std::vector<Listener>>();
        return list;
    }

    friend FastAction operator+(FastAction list, const Listener& listener)
    {
        if (listener) list.Made().push_back(listener);
        return list;
    }
    friend FastAction operator+(FastAction list, const UniqueAction& action)
    {
        if (action.listener && std::ranges::find(list.Made(), action.listener) == list.Made().end())
            list.Made().push_back(action.listener);
        return list;
    }
    // Without a listener the result is none, whatever the list holds.
    friend FastAction operator-(FastAction list, const Listener& listener)
    {
        if (!list.m_invocationList || !listener) return nullptr;
        auto& listeners = *list.m_invocationList;
        auto found = std::ranges::find(listeners, listener);
        if (found != listeners.end()) listeners.erase(found);
        return listeners.empty() ? nullptr : list;
    }
    template<class L> FastAction& operator+=(const L& listener) { return *this = *this + listener; }
    FastAction& operator-=(const Listener& listener) { return *this = *this - listener; }

    // An exception of a listener ends the pass and reaches the caller.
    void Invoke(A... arguments) const
    {
        auto listeners = m_invocationList; // the holder may let go of it meanwhile
        for (size_t i = 0; listeners && i < listeners->size(); ++i) {
            Listener listener = (*listeners)[i]; // it may remove itself
            listener(arguments...);
        }
    }

    int GetInvocationListCount() const override { return m_invocationList ? int(m_invocationList->size()) : 0; }
    // The list itself, not a copy. There must be one.
    std::vector<Listener>& GetInvocationList() const { return *m_invocationList; }
    friend bool operator==(const FastAction& list, std::nullptr_t) { return !list.m_invocationList; }

private:
    std::vector<Listener>& Made()
    {
        if (!m_invocationList) *this = Create();
        return *m_invocationList;
    }

    std::shared_ptr<std::vector<Listener>> m_invocationList;
};

} // namespace Ostrel
