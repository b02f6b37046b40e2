// LiveList: the components of one kind that are switched on, for modules that advance them once a frame. Members enter
// in OnEnable and leave in OnDisable.
#pragma once
#include "engine/log/guard.h"
#include <algorithm>
#include <vector>

namespace engine {

template<class T> class LiveList {
public:
    void Add(T& member) { m_members.push_back(&member); }
    void Remove(T& member)
    {
        auto place = std::ranges::find(m_members, &member);
        if (place != m_members.end()) *place = nullptr;
    }
    // In order of entry; an exception ends only that visit. Who leaves meanwhile is skipped, who enters waits for the
    // next call.
    template<class F> void ForEach(std::string_view name, F&& visit)
    {
        std::erase(m_members, nullptr);
        for (size_t i = 0, count = m_members.size(); i < count; ++i)
            if (m_members[i]) Guard(name, [&] { visit(*m_members[i]); });
    }

private:
    std::vector<T*> m_members;
};

} // namespace engine
