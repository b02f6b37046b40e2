#include "engine/objects/component.h"
#include "engine/objects/world.h"

namespace engine {

DESCRIBE(Component) { PROPERTY(enabled, IsEnabled, SetEnabled) }

void Component::SetEnabled(bool enabled)
{
    if (m_enabled == enabled || World::Get().IsDying(*this)) return;
    m_enabled = enabled;
    World::Get().Refresh(*this);
}

bool Component::CanHostRoutines() const { return m_owner && m_owner->IsActive(); }

} // namespace engine
