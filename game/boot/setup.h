// What the game hands to the engine at start: content, settings, tags, layers, the first scene. Whoever starts a game
// adds the clock, the window, the folder for saved data and what was asked for on the command line.
#pragma once
#include "engine/app/engine.h"

namespace Krell {

// Throws std::runtime_error with one sentence when the content folder or its settings can't be read.
engine::EngineOptions GameOptions(const std::filesystem::path& content);

} // namespace Krell
