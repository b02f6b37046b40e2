/*
 * Keeps the facts about the device, its stored identifier and the listeners for low memory. Device
 * returns a reference, so a later SetDevice shows through it.
 */
#include "engine/device/device.h"
#include "engine/app/frame.h"
#include "engine/app/guid.h"
#include "engine/app/session.h"
#include "engine/base/signal.h"
#include "engine/files/preferences.h"
#include "engine/log/guard.h"

namespace engine {

static DeviceFacts s_facts;
static Session<Signal<>> s_lowMemory;

const DeviceFacts& Device() { return s_facts; }
void SetDevice(const DeviceFacts& facts)
{
    s_facts = facts;
    // Negated so that NaN would get the default as well as zero and negatives.
    if (!(s_facts.dpi > 0)) s_facts.dpi = DeviceFacts().dpi; // some devices don't know theirs
}
std::string DeviceIdentifier()
{
    // Changing this key would give known devices a new identifier.
    constexpr const char* kKey = "device identifier"; // as stored
    if (auto known = Preferences::Get(kKey)) return *known;
    auto identifier = Guid::New().ToText();
    Preferences::Set(kKey, identifier);
    return identifier;
}
Connection OnLowMemory(std::function<void()> listener)
{
    return s_lowMemory->Add([listener = std::move(listener)] { Guard("a low-memory listener", listener); });
}
void TellLowMemory() { s_lowMemory->Fire(); }

} // namespace engine
