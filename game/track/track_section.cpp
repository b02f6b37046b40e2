/*
 * Keeps the segments and spanning objects of one section together; when it despawns, the objects
 * are despawned with it, while its references to the segments are merely dropped.
 */
#include "game/track/track_section.h"
#include "game/track/object_kinds.h"

namespace Krell {

DESCRIBE(TrackSection, Component) {}

void TrackSection::AddObject(TrackObject& trackObject, bool takeOwnership)
{
    if (std::ranges::find(m_objects, &trackObject) == m_objects.end()) m_objects.push_back(&trackObject);
    if (takeOwnership) trackObject.Owner().SetParent(&Owner());
}

void TrackSection::OnDespawn()
{
    m_segments.clear();
    for (auto& object : m_objects)
        if (object) object->Despawn();
    m_objects.clear();
}

void TrackSection::OnSegmentsMoved()
{
    // Without segments no kind is notified.
    if (m_segments.empty()) return;
    ObjectKind::ForEach([this](const ObjectKind& kind) { kind.OnSegmentsMoved(*this); });
}

} // namespace Krell
