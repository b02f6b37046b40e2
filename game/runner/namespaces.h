// The namespaces of the runners, with the names under which their classes are registered, and the parts of a runner,
// declared for those who only hold them.
#pragma once
#include "game/namespaces.h"

namespace Velox::Player::Components {
class CharacterAnimationController;
class CharacterSwapController;
class GrapnelController;
class Invincibility;
class JumpDetectionController;
class MainTrackMovementController;
class NearMissController;
class TrackCollisionController;
} // namespace Velox::Player::Components

namespace Velox::Player {
class Character;
class Team;
using Components::CharacterAnimationController;
using Components::CharacterSwapController;
using Components::GrapnelController;
using Components::Invincibility;
using Components::JumpDetectionController;
using Components::MainTrackMovementController;
using Components::NearMissController;
using Components::TrackCollisionController;
} // namespace Velox::Player

namespace Velox::Cameras {
REFLECTED_NAMESPACE("Velox.Cameras")
}
