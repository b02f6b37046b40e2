// Bounds: an upright box. Made with no points in it, it contains nothing and grows with the first one.
#pragma once
#include "engine/maths/matrix.h"
#include <algorithm>
#include <limits>

namespace engine {

struct Bounds {
    static constexpr float kFar = std::numeric_limits<float>::max();
    Vector3 min{kFar, kFar, kFar}, max{-kFar, -kFar, -kFar};

    bool IsEmpty() const { return min.x > max.x; }
    Vector3 Centre() const { return IsEmpty() ? Vector3() : min * 0.5f + max * 0.5f; }
    Vector3 Size() const { return IsEmpty() ? Vector3() : max - min; }
    void Add(Vector3 p)
    {
        min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
        max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
    }
};

} // namespace engine
