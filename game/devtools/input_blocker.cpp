/*
 * Describes the blocker's two references, the console and the area.
 */
#include "game/devtools/input_blocker.h"

namespace Krell {
DESCRIBE(LogInputBlocker, Component) { MEMBERS(m_console, m_area) }
} // namespace Krell
