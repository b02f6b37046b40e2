/*
 * Stops a clip at once or after a fade to weight zero, in which case a routine waits for the
 * weight and then stops it.
 */
#include "game/util/animation_extensions.h"
#include "game/core/qx_coroutine.h"

namespace Ostrel::AnimationExtensions {

void Stop(Ref<ClipPlayer> animation, const std::string& clipName, float fadeLength, RoutineHandle& fade)
{
    // The caller gets an empty handle unless a fade really starts.
    fade = {};
    auto clip = animation ? animation->Find(clipName) : nullptr;
    if (!clip || !clip->IsPlaying()) return;
    if (fadeLength > 0 && clip->weight > 0) {
        animation->Blend(clipName, 0, fadeLength);
        fade = QXCoroutine::Instance()->StartRoutine(WaitUntilBlendIsFinished(animation, clipName));
    } else
        animation->Stop(clipName);
}
void Stop(Ref<ClipPlayer> animation, const std::string& clipName)
{
    RoutineHandle none;
    Stop(animation, clipName, 0, none);
}

// Takes its arguments by value, since the routine outlives the call that started it. If something
// raises the weight again meanwhile, it goes on waiting and still stops the clip once the weight
// reaches zero.
Routine WaitUntilBlendIsFinished(Ref<ClipPlayer> animation, std::string clipName)
{
    auto clip = animation ? animation->Find(clipName) : nullptr;
    while (clip && clip->weight > 0) co_await NextFrame();
    if (animation) animation->Stop(clipName);
}

} // namespace Ostrel::AnimationExtensions
