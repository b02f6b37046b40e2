/*
 * Keeps a list of the waits under way: the constructor adds an entry, the destructor removes it,
 * and a call per frame adds the elapsed time and warns of long ones.
 */
#include "game/foundation/waiting.h"
#include "engine/app/session.h"
#include "engine/app/time.h"
#include "engine/base/format.h"
#include "engine/log/log.h"
#include "engine/log/trace.h"

namespace Krell {

namespace {
struct Entry {
    uint64_t number;
    std::string what;
    Waiting::For whom;
    double seconds = 0; // without those in the background
    bool told = false;
};
struct Waits {
    uint64_t last = 0;
    std::vector<Entry> entries;
};
Session<Waits> s_waits;
} // namespace

Waiting::Waiting(std::string what, For whom) : m_number(++s_waits->last)
{
    Trace::Add("wait", [&] { return "for " + what; });
    s_waits->entries.push_back({m_number, std::move(what), whom});
}
Waiting::~Waiting()
{
    // The number identifies the entry, since two waits may have the same text.
    std::erase_if(s_waits->entries, [&](auto& entry) { return entry.number == m_number; });
}

std::vector<std::string> Waiting::List()
{
    std::vector<std::string> list;
    for (auto& entry : s_waits->entries) list.push_back(Format("{0} ({1:0.0} s)", entry.what, entry.seconds));
    return list;
}

void Waiting::TellLongOnes()
{
    for (auto& entry : s_waits->entries) {
        entry.seconds += Time::UnscaledDelta();
        // Waits for the player gather time too, for the list, but are never warned of. The others
        // warn once, at 15 seconds or more.
        if (entry.told || entry.whom == For::Player || entry.seconds < Long) continue;
        entry.told = true;
        Log::Warning("Still waiting for " + entry.what + ".");
    }
}

} // namespace Krell
