#include "game/util/ease_utilities.h"

namespace Krell::EaseUtilities {

float Ease(EaseType type, float t)
{
    using Function = float (*)(float);
#define EASE_ENTRY_(name) &name,
    static constexpr Function functions[] = {FOR_EACH(EASE_ENTRY_, EASE_CURVES)};
#undef EASE_ENTRY_
    return size_t(type) < std::size(functions) ? functions[size_t(type)](t) : t;
}

// --- powers ----------------------------------------------------------------------------------------------------------

static float Squared(float t) { return t * t; }
static float Cubed(float t) { return t * t * t; }
static float Fourth(float t) { return Squared(t * t); }
static float Fifth(float t) { return Fourth(t) * t; }

float InQuad(float t) { return Squared(t); }
float OutQuad(float t) { return (2 - t) * t; }
float InOutQuad(float t)
{
    float d = 2 * t;
    return d < 1 ? 0.5f * Squared(d) : -0.5f * ((d - 1) * (d - 3) - 1);
}
float InCubic(float t) { return Cubed(t); }
float OutCubic(float t) { return Cubed(t - 1) + 1; }
float InOutCubic(float t) { return t < 0.5f ? 0.5f * Cubed(2 * t) : 0.5f * (Cubed(2 * t - 2) + 2); }
float InQuartic(float t) { return Fourth(t); }
float OutQuartic(float t) { return 1 - Fourth(t - 1); }
float InOutQuartic(float t) { return t < 0.5f ? 0.5f * Fourth(2 * t) : -0.5f * (Fourth(2 * t - 2) - 2); }
float InQuintic(float t) { return Fifth(t); }
float OutQuintic(float t) { return Fifth(t - 1) + 1; }
float InOutQuintic(float t) { return t < 0.5f ? 0.5f * Fifth(2 * t) : 0.5f * (Fifth(2 * t - 2) + 2); }

float InQuadIntegral(float t) { return Cubed(t) / 3; }
float OutQuadIntergral(float t) { return (t - 3) * Squared(t) / -3; }
float InOutQuadIntergral(float t) { return t < 0.5f ? 2 * Cubed(t) / 3 : 2 * Squared(t) - 2 * Cubed(t) / 3 - t; }

// --- held at their ends ----------------------------------------------------------------------------------------------

static constexpr float kPi = 3.1415927f, kTwoPi = 6.2831855f;

template<class F> static float Held(float t, F curve) { return t <= 0 ? 0 : t >= 1 ? 1 : curve(t); }

float InSinusoidal(float t)
{
    return Held(t, [](float t) { return 1 - std::cos(t * kPi / 2); });
}
float OutSinusoidal(float t)
{
    return Held(t, [](float t) { return std::sin(t * kPi / 2); });
}
float InOutSinusoidal(float t)
{
    return Held(t, [](float t) { return (1 - std::cos(t * kPi)) * 0.5f; });
}

float InElastic(float t)
{
    return Held(t, [](float t) { return std::exp2(10 * (t - 1)) * std::sin((t - 1 - 0.075f) * -kTwoPi / 0.3f); });
}
float OutElastic(float t)
{
    return Held(t, [](float t) { return std::exp2(-10 * t) * std::sin((t - 0.075f) * kTwoPi / 0.3f) + 1; });
}
float InOutElastic(float t)
{
    return Held(t, [](float t) {
        float u = 2 * t - 1, wave = std::sin((u - 0.1125f) * kTwoPi / 0.45f);
        return u < 0 ? -0.5f * std::exp2(10 * u) * wave : 0.5f * std::exp2(-10 * u) * wave + 1;
    });
}

float InExponential(float t)
{
    return Held(t, [](float t) { return std::exp2(10 * (t - 1)); });
}
float OutExponential(float t)
{
    return Held(t, [](float t) { return 1 - std::exp2(-10 * t); });
}
float InOutExponential(float t)
{
    return Held(t, [](float t) {
        float u = 2 * t - 1;
        return u < 0 ? 0.5f * std::exp2(10 * u) : 0.5f * (2 - std::exp2(-10 * u));
    });
}

// --- bounces and overshoots ------------------------------------------------------------------------------------------

template<class F> static float InOf(F out, float t) { return 1 - out(1 - t); }
template<class F> static float InOutOf(F out, float t)
{
    return t < 0.5f ? (1 - out(1 - 2 * t)) * 0.5f : out(2 * t - 1) * 0.5f + 0.5f;
}

float OutBounce(float t)
{
    if (t < 0.36363637f) return 7.5625f * Squared(t);
    if (t < 0.72727275f) return 7.5625f * Squared(t - 0.54545456f) + 0.75f;
    if (t < 0.90909094f) return 7.5625f * Squared(t - 0.8181818f) + 0.9375f;
    return 7.5625f * Squared(t - 0.95454544f) + 0.984375f;
}
float InBounce(float t) { return InOf(OutBounce, t); }
float InOutBounce(float t) { return InOutOf(OutBounce, t); }

float OutSmallBounce(float t) { return t < 0.6f ? 2.7777777f * Squared(t) : Squared(t - 0.8f) + 0.96f; }
float InSmallBounce(float t) { return InOf(OutSmallBounce, t); }
float InOutSmallBounce(float t) { return InOutOf(OutSmallBounce, t); }

static constexpr float kOvershoot = 1.70158f, kOvershootInOut = 2.5949094f;

float InBack(float t) { return Squared(t) * ((kOvershoot + 1) * t - kOvershoot); }
float OutBack(float t) { return Squared(t - 1) * ((kOvershoot + 1) * (t - 1) + kOvershoot) + 1; }
float InOutBack(float t)
{
    float d = 2 * t, f = d - 2;
    return d < 1 ? 0.5f * Squared(d) * ((kOvershootInOut + 1) * d - kOvershootInOut)
                 : 0.5f * Squared(f) * ((kOvershootInOut + 1) * f + kOvershootInOut) + 1;
}

} // namespace Krell::EaseUtilities
