// Trace: what happened in a run, as one ordered list. Scenes alive and gone, calls of native classes, web requests and
// logged errors come from the engine; the game adds its events and pages.
//
// Two runs with the same seed and input give equal traces: never put in a time of the host, an address or an Id().
// Main thread only. While off, which is the default, Add costs one test of a flag; a text that takes work to make goes
// in as a function: Trace::Add("event", [&] { return name + Describe(arguments); });
#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine::Trace {

struct Entry {
    uint64_t frame;
    std::string kind, text; // "scene", "alive s_boot"
};

namespace detail {
inline bool g_on = false;
void Write(std::string_view kind, std::string text);
} // namespace detail

inline bool IsOn() { return detail::g_on; }
template<class T> void Add(std::string_view kind, T&& text)
{
    if (!detail::g_on) [[likely]]
        return;
    if constexpr (std::is_invocable_v<T>)
        detail::Write(kind, text());
    else
        detail::Write(kind, std::string(std::forward<T>(text)));
}

void Start(); // forgets what an earlier run left
void Stop();
const std::vector<Entry>& Entries();

} // namespace engine::Trace
