#pragma once
#include <cstdint>

namespace engine {
class Component;
uint32_t FindOverriddenHooks(const Component& component); // bits of enum Hook
}
