#include "game/track/track_object.h"
#include "game/track/object_kinds.h"
#include "game/track/track_resources_manager.h"

namespace Krell {

DESCRIBE(TrackObject, TrackPlaceable) { STATES(FixedUp) }

void TrackObject::OnCreate()
{
    TrackPlaceable::OnCreate();
    Component* component = nullptr;
    m_kind = ObjectKind::Of(Owner(), &component);
    m_kindComponent = component;
}

void TrackObject::OnSpawned(SceneObject& source, Ref<TrackSection> section)
{
    FixedUp = false;
    Source = &source;
    Section = section;
}

void TrackObject::Despawn()
{
    TrackPlaceable::Despawn();
    if (m_kindComponent) m_kind->Despawn(*m_kindComponent);
    if (auto pools = TrackResourcesManager::ObjectPools()) pools->Despawn(&Owner());
}

bool TrackObject::LiesOnSpline() const { return m_kind && m_kind->liesOnSpline; }

} // namespace Krell
