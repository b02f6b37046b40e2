// ScenicSegment: a large piece of scenery beside the main track. It covers several segments.
//
// So far only its kind, by which its pool is made.
#pragma once
#include "game/namespaces.h"

namespace Krell {

class ScenicSegment : public Component {
    TYPE(ScenicSegment)
public:
    enum class Type { Straight, TurnLeft, TurnRight, Fork, Start };
    Type m_type = Type::Straight;
};
ENUM(ScenicSegment::Type, Straight, TurnLeft, TurnRight, Fork, Start)

} // namespace Krell
