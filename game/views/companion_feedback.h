// CompanionFeedback: what a companion has just done for the runner. The overlay "sprite_ingame_feedback" is shown with
// it.
#pragma once
#include "engine/reflect/asset.h"
#include "engine/maths/colour.h"
#include "engine/render/picture.h"
#include "game/namespaces.h"

namespace Krell {

struct CompanionFeedback {
    enum class Deed { Revived, BankedRings };
    Deed deed{};
    Asset<Picture> image; // of the companion
    Colour background;
    int count = 0; // revives used so far, or rings banked
    int of = 0;    // revives at the start of the run
};

} // namespace Krell
