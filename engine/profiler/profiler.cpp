#include "engine/profiler/profiler.h"
#include "engine/app/frame.h"
#include "engine/app/time.h"
#include "engine/content/resources.h"
#include "engine/objects/objects.h"
#include "engine/render/frame_picture.h"
#include "engine/render/picture.h"
#include <fstream>
#include <malloc.h>
#include <unistd.h>

namespace engine {

static constinit ProfilerCounter* s_first = nullptr;
static std::vector<ProfilerRecorder*> s_running;

// --- counters and markers --------------------------------------------------------------------------------------------

ProfilerCounter::ProfilerCounter(ProfilerCategory category, std::string_view name, ProfilerUnit unit, int64_t (*read)())
    : category(category), name(name), unit(unit), m_read(read), m_next(s_first)
{
    s_first = this;
}

ProfilerCounter::~ProfilerCounter()
{
    for (auto** place = &s_first; *place; place = &(*place)->m_next)
        if (*place == this) {
            *place = m_next;
            break;
        }
}

ProfilerCounter* ProfilerCounter::Find(ProfilerCategory category, std::string_view name)
{
    for (auto* counter = s_first; counter; counter = counter->m_next)
        if (counter->category == category && counter->name == name) return counter;
    return nullptr;
}

void ProfilerMarker::Begin()
{
    if (m_recorders) m_begun = Time::HostNanoseconds();
}
void ProfilerMarker::End()
{
    if (m_begun) m_sum += Time::HostNanoseconds() - std::exchange(m_begun, 0);
}

// --- recorders -------------------------------------------------------------------------------------------------------

ProfilerRecorder::ProfilerRecorder(ProfilerCategory category, std::string_view name, int capacity)
    : m_counter(ProfilerCounter::Find(category, name)), m_capacity(size_t(std::max(1, capacity)))
{}
ProfilerRecorder::ProfilerRecorder(ProfilerMarker& marker, int capacity)
    : m_counter(&marker), m_capacity(size_t(std::max(1, capacity)))
{}
ProfilerRecorder::ProfilerRecorder(ProfilerRecorder&& other) noexcept { *this = std::move(other); }
ProfilerRecorder& ProfilerRecorder::operator=(ProfilerRecorder&& other) noexcept
{
    Stop();
    bool running = other.m_running;
    other.Stop();
    m_counter = std::exchange(other.m_counter, nullptr);
    m_capacity = other.m_capacity;
    m_samples = std::move(other.m_samples);
    if (running) Start();
    return *this;
}

void ProfilerRecorder::Start()
{
    if (!m_counter || m_running) return;
    m_running = true;
    ++m_counter->m_recorders;
    s_running.push_back(this);
}
void ProfilerRecorder::Stop()
{
    if (!m_running) return;
    m_running = false;
    --m_counter->m_recorders;
    std::erase(s_running, this);
}
void ProfilerRecorder::Clear() { m_samples.clear(); }

// --- each frame ------------------------------------------------------------------------------------------------------

struct ProfilerFrame {
    static void TakeSamples()
    {
        if (s_running.empty()) return;
        for (auto* counter = s_first; counter; counter = counter->m_next)
            if (counter->m_recorders && counter->m_read) counter->m_sum = counter->m_read();
        for (auto* recorder : s_running) {
            auto& samples = recorder->m_samples;
            if (samples.size() >= recorder->m_capacity)
                samples.erase(samples.begin(), samples.end() - ptrdiff_t(recorder->m_capacity - 1));
            samples.push_back(recorder->m_counter->m_sum);
        }
        for (auto* counter = s_first; counter; counter = counter->m_next) counter->m_sum = 0;
    }
};

namespace {
using enum ProfilerCategory;

ProfilerMarker s_frame(Internal, "PlayerLoop");
ProfilerMarker s_steps(Scripts, "FixedBehaviourUpdate");
ProfilerMarker s_onFrame(Scripts, "BehaviourUpdate");
ProfilerMarker s_contacts(Physics, "Physics.Simulate");

// Around everything else in their phases. The frame's own time is that up to the saving of files.
constexpr int kBefore = -1'000'000, kAfter = 1'000'000;
const FramePart s_parts[] = {
    {Phase::Clock, "profiler", [] { s_frame.Begin(); }, kBefore},
    {Phase::Step, "profiler", [] { s_steps.Begin(); }, kBefore},
    {Phase::StepContacts, "profiler", [] { s_contacts.Begin(); }, kBefore},
    {Phase::StepContacts, "profiler end", [] { s_contacts.End(); }, kAfter},
    {Phase::StepRoutines, "profiler end", [] { s_steps.End(); }, kAfter},
    {Phase::Frame, "profiler", [] { s_onFrame.Begin(); }, kBefore},
    {Phase::Frame, "profiler end", [] { s_onFrame.End(); }, kAfter},
    {Phase::Saving, "profiler end",
     [] {
         s_frame.End();
         ProfilerFrame::TakeSamples();
     },
     kAfter},
};

int64_t ResidentBytes()
{
    int64_t all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return resident * sysconf(_SC_PAGESIZE);
}

int64_t AllocatedBytes()
{
    auto heap = mallinfo2();
    return int64_t(heap.uordblks + heap.hblkhd);
}

const ProfilerCounter s_counters[] = {
    {Memory, "System Used Memory", ProfilerUnit::Bytes, &ResidentBytes},
    {Memory, "Total Used Memory", ProfilerUnit::Bytes, &AllocatedBytes},
    {Memory, "Scene Object Count", ProfilerUnit::Count, [] { return int64_t(Objects::Count()); }},
    {Memory, "Asset Count", ProfilerUnit::Count, [] { return int64_t(Resources::Loaded().size()); }},
    {Memory, "Texture Count", ProfilerUnit::Count, [] { return int64_t(Drawing::Statistics().textures); }},
    {Memory, "Texture Memory", ProfilerUnit::Bytes, [] { return int64_t(Drawing::Statistics().textureBytes); }},
    {Render, "Draw Calls Count", ProfilerUnit::Count, [] { return int64_t(Drawing::Statistics().calls); }},
    {Render, "Triangles Count", ProfilerUnit::Count, [] { return int64_t(Drawing::Statistics().triangles); }},
    {Render, "Vertices Count", ProfilerUnit::Count, [] { return int64_t(Drawing::Statistics().vertices); }},
};
} // namespace

} // namespace engine
