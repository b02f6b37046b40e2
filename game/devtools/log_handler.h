// QXLogHandler keeps what is logged, on whatever thread, for the log console, and writes it to files: on request, when
// it has grown too large, and when the program pauses or quits. What is kept and where it goes stands in its asset.
#pragma once
#include "engine/base/signal.h"
#include "engine/threads/queue.h"
#include "game/core/exclusion_list.h"
#include "game/core/process_manager.h"
#include "game/devtools/log_message.h"

namespace Krell {

struct QXLogHandlerSetting {
    const std::string& Platform() const { return m_platform; }
    const std::string& ExportPath() const { return m_exportPath; }
    ExportFormats LogExportFormat() const { return m_logExportFormat; }
    SupportedLogTypes LogTypeSupport() const { return m_logTypeSupported; }
    SupportedLogTypes StackTraceExtractionPerLogType() const { return m_stackTraceExtractionPerLogType; }
    int MaxLogSizeInMB() const { return m_maxLogSizeInMB; }
    ExportStages LogExportStage() const { return m_logExportStage; }

    std::string m_platform;
    std::string m_exportPath = "Logs"; // below the persistent folder
    ExportFormats m_logExportFormat = ExportFormats::Txt;
    SupportedLogTypes m_logTypeSupported{};               // nothing is kept unless it is named here
    SupportedLogTypes m_stackTraceExtractionPerLogType{}; // whose traces are kept
    int m_maxLogSizeInMB = 0;                             // millions of characters; 0: no limit
    ExportStages m_logExportStage = ExportStages::OnAppQuit;
};
RECORD(QXLogHandlerSetting, m_platform, m_exportPath, m_logExportFormat, m_logTypeSupported,
       m_stackTraceExtractionPerLogType, m_maxLogSizeInMB, m_logExportStage)

class QXLogHandlerSettingDataAsset : public AssetObject {
    TYPE(QXLogHandlerSettingDataAsset)
public:
    const QXLogHandlerSetting* GetPlatformSetting() const; // none when there is no entry for this platform
    const std::vector<ExclusionList>& LogExclusionList() const { return m_logExclusionList; }

private:
    std::vector<QXLogHandlerSetting> m_platformSettings;
    std::vector<ExclusionList> m_logExclusionList;
};

class QXLogHandler : public Component, public ISystem {
    TYPE(QXLogHandler)
public:
    static constexpr int BytesPerMB = 1'000'000, AverageLogMessagesPerMB = 1000, DefaultLogSizeInMB = 10;

    const std::vector<QXLogMessage>& LogMessages() const { return m_logMessages; } // the oldest first
    Signal<const QXLogMessage&> OnLogMessageReceived; // on the main thread, once the message stands in the list

    bool LogExport(); // false when a file could not be written
    void LogFlush();
    int GetEstimatedLogMessagesCount() const;
    void EnableExclusionList(std::string_view name, bool enabled);

    // The whole list as one text, valid until the next of these calls.
    const std::string& LogGetInTextFormat();
    const std::string& LogGetInJsonFormat();
    const std::string& LogGetInMarkdownFormat();

    void LogMessageReceiveThreaded(std::string message, std::string stackTrace, LogType type); // any thread

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { m_subscription.Cut(); }
    void OnFrame() override;
    void OnPause(bool) override { ExportAtStage(ExportStages::OnAppPause); }
    void OnQuit() override { ExportAtStage(ExportStages::OnAppQuit); }
    void OnDestroy() override { ProcessManager::UnregisterSystem(Ref<ISystem>(this)); }

private:
    void LogQueueUpdate();
    void LogSizeCheckTresholdForAutoExport();
    void ExportAtStage(ExportStages stage);
    void DropOldest(int64_t sizeToKeep);
    std::string ExportName();

    Asset<QXLogHandlerSettingDataAsset> m_settingsAsset;
    QXLogHandlerSetting m_currentSetting; // these two don't change while messages come in
    std::vector<ExclusionList> m_exclusionLists;
    Queue<QXLogMessage> m_logQueue;
    std::atomic<int> m_queued = 0;
    Connection m_subscription;

    std::vector<QXLogMessage> m_logMessages;
    std::string m_text;
    int64_t m_currentLogByteSize = 0, m_nextExportSize = 0; // in UTF-16 units
    std::string m_exportName;                               // of the last export, and how often its list was emptied
    int m_flushes = 0;
    bool m_exportFails = false;
};

} // namespace Krell
