// LiveList: the components of one kind that are switched on, for modules that advance them once a frame. Members enter
// in OnEnable and leave in OnDisable. They remember their place, so that many may leave at once:
//
//     class Lamp : public Component, public LiveMember<Lamp> { ... };
#pragma once
#include "engine/log/guard.h"
#include <algorithm>
#include <utility>
#include <vector>

namespace engine {

template<class T> class LiveList;

template<class T> class LiveMember {
    friend class LiveList<T>;
    size_t m_livePlace = 0;
};

template<class T> class LiveList {
public:
    void Add(T& member)
    {
        PlaceOf(member) = m_members.size();
        m_members.push_back(&member);
    }
    void Remove(T& member)
    {
        size_t place = PlaceOf(member);
        if (place >= m_members.size() || m_members[place] != &member) return;
        m_members[place] = nullptr;
        m_hasLeavers = true;
    }
    // In order of entry; an exception ends only that visit. Who leaves meanwhile is skipped, who enters waits for the
    // next call.
    template<class F> void ForEach(std::string_view name, F&& visit)
    {
        if (std::exchange(m_hasLeavers, false)) {
            std::erase(m_members, nullptr);
            for (size_t i = 0; i < m_members.size(); ++i) PlaceOf(*m_members[i]) = i;
        }
        for (size_t i = 0, count = m_members.size(); i < count; ++i)
            if (m_members[i]) Guard(name, [&] { visit(*m_members[i]); });
    }

private:
    static size_t& PlaceOf(T& member) { return static_cast<LiveMember<T>&>(member).m_livePlace; }
    std::vector<T*> m_members;
    bool m_hasLeavers = false;
};

} // namespace engine
