#include "tests/game/track/track_world.h"

namespace Krell {

DESCRIBE(DummyRunner, Component) {}

} // namespace Krell
