// CameraWobble: a short shake when something blows up. It moves its own object, between the camera and its controller.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/runner/namespaces.h"

namespace Velox::Cameras {
class CameraWobble : public SceneSingleton<CameraWobble> {
    TYPE(CameraWobble)
public:
    // Without a wobble in the scene nothing happens. A new one replaces the last.
    static void WobbleCamera(float intensity);
    static void WobbleCamera(float intensity, Vector2 frequency, Vector2 amplitude);
    void Wobble(float intensity) { Wobble(intensity, m_wobbleFrequency, m_wobbleAmplitude); }
    void Wobble(float intensity, Vector2 frequency, Vector2 amplitude);

    void OnFrame() override;
    void OnAfterFrame() override;

private:
    static constexpr float c_sleepThreshold = 0.00001f;
    Vector2 m_wobbleFrequency, m_wobbleAmplitude; // swings a second; units
    float m_smoothTime = 1;                       // seconds in which it fades
    float m_timer = 0, m_intensity = 0, m_velocity = 0;
    Vector2 m_frequency, m_amplitude;
};

} // namespace Velox::Cameras

namespace Krell {
using Velox::Cameras::CameraWobble;
}
