// Messages that the log capture of the developer tools leaves out.
#pragma once
#include "game/namespaces.h"
#include <algorithm>
#include <atomic>

namespace Ostrel {

class ExclusionList {
public:
    // May be switched while other threads ask.
    void SetEnabled(bool enabled) { std::atomic_ref(m_enabled).store(enabled, std::memory_order_relaxed); }
    bool IsExcluded(std::string_view message) const // holds one of the texts, in exactly this case
    {
        return std::atomic_ref(m_enabled).load(std::memory_order_relaxed) &&
               std::ranges::any_of(Exclusions, [&](auto& part) { return message.find(part) != message.npos; });
    }

    std::string Name;
    std::vector<std::string> Exclusions;
    mutable bool m_enabled = true;
};
RECORD(ExclusionList, Name, Exclusions, m_enabled)

} // namespace Ostrel
