// What the developers' log keeps of a message, and the sets of types by which it is filtered.
#pragma once
#include "engine/log/log.h"
#include "game/namespaces.h"

namespace engine {
ENUM(LogType, Error, Assert, Warning, Log, Exception)
} // namespace engine

namespace Krell {

struct QXLogMessage {
    LogType Type = LogType::Log;
    std::string Message;
    std::string StackTrace; // empty: there is none, or nobody wants it for this type
    bool HasStackTrace() const { return !StackTrace.empty(); }
};
RECORD(QXLogMessage, Type, Message, StackTrace)

enum class SupportedLogTypes { Log = 2, Warning = 4, Error = 8, Assert = 16, Exception = 32 };
ENUM(SupportedLogTypes, Log, Warning, Error, Assert, Exception)
inline constexpr auto kAllLogTypes = SupportedLogTypes(62);

enum class ExportFormats { Txt = 2, Json = 4, Markdown = 8, All = 14 };
ENUM(ExportFormats, Txt, Json, Markdown, All)

enum class ExportStages { OnAppQuit = 2, OnAppPause = 4 };
ENUM(ExportStages, OnAppQuit, OnAppPause)

constexpr SupportedLogTypes MaskOf(LogType type) // empty for a type that is none of the five
{
    constexpr int masks[] = {8, 16, 4, 2, 32};
    return SupportedLogTypes(int(type) >= 0 && int(type) < 5 ? masks[int(type)] : 0);
}
template<DescribedEnum E> constexpr bool HasAny(E set, E flags) { return (int(set) & int(flags)) != 0; }
constexpr bool HasType(SupportedLogTypes set, LogType type) { return HasAny(set, MaskOf(type)); }

} // namespace Krell
