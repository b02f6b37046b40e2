// Signal: listeners that are called in the order in which they were added. Each lives as long as its connection.
// A listener added while the signal fires is first called next time; one that was cut is not called any more.
#pragma once
#include "engine/base/connection.h"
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
        m_listeners->push_back(entry);
        return Connection([list = std::weak_ptr(m_listeners), entry] {
            *entry = nullptr;
            if (auto listeners = list.lock()) std::erase(*listeners, entry);
        });
    }
    void Fire(A... arguments) const
    {
        if (m_listeners->empty()) return;
        auto listeners = *m_listeners;
        for (auto& listener : listeners)
            if (auto call = *listener) call(arguments...);
    }
    bool IsEmpty() const { return m_listeners->empty(); }

private:
    using Listeners = std::vector<std::shared_ptr<std::function<void(A...)>>>;
    std::shared_ptr<Listeners> m_listeners = std::make_shared<Listeners>();
};

} // namespace engine
