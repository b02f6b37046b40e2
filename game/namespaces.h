// The game's namespaces, with the names under which their classes are registered.
//
// Ostrel  the studio's library, shared by its games
// Velox   parts of this game that came with their own inner namespaces
// Krell   everything else of this game
#pragma once
#include "engine/objects/objects.h"

namespace Ostrel {
using namespace engine;
REFLECTED_NAMESPACE("Ostrel")
} // namespace Ostrel

namespace Krell {
using namespace engine;
using namespace Ostrel;
REFLECTED_NAMESPACE("")
} // namespace Krell

namespace Velox {
using namespace engine;
using namespace Ostrel;
using namespace Krell;
REFLECTED_NAMESPACE("Velox")
} // namespace Velox

namespace Velox::Player {
REFLECTED_NAMESPACE("Velox.Player")
} // namespace Velox::Player

namespace Velox::Player::Components {
REFLECTED_NAMESPACE("Velox.Player.Components")
} // namespace Velox::Player::Components
