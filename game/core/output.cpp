/*
 * Writes messages to the engine's log on the calling thread and hands errors and breadcrumbs on to
 * QXCore through TellCore, on the main thread. Longer messages are gathered in a
 * ScopedStringBuilder, whose text goes through the same functions once it is disposed of; the
 * strings behind the builders are reused from a pool. A callback at startup sets both the log and
 * the native side to the kind of build.
 */
#include "game/core/output.h"
#include "engine/app/app.h"
#include "engine/app/main_thread.h"
#include "engine/base/text.h"
#include "engine/bridge/stand_in.h"
#include "engine/device/device.h"
#include "engine/log/guard.h"
#include "game/core/debug.h"
#include "game/core/qx_core.h"

namespace Ostrel {

static Session<std::unique_ptr<QXOutputPlugin>> s_qxOutputPlugin([]() -> std::unique_ptr<QXOutputPlugin> {
    return std::make_unique<QXOutputPluginAndroid>();
});
static std::vector<std::unique_ptr<std::string>> s_stringBuilderPool; // free ones; never shrinks

static const bool s_atStart = [] {
    // The setup waits for the app's start instead of running while statics are made. The value of
    // s_atStart carries nothing; it exists for the side effect of its initializer.
    App::OnStartup([] {
        bool isDevelopmentBuild = QXDebug::IsDevelopmentBuild || QXDebug::IsEditor;
        Log::SetEnabled(isDevelopmentBuild);
        if (!isDevelopmentBuild) Log::SetConsole(false); // App::Fail alone speaks to players
        (*s_qxOutputPlugin)->InternalSetDevelopmentBuild(isDevelopmentBuild);
    });
    return true;
}();

// The listeners belong to the main thread; what others log reaches them in the next frame. Whoever logs may count on
// getting through: a listener's failure is logged, and what a listener logs itself goes to the log alone.
template<class F> static void TellCore(F tell)
{
    auto call = [tell] {
        // A plain bool is enough, as this body runs on the main thread alone. Guard holds back a
        // listener's exception, so the flag is lowered again below; left raised, it would silence
        // later calls.
        static bool s_isTelling = false;
        if (s_isTelling) return;
        s_isTelling = true;
        Guard("a listener of crash reports", [&] {
            if (auto core = ProcessManager::GetSystemSafe<QXCore>({}, false)) tell(*core);
        });
        s_isTelling = false;
    };
    if (MainThread::IsCurrent())
        call();
    else
        MainThread::Post(call);
}

// --- errors and breadcrumbs ------------------------------------------------------------------------------------------

void QXOutput::LogError(std::string_view message, const Object* context, Place place)
{
    Log::Write(LogType::Error, message, context, place);
    // Copies the view into a string, because a posted call runs after the caller's buffer may be
    // gone. The log has its entry by now, whether or not there is a QXCore.
    TellCore([text = std::string(message)](QXCore& core) { core.LogError(text, 0); });
}
void QXOutput::Breadcrumb(const std::string& message)
{
    TellCore([message](QXCore& core) { core.Breadcrumb(message); });
}
void QXOutput::DevBreadcrumb(const std::string& message)
{
    TellCore([message](QXCore& core) { core.DevBreadcrumb(message); });
}
void QXOutput::TestNativeLogError() { (*s_qxOutputPlugin)->InternalTestNativeLogError(); }

// --- for developers --------------------------------------------------------------------------------------------------

#ifdef BUILD_DEVELOPMENT
void QXOutput::Log(std::string_view message, const Object* context, Place place)
{
    Log::Write(LogType::Log, message, context, place);
}
void QXOutput::Log(std::string_view message, const Object* context, std::string_view colour, Place place)
{
    Log(Format("<color={0}>{1}</color>", colour, message), context, place);
}
void QXOutput::LogWarning(std::string_view message, const Object* context, Place place)
{
    Log::Write(LogType::Warning, message, context, place);
}
#endif

// --- messages in pieces ----------------------------------------------------------------------------------------------

template<void (*write)(const std::string&)> static ScopedStringBuilder PooledBuilder()
{
    auto builder = std::make_unique<std::string>();
    if (!s_stringBuilderPool.empty()) {
        // The string returned last is taken first. The pool grows to the greatest number of
        // builders open at once: two open together leave two strings, and one opened later reuses
        // either.
        builder = std::move(s_stringBuilderPool.back());
        s_stringBuilderPool.pop_back();
    }
    // As write is a template parameter, this lambda captures nothing and so converts to the plain
    // function pointer that DisposeCallback is.
    return {std::move(builder), [](std::unique_ptr<std::string> text) {
                // Copied because the string returns to the pool before write runs: a listener that
                // opens a builder meanwhile may take and clear it. If write throws, the string is
                // already back.
                std::string message = *text;
                s_stringBuilderPool.push_back(std::move(text));
                if (!message.empty()) write(message);
            }};
}
// A wrapper, since LogError also takes a context and a place and its address would not fit the
// template. The place recorded is this call, not the code that filled the builder.
static void WriteError(const std::string& text) { QXOutput::LogError(text); }
ScopedStringBuilder QXOutput::GetErrorScopedStringBuilder() { return PooledBuilder<&WriteError>(); }
#ifdef BUILD_DEVELOPMENT
static void WriteLog(const std::string& text) { QXOutput::Log(text); }
static void WriteWarning(const std::string& text) { QXOutput::LogWarning(text); }
ScopedStringBuilder QXOutput::GetLogScopedStringBuilder() { return PooledBuilder<&WriteLog>(); }
ScopedStringBuilder QXOutput::GetWarningScopedStringBuilder() { return PooledBuilder<&WriteWarning>(); }
#else
// Without a string, appending and disposing do nothing, so callers need no condition of their own.
ScopedStringBuilder QXOutput::GetLogScopedStringBuilder() { return {}; }
ScopedStringBuilder QXOutput::GetWarningScopedStringBuilder() { return {}; }
#endif

ScopedStringBuilder::ScopedStringBuilder(std::unique_ptr<std::string> stringBuilder, DisposeCallback disposeCallback)
    : m_stringBuilder(std::move(stringBuilder)), m_disposeCallback(disposeCallback)
{
    // A string from the pool still holds its previous message.
    if (m_stringBuilder) m_stringBuilder->clear();
}
ScopedStringBuilder::~ScopedStringBuilder()
{
    // An exception that left a destructor would end the program.
    Guard("the end of a message in pieces", [this] { Dispose(); });
}
int ScopedStringBuilder::Length() const { return m_stringBuilder ? int(Utf16Length(*m_stringBuilder)) : 0; }
void ScopedStringBuilder::Append(std::string_view text)
{
    if (m_stringBuilder) *m_stringBuilder += text;
}
void ScopedStringBuilder::AppendLine(std::string_view text)
{
    // Without an argument this adds just the line break, which is enough for the message to count
    // as not empty and be written.
    if (m_stringBuilder) (*m_stringBuilder += text) += '\n';
}
void ScopedStringBuilder::Dispose()
{
    // The move into the by-value parameter empties m_stringBuilder before the callback's body
    // starts. A second Dispose, or the destructor after one, therefore finds nothing to do, and
    // later appends are dropped. A builder that was moved from is silent for the same reason.
    if (m_disposeCallback && m_stringBuilder) m_disposeCallback(std::move(m_stringBuilder));
}

// --- the native side -------------------------------------------------------------------------------------------------

static constexpr std::string_view kNativeClass = "ostrel.qxcore.QXOutput";
// The names and arguments agree with the two calls below; a change on one side needs the same on
// the other.
static const NativeStandIn s_standIn(kNativeClass,
                                     {{"SetDevelopmentBuild", [](bool) {}},
                                      {"TestNativeLogError", [] { Log::Error("A test error of the native side"); }}});

void QXOutputPluginAndroid::InternalSetDevelopmentBuild(bool isDevelopmentBuild)
{
    Bridge::Class(kNativeClass).Call("SetDevelopmentBuild", isDevelopmentBuild);
}
void QXOutputPluginAndroid::InternalTestNativeLogError() { Bridge::Class(kNativeClass).Call("TestNativeLogError"); }

static void LogUnsupported()
{
    QXOutput::LogError(Format("Native logging is not supported in platform {0}.", Device().platform));
}
void QXOutputPluginUnsupported::InternalSetDevelopmentBuild(bool) { LogUnsupported(); }
void QXOutputPluginUnsupported::InternalTestNativeLogError() { LogUnsupported(); }

} // namespace Ostrel
