// Ray: a half line, from a camera through a point of the screen for example.
#pragma once
#include "engine/maths/vector.h"

namespace engine {

struct Ray {
    Vector3 origin, direction{0, 0, 1}; // the direction has length 1
    Vector3 At(float distance) const { return origin + direction * distance; }
};

} // namespace engine
