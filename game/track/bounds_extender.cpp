#include "game/track/bounds_extender.h"
#include "engine/render/mesh_renderer.h"

namespace Krell {

DESCRIBE(BoundsExtender, Component) { MEMBERS(m_boundsExtension) }

void BoundsExtender::ExtendBounds(std::vector<Mesh*>& handled)
{
    auto renderer = Get<MeshRenderer>();
    Mesh* mesh = renderer ? renderer->mesh.Get() : nullptr;
    if (!mesh || std::ranges::find(handled, mesh) != handled.end()) return;
    handled.push_back(mesh);
    mesh->FindBounds(); // the mesh may have been extended before, in another zone
    mesh->bounds.min = mesh->bounds.min - m_boundsExtension * 0.5f;
    mesh->bounds.max = mesh->bounds.max + m_boundsExtension * 0.5f;
}

} // namespace Krell
