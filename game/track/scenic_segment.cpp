#include "game/track/scenic_segment.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particles.h"

namespace Krell {

DESCRIBE(ScenicSegment, Component) { MEMBERS(m_type) }

void ScenicSegment::OnCreate()
{
    for (auto& renderer : Owner().GetAllBelow<Renderer>(true)) m_visible.push_back(renderer.Get());
    for (auto& projector : Owner().GetAllBelow<Projector>(true)) m_visible.push_back(projector.Get());
    m_particles = Owner().GetAllBelow<ParticleSystem>(true);
}

// Pieces made on demand are placed before they start.
void ScenicSegment::OnStart()
{
    if (!m_isPlaced) Show(false);
}

void ScenicSegment::ActivateScenic()
{
    m_isPlaced = true;
    Show(true);
}
void ScenicSegment::DeactivateScenic()
{
    m_isPlaced = false;
    Show(false);
}

void ScenicSegment::Show(bool shown)
{
    for (auto& part : m_visible)
        if (part) part->SetEnabled(shown);
    for (auto& particles : m_particles)
        if (particles) shown ? particles->Play(false) : particles->Stop(false);
}

} // namespace Krell
