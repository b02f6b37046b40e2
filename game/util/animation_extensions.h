// Stops clips of a ClipPlayer, at once or by fading them out.
#pragma once
#include "engine/animation/clip_player.h"
#include "game/namespaces.h"

namespace Ostrel::AnimationExtensions {

// A clip that doesn't play, and no player, change nothing. `fade` is the routine that ends a fade, none without one; it
// goes on without the caller.
void Stop(Ref<ClipPlayer> animation, const std::string& clipName, float fadeLength, RoutineHandle& fade);
void Stop(Ref<ClipPlayer> animation, const std::string& clipName);
Routine WaitUntilBlendIsFinished(Ref<ClipPlayer> animation, std::string clipName); // then stops the clip

} // namespace Ostrel::AnimationExtensions
