// Plays a clip on an object with a ClipPlayer, from its start; how many seconds it takes, or 0 when one of them is
// missing.
#pragma once
#include "engine/animation/clip_player.h"
#include "game/namespaces.h"

namespace Krell {

float PlayBannerClip(SceneObject& object, const Asset<Clip>& clip);

} // namespace Krell
