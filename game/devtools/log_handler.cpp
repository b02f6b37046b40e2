/*
 * Takes in log messages on whatever thread they arise and hands them to the main thread through a
 * queue. Each frame moves the queued ones into the list, tells the listeners and then checks
 * whether the list has grown large enough to be written out. The automatic exports empty the list
 * only after a successful write; an export on request leaves it as it is. The list and its running
 * size must change together, since the size decides when to export and how much to drop. Settings
 * and exclusion lists are read on the logging threads, so they are set up in OnCreate, before
 * OnEnable subscribes.
 */
#include "game/devtools/log_handler.h"
#include "engine/app/time.h"
#include "engine/base/number.h"
#include "engine/files/files.h"
#include "engine/json/json.h"
#include "engine/log/guard.h"
#include "game/core/core_native_bridge.h"
#include "game/util/string_extensions.h"

namespace Krell {

DESCRIBE(QXLogHandlerSettingDataAsset, AssetObject) { MEMBERS(m_platformSettings, m_logExclusionList) }
DESCRIBE(QXLogHandler, Component, ISystem) { MEMBERS(m_settingsAsset) }

// Platform names are compared without regard to case, and the first match wins. The result points
// into the asset's own list, so it is valid only as long as that list is.
const QXLogHandlerSetting* QXLogHandlerSettingDataAsset::GetPlatformSetting() const
{
    for (auto& setting : m_platformSettings)
        if (EqualIgnoringCase(setting.Platform(), PlatformUtils::GetActivePlatformIdentifier())) return &setting;
    return nullptr;
}

void QXLogHandler::OnCreate()
{
    ProcessManager::RegisterSystem(Ref<ISystem>(this));
    if (m_settingsAsset) {
        // Copied, as are the exclusion lists, so switching a list on or off later doesn't alter
        // the asset. Without an entry the defaults remain, which keep no messages.
        if (auto* setting = m_settingsAsset->GetPlatformSetting()) m_currentSetting = *setting;
        m_exclusionLists = m_settingsAsset->LogExclusionList();
    }
    // Widened before multiplying: a limit of 3000 would give 3,000,000,000, too much for an int.
    m_nextExportSize = int64_t(m_currentSetting.MaxLogSizeInMB()) * BytesPerMB;
    // Room in advance, not a cap; the list may grow beyond it.
    m_logMessages.reserve(size_t(GetEstimatedLogMessagesCount()));
}

void QXLogHandler::OnEnable()
{
    // The callback holds a bare this, so OnDisable must cut the subscription before the handler
    // goes away.
    m_subscription = Log::SubscribeThreaded(
        [this](const LogMessage& message) { LogMessageReceiveThreaded(message.text, message.trace, message.type); });
}

// --- capture ---------------------------------------------------------------------------------------------------------

void QXLogHandler::LogMessageReceiveThreaded(std::string message, std::string stackTrace, LogType type)
{
    // The full mask lets every type through without asking for its single flag.
    auto accepts = [type](SupportedLogTypes types) { return types == kAllLogTypes || HasType(types, type); };
    if (!accepts(m_currentSetting.LogTypeSupport())) return;
    for (auto& list : m_exclusionLists)
        if (list.IsExcluded(message)) return;
    // The message stays and only its trace goes, before queueing, so that unwanted traces take no
    // memory there.
    if (!accepts(m_currentSetting.StackTraceExtractionPerLogType())) stackTrace.clear();
    m_logQueue.Push({type, std::move(message), std::move(stackTrace)});
    // Counted only after the push, so a count the main thread takes is backed by messages in the
    // queue. The other way round it could take the count, find nothing and leave the message
    // behind uncounted.
    ++m_queued;
}

void QXLogHandler::EnableExclusionList(std::string_view name, bool enabled)
{
    // An unknown name changes nothing; of several lists with the same name only the first is
    // switched.
    auto list = std::ranges::find(m_exclusionLists, name, &ExclusionList::Name);
    if (list != m_exclusionLists.end()) list->SetEnabled(enabled);
}

void QXLogHandler::OnFrame()
{
    // First, so that the size check already includes this frame's messages.
    LogQueueUpdate();
    LogSizeCheckTresholdForAutoExport();
}

// Counts message and trace, not the labels the export adds: 40 plain characters with a trace of
// 200 make 240. Adding and dropping both use it, so the total comes out even.
static int64_t SizeOf(const QXLogMessage& message)
{
    return int64_t(Utf16Length(message.Message) + Utf16Length(message.StackTrace));
}

// Takes what is there now: what listeners log meanwhile waits for the next frame.
void QXLogHandler::LogQueueUpdate()
{
    std::exception_ptr failure; // told once: that is a message, too, and the same listener will hear it
    // Reads and resets the count in one step, so that nothing counted in between is lost. With 3
    // queued and a listener logging one more, this loop still ends after 3.
    for (int count = m_queued.exchange(0); count > 0; --count) {
        auto message = m_logQueue.Pop();
        if (!message) return;
        m_currentLogByteSize += SizeOf(*message);
        m_logMessages.push_back(*message);
        try {
            // Listeners get the local message, not the one in the list, so a listener that flushes
            // the log doesn't take it away from the next.
            OnLogMessageReceived.Fire(*message);
        } catch (...) {
            // A listener that throws doesn't keep the remaining messages from being delivered. Of
            // several failures the last is reported.
            failure = std::current_exception();
        }
    }
    if (failure) PublishException(failure, "a listener of the developers' log");
}

// A limit of 5 gives 5000 messages; 0 or less counts as 10 and gives 10,000.
int QXLogHandler::GetEstimatedLogMessagesCount() const
{
    int limit = m_currentSetting.MaxLogSizeInMB();
    return (limit > 0 ? limit : DefaultLogSizeInMB) * AverageLogMessagesPerMB;
}

// Messages still in the queue are untouched and arrive with the next update. The counter makes
// another export in the same second take a new name.
void QXLogHandler::LogFlush()
{
    m_logMessages.clear();
    m_currentLogByteSize = 0;
    m_nextExportSize = int64_t(m_currentSetting.MaxLogSizeInMB()) * BytesPerMB;
    ++m_flushes;
}

// --- files -----------------------------------------------------------------------------------------------------------

void QXLogHandler::LogSizeCheckTresholdForAutoExport()
{
    int64_t limit = int64_t(m_currentSetting.MaxLogSizeInMB()) * BytesPerMB;
    // Compared with the next export size and not the limit, because a failed export moves that
    // mark up.
    if (limit <= 0 || m_currentLogByteSize < m_nextExportSize) return;
    if (LogExport()) return LogFlush();
    // Tried again when as much has come in once more. A full disk must not fill the memory, too.
    if (m_currentLogByteSize >= 10 * limit) DropOldest(9 * limit);
    // With a limit of 5, a failure at 5,000,000 puts the next try at 10,000,000. At 50,000,000 the
    // list is cut to about 45,000,000, and the try after that comes near 50,000,000 again.
    m_nextExportSize = m_currentLogByteSize + limit;
}

void QXLogHandler::DropOldest(int64_t sizeToKeep)
{
    auto kept = m_logMessages.begin();
    // Drops whole messages until the rest fits, so it may end below the target: sizes 4, 5 and 6
    // with 9 to keep leave only the 6. Erasing them together afterwards moves the rest just once.
    for (; m_currentLogByteSize > sizeToKeep && kept != m_logMessages.end(); ++kept)
        m_currentLogByteSize -= SizeOf(*kept);
    m_logMessages.erase(m_logMessages.begin(), kept);
}

void QXLogHandler::ExportAtStage(ExportStages stage)
{
    if (!HasAny(m_currentSetting.LogExportStage(), stage)) return;
    LogQueueUpdate(); // what was logged last is often why the program ends
    // Emptied after a successful write, so a pause followed by a quit doesn't write the same
    // messages twice. After a failure they stay for a later try.
    if (LogExport()) LogFlush();
}

// By the second. Once the list has been emptied, what follows in the same second takes a number: it would replace more
// than it holds.
std::string QXLogHandler::ExportName()
{
    DateTime now = Time::DeviceLocal();
    std::string date = now.ToText("d"), time = StringExtensions::RemoveWhitespace(now.ToText("T"));
    // Slashes would be read as folders, and Windows refuses colons in file names. A time such as
    // 9:05:07 PM ends up as 9-05-07PM.
    std::ranges::replace(date, '/', '-');
    std::ranges::replace(time, ':', '-');
    std::string name = date + "_" + time;
    if (name != m_exportName) m_flushes = 0;
    m_exportName = name;
    // The first export of a second has the plain name; after one flush the next ends in _2.
    // Without a flush the name is reused, as the list still holds what was written.
    return m_flushes ? name + "_" + ToText(m_flushes + 1) : name;
}

bool QXLogHandler::LogExport()
{
    auto formats = m_currentSetting.LogExportFormat();
    // No format chosen counts as success, so at the size limit the list is emptied without a file.
    if (!HasAny(formats, ExportFormats::All)) return true;
    auto folder = Files::Persistent() / m_currentSetting.ExportPath();
    auto name = ExportName();
    // Stands for a failure of the folder; a failed write puts its own reason here.
    std::string reason = "the folder can't be made";
    bool done = Files::CreateFolder(folder);
    // Takes the method and not its text, so a format is built only when it is wanted and nothing
    // has failed before it. All three build in the same buffer, so each must be written before the
    // next begins.
    auto write = [&](ExportFormats format, const char* ending, auto text) {
        if (done && HasAny(formats, format))
            done = Files::WriteAtomic(folder / (name + ending), (this->*text)(), &reason);
    };
    write(ExportFormats::Txt, ".txt", &QXLogHandler::LogGetInTextFormat);
    write(ExportFormats::Json, ".json", &QXLogHandler::LogGetInJsonFormat);
    write(ExportFormats::Markdown, ".md", &QXLogHandler::LogGetInMarkdownFormat);
    // Reported once per run of failures, since the report is itself logged and would add to the
    // list at each retry. A success arms it again.
    if (!done && !m_exportFails) Log::Error("The log can't be written to " + folder.string() + ": " + reason);
    m_exportFails = !done;
    return done;
}

const std::string& QXLogHandler::LogGetInTextFormat()
{
    m_text.clear();
    for (auto& message : m_logMessages) {
        m_text.append(NameOf(message.Type)).append(": ").append(message.Message).append("\n");
        if (message.HasStackTrace()) m_text.append("Stack trace:\n").append(message.StackTrace).append("\n");
    }
    return m_text;
}

// The messages follow one another as separate JSON texts, not as one array, so a reader has to
// take them one at a time.
const std::string& QXLogHandler::LogGetInJsonFormat()
{
    m_text.clear();
    for (auto& message : m_logMessages) m_text.append(ToJsonText(message, true)).append("\n");
    return m_text;
}

const std::string& QXLogHandler::LogGetInMarkdownFormat()
{
    // Indexed by the number of the log type, so the order must match that enum.
    static constexpr const char* colours[] = {"color:red; ", "color:red; ", "color:orange; ", "", "color:darkcyan; "};
    m_text.clear();
    for (auto& message : m_logMessages) {
        std::string type(NameOf(message.Type));
        if (message.HasStackTrace()) {
            std::string lines = ReplaceAll(message.StackTrace, "\n", "\n+ ");
            // A trace that ends with a line break would leave an empty list item: "a\nb\n" has
            // become "a\n+ b\n+ ", and this cuts it to "a\n+ b ".
            if (lines.ends_with("\n+ ")) lines.replace(lines.size() - 3, 2, "");
            // A type beyond the table gets no colour instead of a read past its end.
            const char* colour = int(message.Type) < 5 ? colours[int(message.Type)] : "";
            m_text += "**<span style=\"" + std::string(colour) + "font-weight:bold\">" + type +
                      "</span>**: " + message.Message + "\n\n**Stack trace**:\n+ " + lines;
        } else
            m_text += "**" + type + "**: " + message.Message;
        // Asterisks draw a line here; dashes right below a line of text would turn it into a
        // heading.
        m_text += "\n*****\n";
    }
    return m_text;
}

} // namespace Krell
