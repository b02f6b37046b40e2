/*
 * Records series of performance samples and turns them into grouped text. The manager owns the
 * groups and the series; a group holds layouts, a layout holds references, and a reference points
 * weakly to its series. Starting runs down that chain to the recorder, which keeps running as long
 * as one active reference to its series is left, and text is gathered back up the same way. Groups
 * come from the definitions in OnCreate or are made at run time for markers passed to
 * StartTrackingProfilerMarker.
 */
#include "game/devtools/profiler_data.h"
#include "engine/app/time.h"
#include "engine/base/format.h"
#include "engine/log/guard.h"
#include "game/util/string_extensions.h"
#include <cmath>
#include <numeric>

namespace Krell {

DESCRIBE(QXProfilerGroupDefinition, AssetObject)
{
    MEMBERS(m_groupName, m_description, m_category, m_shownByDefault, m_dataDefinition)
}
DESCRIBE(QXProfilerDataManager, Component, ISystem)
{
    MEMBERS(m_groupDefinitionArray, Action_ProfilerLogActiveDataSnapshot, Action_ProfilerLogDataSnapshot)
}

// --- numbers as people read them -------------------------------------------------------------------------------------

std::string QXProfilerUtils::FormatBytes(int64_t bytes)
{
    // Largest unit first, since the first one that fits is taken: 1536 bytes miss GiB and MiB and
    // give 1.5 KiB. Less than one KiB stays in bytes.
    constexpr std::pair<int64_t, const char*> units[] = {
        {BytesPerGibibyte, "#.0 GiB"}, {BytesPerMebibyte, "#.0 MiB"}, {BytesPerKibibyte, "#.0 KiB"}};
    for (auto [unit, pattern] : units)
        if (bytes >= unit) return *ToText(double(bytes) / double(unit), pattern);
    return *ToText(bytes, "# B");
}

std::string QXProfilerUtils::FormatMilliseconds(float milliseconds) { return Format("{0:0.0} ms", milliseconds); }

std::string QXProfilerUtils::FormatCount(int64_t count)
{
    struct Step {
        int64_t from;
        double unit;
        const char* pattern;
    };
    // Ordered from the top, as the first match wins: 1,250,000 becomes 1.25M, 123,400 becomes
    // 123.4k and 12,340 becomes 12.34k. Smaller counts are written out with separators.
    constexpr Step steps[] = {
        {100'000'000, 1e6, "0.#M"}, {1'000'000, 1e6, "0.##M"}, {100'000, 1e3, "0.#k"}, {10'000, 1e3, "0.##k"}};
    for (auto& step : steps)
        if (count >= step.from) return *ToText(double(count) / step.unit, step.pattern);
    return *ToText(count, "#,0");
}

QXProfilerLayoutDefinition::QXProfilerLayoutDefinition(QXProfilerMarker marker, uint32_t sampleCount, bool isShown)
    : m_name(QXProfilerMarkerConverter::GetName(marker))
{
    m_dataDefinitionList.push_back({marker, "", sampleCount, isShown, QXProfilerSampleType::Average});
}

// --- series ----------------------------------------------------------------------------------------------------------

void QXProfilerDataReference::ToggleVisible(bool visible)
{
    // Set before Start, which does nothing for a hidden reference.
    m_isVisible = visible;
    visible ? Start() : Stop();
}
void QXProfilerDataReference::Start()
{
    auto data = m_data.lock();
    // Starting twice, while hidden, or after the series is gone has no effect.
    if (m_isActive || !m_isVisible || !data) return;
    m_isActive = true;
    data->Start();
}
void QXProfilerDataReference::Stop()
{
    if (!m_isActive) return;
    // Cleared before the series is told, because QXProfilerData::Stop looks for references that
    // are still active and would find this one.
    m_isActive = false;
    if (auto data = m_data.lock()) data->Stop();
}
std::string QXProfilerDataReference::StatName() const
{
    auto data = m_data.lock();
    return data ? data->StatName() : "Disposed";
}
std::string QXProfilerDataReference::DisplayName() const
{
    auto data = m_data.lock();
    return data ? data->DisplayName() : "Disposed";
}
std::string QXProfilerDataReference::ToFormattedString() const
{
    auto data = m_data.lock();
    return data ? data->ToFormattedString() : "0";
}
static int64_t FigureOf(const std::weak_ptr<QXProfilerData>& series, QXProfilerSampleType type)
{
    auto data = series.lock();
    return data ? data->GetValue(type) : 0;
}
int64_t QXProfilerDataReference::LastValue() const { return FigureOf(m_data, QXProfilerSampleType::Last); }
int64_t QXProfilerDataReference::MinValue() const { return FigureOf(m_data, QXProfilerSampleType::Min); }
int64_t QXProfilerDataReference::MaxValue() const { return FigureOf(m_data, QXProfilerSampleType::Max); }
int64_t QXProfilerDataReference::AverageValue() const { return FigureOf(m_data, QXProfilerSampleType::Average); }

QXProfilerData::QXProfilerData(std::string statName, std::string displayName, ProfilerRecorder recorder,
                               SampleType sampleType, bool visibleByDefault)
    : m_statName(std::move(statName)), m_displayName(std::move(displayName)), m_recorder(std::move(recorder)),
      m_sampleType(sampleType), m_visibleByDefault(visibleByDefault)
{}

QXProfilerReference QXProfilerData::GetReference()
{
    // The series shares ownership of the reference while the reference holds it only weakly, so
    // the two do not keep each other alive. weak_from_this needs the series to be held by a
    // shared_ptr already, as the manager does.
    return m_referenceList.emplace_back(
        std::make_shared<QXProfilerDataReference>(weak_from_this(), m_visibleByDefault));
}
void QXProfilerData::Start()
{
    if (std::exchange(m_isActive, true)) return;
    m_recorder.Start();
}
void QXProfilerData::Stop()
{
    // The recorder stops with its last active reference. Its samples are dropped too, so the next
    // start does not mix in old ones, and until then the text is NA.
    if (std::ranges::any_of(m_referenceList, [](auto& reference) { return reference->IsActive(); })) return;
    m_isActive = false;
    m_recorder.Stop();
    m_recorder.Clear();
}
void QXProfilerData::Shutdown()
{
    m_isActive = false;
    m_recorder = {};
}

int64_t QXProfilerData::GetValue(SampleType type) const
{
    auto& samples = m_recorder.Samples();
    // Without samples the average would divide by zero and the other cases would read an empty
    // container.
    if (samples.empty()) return 0;
    switch (type) {
    case SampleType::Last: return samples.back();
    // Whole-number division drops the fraction: samples 5 and 6 average 5.
    case SampleType::Average: return std::reduce(samples.begin(), samples.end()) / int64_t(samples.size());
    case SampleType::Min: return std::ranges::min(samples);
    case SampleType::Max: return std::ranges::max(samples);
    }
    throw std::out_of_range("sampleType");
}

std::string QXProfilerData::ToFormattedString(SampleType type) const
{
    // NA sets a missing measurement apart from a measured 0.
    if (!m_recorder.IsValid() || m_recorder.Samples().empty()) return "NA";
    int64_t value = GetValue(type);
    switch (m_recorder.Unit()) {
    case ProfilerUnit::Undefined: return ToText(value);
    case ProfilerUnit::Nanoseconds: return QXProfilerUtils::FormatMilliseconds(float(double(value) / 1e6));
    case ProfilerUnit::Bytes: return QXProfilerUtils::FormatBytes(value);
    case ProfilerUnit::Count: return QXProfilerUtils::FormatCount(value);
    case ProfilerUnit::Percent: return *ToText(value, " 0.# %");
    case ProfilerUnit::Hertz: return *ToText(value, " # Hz");
    }
    throw std::out_of_range("unit");
}

// --- layouts and groups ----------------------------------------------------------------------------------------------

QXProfilerLayout::QXProfilerLayout(std::string name, LayoutFormat format, std::vector<QXProfilerReference> dataList)
    : m_name(std::move(name)), m_format(format), m_dataList(std::move(dataList))
{
    // AppendFormattedValueToString indexes the list without a check, so the constructor refuses a
    // layout that is too short: SingleValue needs one value, RelatedValues two. A ValueGroup may
    // be empty.
    size_t needed = format == LayoutFormat::SingleValue ? 1 : format == LayoutFormat::RelatedValues ? 2 : 0;
    if (m_dataList.size() < needed)
        throw std::invalid_argument("The profiler's layout '" + m_name + "' has too few values for its format.");
}
void QXProfilerLayout::Start()
{
    for (auto& data : m_dataList) data->Start();
}
void QXProfilerLayout::Stop()
{
    for (auto& data : m_dataList) data->Stop();
}

void QXProfilerLayout::AppendFormattedValueToString(std::string& text, bool activeOnly) const
{
    auto value = [&](const QXProfilerDataReference& data) {
        return data.IsVisible() || !activeOnly ? data.ToFormattedString() : std::string();
    };
    auto prefix = [](bool active) { return active ? "" : QXProfilerUtils::NotActivePrefix; };
    // With activeOnly, a pair is left out unless both its series run, and a ValueGroup omits idle
    // members but still prints its heading. Otherwise idle entries are printed too, with the
    // prefix in front. A pair reads like "Memory: 1.5 KiB / 2.0 KiB".
    switch (m_format) {
    case LayoutFormat::SingleValue: {
        auto& data = *m_dataList[0];
        if (activeOnly && !data.IsActive()) return;
        text.append(prefix(data.IsActive())).append(m_name + ": " + value(data) + "\n");
        return;
    }
    case LayoutFormat::RelatedValues: {
        bool active = m_dataList[0]->IsActive() && m_dataList[1]->IsActive();
        if (activeOnly && !active) return;
        text.append(prefix(active));
        text.append(m_name + ": " + value(*m_dataList[0]) + " / " + value(*m_dataList[1]) + "\n");
        return;
    }
    case LayoutFormat::ValueGroup:
        text.append(m_name + ":\n");
        for (auto& data : m_dataList)
            if (data->IsActive() || !activeOnly)
                text.append("   ")
                    .append(prefix(data->IsActive()))
                    .append(data->DisplayName() + " " + value(*data) + "\n");
        return;
    }
    throw std::invalid_argument("Unsupported format value. (m_format)");
}

void QXProfilerGroup::AddData(const QXProfilerLayoutDefinition& definition, std::vector<QXProfilerReference> references)
{
    m_layoutList.emplace_back(definition.m_name, definition.m_format, std::move(references));
}
void QXProfilerGroup::AddData(QXProfilerReference reference, std::string name)
{
    m_layoutList.emplace_back(std::move(name), LayoutFormat::SingleValue, std::vector{std::move(reference)});
}
void QXProfilerGroup::RemoveData(std::string_view name)
{
    // Searched from the back, so of several layouts with the same name the one added last goes.
    auto last =
        std::find_if(m_layoutList.rbegin(), m_layoutList.rend(), [&](auto& layout) { return layout.Name() == name; });
    if (last == m_layoutList.rend()) return;
    // Stopped first: the series still knows the reference after the layout is erased, and would go
    // on counting it as active.
    last->Stop();
    // A reverse iterator's base lies one element after it, hence next: for the middle one of three
    // layouts, next(last).base() is begin() + 1.
    m_layoutList.erase(std::next(last).base());
}
void QXProfilerGroup::ToggleVisible(bool visible)
{
    if (m_isVisible == visible) return;
    m_isVisible = visible;
    visible ? StartGroupProfiling() : StopGroupProfiling();
}
void QXProfilerGroup::StartGroupProfiling()
{
    // A hidden group is not started. StopGroupProfiling leaves m_isVisible as it is, so a later
    // start brings back the same groups.
    if (!m_isVisible) return;
    m_isActive = true;
    for (auto& layout : m_layoutList) layout.Start();
}
void QXProfilerGroup::StopGroupProfiling()
{
    m_isActive = false;
    for (auto& layout : m_layoutList) layout.Stop();
}
void QXProfilerGroup::AppendToString(std::string& text, bool appendOnlyActiveData) const
{
    if (appendOnlyActiveData && !m_isVisible) return;
    for (auto& layout : m_layoutList) layout.AppendFormattedValueToString(text, appendOnlyActiveData);
}

std::vector<QXProfilerReference> QXProfilerUtils::GetAllProfilerData(const QXProfilerGroup& group)
{
    std::vector<QXProfilerReference> all;
    for (auto& layout : group.LayoutList()) std::ranges::copy(layout.DataList(), std::back_inserter(all));
    return all;
}

// --- the manager -----------------------------------------------------------------------------------------------------

static int SampleCount(uint32_t asked)
{
    // A request for 0 samples becomes 1, and one above the maximum is cut to it.
    return int(std::clamp<uint32_t>(asked, 1, QXProfilerUtils::SampleBufferSizeMax));
}

void QXProfilerDataManager::OnCreate()
{
    Ref<ISystem> self(this);
    ProcessManager::RegisterSystem(self);
    // The handler captures a bare this, so OnDisable has to withdraw it.
    ProcessManager::SubscribeToAction(self, SystemAction::AppShutdown, [this](Object*) { Shutdown(); });
    for (auto& definition : m_groupDefinitionArray)
        if (definition) Guard(definition->Name(), [&] { AddGroup(*definition); });
}

void QXProfilerDataManager::AddGroup(const QXProfilerGroupDefinition& definition)
{
    auto group =
        std::make_shared<QXProfilerGroup>(definition.GroupName(), definition.Category(), definition.ShownByDefault());
    for (auto& layout : definition.DataLayout()) {
        std::vector<QXProfilerReference> references;
        for (auto& data : layout.m_dataDefinitionList) {
            auto name = data.StatName();
            // m_dataList is what keeps the series alive, as the references are weak. The result of
            // emplace_back is used only before the next insertion, which could invalidate it.
            auto& series = m_dataList.emplace_back(std::make_shared<QXProfilerData>(
                name, StringExtensions::IsBlank(data.m_displayName) ? name : data.m_displayName,
                ProfilerRecorder(definition.Category(), name, SampleCount(data.m_sampleBufferSize)), data.m_sampleType,
                data.m_isShownByDefault));
            references.push_back(series->GetReference());
        }
        group->AddData(layout, std::move(references));
    }
    // Added last, so a group with a layout that throws does not get into the list.
    m_groupList.push_back(std::move(group));
}

void QXProfilerDataManager::OnDisable()
{
    ProcessManager::UnsubscribeFromAction(Ref<ISystem>(this), SystemAction::AppShutdown);
    StopGroupProfiling();
}

void QXProfilerDataManager::Shutdown()
{
    m_groupList.clear();
    // Each series gives up its recorder explicitly, so that happens even if someone else still
    // holds the series when the list is cleared.
    for (auto& data : m_dataList) data->Shutdown();
    m_dataList.clear();
}

// --- frame times -----------------------------------------------------------------------------------------------------

void QXProfilerDataManager::OnFrame()
{
    // The samples count as seconds, whatever the Ms in the names suggests, which is why the rate
    // is simply 1 / average: 0.02 gives 50 FPS.
    m_framerateSamplesMs.push_back(Time::Delta());
    if (m_framerateSamplesMs.size() > FramerateSampleCount) m_framerateSamplesMs.pop_front();
    m_frameTime = GetFrameTimeInfo();
    // Halves to the even neighbour. While the game stands still there is no rate to tell.
    m_averageFPS = m_frameTime.AverageMs > 0 ? std::nearbyint(1 / m_frameTime.AverageMs) : 0;
}

QXProfilerDataManager::FrameTimeInfo QXProfilerDataManager::GetFrameTimeInfo() const
{
    auto& times = m_framerateSamplesMs;
    if (times.empty()) return {};
    return {std::accumulate(times.begin(), times.end(), 0.f) / float(times.size()), std::ranges::min(times),
            std::max(0.f, std::ranges::max(times)), times.back()};
}

// --- groups ----------------------------------------------------------------------------------------------------------

QXProfilerGroup* QXProfilerDataManager::FindGroup(QXProfilerCategory category, const std::string& name) const
{
    for (auto& group : m_groupList)
        if (group->Category == category && group->Name == name) return group.get();
    return nullptr;
}

static std::string KeyOf(QXProfilerCategory category, const std::string& group, const std::string& marker)
{
    // Adding and removing have to build the same key. The category is part of it because
    // FindGroup, too, tells apart groups of one name by their category.
    return group + std::string(NameOf(category)) + marker;
}

void QXProfilerDataManager::StartTrackingProfilerMarker(ProfilerMarker& marker, QXProfilerCategory category,
                                                        const std::string& groupName,
                                                        const std::string& markerDisplayName, uint32_t sampleBufferSize,
                                                        bool isNewGroupActiveByDefault, QXProfilerSampleType sampleType)
{
    auto series = std::make_shared<QXProfilerData>(markerDisplayName, markerDisplayName,
                                                   ProfilerRecorder(marker, SampleCount(sampleBufferSize)), sampleType,
                                                   isNewGroupActiveByDefault);
    // The key is claimed before a group is touched, so a duplicate throws and leaves the groups as
    // they were.
    if (!m_customDataList.emplace(KeyOf(category, groupName, markerDisplayName), series).second)
        throw std::invalid_argument("The profiler's group '" + groupName + "' already has '" + markerDisplayName +
                                    "'.");
    auto* group = FindGroup(category, groupName);
    if (!group)
        group =
            m_groupList.emplace_back(std::make_shared<QXProfilerGroup>(groupName, category, isNewGroupActiveByDefault))
                .get();
    auto reference = series->GetReference();
    group->AddData(reference, markerDisplayName);
    // Joining a running group starts recording at once if the reference is visible; otherwise the
    // marker waits for StartGroupProfiling.
    if (group->IsActive()) reference->Start();
}

void QXProfilerDataManager::StopTrackingProfilerMarker(QXProfilerCategory category, const std::string& groupName,
                                                       const std::string& markerName)
{
    // The layout goes first, while the series still exists to stop its recorder. Unknown names are
    // ignored. The group stays in the list even when empty, so its visibility is kept if a marker
    // is added to it again.
    if (auto* group = FindGroup(category, groupName)) group->RemoveData(markerName);
    m_customDataList.erase(KeyOf(category, groupName, markerName));
}

void QXProfilerDataManager::StartGroupProfiling(bool forceVisible)
{
    for (auto& group : m_groupList) {
        // ToggleVisible already starts a group that it makes visible. The call after it covers
        // those that were visible before, and has no effect on references already active.
        if (forceVisible) group->ToggleVisible(true);
        group->StartGroupProfiling();
    }
}
void QXProfilerDataManager::StopGroupProfiling(bool forceInvisible)
{
    for (auto& group : m_groupList) {
        if (forceInvisible) group->ToggleVisible(false);
        group->StopGroupProfiling();
    }
}

std::string QXProfilerDataManager::GetProfilerSnapshot(bool logOnlyActiveData) const
{
    // Reads the figures at the time of the call. With no CPU time reported the average frame time
    // stands in, and seconds are printed as ms.
    float cpu = CPUFrequency() > 0 ? CPUFrequency() : AverageFrameDeltaTime();
    std::string text = Format("QXProfiler snapshot - frame {0}\nFPS:{1} | CPU:{2:F1}ms | ", Time::Frame(),
                              int(AverageFPS()), cpu * 1000);
    text += GPUFrequency() > 0 ? Format("GPU:{0:F1}ms\n", GPUFrequency() * 1000) : "GPU:NA\n";
    text += "---\n\n";
    for (auto& group : m_groupList) {
        // Hidden groups are skipped when only active data is wanted; otherwise they are marked
        // with the prefix and their series are listed as well.
        if (!group->IsVisible()) {
            if (logOnlyActiveData) continue;
            text += QXProfilerUtils::NotActivePrefix;
        }
        text += group->Name + "\n";
        group->AppendToString(text, logOnlyActiveData);
        text += "---\n\n";
    }
    return text;
}

} // namespace Krell
