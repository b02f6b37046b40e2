// What the dialog `sprite_drop_dialog` shows. Whoever gives a companion sets it before the dialog opens.
#pragma once
#include "engine/app/session.h"
#include "game/namespaces.h"
#include <memory>

namespace Krell {

class SpriteInstance;

struct SpriteWonInfo {
    static inline Session<std::shared_ptr<SpriteInstance>> SpriteWon;
    static inline Session<bool> AwardingFTUESprite; // it comes from the tutorial
};

} // namespace Krell
