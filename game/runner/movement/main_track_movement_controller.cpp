#include "game/runner/movement/main_track_movement_controller.h"

namespace Velox::Player::Components {

DESCRIBE(MainTrackMovementController, Object) {}

} // namespace Velox::Player::Components
