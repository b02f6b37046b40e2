#include "game/track/tunnel_mouth.h"

namespace Krell {

DESCRIBE(TunnelMouth, Component) { MEMBERS(m_darkness) }

void TunnelMouth::SetDark(bool isDark)
{
    if (m_darkness) m_darkness->SetActive(isDark);
}

} // namespace Krell
