// RingExplosion: the rings that a hit runner loses fly off in all directions.
//
// So far nothing is seen of them.
#pragma once

namespace Krell {

struct RingExplosion {
    static void TriggerRingLoss(int /*count*/) {}
};

} // namespace Krell
