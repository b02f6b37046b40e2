/*
 * Tells listeners about an exception that is ending the process, through a terminate handler
 * installed with the first listener, which then passes on to the handler before it.
 */
#include "engine/log/unhandled.h"
#include <list>
#include <mutex>

namespace engine {

using Listeners = std::list<std::function<void(std::exception_ptr)>>;
static std::mutex s_listenersMutex; // of the list; not held while listeners run
static Listeners s_listeners;
static std::terminate_handler s_previous = nullptr;

Connection OnUnhandledException(std::function<void(std::exception_ptr)> listener)
{
    std::lock_guard lock(s_listenersMutex);
    if (!s_previous)
        s_previous = std::set_terminate([] {
            // Terminate can also be called with no exception under way; then nobody is told.
            if (auto failure = std::current_exception()) TellUnhandledException(failure);
            s_previous();
        });
    // A list keeps this iterator valid while other listeners come and go.
    auto place = s_listeners.insert(s_listeners.end(), std::move(listener));
    return Connection([place] {
        std::lock_guard lock(s_listenersMutex);
        s_listeners.erase(place);
    });
}

void TellUnhandledException(std::exception_ptr failure)
{
    Listeners listeners;
    {
        std::lock_guard lock(s_listenersMutex);
        listeners = s_listeners;
    }
    for (auto& listener : listeners) listener(failure);
}

} // namespace engine
