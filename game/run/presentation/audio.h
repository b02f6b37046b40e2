// Audio: the short sounds of a run.
//
// So far none is heard.
#pragma once

namespace Krell {

struct Audio {
    static void RingCollected() {}
};

} // namespace Krell
