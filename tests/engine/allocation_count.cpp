#include "tests/engine/allocation_count.h"
#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<size_t> s_count;
size_t engine::AllocationCount() { return s_count; }

void* operator new(size_t size)
{
    ++s_count;
    if (void* room = std::malloc(size ? size : 1)) return room;
    throw std::bad_alloc();
}
void* operator new(size_t size, const std::nothrow_t&) noexcept // the sanitizers bring their own otherwise
{
    ++s_count;
    return std::malloc(size ? size : 1);
}
void operator delete(void* room) noexcept { std::free(room); }
void operator delete(void* room, size_t) noexcept { std::free(room); }
