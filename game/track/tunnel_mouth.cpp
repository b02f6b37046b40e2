/*
 * Holds a dark cover over the mouth until Open is called, then lowers its alpha to 0 within a
 * quarter of a second and switches the object off.
 */
#include "game/track/tunnel_mouth.h"
#include "engine/app/time.h"
#include "engine/render/mesh_renderer.h"

namespace Krell {

DESCRIBE(TunnelMouth, Component) { MEMBERS(m_darkness) }

void TunnelMouth::OnEnable()
{
    m_isOpen = false;
    Show(1);
}
void TunnelMouth::OnFrame()
{
    constexpr float kSeconds = 0.25f;
    if (m_isOpen && m_share > 0) Show(std::max(0.f, m_share - Time::Delta() / kSeconds));
}
void TunnelMouth::Show(float share)
{
    m_share = share;
    if (!m_darkness) return;
    m_darkness->SetActive(share > 0);
    if (auto darkness = m_darkness->Get<MeshRenderer>()) darkness->colour.a = share;
}

} // namespace Krell
