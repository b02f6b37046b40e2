/*
 * Keeps the entries of a run in one list, each with its frame number; the list stays readable
 * after Stop, and the next Start empties it.
 */
#include "engine/log/trace.h"
#include "engine/app/time.h"
#include "engine/log/log.h"

namespace engine::Trace {

static std::vector<Entry> s_entries;
static Connection s_log;

void detail::Write(std::string_view kind, std::string text)
{
    s_entries.push_back({Time::Frame(), std::string(kind), std::move(text)});
}

void Start()
{
    s_entries.clear();
    detail::g_on = true;
    s_log = Log::Subscribe([](const LogMessage& message) {
        static constexpr const char* kinds[] = {"error", "assert", "warning", "log", "exception"};
        // Ordinary log messages stay out; kinds is indexed by LogType's value and must follow its
        // order.
        if (message.type != LogType::Log) Add(kinds[int(message.type)], message.text);
    });
}

void Stop()
{
    detail::g_on = false;
    s_log.Cut();
}

const std::vector<Entry>& Entries() { return s_entries; }

} // namespace engine::Trace
