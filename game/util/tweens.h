// Tweens: six fixed shapes of easing from 0 to 1.
#pragma once
#include "game/namespaces.h"

namespace Krell {

class Tweens {
public:
    enum class Method { Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut };
    static float Sample(Method method, float ratio, bool steeperCurves = false); // the ratio is clamped to [0, 1]
    static float BounceLogic(float x);                                           // four arcs
};
ENUM(Tweens::Method, Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut)

} // namespace Krell
