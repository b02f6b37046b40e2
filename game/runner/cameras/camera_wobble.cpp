#include "game/runner/cameras/camera_wobble.h"
#include "engine/app/time.h"
#include "engine/input/input.h"
#include "engine/maths/scalar.h"

namespace Velox::Cameras {

DESCRIBE(CameraWobble, SingletonComponent) { MEMBERS(m_wobbleFrequency, m_wobbleAmplitude, m_smoothTime) }

void CameraWobble::WobbleCamera(float intensity)
{
    if (auto wobble = Instance()) wobble->Wobble(intensity);
}
void CameraWobble::WobbleCamera(float intensity, Vector2 frequency, Vector2 amplitude)
{
    if (auto wobble = Instance()) wobble->Wobble(intensity, frequency, amplitude);
}

void CameraWobble::Wobble(float intensity, Vector2 frequency, Vector2 amplitude)
{
    m_intensity = intensity;
    m_timer = 0;
    m_frequency = frequency;
    m_amplitude = amplitude;
}

void CameraWobble::OnFrame()
{
    if (Input::WentDown(Key::W)) Wobble(1); // to try it out
}

void CameraWobble::OnAfterFrame()
{
    m_timer += Time::Delta();
    m_intensity = engine::SmoothDamp(m_intensity, 0, m_velocity, m_smoothTime, Time::Delta());
    if (m_intensity < c_sleepThreshold) return Owner().SetLocalPosition({});
    auto swing = [&](float amplitude, float frequency) {
        return amplitude * std::sin(360 * kRadians * frequency * m_timer) * m_intensity;
    };
    Vector3 offset(swing(m_amplitude.x, m_frequency.x), swing(m_amplitude.y, m_frequency.y), 0);
    Owner().SetLocalPosition(Owner().LocalRotation() * offset);
}

} // namespace Velox::Cameras
