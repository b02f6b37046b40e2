// The namespace under whose name the developers' buttons are registered.
#pragma once
#include "game/namespaces.h"

namespace Velox::DebugMenu {
REFLECTED_NAMESPACE("Velox.DebugMenu")
} // namespace Velox::DebugMenu
