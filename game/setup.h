// What the game hands to the engine at start: tags, layers, settings, the first scene.
#pragma once
#include "engine/app/engine.h"

namespace Krell {
// For the content in that folder. Callers add what is theirs: persistent folder, clock, seed, host, device.
engine::EngineOptions GameOptions(const std::filesystem::path& content);
} // namespace Krell
