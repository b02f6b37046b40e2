// The device facts as the game reads them, and the few things a device does for the game.
#pragma once
#include "engine/base/connection.h"
#include "engine/device/device_facts.h"
#include <functional>
#include <string_view>

namespace engine {

const DeviceFacts& Device();
void SetDevice(const DeviceFacts& facts); // given at start; the driver changes single facts while the game runs

// Of this installation: made when first asked for, kept in the persistent folder.
std::string DeviceIdentifier();

Connection OnLowMemory(std::function<void()> listener);
void TellLowMemory();

} // namespace engine
