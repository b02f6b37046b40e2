// MovementTrace: what the last ten seconds of physics steps did to a runner, one line a step. For tests that look at a
// move as a whole, and for people:
//
//     echo "read Character.steps" | tools/drive        # or one step: read Character.lastStep
//     frame   410  z  12.34  x -1.60  y 0.52  +0.52  Jumping  Middle>Left  speed 20.0  changing
#pragma once
#include "game/namespaces.h"

namespace Krell {

class MovementTrace {
public:
    struct Step {
        uint64_t frame = 0;
        std::string_view state;
        Vector3 position;
        float height = 0; // above the lane
        float speed = 0;  // units a second
        int lane = 1, target = 1;
        bool changingLanes = false, overGap = false, laneValid = true, rolling = false;
        std::string ToText() const;
    };
    static constexpr size_t kKept = 600;

    void Add(const Step& step);
    size_t Size() const { return m_steps.size(); }
    const Step& FromLast(size_t back) const; // 0: the last one
    std::string ToText(size_t count) const;  // oldest first

private:
    std::vector<Step> m_steps; // a ring
    size_t m_next = 0;
};

} // namespace Krell
