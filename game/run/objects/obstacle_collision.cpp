#include "game/run/objects/obstacle_collision.h"

namespace Krell {

DESCRIBE(ObstacleCollision, Component) { MEMBERS(m_collisionType) }

} // namespace Krell
