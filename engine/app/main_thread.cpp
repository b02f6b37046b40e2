#include "engine/app/main_thread.h"
#include "engine/app/frame.h"
#include "engine/app/in_flight.h"
#include "engine/app/time.h"
#include "engine/log/guard.h"
#include "engine/log/log.h"
#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {

namespace {
struct Timed {
    double due;
    uint64_t number;
    std::function<void()> call;
};
std::mutex s_mutex;
std::vector<std::function<void()>> s_posted;
std::vector<Timed> s_timed;
uint64_t s_number = 0;
const std::thread::id s_main = std::this_thread::get_id();

void RunPosted()
{
    Log::DeliverThreaded();
    std::vector<std::function<void()>> calls;
    {
        std::lock_guard lock(s_mutex);
        if (s_posted.empty() && s_timed.empty()) return;
        calls.swap(s_posted);
        double now = Time::Real() + 1e-6;
        std::vector<Timed> due;
        for (auto& timed : s_timed)
            if (timed.due <= now) due.push_back(std::move(timed));
        std::erase_if(s_timed, [&](auto& timed) { return timed.due <= now; });
        std::sort(due.begin(), due.end(),
                  [](auto& a, auto& b) { return a.due != b.due ? a.due < b.due : a.number < b.number; });
        for (auto& timed : due) calls.push_back(std::move(timed.call));
    }
    for (auto& call : calls) Guard("a call posted to the main thread", call);
}

void Forget()
{
    std::vector<std::function<void()>> posted; // destroyed outside the lock: what they hold may post again
    std::vector<Timed> timed;
    std::lock_guard lock(s_mutex);
    posted.swap(s_posted);
    timed.swap(s_timed);
}

const FramePart s_queue(Phase::Queue, "posted calls", &RunPosted);
const EnginePart s_part("posted calls", nullptr, &Forget);
} // namespace

namespace MainThread {
void Post(std::function<void()> call)
{
    std::lock_guard lock(s_mutex);
    s_posted.push_back(std::move(call));
}
void After(double realSeconds, std::function<void()> call)
{
    double due = Time::Real() + realSeconds;
    std::lock_guard lock(s_mutex);
    s_timed.push_back({due, ++s_number, std::move(call)});
}
bool IsCurrent() { return std::this_thread::get_id() == s_main; }
} // namespace MainThread

// --- exchanges under way ---------------------------------------------------------------------------------------------

namespace {
std::mutex s_openMutex;
std::condition_variable s_closed;
std::vector<std::pair<unsigned, std::string>> s_open;
unsigned s_lastToken = 0;
bool s_letTimeRun = false;
} // namespace

InFlight::InFlight(std::string what)
{
    std::lock_guard lock(s_openMutex);
    m_id = ++s_lastToken;
    s_open.emplace_back(m_id, std::move(what));
}
InFlight::InFlight(InFlight&& other) noexcept : m_id(std::exchange(other.m_id, 0)) {}
InFlight& InFlight::operator=(InFlight&& other) noexcept
{
    Done();
    m_id = std::exchange(other.m_id, 0);
    return *this;
}
void InFlight::Done()
{
    if (!m_id) return;
    std::lock_guard lock(s_openMutex);
    std::erase_if(s_open, [this](auto& token) { return token.first == m_id; });
    m_id = 0;
    s_closed.notify_all();
}
std::vector<std::string> InFlight::Open()
{
    std::lock_guard lock(s_openMutex);
    std::vector<std::string> names;
    for (auto& [id, what] : s_open) names.push_back(what);
    return names;
}
void InFlight::WaitForAll()
{
    std::unique_lock lock(s_openMutex);
    if (s_letTimeRun || s_open.empty()) return;
    if (s_closed.wait_for(lock, std::chrono::seconds(30), [] { return s_open.empty(); })) return;
    std::string list;
    for (auto& [id, what] : s_open) list += (list.empty() ? "" : ", ") + what;
    throw std::runtime_error("Standing still for 30 s, because this is still under way: " + list);
}
void InFlight::LetTimeRun(bool run)
{
    std::lock_guard lock(s_openMutex);
    s_letTimeRun = run;
}

} // namespace engine
