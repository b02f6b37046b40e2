// SpriteLoader: brings the companions into a run and takes them away after it. So far nobody comes along.
#pragma once
#include "engine/routines/routine.h"
#include "game/namespaces.h"

namespace Krell {

struct SpriteLoader {
    static Routine PerformSpriteLoading() { co_return; }
    static Routine PerformSpriteUnloading() { co_return; }
};

} // namespace Krell
