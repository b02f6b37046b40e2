/*
 * Turns logged text into messages with a trace, prints them and hands them to listeners. Publish
 * calls the threaded listeners at once on the logging thread; the others are called at once only
 * on the main thread, and a message from elsewhere waits in s_elsewhere for DeliverThreaded.
 * s_mutex guards the list, the queue and the call counts, and is let go before a listener runs, so
 * that a listener may itself log or subscribe.
 */
#include "engine/log/log.h"
#include "engine/log/guard.h"
#include "engine/log/stack_trace.h"
#include "engine/objects/describe.h"
#include <atomic>
#include <cstdio>
#include <mutex>
#include <thread>

namespace engine {

namespace {
struct Subscriber {
    Log::Listener listener;
    bool threaded;
    bool cut = false;
    int calls = 0; // under way; the last one frees a cut subscriber
};
using Shared = std::shared_ptr<Subscriber>;

std::atomic<bool> s_enabled = true, s_console = true;
std::mutex s_mutex;
std::vector<Shared> s_subscribers;
std::vector<LogMessage> s_elsewhere; // logged by other threads, for the main thread's listeners
// Set during static initialisation, so the thread that runs it counts as the main one.
const std::thread::id s_main = std::this_thread::get_id();
thread_local std::vector<const Subscriber*> t_inside; // whose listeners are running on this thread

// "Game.Door:Open() (at door.cpp:12)", and for what went wrong who had called it.
std::string TraceFrom(const std::source_location& place, bool full)
{
    std::string caller = ShowFunction(place.function_name());
    std::string_view file = place.file_name();
    if (auto slash = file.rfind('/'); slash != file.npos) file.remove_prefix(slash + 1);
    std::string line = caller + " (at " + std::string(file) + ":" + std::to_string(place.line()) + ")\n";
    if (!full) return line;
    std::string callers = StackTrace();
    // The stack may begin with the caller already named in the first line; that line is dropped so
    // it does not appear twice.
    if (callers.starts_with(caller + "\n")) callers.erase(0, caller.size() + 1);
    return line + callers;
}

void Call(const Shared& subscriber, const LogMessage& message)
{
    if (std::find(t_inside.begin(), t_inside.end(), subscriber.get()) != t_inside.end()) return;
    {
        // Testing and counting under one lock leaves no gap: a call either sees the cut and stays
        // away, or is counted and waited for by whoever cuts.
        std::lock_guard lock(s_mutex);
        if (subscriber->cut) return;
        ++subscriber->calls;
    }
    t_inside.push_back(subscriber.get());
    // Nothing may escape from here, or the count would stay raised and a later cut would wait for
    // ever.
    try {
        subscriber->listener(message);
    } catch (...) {
        std::fputs("A listener of the log failed.\n", stderr);
    }
    t_inside.pop_back();
    std::lock_guard lock(s_mutex);
    --subscriber->calls;
}

void Publish(LogMessage message)
{
    // Indexed by the value of LogType, so the order must follow the enum.
    static constexpr const char* names[] = {"error", "assert", "warning", "log", "exception"};
    if (s_console) std::fprintf(stderr, "[%s] %s\n", names[int(message.type)], message.text.c_str());
    bool onMain = std::this_thread::get_id() == s_main;
    std::vector<Shared> subscribers;
    {
        std::lock_guard lock(s_mutex);
        subscribers = s_subscribers;
        if (!onMain) s_elsewhere.push_back(message);
    }
    for (auto& subscriber : subscribers)
        if (subscriber->threaded || onMain) Call(subscriber, message);
}

Connection Add(Log::Listener listener, bool threaded)
{
    auto subscriber = std::make_shared<Subscriber>();
    subscriber->listener = std::move(listener);
    subscriber->threaded = threaded;
    std::lock_guard lock(s_mutex);
    s_subscribers.push_back(subscriber);
    return Connection([subscriber] {
        // A listener may cut itself: then only calls on other threads are waited for.
        int own = int(std::count(t_inside.begin(), t_inside.end(), subscriber.get()));
        std::unique_lock lock(s_mutex);
        subscriber->cut = true;
        std::erase(s_subscribers, subscriber);
        // The lock is opened on each round because Call needs it to lower the count. If a listener
        // cuts itself while one other thread is in it, calls is 2 and own is 1, and the wait ends
        // at 1.
        while (subscriber->calls > own) {
            lock.unlock();
            std::this_thread::yield();
            lock.lock();
        }
    });
}
} // namespace

namespace Log {
void Write(LogType type, std::string_view text, const Object* context, std::source_location place)
{
    if (!s_enabled) return;
    bool full = type == LogType::Error || type == LogType::Exception;
    LogMessage message{std::string(text), type, TraceFrom(place, full)};
    if (context) message.text += " (" + DescribeObject(context) + ")";
    Publish(std::move(message));
}
Connection Subscribe(Listener listener) { return Add(std::move(listener), false); }
Connection SubscribeThreaded(Listener listener) { return Add(std::move(listener), true); }
void SetEnabled(bool enabled) { s_enabled = enabled; }
bool IsEnabled() { return s_enabled; }
void SetConsole(bool on) { s_console = on; }

void DeliverThreaded()
{
    std::vector<LogMessage> messages;
    std::vector<Shared> subscribers;
    {
        std::lock_guard lock(s_mutex);
        if (s_elsewhere.empty()) return;
        // Swapping empties the queue in one step; what other threads log during delivery waits for
        // the next call.
        messages.swap(s_elsewhere);
        subscribers = s_subscribers;
    }
    // Threaded listeners are passed over, as Publish has already called them.
    for (auto& message : messages)
        for (auto& subscriber : subscribers)
            if (!subscriber->threaded) Call(subscriber, message);
}
} // namespace Log

// Goes round Write and its test of s_enabled. The pointer must not be null, since it is rethrown
// to learn its type.
void PublishException(std::exception_ptr failure, std::string_view where)
{
    std::string text;
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& e) {
        text = e.what();
    } catch (...) {
        text = "An unknown kind of exception";
    }
    // "No such key." in "Door:Open" reads "No such key. In Door:Open."; the stack is that of the
    // caller of this function, not of the throw.
    Publish({text + " In " + std::string(where) + ".", LogType::Exception, std::string(where) + "\n" + StackTrace()});
}

} // namespace engine
