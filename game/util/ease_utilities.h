// Easing: how far a change has come at the normalised time t, 0 at its start and 1 at its end.
//
// Sinusoidal, elastic and exponential curves hold 0 before the start and 1 after the end; all others run on by their
// formulas.
#pragma once
#include "game/namespaces.h"

namespace Krell::EaseUtilities {

// clang-format off
#define EASE_CURVES                                                                                                    \
    InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuartic, OutQuartic, InOutQuartic,                    \
    InQuintic, OutQuintic, InOutQuintic, InSinusoidal, OutSinusoidal, InOutSinusoidal,                                 \
    InElastic, OutElastic, InOutElastic, InBounce, OutBounce, InOutBounce,                                             \
    InSmallBounce, OutSmallBounce, InOutSmallBounce, InBack, OutBack, InOutBack
// clang-format on

enum class EaseType : int { EASE_CURVES, NONE };
ENUM(EaseType, EASE_CURVES, NONE)

float Ease(EaseType type, float t); // NONE and unknown types give t itself

#define EASE_FUNCTION_(name) float name(float t);
FOR_EACH(EASE_FUNCTION_, EASE_CURVES)
#undef EASE_FUNCTION_

// Not part of EaseType.
float InExponential(float t);
float OutExponential(float t);
float InOutExponential(float t);
// The areas below the quadratic curves. The last one jumps from 1/12 to -1/12 in the middle.
float InQuadIntegral(float t);
float OutQuadIntergral(float t);
float InOutQuadIntergral(float t);

} // namespace Krell::EaseUtilities
