/*
 * Walks the calling thread's stack with libbacktrace and writes a readable line for each function
 * worth showing. StackTrace starts the walk, AddPlace looks up the symbol of each address, and
 * AddFunction demangles, filters and appends it to the Trace passed along as a plain pointer.
 */
#include "engine/log/stack_trace.h"
#include <backtrace.h>
#include <cstdlib>
#include <cxxabi.h>
#include <memory>

namespace engine {

// Without the arguments of templates. Operators such as < are not told from brackets, which shortens their names.
static std::string WithoutBrackets(std::string_view name)
{
    std::string plain;
    int depth = 0;
    for (char c : name) {
        // Raised before the copy and lowered after it, so both brackets vanish:
        // "List<Pair<int>>::Add" gives "List::Add".
        if (c == '<') ++depth;
        if (depth == 0) plain += c;
        if (c == '>' && depth > 0) --depth;
    }
    return plain;
}

std::string ShowFunction(std::string_view signature)
{
    std::string name = WithoutBrackets(signature);
    // These must go before the cut at the first parenthesis, which the first spelling contains
    // itself.
    for (std::string_view unnamed : {"(anonymous namespace)::", "{anonymous}::"})
        for (size_t at; (at = name.find(unnamed)) != name.npos;) name.erase(at, unnamed.size());
    name.resize(std::min(name.find('('), name.size()));
    if (auto blank = name.rfind(' '); blank != name.npos) name.erase(0, blank + 1);
    // The last separator is turned first, while it can still be told from the rest.
    if (auto last = name.rfind("::"); last != name.npos) name.replace(last, 2, ":");
    for (size_t at; (at = name.find("::")) != name.npos;) name.replace(at, 2, ".");
    return name + "()";
}

namespace {
struct Trace {
    backtrace_state* state;
    std::string lines;
    // Counts addresses, not lines, so functions that are filtered out use it up too.
    int left = 40;
};

void Ignore(void*, const char*, int) {}

void AddFunction(void* to, uintptr_t, const char* symbol, uintptr_t, uintptr_t)
{
    if (!symbol) return;
    auto& trace = *static_cast<Trace*>(to);
    // The demangler allocates with malloc, hence free; it gives null for plain C names, which are
    // then shown as they are.
    std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr),
                                                     &std::free);
    std::string line = ShowFunction(name ? name.get() : symbol);
    for (std::string_view skipped : {"std.", "std:", "_", "engine.Log:", "engine:Publish", "engine:StackTrace"})
        if (line.starts_with(skipped)) return;
    if (trace.lines.ends_with("\n" + line + "\n") || trace.lines == line + "\n") return; // a lambda within it
    trace.lines += line + "\n";
}

int AddPlace(void* to, uintptr_t place)
{
    auto& trace = *static_cast<Trace*>(to);
    backtrace_syminfo(trace.state, place, &AddFunction, &Ignore, to);
    return --trace.left <= 0;
}
} // namespace

std::string StackTrace()
{
    // Made once and kept, as building it is costly; the 1 asks for a state that several threads
    // may use.
    static backtrace_state* const state = backtrace_create_state(nullptr, 1, &Ignore, nullptr);
    Trace trace{state, {}};
    if (state) backtrace_simple(state, 0, &AddPlace, &Ignore, &trace);
    return std::move(trace.lines);
}

} // namespace engine
