// Figures about the running program, one number a frame: counters that modules keep, and markers that take the time of
// a piece of code.
//
//     static ProfilerMarker s_search(ProfilerCategory::Ai, "Path search");
//     { ProfilerScope time(s_search); FindPath(); }
//
//     ProfilerRecorder recorder(ProfilerCategory::Render, "Draw Calls Count", 60);
//     recorder.Start();                       // from now on it keeps the figure of each frame
//     if (recorder.IsValid()) Show(recorder.Last());
//
// Only what is being recorded costs anything. Times are those of the machine: never let the game depend on them.
#pragma once
#include "engine/reflect/enumeration.h"
#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// clang-format off
#define PROFILER_CATEGORIES                                                                                            \
    Memory, Input, Vr, Loading, Network, Lighting, Particles, Video, Audio, Ai, Animation, Physics, Gui, Scripts,      \
    Render, VirtualTexturing, Internal
// clang-format on
enum class ProfilerCategory { PROFILER_CATEGORIES };
ENUM(ProfilerCategory, PROFILER_CATEGORIES)
enum class ProfilerUnit { Undefined, Nanoseconds, Bytes, Count, Percent, Hertz };

// What can be recorded: a static object, known by its category and name.
class ProfilerCounter {
public:
    // `read` is asked at the end of each frame in which somebody records.
    ProfilerCounter(ProfilerCategory category, std::string_view name, ProfilerUnit unit, int64_t (*read)());
    ProfilerCounter(const ProfilerCounter&) = delete;
    ~ProfilerCounter();
    static ProfilerCounter* Find(ProfilerCategory category, std::string_view name);

    const ProfilerCategory category;
    const std::string name;
    const ProfilerUnit unit;

protected:
    friend class ProfilerRecorder;
    friend struct ProfilerFrame;
    int64_t (*m_read)();
    int64_t m_sum = 0; // of a marker, in this frame
    int m_recorders = 0;
    ProfilerCounter* m_next;
};

class ProfilerMarker : public ProfilerCounter {
public:
    ProfilerMarker(ProfilerCategory category, std::string_view name)
        : ProfilerCounter(category, name, ProfilerUnit::Nanoseconds, nullptr)
    {}
    void Begin(); // may be repeated in a frame: the times add up
    void End();

private:
    int64_t m_begun = 0;
};

class ProfilerScope {
public:
    explicit ProfilerScope(ProfilerMarker& marker) : m_marker(marker) { m_marker.Begin(); }
    ~ProfilerScope() { m_marker.End(); }
    ProfilerScope(const ProfilerScope&) = delete;

private:
    ProfilerMarker& m_marker;
};

class ProfilerRecorder {
public:
    ProfilerRecorder() = default;
    // Not valid when there is no such counter; all else then does nothing and reads as 0.
    ProfilerRecorder(ProfilerCategory category, std::string_view name, int capacity = 1);
    explicit ProfilerRecorder(ProfilerMarker& marker, int capacity = 1);
    ProfilerRecorder(ProfilerRecorder&& other) noexcept;
    ProfilerRecorder& operator=(ProfilerRecorder&& other) noexcept;
    ~ProfilerRecorder() { Stop(); }

    bool IsValid() const { return m_counter; }
    bool IsRunning() const { return m_running; }
    ProfilerUnit Unit() const { return m_counter ? m_counter->unit : ProfilerUnit::Undefined; }
    void Start();
    void Stop(); // keeps the samples
    void Clear();
    int64_t Last() const { return m_samples.empty() ? 0 : m_samples.back(); }
    const std::vector<int64_t>& Samples() const { return m_samples; } // the oldest first

private:
    friend struct ProfilerFrame;
    ProfilerCounter* m_counter = nullptr;
    size_t m_capacity = 1;
    bool m_running = false;
    std::vector<int64_t> m_samples;
};

} // namespace engine
