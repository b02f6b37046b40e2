// CameraTransition: eases the change from one camera proxy to another. It stands on the new proxy's object, which may
// carry several for different ways to come there.
//
// Each bends the proxy's pose and field of view by what is left of the old one. A channel without a curve never ends.
#pragma once
#include "engine/maths/curve.h"
#include "game/runner/cameras/camera_controller.h"
#include "game/runner/cameras/camera_state_machine.h"
#include "game/util/lightweight_transform.h"

namespace Velox::Cameras {

class CameraTransition : public Component {
    TYPE(CameraTransition)
public:
    bool TransitionInProgress = false;
    bool IsValidForTransitionFrom(CameraStates state) const { return m_validTransitionSources.IsIndexSet(int(state)); }

    virtual void Prepare(Camera& camera, CameraProxy& proxy) = 0; // the change begins
    // After each frame: from where the camera is to where the proxy is.
    virtual LightweightTransform ProcessTransformTransition(const LightweightTransform& from,
                                                            const LightweightTransform& to) = 0;
    virtual float ProcessFOVTransition(float from, float to) = 0;

private:
    BitFlags32 m_validTransitionSources = BitFlags32::AllSelectedNonFlags<CameraStates>();
};

class SimpleCameraTransition : public CameraTransition {
    TYPE(SimpleCameraTransition)
public:
    struct CameraTransitionData { // curves lead from 0 to 1 over 0 to 1
        Curve m_movementSmoothing;
        float m_movementTime = 0; // seconds
        Curve m_rotationSmoothing;
        float m_rotationTime = 0;
        Curve m_fovSmoothing;
        float m_fovTime = 0;
        Curve m_objectToKeepInViewWeight;
        Ref<SceneObject> m_rotationPivot; // the camera swings around it
    };
    void Prepare(Camera& camera, CameraProxy& proxy) override;
    LightweightTransform ProcessTransformTransition(const LightweightTransform& from,
                                                    const LightweightTransform& to) override;
    float ProcessFOVTransition(float from, float to) override;

protected:
    CameraTransitionData m_transitionData;
    float m_positionLerpProgress = 1;

private:
    Vector3 PositionAt(float weight, Vector3 to) const;
    Quaternion m_initialPivotRotation, m_rotationalLerpOffset;
    Vector3 m_positionLerpOffset;
    float m_initialPivotDistance = 0, m_rotationalLerpProgress = 1, m_fovOffset = 0, m_fovLerpProgress = 1;
};
RECORD(SimpleCameraTransition::CameraTransitionData, m_movementSmoothing, m_movementTime, m_rotationSmoothing,
       m_rotationTime, m_fovSmoothing, m_fovTime, m_objectToKeepInViewWeight, m_rotationPivot)

class ShakeCameraTransition : public SimpleCameraTransition {
    TYPE(ShakeCameraTransition)
public:
    struct CameraShakeTransitionData {
        Curve m_shakeCurve;
        Vector2 m_amplitude, m_frequency; // units; swings a second
    };
    LightweightTransform ProcessTransformTransition(const LightweightTransform& from,
                                                    const LightweightTransform& to) override;

private:
    CameraShakeTransitionData m_shakeData;
};
RECORD(ShakeCameraTransition::CameraShakeTransitionData, m_shakeCurve, m_amplitude, m_frequency)

// Swings around the runner, the short way.
class RotateAroundPlayerCameraTransition : public CameraTransition {
    TYPE(RotateAroundPlayerCameraTransition)
public:
    void Prepare(Camera& camera, CameraProxy& proxy) override;
    LightweightTransform ProcessTransformTransition(const LightweightTransform& from,
                                                    const LightweightTransform& to) override;
    float ProcessFOVTransition(float from, float to) override;

private:
    Curve m_smoothingRotation, m_smoothingDistance, m_smoothingFOV;
    float m_duration = 0; // seconds
    float m_lerpProgress = 1, m_fovOffset = 0, m_initialPivotDistance = 0;
    Vector2 m_rotationOffset, m_positionOffset; // degrees: x about the upright, y up and down
};

} // namespace Velox::Cameras
