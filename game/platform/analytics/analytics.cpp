/*
 * Gathers events in memory, uploads them as JSON arrays and keeps in files those that have to
 * wait. A pushed event becomes a holder of its JSON table and its count of failed uploads;
 * TryPumpEventQueue cuts batches of holders from the queue, and SendAnalyticsEvents posts, parks
 * or files them. The answer runs AnalyticsServerCallback, which takes failed events back and pumps
 * again, so one upload draws the next. m_postInProgress keeps the queue to one upload at a time.
 * Sending and storing read m_settings, so Initialise sets it first and Shutdown clears it after
 * storing.
 */
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/files/files.h"
#include "game/core/output.h"
#include "game/core/qx_coroutine.h"
#include "game/platform/analytics/analytics_system.h"

namespace Ostrel::Analytics {

DESCRIBE(AnalyticsSystem, Object) {}
DESCRIBE(QXAnalyticsConfigurationAsset, SystemConfigurationAsset) { MEMBERS(EnableEditorDataGeneration) }

static Session<std::unique_ptr<IAnalytics>> s_system([]() -> std::unique_ptr<IAnalytics> {
    return std::make_unique<AnalyticsSystem>();
});
IAnalytics& System() { return **s_system; }

// --- an event on its way ---------------------------------------------------------------------------------------------

JsonPtr<AnalyticsEventDataHolder> AnalyticsEventDataHolder::Create(JsonPtr<JSONHashtable> data, int attempts)
{
    auto holder = Spawn();
    holder->m_data = std::move(data);
    holder->m_eventAttempts = attempts;
    return holder;
}
JsonPtr<> AnalyticsEventDataHolder::Clone() const
{
    JsonPtr<JSONHashtable> data(m_data ? static_cast<JSONHashtable*>(m_data->Clone().release()) : nullptr);
    return Create(std::move(data), m_eventAttempts);
}
void AnalyticsEventDataHolder::Release()
{
    m_data = nullptr;
    JSONObjectPooled::Release();
}
void AnalyticsEventDataHolder::Reset()
{
    m_data = nullptr;
    m_eventAttempts = 0;
}

// --- files -----------------------------------------------------------------------------------------------------------

namespace {

using Events = AnalyticsSystem::Events;
using Status = HTTPRequestBehaviour::Status;
using Lines = std::vector<std::string>;

constexpr int kRefused = 0; // the manual list of events that may not be sent yet; the others are only kept
constexpr size_t kMaxLateEvents = 10;
// Of a file that may never leave. To cut it takes longer than a frame: it grows to more than they need first.
constexpr size_t kMaxStoredLines = 1000, kMaxStoredBytes = 2'000'000;
constexpr float kTimeout = 10;
constexpr const char* kEventIndexKey = "EventIndexKey";

Files::Path PathOf(std::string_view name) { return Files::Persistent() / name; }
Files::Path PendingFile() { return PathOf("pending_events.log"); }
Files::Path FailedFile() { return PathOf("failed_events.log"); }
Files::Path PersistentDataFile() { return PathOf("persistent_data.log"); }
// RestoreManualQueues finds these files by pattern and reads the category back from behind the
// last underscore, so both must change together.
Files::Path ManualFile(int category) { return PathOf("manual_events_" + ToText(category) + ".log"); }

void WriteToDisk(const Files::Path& path, std::span<const std::string> lines, bool overwrite)
{
    std::string text, reason;
    if (overwrite)
        for (auto& line : lines) (text += line) += '\n';
    bool isWritten = overwrite ? Files::WriteAtomic(path, text, &reason) : Files::AppendLines(path, lines, &reason);
    if (!isWritten) QXOutput::LogError(reason);
}
// None: it isn't there, or can't be read. Then it stays: it may be readable next time.
std::optional<Lines> ReadFromDisk(const Files::Path& path, bool deleteSource)
{
    if (!Files::Exists(path)) return {};
    auto lines = Files::ReadLines(path);
    if (!lines) QXOutput::LogError("Analytics can't read " + path.string());
    // Deleted only once the lines are in memory. Since saving appends, a file left in place would
    // bring the same events again at the next restore.
    if (lines && deleteSource && !Files::Delete(path)) QXOutput::LogError("Analytics can't delete " + path.string());
    return lines;
}

// One event a line.
void SaveAnalyticsEvents(const Events& events, const Files::Path& path)
{
    Lines lines;
    for (auto& event : events) {
        // Without a table Encode writes nothing, and the line would not be valid JSON.
        if (!event->CheckIsValid()) continue;
        auto& line = lines.emplace_back("{\"data\":");
        event->Encode(line);
        line += ", \"event_attempts\":" + ToText(event->EventAttempts()) + "}";
    }
    // Appends, because the file may still hold events from an earlier save, such as an upload that
    // failed after Shutdown.
    if (!lines.empty()) WriteToDisk(path, lines, false);
}

// What nobody may ever fetch: the newest lines are kept.
void SaveNewestEvents(const Events& events, const Files::Path& path)
{
    SaveAnalyticsEvents(events, path);
    if (events.empty() || Files::Size(path).value_or(0) <= kMaxStoredBytes) return;
    auto lines = ReadFromDisk(path, false);
    // Both limits must be passed: 1500 lines of 1500 bytes make 2,250,000 bytes and are cut to the
    // last 1000, while 900 lines of 3000 bytes stay whole.
    if (lines && lines->size() > kMaxStoredLines) WriteToDisk(path, std::span(*lines).last(kMaxStoredLines), true);
}

Events LoadAnalyticsEvents(const Files::Path& path, size_t most = SIZE_MAX)
{
    Events events;
    auto lines = ReadFromDisk(path, true).value_or(Lines());
    // The smaller count is taken because last() must not ask for more lines than there are.
    for (auto& line : std::span(lines).last(std::min(lines.size(), most))) {
        auto json = JSONSerializer::Decode(line);
        auto* table = dynamic_cast<JSONHashtable*>(json.get());
        auto* data = table ? table->GetObject("data") : nullptr;
        if (!data) continue;
        // The table found belongs to the decoded line, which is gone after this pass of the loop,
        // so the holder gets a copy of its own.
        JsonPtr<JSONHashtable> copy(static_cast<JSONHashtable*>(data->Clone().release()));
        events.push_back(AnalyticsEventDataHolder::Create(std::move(copy), table->GetInt("event_attempts")));
    }
    return events;
}

// Lines of one member each, {"key":"value"}; the last one with the key counts.
std::optional<std::string> LoadFromPersistentData(std::string_view key)
{
    auto lines = ReadFromDisk(PersistentDataFile(), false);
    if (!lines) return {};
    // A readable file without the key yields an empty text; no value at all means that the file
    // couldn't be read or that the key holds something other than a string.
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
    auto lines = ReadFromDisk(PersistentDataFile(), false).value_or(Lines());
    // Drops empty lines and the old value of this key. Lines with other keys stay, as do those
    // that can't be decoded.
    std::erase_if(lines, [=](auto& line) {
        auto json = JSONSerializer::Decode(line);
        auto* table = dynamic_cast<JSONHashtable*>(json.get());
        return line.empty() || (table && table->ContainsKey(key));
    });
    // The value goes in unescaped, so it must hold no quotes or backslashes. The event index is
    // plain digits: 42 gives {"EventIndexKey":"42"}.
    lines.push_back("{\"" + std::string(key) + "\":\"" + value + "\"}");
    WriteToDisk(PersistentDataFile(), lines, true);
}

} // namespace

// --- start and end ---------------------------------------------------------------------------------------------------

void AnalyticsSystem::Initialise(std::unique_ptr<IAnalyticsSettings> settings)
{
    if (IsInitialised()) return QXOutput::LogError("Analytics has already been initialised!");
    if (!settings) return QXOutput::LogError("You cannot set analytics settings to null");
    // These checks only log; the settings are taken all the same. TryPumpEventQueue, for one,
    // raises a queue length below 1 to 1.
    auto require = [](bool holds, const char* error) {
        if (!holds) QXOutput::LogError(error);
    };
    require(!settings->GameID().empty(), "GameID in analytics settings cannot be empty or null!");
    require(!settings->Environment().empty(), "Environment in analytics settings cannot be empty or null!");
    require(!settings->ServerBaseURL().empty(), "ServerBaseURL in analytics settings cannot be null!");
    require(settings->MaxQueueLength() > 0, "MaxQueueLength in analytics settings cannot be 0 or negative!");
    require(settings->MaxSendAttempts() > 0, "MaxSendAttempts in analytics settings cannot be 0 or negative!");
    // Must come before the restoring and resending, which read it. Restored events are only queued
    // here; the next push or the end of an upload sets them moving.
    m_settings = std::move(settings);
    RestoreAnalyticsEvents();
    ResendFailedEventsFromDisk();
    m_watch = QXCoroutine::Instance()->StartRoutine(Watch());
}

void AnalyticsSystem::Shutdown()
{
    if (!IsInitialised()) return;
    // Storing asks the settings whether to save the event index, so it comes before they go.
    // Events still waiting for late data are not stored.
    StoreAnalyticsEvents();
    DropLateEvents();
    Routines::Stop(std::exchange(m_watch, {}));
    // From here on an upload that is still out and fails puts its events into the pending file
    // instead of the queue.
    m_settings = nullptr;
    m_eventIndex = 0;
}

// Events that wait for late data, and those in an upload, stay in memory through a pause; only the
// queue and the manual lists move to files and back.
void AnalyticsSystem::ApplicationPause(bool paused)
{
    if (!IsInitialised()) return;
    if (paused)
        StoreAnalyticsEvents();
    else
        RestoreAnalyticsEvents();
}

void AnalyticsSystem::ResetEventIndex()
{
    if (IsInitialised()) m_eventIndex = 0;
}

// --- from the game to the queue --------------------------------------------------------------------------------------

static JsonPtr<AnalyticsEventDataHolder> TakeData(AnalyticsEventPtr<> event)
{
    // The late data must be in the event before CreateData reads its members. The event itself is
    // released when this function ends; only its table travels on.
    event->SetLateData();
    return AnalyticsEventDataHolder::Create(event->CreateData(), 0);
}

void AnalyticsSystem::PushAnalyticsEventToAutomaticQueue(AnalyticsEventPtr<> event)
{
    if (!CanPushAnalyticsEvent(event.get())) return;
    if (event->IsLateDataReady()) return EnqueueAnalyticsEventToQueue(TakeData(std::move(event)));
    std::erase_if(m_lateEvents, [](auto wait) { return !wait; }); // whose data has come
    // With ten still waiting, an eleventh pushes out the one that has waited longest.
    if (m_lateEvents.size() == kMaxLateEvents) {
        Routines::Stop(m_lateEvents.front());
        m_lateEvents.pop_front();
    }
    m_lateEvents.push_back(QXCoroutine::Instance()->StartRoutine(EnqueueWhenReady(std::move(event))));
}
Routine AnalyticsSystem::EnqueueWhenReady(AnalyticsEventPtr<> event)
{
    // The event and this test live in the coroutine's frame, so the reference holds across the
    // wait.
    auto isReady = [&] { return event->IsLateDataReady(); };
    co_await Until(isReady);
    EnqueueAnalyticsEventToQueue(TakeData(std::move(event)));
}
void AnalyticsSystem::DropLateEvents()
{
    // The member is emptied before the first routine is stopped, so the loop runs over a list that
    // nothing else can change.
    for (auto wait : std::exchange(m_lateEvents, {})) Routines::Stop(wait);
}
void AnalyticsSystem::InternalProcessAnalyticsEventImmediately(AnalyticsEventPtr<> event)
{
    if (!CanPushAnalyticsEvent(event.get())) return;
    Events events;
    events.push_back(TakeData(std::move(event)));
    SendAnalyticsEvents(std::move(events), true, false);
}

bool AnalyticsSystem::CanPushAnalyticsEvent(const IAnalyticsEvent* event)
{
    // The order counts: the last question reads m_settings, and it also clears everything
    // collected when the answer is no.
    return IsInitialised() && event && CanAnalyticsEventsBeCollected();
}
// Once they can't, nothing stays of those that were.
bool AnalyticsSystem::CanAnalyticsEventsBeCollected()
{
    bool isAllowed = m_settings->IsAnalyticsEventsCollectionAllowed();
    if (!isAllowed) ClearAnalyticsEventsCached();
    return isAllowed;
}
void AnalyticsSystem::ClearAnalyticsEventsCached()
{
    // Files are left alone, and so are events in an upload; if that fails, RetryAnalyticsEvents
    // asks for permission again and drops them.
    m_queue.clear();
    m_manualLists.clear();
    DropLateEvents();
}

// Asks the settings anew each frame, since they don't announce a change. Events parked without
// consent thus leave in one upload soon after it is given. The loop ends only when Shutdown stops
// it.
Routine AnalyticsSystem::Watch()
{
    for (;;) {
        co_await NextFrame();
        if (!CanAnalyticsEventsBeCollected()) continue;
        if (m_manualLists.contains(kRefused) && m_settings->IsAnalyticsEventsSendingAllowed())
            InternalProcessManualQueue(kRefused, false);
    }
}

// --- from the queue to the receiver ----------------------------------------------------------------------------------

void AnalyticsSystem::EnqueueAnalyticsEventToQueue(JsonPtr<AnalyticsEventDataHolder> event)
{
    m_queue.push_back(std::move(event));
    TryPumpEventQueue();
}
Events AnalyticsSystem::DequeueAnalyticsEventsFromQueue(size_t count)
{
    // The count must not exceed the queue's size. Moving leaves emptied pointers behind, which the
    // erase then removes.
    auto end = m_queue.begin() + ptrdiff_t(count);
    Events events(std::move_iterator(m_queue.begin()), std::move_iterator(end));
    m_queue.erase(m_queue.begin(), end);
    return events;
}

void AnalyticsSystem::TryPumpEventQueue()
{
    if (!IsInitialised() || m_postInProgress) return;
    // With a length of 3 and 7 events waiting, 3 leave now and 3 after the answer; the last one
    // waits until two more have joined it.
    auto length = size_t(std::max(m_settings->MaxQueueLength(), 1));
    if (m_queue.size() < length) return;
    // Set before sending, because SendAnalyticsEvents clears it again when nothing is posted; set
    // afterwards, it would stay on and block the queue.
    m_postInProgress = true;
    SendAnalyticsEvents(DequeueAnalyticsEventsFromQueue(length), true, true);
}

void AnalyticsSystem::InternalProcessManualQueue(int category, bool checkCategory)
{
    auto list = m_manualLists.find(category);
    if (!IsInitialised() || list == m_manualLists.end()) return;
    if (checkCategory && category == kRefused)
        return QXOutput::LogError(
            Format("You can't use category {0}, it's a special category used internally", category));
    // The list leaves the map first, so that a refused send can start a new list 0 instead of
    // appending to the one being sent.
    SendAnalyticsEvents(std::move(m_manualLists.extract(list).mapped()), true, false);
}

void AnalyticsSystem::SendAnalyticsEvents(Events events, bool shouldWriteBackToDisk, bool isPostInProgress)
{
    bool isAllowed = m_settings->IsAnalyticsEventsSendingAllowed();
    std::string address = m_settings->ServerBaseURL();
    // Missing consent outweighs the rest: such events go to list 0 even when m_sendData is off,
    // and only permitted ones reach the telemetry file.
    if (!isAllowed || !m_sendData || address.empty()) {
        if (isPostInProgress) m_postInProgress = false;
        if (isAllowed) return SaveNewestEvents(events, PathOf("telemetry_events.log"));
        std::ranges::move(events, std::back_inserter(m_manualLists[kRefused]));
        return;
    }
    std::string body = "[";
    // The body holds just the bracket before the first event, so a comma goes in only from the
    // second on.
    for (auto& event : events) event->Encode(body += body.size() > 1 ? ", " : "");
    body += "]";
    HTTPRequestBehaviour::post(address, {AsBytes(body), "application/json"}, kTimeout,
                               AnalyticsServerCallback(std::move(events), shouldWriteBackToDisk, isPostInProgress));
}

HTTPRequestBehaviour::JSONResponseCallback
AnalyticsSystem::AnalyticsServerCallback(Events events, bool shouldWriteFailedEvents, bool isPostInProgress)
{
    // Shared, so that the callback can be copied, and can move the events out although its own
    // captures are const.
    auto sent = std::make_shared<Events>(std::move(events));
    return [=, this](Status status, JsonPtr<JSONHashtable>) {
        // The flag is cleared and failed events are queued before the pump, which can then send
        // them again at once.
        if (isPostInProgress) m_postInProgress = false;
        if (status != Status::Success) RetryAnalyticsEvents(std::move(*sent), shouldWriteFailedEvents);
        TryPumpEventQueue();
    };
}

void AnalyticsSystem::RetryAnalyticsEvents(Events events, bool shouldWriteFailedEvents)
{
    // Counted before any way out, so that the pending file also records this failure.
    for (auto& event : events) event->IncreaseEventAttempts();
    if (!IsInitialised()) return SaveAnalyticsEvents(events, PendingFile()); // the game ends; the next one tries again
    if (!CanAnalyticsEventsBeCollected()) return;
    Events failed;
    for (auto& event : events) {
        // With a limit of 3, the first three failures send an event back to the queue; the fourth
        // makes the count 4 and moves it to the failed ones.
        if (event->EventAttempts() > m_settings->MaxSendAttempts())
            failed.push_back(std::move(event));
        else
            m_queue.push_back(std::move(event));
    }
    if (shouldWriteFailedEvents) SaveNewestEvents(failed, FailedFile());
}

// --- over a pause and a restart --------------------------------------------------------------------------------------

void AnalyticsSystem::StoreAnalyticsEvents()
{
    SaveAnalyticsEvents(DequeueAnalyticsEventsFromQueue(m_queue.size()), PendingFile());
    for (auto& [category, events] : m_manualLists) SaveAnalyticsEvents(events, ManualFile(category));
    m_manualLists.clear();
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
        // From "manual_events_12.log" the stem is "manual_events_12" and the text behind its last
        // underscore "12".
        std::string name = path.stem().string(), last = name.substr(name.rfind('_') + 1);
        auto category = Parse<int32_t>(last);
        if (!category) {
            QXOutput::LogError("Category '" + last + "' of saved Manual Analytics Event Queue is not a valid integer.");
            continue;
        }
        // An empty result makes no entry, since Watch takes the mere presence of list 0 as work to
        // do.
        if (auto events = LoadAnalyticsEvents(path); !events.empty())
            std::ranges::move(events, std::back_inserter(m_manualLists[*category]));
    }
}

void AnalyticsSystem::RestoreEventIndex()
{
    auto text = LoadFromPersistentData(kEventIndexKey);
    if (!text) return;
    // The larger number wins, so none is given twice: after a restart 0 yields to a saved 40,
    // while after a pause a 43 in memory stays.
    if (auto index = Parse<int32_t>(*text))
        m_eventIndex = std::max(m_eventIndex, *index);
    else
        QXOutput::LogError("Unable to load EventIndexKey from file");
}

// They have used up their attempts: one more, then they are dropped.
void AnalyticsSystem::ResendFailedEventsFromDisk()
{
    // Loaded with a count of 4 against a limit of 3, an event that fails again reaches 5, and with
    // writing back turned off it isn't saved.
    if (auto failed = LoadAnalyticsEvents(FailedFile(), kMaxStoredLines); !failed.empty())
        SendAnalyticsEvents(std::move(failed), false, false);
}

} // namespace Ostrel::Analytics
