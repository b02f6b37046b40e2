// The log stream. Everything that goes wrong passes here, on its way to the console and to whoever subscribes.
//
// Never write settings, keys, tokens or bodies of requests.
#pragma once
#include "engine/base/connection.h"
#include <functional>
#include <source_location>
#include <string>
#include <string_view>

namespace engine {

class Object;

enum class LogType { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 };

struct LogMessage {
    std::string text;
    LogType type;
    std::string trace; // lines that each end with a line break; the first begins with the caller's class name
};

namespace Log {
using Listener = std::function<void(const LogMessage&)>;

void Write(LogType type, std::string_view text, const Object* context = nullptr,
           std::source_location place = std::source_location::current());
inline void Error(std::string_view text, std::source_location place = std::source_location::current())
{
    Write(LogType::Error, text, nullptr, place);
}
inline void Warning(std::string_view text, std::source_location place = std::source_location::current())
{
    Write(LogType::Warning, text, nullptr, place);
}
inline void Info(std::string_view text, std::source_location place = std::source_location::current())
{
    Write(LogType::Log, text, nullptr, place);
}

// Called on the main thread: at once for what is logged there, in the queue phase for the rest. A message logged inside
// a listener does not go back to that listener.
Connection Subscribe(Listener listener);
// Called on the logging thread, several at once.
Connection SubscribeThreaded(Listener listener);

// Off: nothing is written. What the guard catches still reaches the listeners.
void SetEnabled(bool enabled);
bool IsEnabled();
// Whether messages are printed to the standard error stream; on by default.
void SetConsole(bool on);

void DeliverThreaded(); // for the frame loop: messages of other threads
} // namespace Log

} // namespace engine
