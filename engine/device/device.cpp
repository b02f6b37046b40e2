#include "engine/device/device.h"
#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "engine/log/guard.h"
#include <vector>

namespace engine {

static DeviceFacts s_facts;
static Session<std::vector<std::function<void()>>> s_lowMemory;

const DeviceFacts& Device() { return s_facts; }
void SetDevice(const DeviceFacts& facts) { s_facts = facts; }
void OnLowMemory(std::function<void()> listener) { s_lowMemory->push_back(std::move(listener)); }
void TellLowMemory()
{
    for (size_t i = 0; i < s_lowMemory->size(); ++i) Guard("a low-memory listener", (*s_lowMemory)[i]);
}

} // namespace engine
