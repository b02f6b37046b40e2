#include "game/runner/cameras/camera_transitions.h"
#include "engine/maths/scalar.h"
#include "game/runner/team/team.h"

namespace Velox::Cameras {

DESCRIBE(CameraTransition, Component) { MEMBERS(m_validTransitionSources) }
DESCRIBE(SimpleCameraTransition, CameraTransition) { MEMBERS(m_transitionData) }
DESCRIBE(ShakeCameraTransition, SimpleCameraTransition) { MEMBERS(m_shakeData) }
DESCRIBE(RotateAroundPlayerCameraTransition, CameraTransition)
{
    MEMBERS(m_smoothingRotation, m_smoothingDistance, m_smoothingFOV, m_duration)
}

static float Share(float value) { return std::clamp(value, 0.f, 1.f); }
// What a channel's curve says after one more frame; 1 once it has ended.
static float Advance(float& progress, const Curve& curve, float seconds)
{
    if (progress >= 1 || !curve) return 1;
    progress = seconds > 0 ? Share(progress + Time::Delta() / seconds) : 1;
    return curve.Evaluate(progress);
}

// --- simple ----------------------------------------------------------------------------------------------------------

void SimpleCameraTransition::Prepare(Camera& camera, CameraProxy& proxy)
{
    auto &from = camera.Owner(), &to = proxy.Owner();
    m_positionLerpOffset = from.Position() - to.Position();
    m_rotationalLerpOffset = to.Rotation().Inverse() * from.Rotation();
    m_fovOffset = camera.fieldOfView - proxy.getFieldOfView();
    m_positionLerpProgress = m_rotationalLerpProgress = m_fovLerpProgress = 0;
    TransitionInProgress = true;
}

Vector3 SimpleCameraTransition::PositionAt(float weight, Vector3 to) const
{
    auto& pivot = m_transitionData.m_rotationPivot;
    if (!pivot) return to + m_positionLerpOffset * (1 - Share(weight));
    Vector3 way = to - pivot->Position();
    Quaternion turn = Slerp(m_initialPivotRotation, Quaternion::Look(way), weight);
    return pivot->Position() + turn * Vector3(0, 0, engine::Lerp(m_initialPivotDistance, way.Length(), Share(weight)));
}

LightweightTransform SimpleCameraTransition::ProcessTransformTransition(const LightweightTransform&,
                                                                        const LightweightTransform& to)
{
    auto& data = m_transitionData;
    auto pose = to;
    if (m_positionLerpProgress < 1)
        pose.m_location =
            PositionAt(Advance(m_positionLerpProgress, data.m_movementSmoothing, data.m_movementTime), to.m_location);
    if (m_rotationalLerpProgress < 1) {
        float weight = Advance(m_rotationalLerpProgress, data.m_rotationSmoothing, data.m_rotationTime);
        pose.m_orientation = to.m_orientation * engine::Lerp(m_rotationalLerpOffset, Quaternion(), weight);
    }
    TransitionInProgress = m_positionLerpProgress < 1 || m_rotationalLerpProgress < 1 || m_fovLerpProgress < 1;
    return pose;
}

float SimpleCameraTransition::ProcessFOVTransition(float, float to)
{
    auto& data = m_transitionData;
    return to + m_fovOffset * (1 - Share(Advance(m_fovLerpProgress, data.m_fovSmoothing, data.m_fovTime)));
}

LightweightTransform ShakeCameraTransition::ProcessTransformTransition(const LightweightTransform& from,
                                                                       const LightweightTransform& to)
{
    auto pose = SimpleCameraTransition::ProcessTransformTransition(from, to);
    if (m_positionLerpProgress >= 1 || !m_shakeData.m_shakeCurve) return pose;
    float strength = m_shakeData.m_shakeCurve.Evaluate(m_positionLerpProgress);
    float angle = 360 * kRadians * m_transitionData.m_movementTime * m_positionLerpProgress;
    pose.m_location.x += m_shakeData.m_amplitude.x * std::sin(m_shakeData.m_frequency.x * angle) * strength;
    pose.m_location.y += m_shakeData.m_amplitude.y * std::sin(m_shakeData.m_frequency.y * angle) * strength;
    return pose;
}

// --- around the runner -----------------------------------------------------------------------------------------------

static Vector3 RunnerPosition()
{
    auto team = Velox::Player::Team::Instance();
    auto runner = team ? team->CurrentCharacter() : nullptr;
    return runner ? runner->CurrentPosition() : Vector3();
}

// About the upright from `to` to `from`, and how much higher `from` looks: degrees.
static Vector2 AnglesBetween(Vector3 from, Vector3 to)
{
    float yaw = Angle(Vector3(from.x, 0, from.z), Vector3(to.x, 0, to.z));
    if (from.z * to.x - from.x * to.z > 0) yaw = -yaw;
    auto pitch = [](Vector3 way) { return std::asin(std::clamp(way.Normalised().y, -1.f, 1.f)) * kDegrees; };
    return {yaw, pitch(from) - pitch(to)};
}

void RotateAroundPlayerCameraTransition::Prepare(Camera& camera, CameraProxy& proxy)
{
    auto &from = camera.Owner(), &to = proxy.Owner();
    Vector3 runner = RunnerPosition(), ahead(0, 0, 1);
    m_rotationOffset = AnglesBetween(from.Rotation() * ahead, to.Rotation() * ahead);
    m_positionOffset = AnglesBetween(from.Position() - runner, to.Position() - runner);
    m_initialPivotDistance = Distance(from.Position(), runner);
    if (m_rotationOffset.x * m_positionOffset.x < 0) m_rotationOffset.x += m_rotationOffset.x < 0 ? 360.f : -360.f;
    m_fovOffset = camera.fieldOfView - proxy.getFieldOfView();
    m_lerpProgress = 0;
    TransitionInProgress = true;
}

LightweightTransform RotateAroundPlayerCameraTransition::ProcessTransformTransition(const LightweightTransform&,
                                                                                    const LightweightTransform& to)
{
    if (m_lerpProgress >= 1 || !m_smoothingDistance || !m_smoothingRotation) return to;
    float distanceShare = Share(Advance(m_lerpProgress, m_smoothingDistance, m_duration));
    float left = 1 - Share(m_smoothingRotation.Evaluate(m_lerpProgress));
    TransitionInProgress = m_lerpProgress < 1;

    auto turn = [&](Vector2 offset, Quaternion rotation) {
        return Quaternion::AngleAxis(offset.x * left, {0, 1, 0}) *
               Quaternion::AngleAxis(offset.y * left, rotation * Vector3(-1, 0, 0)) * rotation;
    };
    Vector3 runner = RunnerPosition(), way = to.m_location - runner;
    float distance = engine::Lerp(m_initialPivotDistance, way.Length(), distanceShare);
    return {runner + turn(m_positionOffset, Quaternion::Look(way)) * Vector3(0, 0, distance),
            turn(m_rotationOffset, to.m_orientation)};
}

float RotateAroundPlayerCameraTransition::ProcessFOVTransition(float, float to)
{
    if (m_lerpProgress >= 1 || !m_smoothingFOV) return to;
    return to + m_fovOffset * (1 - Share(m_smoothingFOV.Evaluate(m_lerpProgress)));
}

} // namespace Velox::Cameras
