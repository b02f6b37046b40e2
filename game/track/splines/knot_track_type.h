// KnotTrackType: says on a knot's object whether the curve that starts there is track or leads over a gap.
#pragma once
#include "game/namespaces.h"

namespace Krell {

class KnotTrackType : public Component {
    TYPE(KnotTrackType)
public:
    enum class Type { Track, Gap };
    Type m_type = Type::Track;
};
ENUM(KnotTrackType::Type, Track, Gap)

} // namespace Krell
