/*
 * Turns a ratio into an eased value: the ratio is clamped first, then bent by a sine or by four
 * parabolas that meet at 1.
 */
#include "game/util/tweens.h"

namespace Krell {

static constexpr float kHalfPi = 1.5707964f, kTwoPi = 6.2831855f;

float Tweens::Sample(Method method, float ratio, bool steeperCurves)
{
    float v = Clamp01(ratio);
    switch (method) {
    case Method::EaseIn: {
        float a = 1 + std::sin(-(1 - v) * kHalfPi);
        return steeperCurves ? a * a : a;
    }
    case Method::EaseOut: {
        float s = std::sin(v * kHalfPi);
        return steeperCurves ? 1 - (1 - s) * (1 - s) : s;
    }
    case Method::EaseInOut: {
        float e = v - std::sin(v * kTwoPi) / kTwoPi;
        if (!steeperCurves) return e;
        // Squares the distance to the nearer end: e = 0.25 gives a = -0.5 and b = 0.5, so the
        // result is -0.75 * 0.5 + 0.5 = 0.125.
        float a = 2 * e - 1, b = 1 - std::abs(a);
        return (a >= 0 ? 1 : -1) * (1 - b * b) * 0.5f + 0.5f;
    }
    case Method::BounceIn: return BounceLogic(v);
    case Method::BounceOut: return 1 - BounceLogic(1 - v);
    default: return v;
    }
}

float Tweens::BounceLogic(float x)
{
    // 7.5625 is 2.75 squared, so the first arc reaches 1 at x = 1 / 2.75 = 0.3636, where the next
    // one starts.
    auto arc = [x](float centre, float height) { return 7.5625f * (x - centre) * (x - centre) + height; };
    if (x < 0.363636f) return arc(0, 0);
    if (x < 0.727272f) return arc(0.545454f, 0.75f);
    if (x < 0.90909f) return arc(0.818181f, 0.9375f);
    return arc(0.9545454f, 0.984375f);
}

} // namespace Krell
