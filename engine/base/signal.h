// Signal: listeners that are called in the order in which they were added. Each lives as long as its connection.
// A listener added while the signal fires is first called next time; one that was cut is not called any more.
// Firing allocates nothing: the list is made anew whenever it changes.
#pragma once
#include "engine/base/connection.h"
#include "engine/log/guard.h"
#include <cstdint>
#include <memory>
#include <vector>

namespace engine {

template<class... A> class Signal {
public:
    Signal() = default;
    Signal(const Signal&) = delete;

    Connection Add(std::function<void(A...)> listener)
    {
        auto entry = std::make_shared<std::function<void(A...)>>(std::move(listener));
        auto grown = std::make_shared<Listeners>(*m_list->listeners);
        grown->push_back(entry);
        m_list->listeners = std::move(grown);
        return Connection([kept = std::weak_ptr(m_list), entry] {
            *entry = nullptr;
            auto list = kept.lock();
            if (!list) return;
            auto rest = std::make_shared<Listeners>(*list->listeners);
            std::erase(*rest, entry);
            list->listeners = std::move(rest);
        });
    }
    void Fire(A... arguments) const
    {
        auto listeners = m_list->listeners;
        for (auto& listener : *listeners)
            if (auto call = *listener) call(arguments...);
    }
    // A listener's failure is logged, and the others go on.
    void FireForAll(A... arguments) const
    {
        auto listeners = m_list->listeners;
        for (auto& listener : *listeners)
            if (auto call = *listener) Guard("a listener", [&] { call(arguments...); });
    }
    bool IsEmpty() const { return m_list->listeners->empty(); }

private:
    using Listeners = std::vector<std::shared_ptr<std::function<void(A...)>>>;
    struct List {
        std::shared_ptr<const Listeners> listeners = std::make_shared<Listeners>();
    };
    std::shared_ptr<List> m_list = std::make_shared<List>();
};

} // namespace engine
