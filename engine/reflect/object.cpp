#include "engine/reflect/object.h"
#include "engine/log/log.h"
#include "engine/objects/describe.h"
#include "engine/objects/destroyed_signal.h"
#include "engine/routines/scheduler.h"
#include <algorithm>
#include <cstring>

namespace engine {

namespace detail {
static std::vector<uint32_t> s_freeSlots;
static uint32_t s_nextSlot = 1;
static uint32_t s_firstGeneration = 2; // a zeroed handle never matches a slot

uint32_t AcquireSlot()
{
    if (!s_freeSlots.empty()) {
        uint32_t slot = s_freeSlots.back();
        s_freeSlots.pop_back();
        return slot;
    }
    if (s_nextSlot == kMaxObjects) throw std::length_error("Too many objects: something is made and never destroyed.");
    g_generation[s_nextSlot] = s_firstGeneration;
    return s_nextSlot++;
}
void ReleaseSlot(uint32_t slot)
{
    g_generation[slot] = (g_generation[slot] | 1u) + 1;
    s_freeSlots.push_back(slot);
}
void OrderSlots()
{
    for (uint32_t slot : s_freeSlots) s_firstGeneration = std::max(s_firstGeneration, g_generation[slot]);
    for (uint32_t slot : s_freeSlots) g_generation[slot] = s_firstGeneration;
    std::sort(s_freeSlots.begin(), s_freeSlots.end(), std::greater());
}
void StartOn(Object& object, Routine routine) { object.StartRoutine(std::move(routine)); }
} // namespace detail

Object::Object() : m_slot(detail::AcquireSlot()) {}

Object::~Object()
{
    MarkDestroyed();
    detail::ReleaseSlot(m_slot);
}

#ifdef BUILD_DEVELOPMENT
void Object::operator delete(void* at, size_t size)
{
    std::memset(at, 0xDD, size);
    asm volatile("" ::"r"(at) : "memory"); // or the compiler leaves it out: nobody may read it any more
    ::operator delete(at, size);
}
// Once it is inlined, g++ 12 misses that the two above belong together.
[[gnu::noinline]] void* Object::operator new(size_t size) { return ::operator new(size); }
#endif

void Object::MarkDestroyed()
{
    if (IsDestroyed()) return;
    StopRoutines();
    if (m_ownsElsewhere) Scheduler::Get().StopOwnedBy(*this);
    uint64_t id = Id();
    detail::g_generation[m_slot] |= 1u;
    TellDestroyed(id);
}

RoutineHandle Object::StartRoutine(Routine routine)
{
    if (IsDestroyed() || !CanHostRoutines()) {
        Log::Write(LogType::Warning, "A routine was not started: its host is switched off or destroyed.", this);
        return {};
    }
    return Scheduler::Get().Start(*this, std::move(routine));
}

void Object::StopRoutines()
{
    if (m_firstRoutine) Scheduler::Get().StopAll(*this);
}

} // namespace engine
