#pragma once
#include <cstdint>

namespace engine {
void TellDestroyed(uint64_t id); // to the listeners of Objects::OnDestroyed
}
