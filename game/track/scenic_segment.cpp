#include "game/track/scenic_segment.h"

namespace Krell {

DESCRIBE(ScenicSegment, Component) { MEMBERS(m_type) }

} // namespace Krell
