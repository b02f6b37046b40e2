// The queue behind Analytics.
//
//     pushed -> (waits for late data) -> m_queue -> an upload -> gone
//                                           ^          | failed: to the end of the queue, in the end into a file
//                                           |          | not allowed yet: m_manualQueues[0], until it is
#include "game/platform/analytics/analytics.h"
#include "engine/base/number.h"
#include "engine/files/files.h"
#include "game/core/http_request.h"
#include "game/core/output.h"
#include "game/core/qx_coroutine.h"
#include <deque>

namespace Ostrel::Analytics {

namespace {

struct AnalyticsEventDataHolder {
    std::string m_data; // JSON
    int m_eventAttempts = 0;
};
using Events = std::vector<AnalyticsEventDataHolder>;
using Status = HTTPRequestBehaviour::Status;

constexpr int kRefused = 0; // the manual queue of events that may not be sent yet
constexpr size_t kMaxLateEvents = 10;
// Of a file that may never leave. To cut it takes longer than a frame: it grows to more than they need first.
constexpr size_t kMaxStoredLines = 1000, kMaxStoredBytes = 2'000'000;
constexpr float kTimeout = 10;
constexpr const char* kEventIndexKey = "EventIndexKey";

Files::Path PathOf(std::string_view name) { return Files::Persistent() / name; }
Files::Path PendingFile() { return PathOf("pending_events.log"); }
Files::Path FailedFile() { return PathOf("failed_events.log"); }
Files::Path PersistentDataFile() { return PathOf("persistent_data.log"); }
Files::Path ManualFile(int category) { return PathOf("manual_events_" + ToText(category) + ".log"); }

// --- files: one event a line ----------------------------------------------------------------------------------------

void SaveAnalyticsEvents(const Events& events, const Files::Path& path)
{
    std::vector<std::string> lines;
    for (auto& event : events)
        lines.push_back("{\"data\":" + event.m_data + ", \"event_attempts\":" + ToText(event.m_eventAttempts) + "}");
    std::string reason;
    if (!lines.empty() && !Files::AppendLines(path, lines, &reason)) QXOutput::LogError(reason);
}

// What nobody may ever fetch: the newest lines are kept.
void SaveNewestEvents(const Events& events, const Files::Path& path)
{
    SaveAnalyticsEvents(events, path);
    if (events.empty() || Files::Size(path).value_or(0) <= kMaxStoredBytes) return;
    auto lines = Files::ReadLines(path);
    if (!lines || lines->size() <= kMaxStoredLines) return;
    std::string text, reason;
    for (auto& line : std::span(*lines).last(kMaxStoredLines)) (text += line) += '\n';
    if (!Files::WriteAtomic(path, text, &reason)) QXOutput::LogError(reason);
}

// The file goes with it. One that can't be read stays: it may be readable next time.
Events LoadAnalyticsEvents(const Files::Path& path, size_t most = SIZE_MAX)
{
    Events events;
    auto lines = Files::Exists(path) ? Files::ReadLines(path) : std::nullopt;
    if (!lines) return events;
    for (auto& line : std::span(*lines).last(std::min(lines->size(), most))) {
        auto json = JSONSerializer::Decode(line);
        auto* table = dynamic_cast<JSONHashtable*>(json.get());
        auto* data = table ? table->GetObject("data") : nullptr;
        if (data) data->Encode(events.emplace_back("", table->GetInt("event_attempts")).m_data);
    }
    if (!Files::Delete(path)) QXOutput::LogError("Analytics can't delete " + path.string());
    return events;
}

// Lines of one member each, {"key":"value"}; the last one with the key counts.
std::optional<std::string> LoadFromPersistentData(std::string_view key)
{
    auto lines = Files::Exists(PersistentDataFile()) ? Files::ReadLines(PersistentDataFile()) : std::nullopt;
    if (!lines) return {};
    std::optional<std::string> value = "";
    for (auto& line : *lines) {
        auto json = JSONSerializer::Decode(line);
        auto* table = dynamic_cast<JSONHashtable*>(json.get());
        std::string text;
        if (table && table->ContainsKey(key))
            value = table->TryGetString(key, text) ? std::optional(text) : std::nullopt;
    }
    return value;
}
void SaveToPersistentData(std::string_view key, const std::string& value)
{
    std::string text;
    for (auto& line : Files::ReadLines(PersistentDataFile()).value_or(std::vector<std::string>())) {
        auto json = JSONSerializer::Decode(line);
        auto* table = dynamic_cast<JSONHashtable*>(json.get());
        if (!line.empty() && !(table && table->ContainsKey(key))) text += line + "\n";
    }
    text += "{\"" + std::string(key) + "\":\"" + value + "\"}\n";
    std::string reason;
    if (!Files::WriteAtomic(PersistentDataFile(), text, &reason)) QXOutput::LogError(reason);
}

} // namespace

// --- the system -----------------------------------------------------------------------------------------------------

class AnalyticsSystem : public Object {
    TYPE(AnalyticsSystem)
public:
    void Initialise(std::unique_ptr<IAnalyticsSettings> settings);
    void ApplicationPause(bool paused);
    void Shutdown();
    void Push(AnalyticsEventPtr<> event);

    std::unique_ptr<IAnalyticsSettings> m_settings; // none: not initialised
    int m_eventIndex = 0;

private:
    void Enqueue(AnalyticsEventPtr<> event);
    void TryPumpEventQueue();
    void SendAnalyticsEvents(Events events, bool writeBack, bool isPump);
    void OnAnswer(Status status, Events events, bool writeBack, bool isPump);
    void StoreAnalyticsEvents();
    void RestoreAnalyticsEvents();
    void RestoreManualQueues();
    void RestoreEventIndex();
    void ClearAnalyticsEventsCached();
    void AskLateEvents();
    Routine Watch();

    std::deque<AnalyticsEventDataHolder> m_queue;
    std::map<int, Events> m_manualQueues;         // by category. Others than kRefused are only kept.
    std::deque<AnalyticsEventPtr<>> m_lateEvents; // the oldest first
    bool m_postInProgress = false;
    RoutineHandle m_watch;
};
DESCRIBE(AnalyticsSystem, Object) {}

static Session<std::unique_ptr<AnalyticsSystem>> s_system([] { return std::make_unique<AnalyticsSystem>(); });

void AnalyticsSystem::Initialise(std::unique_ptr<IAnalyticsSettings> settings)
{
    if (m_settings) return QXOutput::LogError("Analytics has already been initialised!");
    if (!settings) return QXOutput::LogError("You cannot set analytics settings to null");
    auto require = [](bool holds, const char* error) {
        if (!holds) QXOutput::LogError(error);
    };
    require(!settings->GameID().empty(), "GameID in analytics settings cannot be empty or null!");
    require(!settings->Environment().empty(), "Environment in analytics settings cannot be empty or null!");
    require(!settings->ServerBaseURL().empty(), "ServerBaseURL in analytics settings cannot be null!");
    require(settings->MaxQueueLength() > 0, "MaxQueueLength in analytics settings cannot be 0 or negative!");
    require(settings->MaxSendAttempts() > 0, "MaxSendAttempts in analytics settings cannot be 0 or negative!");
    m_settings = std::move(settings);
    RestoreAnalyticsEvents();
    // They have used up their attempts: one more, then they are dropped.
    if (auto failed = LoadAnalyticsEvents(FailedFile(), kMaxStoredLines); !failed.empty())
        SendAnalyticsEvents(std::move(failed), false, false);
    m_watch = QXCoroutine::Instance()->StartRoutine(Watch());
}

void AnalyticsSystem::Shutdown()
{
    if (!m_settings) return;
    StoreAnalyticsEvents();
    m_lateEvents.clear();
    Routines::Stop(std::exchange(m_watch, {}));
    m_settings = nullptr;
    m_eventIndex = 0;
}

void AnalyticsSystem::ApplicationPause(bool paused)
{
    if (!m_settings) return;
    if (paused)
        StoreAnalyticsEvents();
    else
        RestoreAnalyticsEvents();
}

// --- from the game to the queue -------------------------------------------------------------------------------------

void AnalyticsSystem::Push(AnalyticsEventPtr<> event)
{
    if (!m_settings || !event) return;
    if (!m_settings->IsAnalyticsEventsCollectionAllowed()) return ClearAnalyticsEventsCached();
    if (event->IsLateDataReady()) return Enqueue(std::move(event));
    if (m_lateEvents.size() == kMaxLateEvents) m_lateEvents.pop_front();
    m_lateEvents.push_back(std::move(event));
}

void AnalyticsSystem::Enqueue(AnalyticsEventPtr<> event)
{
    event->SetLateData();
    event->CreateData()->Encode(m_queue.emplace_back().m_data);
    event = nullptr;
    TryPumpEventQueue();
}

void AnalyticsSystem::AskLateEvents()
{
    for (size_t i = 0; i < m_lateEvents.size();) {
        if (m_lateEvents[i]->IsLateDataReady()) {
            auto event = std::move(m_lateEvents[i]);
            m_lateEvents.erase(m_lateEvents.begin() + ptrdiff_t(i));
            Enqueue(std::move(event));
        } else
            ++i;
    }
}

Routine AnalyticsSystem::Watch()
{
    for (;;) {
        co_await NextFrame();
        if (!m_settings->IsAnalyticsEventsCollectionAllowed()) ClearAnalyticsEventsCached();
        AskLateEvents();
        auto refused = m_manualQueues.find(kRefused);
        if (refused != m_manualQueues.end() && m_settings->IsAnalyticsEventsSendingAllowed())
            SendAnalyticsEvents(std::move(m_manualQueues.extract(refused).mapped()), true, false);
    }
}

void AnalyticsSystem::ClearAnalyticsEventsCached()
{
    m_queue.clear();
    m_manualQueues.clear();
    m_lateEvents.clear();
}

// --- from the queue to the receiver ---------------------------------------------------------------------------------

void AnalyticsSystem::TryPumpEventQueue()
{
    if (!m_settings || m_postInProgress) return;
    auto length = size_t(std::max(m_settings->MaxQueueLength(), 1));
    if (m_queue.size() < length) return;
    m_postInProgress = true;
    auto end = m_queue.begin() + ptrdiff_t(length);
    Events events(std::move_iterator(m_queue.begin()), std::move_iterator(end));
    m_queue.erase(m_queue.begin(), end);
    SendAnalyticsEvents(std::move(events), true, true);
}

void AnalyticsSystem::SendAnalyticsEvents(Events events, bool writeBack, bool isPump)
{
    bool isAllowed = m_settings->IsAnalyticsEventsSendingAllowed();
    std::string address = m_settings->ServerBaseURL();
    if (!isAllowed || address.empty()) {
        if (isPump) m_postInProgress = false;
        if (isAllowed) return SaveNewestEvents(events, PathOf("telemetry_events.log"));
        auto& refused = m_manualQueues[kRefused];
        std::ranges::move(events, std::back_inserter(refused));
        return;
    }
    std::string body = "[";
    for (auto& event : events) (body += body.size() > 1 ? ", " : "") += event.m_data;
    body += "]";
    auto sent = std::make_shared<Events>(std::move(events));
    HTTPRequestBehaviour::post(
        address, {AsBytes(body), "application/json"}, kTimeout,
        [=, this](Status status, JsonPtr<JSONHashtable>) { OnAnswer(status, std::move(*sent), writeBack, isPump); });
}

void AnalyticsSystem::OnAnswer(Status status, Events events, bool writeBack, bool isPump)
{
    if (isPump) m_postInProgress = false;
    if (status != Status::Success) {
        for (auto& event : events) ++event.m_eventAttempts;
        if (!m_settings) return SaveAnalyticsEvents(events, PendingFile()); // the game ends; the next one tries again
        Events failed;
        for (auto& event : events) {
            if (event.m_eventAttempts > m_settings->MaxSendAttempts())
                failed.push_back(std::move(event));
            else
                m_queue.push_back(std::move(event));
        }
        if (writeBack) SaveNewestEvents(failed, FailedFile());
    }
    TryPumpEventQueue();
}

// --- over a pause and a restart -------------------------------------------------------------------------------------

void AnalyticsSystem::StoreAnalyticsEvents()
{
    SaveAnalyticsEvents(Events(std::move_iterator(m_queue.begin()), std::move_iterator(m_queue.end())), PendingFile());
    m_queue.clear();
    for (auto& [category, events] : m_manualQueues) SaveAnalyticsEvents(events, ManualFile(category));
    m_manualQueues.clear();
    if (m_settings->PersistentEventIndex()) SaveToPersistentData(kEventIndexKey, ToText(m_eventIndex));
}

void AnalyticsSystem::RestoreAnalyticsEvents()
{
    std::ranges::move(LoadAnalyticsEvents(PendingFile()), std::back_inserter(m_queue));
    RestoreManualQueues();
    if (m_settings->PersistentEventIndex()) RestoreEventIndex();
}

void AnalyticsSystem::RestoreManualQueues()
{
    for (auto& path : Files::List(Files::Persistent(), "manual_events_*.log")) {
        std::string name = path.stem().string(), last = name.substr(name.rfind('_') + 1);
        auto category = Parse<int32_t>(last);
        if (!category) {
            QXOutput::LogError("Category '" + last + "' of saved Manual Analytics Event Queue is not a valid integer.");
            continue;
        }
        if (auto events = LoadAnalyticsEvents(path); !events.empty())
            std::ranges::move(events, std::back_inserter(m_manualQueues[*category]));
    }
}

void AnalyticsSystem::RestoreEventIndex()
{
    auto text = LoadFromPersistentData(kEventIndexKey);
    if (!text) return;
    if (auto index = Parse<int32_t>(*text))
        m_eventIndex = std::max(m_eventIndex, *index);
    else
        QXOutput::LogError("Unable to load EventIndexKey from file");
}

// --- the door -------------------------------------------------------------------------------------------------------

void Initialise(std::unique_ptr<IAnalyticsSettings> settings) { (*s_system)->Initialise(std::move(settings)); }
void ApplicationPause(bool paused) { (*s_system)->ApplicationPause(paused); }
void Shutdown() { (*s_system)->Shutdown(); }
void PushAnalyticsEventToAutomaticQueue(AnalyticsEventPtr<> event) { (*s_system)->Push(std::move(event)); }
int GetEventIndex() { return GetAnalyticsSettings() ? (*s_system)->m_eventIndex++ : -1; }
void ResetEventIndex() { (*s_system)->m_eventIndex = 0; }
const IAnalyticsSettings* GetAnalyticsSettings() { return (*s_system)->m_settings.get(); }

} // namespace Ostrel::Analytics
