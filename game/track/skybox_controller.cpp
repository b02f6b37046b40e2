#include "game/track/skybox_controller.h"

namespace Krell {

DESCRIBE(SkyboxController, Component) { MEMBERS(m_lowSkyboxMaterial) }

} // namespace Krell
