#include "game/runner/cameras/camera_state_machine.h"

namespace Velox::Cameras {

DESCRIBE(CameraStateMachine, SingletonComponent) {}

} // namespace Velox::Cameras
