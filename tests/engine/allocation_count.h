// How often this program has asked for memory: for tests that promise a quiet frame.
#pragma once
#include <cstddef>

namespace engine {
size_t AllocationCount();
}
