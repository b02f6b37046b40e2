#include "game/foundation/scene_helpers.h"

namespace Krell {

DESCRIBE(PlatformSpecificEnabler, Component) { MEMBERS(m_platform, m_enabled) }
DESCRIBE(KeyboardSpecificEnabler, Component) { MEMBERS(m_enabled) }
DESCRIBE(DestroyAfterTime, Component) { MEMBERS(m_delayBeforeDestroy, Destroy) }
DESCRIBE(SceneObjectActivator, Component) { MEMBERS(m_objectToActivate) }
DESCRIBE(SceneBehaviourEvents, Component) { MEMBERS(m_onEnable, m_onDisable) }
DESCRIBE(GraphicsLeakHelper, Graphic) {}

} // namespace Krell
