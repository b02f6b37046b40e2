// Device facts by the names of their fields, for command lines: "language" = "de".
#pragma once
#include "engine/device/device_facts.h"
#include <string>

namespace engine {

// Throws std::invalid_argument, with a sentence for people, when there is no such fact or the value does not fit.
void SetFact(DeviceFacts& facts, const std::string& name, const std::string& value);

} // namespace engine
