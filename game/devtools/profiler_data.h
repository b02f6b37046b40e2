// Figures for the profiler's console: series of samples, gathered in groups. Groups are described by assets; code adds
// markers of its own while the game runs:
//
//     static ProfilerMarker s_search(ProfilerCategory::Ai, "Path search");
//     manager->StartTrackingProfilerMarker(s_search, QXProfilerCategory::Ai, "Enemies", "Path search", 60);
//
// A series records only while a visible group that is being recorded shows it.
#pragma once
#include "game/core/process_manager.h"
#include "game/devtools/profiler_names.h"
#include <deque>
#include <map>

namespace Krell {

namespace QXProfilerUtils {
// Put in front of a name, so it carries its own trailing separator and needs no space added by the
// caller.
inline constexpr const char* NotActivePrefix = "(Not active) - ";
inline constexpr int SampleBufferSizeMax = 60;
// The shifts are done in int before widening. 1 << 30 is 1073741824 and still fits, but a further
// constant of 1 << 40 would need an int64_t on its left side.
inline constexpr int64_t BytesPerKibibyte = 1 << 10, BytesPerMebibyte = 1 << 20, BytesPerGibibyte = 1 << 30;
std::string FormatBytes(int64_t bytes);
std::string FormatMilliseconds(float milliseconds);
std::string FormatCount(int64_t count);
} // namespace QXProfilerUtils

// --- what content describes ------------------------------------------------------------------------------------------

enum class QXProfilerSampleType { Last, Average, Min, Max };
ENUM(QXProfilerSampleType, Last, Average, Min, Max)

struct QXProfilerDataDefinition {
    // None is the unset state; StatName() then gives an empty string.
    QXProfilerMarker m_marker = QXProfilerMarker::None;
    std::string m_displayName; // blank: the engine's
    uint32_t m_sampleBufferSize = 0;
    bool m_isShownByDefault = false;
    QXProfilerSampleType m_sampleType = QXProfilerSampleType::Last;
    // Worked out on each call from the marker's number: GfxPresentFrame (301) gives
    // "Gfx.PresentFrame", GfxUsedMemory (705) gives "Gfx Used Memory".
    std::string StatName() const { return QXProfilerMarkerConverter::GetName(m_marker); }
};
RECORD(QXProfilerDataDefinition, m_marker, m_displayName, m_sampleBufferSize, m_isShownByDefault, m_sampleType)

struct QXProfilerLayoutDefinition {
    enum class LayoutFormat { SingleValue, RelatedValues, ValueGroup };
    QXProfilerLayoutDefinition() = default;
    explicit QXProfilerLayoutDefinition(QXProfilerMarker marker, uint32_t sampleCount = 0, bool isShown = true);

    std::string m_name;
    LayoutFormat m_format = LayoutFormat::SingleValue;
    std::vector<QXProfilerDataDefinition> m_dataDefinitionList;
};
using LayoutFormat = QXProfilerLayoutDefinition::LayoutFormat;
ENUM(LayoutFormat, SingleValue, RelatedValues, ValueGroup)
RECORD(QXProfilerLayoutDefinition, m_name, m_format, m_dataDefinitionList)

class QXProfilerGroupDefinition : public AssetObject {
    TYPE(QXProfilerGroupDefinition)
public:
    const std::string& GroupName() const { return m_groupName; }
    QXProfilerCategory Category() const { return m_category; }
    bool ShownByDefault() const { return m_shownByDefault; }
    const std::vector<QXProfilerLayoutDefinition>& DataLayout() const { return m_dataDefinition; }

private:
    std::string m_groupName, m_description;
    QXProfilerCategory m_category = QXProfilerCategory::Memory;
    bool m_shownByDefault = true;
    std::vector<QXProfilerLayoutDefinition> m_dataDefinition;
};

// --- what is recorded ------------------------------------------------------------------------------------------------

class QXProfilerData;

// One use of a series within a layout.
class QXProfilerDataReference {
public:
    // The series holds its references by shared_ptr, so this way back is weak: strong pointers
    // both ways would keep series and reference alive for ever. It follows that a reference can
    // outlive its series, and whatever reads through it must cope with an expired pointer.
    explicit QXProfilerDataReference(std::weak_ptr<QXProfilerData> data, bool visible)
        : m_data(std::move(data)), m_isVisible(visible)
    {}
    bool IsActive() const { return m_isActive; }
    bool IsVisible() const { return m_isVisible; }
    void ToggleVisible(bool visible);
    void Start();
    void Stop();
    std::string StatName() const; // "Disposed" once the series is gone, as is the display name
    std::string DisplayName() const;
    std::string ToFormattedString() const;
    int64_t LastValue() const;
    int64_t MinValue() const;
    int64_t MaxValue() const;
    int64_t AverageValue() const;

private:
    std::weak_ptr<QXProfilerData> m_data;
    bool m_isActive = false, m_isVisible;
};
using QXProfilerReference = std::shared_ptr<QXProfilerDataReference>;

// A recorder together with the references that share it. The base class lets a series hand out
// pointers to itself, which works only once a shared_ptr owns it, so create it with
// std::make_shared or the like and ask for no such pointer in the constructor. Several references
// may depend on the same recording, so one of them stopping must not cut off the others.
class QXProfilerData : public std::enable_shared_from_this<QXProfilerData> {
public:
    using SampleType = QXProfilerSampleType;
    QXProfilerData(std::string statName, std::string displayName, ProfilerRecorder recorder, SampleType sampleType,
                   bool visibleByDefault);
    const std::string& StatName() const { return m_statName; }
    const std::string& DisplayName() const { return m_displayName; }
    bool IsActive() const { return m_isActive; }
    bool VisibleByDefault() const { return m_visibleByDefault; }

    QXProfilerReference GetReference();
    void Start();
    void Stop(); // only when none of its references is recording any more
    void Shutdown();
    // The result is whole even for Average, so the mean of 1 and 2 cannot come out as 1.5.
    int64_t GetValue(SampleType type) const;
    int64_t GetLastValue() const { return GetValue(SampleType::Last); }
    int64_t GetMinValue() const { return GetValue(SampleType::Min); }
    int64_t GetMaxValue() const { return GetValue(SampleType::Max); }
    int64_t GetAverageValue() const { return GetValue(SampleType::Average); }
    // Uses the sample type the series was made with; the other overload lets a caller choose one
    // without changing it.
    std::string ToFormattedString() const { return ToFormattedString(m_sampleType); }
    std::string ToFormattedString(SampleType type) const;

private:
    std::string m_statName, m_displayName;
    ProfilerRecorder m_recorder;
    SampleType m_sampleType;
    bool m_isActive = false, m_visibleByDefault;
    // Shared with the layouts: an entry lives until both this list and the layouts have let go of
    // it.
    std::vector<QXProfilerReference> m_referenceList;
};

// Holds references rather than series, so one series can stand in several layouts, with a visible
// and an active flag of its own in each.
class QXProfilerLayout { // a line or block of the text
public:
    QXProfilerLayout(std::string name, LayoutFormat format, std::vector<QXProfilerReference> dataList);
    const std::string& Name() const { return m_name; }
    const std::vector<QXProfilerReference>& DataList() const { return m_dataList; }
    void Start();
    void Stop();
    void AppendFormattedValueToString(std::string& text, bool activeOnly) const;

private:
    std::string m_name;
    LayoutFormat m_format;
    std::vector<QXProfilerReference> m_dataList;
};

class QXProfilerGroup {
public:
    QXProfilerGroup(std::string name, QXProfilerCategory category, bool visible)
        : Name(std::move(name)), Category(category), m_isVisible(visible)
    {}
    // Const members make a group impossible to assign to, so keep groups behind pointers, as
    // m_groupList does; those can be reordered or erased freely.
    const std::string Name;
    const QXProfilerCategory Category;
    bool IsVisible() const { return m_isVisible; }
    bool IsActive() const { return m_isActive; }
    const std::vector<QXProfilerLayout>& LayoutList() const { return m_layoutList; }

    // Both overloads take ready references, so making them is the caller's task.
    void AddData(const QXProfilerLayoutDefinition& definition, std::vector<QXProfilerReference> references);
    void AddData(QXProfilerReference reference, std::string name);
    void RemoveData(std::string_view name); // the last of that name
    void ToggleVisible(bool visible);       // shown groups are recorded
    void StartGroupProfiling();
    void StopGroupProfiling();
    void AppendToString(std::string& text, bool appendOnlyActiveData) const;

private:
    bool m_isVisible, m_isActive = false;
    std::vector<QXProfilerLayout> m_layoutList;
};

namespace QXProfilerUtils {
// Returned by value: the list stays as it was when the group changes later, and its shared
// pointers keep the references alive, though not the series behind them.
std::vector<QXProfilerReference> GetAllProfilerData(const QXProfilerGroup& group);
}

// --- the manager -----------------------------------------------------------------------------------------------------

class QXProfilerDataManager : public Component, public ISystem {
    TYPE(QXProfilerDataManager)
public:
    // Sixty frames last one second at 60 frames a second but two at 30, so a figure taken over
    // this many settles more slowly on a slow device.
    static constexpr int FramerateSampleCount = 60;
    // The live list, not a copy. To hold a group across frames, copy its shared_ptr, since the
    // vector may change.
    const std::vector<std::shared_ptr<QXProfilerGroup>>& GroupList() const { return m_groupList; }

    // Of the last frames, in seconds.
    float AverageFPS() const { return m_averageFPS; }
    float AverageFrameDeltaTime() const { return m_frameTime.AverageMs; }
    float MinFrameDeltaTime() const { return m_frameTime.MinMs; }
    float MaxFrameDeltaTime() const { return m_frameTime.MaxMs; }
    float CurrentFrameDeltaTime() const { return m_frameTime.CurrentMs; }
    // Times of the processors in seconds; 0: not told. No device here tells them.
    float CPUFrequency() const { return 0; }
    float GPUFrequency() const { return 0; }

    // Shows a marker of the caller; the same name twice in one group is refused with an exception.
    void StartTrackingProfilerMarker(ProfilerMarker& marker, QXProfilerCategory category, const std::string& groupName,
                                     const std::string& markerDisplayName, uint32_t sampleBufferSize = 0,
                                     bool isNewGroupActiveByDefault = true,
                                     QXProfilerSampleType sampleType = QXProfilerSampleType::Average);
    // Wants the category along with the name because a group is looked up by both, as in
    // FindGroup.
    void StopTrackingProfilerMarker(QXProfilerCategory category, const std::string& groupName,
                                    const std::string& markerName);
    void StartGroupProfiling(bool forceVisible = false);
    void StopGroupProfiling(bool forceInvisible = false);

    std::string GetProfilerSnapshot(bool logOnlyActiveData = true) const;
    void Action_ProfilerLogActiveDataSnapshot() { Log::Info(GetProfilerSnapshot(true)); }
    void Action_ProfilerLogDataSnapshot() { Log::Info(GetProfilerSnapshot(false)); }

    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override { ProcessManager::UnregisterSystem(Ref<ISystem>(this)); }

private:
    struct FrameTimeInfo { // all in seconds
        // A frame at 60 a second is about 0.0167 here; multiply by 1000 before handing it to
        // FormatMilliseconds.
        float AverageMs = 0, MinMs = 0, MaxMs = 0, CurrentMs = 0;
    };
    // Const, so it cannot store what it finds: the result has to be put into m_frameTime, from
    // which the accessors above read without working anything out again.
    FrameTimeInfo GetFrameTimeInfo() const;
    void AddGroup(const QXProfilerGroupDefinition& definition);
    QXProfilerGroup* FindGroup(QXProfilerCategory category, const std::string& name) const;
    void Shutdown();

    std::vector<Asset<QXProfilerGroupDefinition>> m_groupDefinitionArray;
    std::vector<std::shared_ptr<QXProfilerData>> m_dataList;
    std::map<std::string, std::shared_ptr<QXProfilerData>> m_customDataList; // of markers that code has added
    std::vector<std::shared_ptr<QXProfilerGroup>> m_groupList;
    // A deque can take new samples at one end and drop old ones at the other without moving those
    // between.
    std::deque<float> m_framerateSamplesMs;
    FrameTimeInfo m_frameTime;
    // Zero until a first figure is stored, so check before dividing by it.
    float m_averageFPS = 0;
};

} // namespace Krell
