// Camera rigs: each stands on a camera proxy's object and moves it so that it frames the current runner. All of them
// keep moving, whichever proxy the camera follows.
//
// A rig looks from a point on a sphere around what it follows: a yaw of 180 is behind the runner, and a negative pitch
// above him. Smoothing times are seconds; 0 snaps.
#pragma once
#include "engine/maths/curve.h"
#include "game/runner/namespaces.h"

namespace Velox::Cameras {
class CameraRig : public Component {
    TYPE(CameraRig)
public:
    float m_latitudinalRotationAngle = 0, m_longditudinalRotationAngle = 0; // yaw and pitch of the offset, degrees
    float m_distanceFromTarget = 10;
    Vector3 m_lookAheadOffset;  // where it looks, from what it follows
    float m_rollMultiplier = 0; // 0 to 1: how far it leans with the runner

    void OnStart() override;

protected:
    virtual void Event_ResetToOrigin(Matrix4 reset);
    Vector3 SphericalOffset() const;
    Vector3 UpFor(Quaternion followed) const;

    Vector3 m_positionSmoothingVec, m_rotationSmoothingVec; // velocities
};

// For running, rails and lunges. While the runner is near the ground it keeps to the height of the track, so that
// jumps don't shake the picture.
class CameraSplineTrackFollow : public CameraRig {
    TYPE(CameraSplineTrackFollow)
public:
    void OnStart() override;
    void OnFrame() override;

private:
    void PullToMiddleLane(const Player::Character& runner);
    void LockToTrack(const Player::Character& runner);
    Vector3 FollowPoint(const Player::Character& runner) const;
    float HeightSmoothing(const Player::Character& runner, bool isBelow) const;
    float GetVirualPositionYValueForRotation(bool isJumpingToRails, float desired, float smoothed);
    void JumpToRunner();
    void Event_StartRunning() { JumpToRunner(); }
    void Event_TeamSwapCharacterSelected() { JumpToRunner(); }
    void Event_ResetToOrigin(Matrix4 reset) override;

    float m_laneChangeSmoothing = 0.2f;
    float m_yAxisFallingSmoothing = 0;
    Curve m_yAxisAscendingSmoothing; // over how much the track has risen since the last frame
    Vector3 m_rotationSmoothing;
    float m_middleLaneWeight = 0; // 0 to 1
    bool m_followJumping = false;
    float m_groundLockThreshold = 1;
    float m_groundUnlockCharacterThreshold = 1; // height of the runner above the track
    float m_groundUnlockTrackerThreshold = 1;   // change of the track's height in a frame
    float m_lockTransitionOffsetOnGroundSmoothing = 0.25f, m_lockTransitionOffsetInAirSmoothing = 2.5f;
    float m_yAxisSpringJumpSmoothing = 0;

    float m_middleLaneWeightToUse = 0, m_middleLaneWeightSmoothVelocity = 0;
    Vector3 m_lastTrackerPosition, m_lastCharacterPosition;
    bool m_lockedToTracker = true;
    float m_lockTransitionOffsetY = 0, m_lockTransitionOffsetYVelocity = 0;
    float m_unlockDistanceFromTracker = 0;
    bool m_usingLocalPosition = true;
    float m_yOffset = 0, m_yOffsetVelocity = 0;
};

// Follows the runner or any object; below the grapple beam it follows the point above him.
class CameraFollow : public CameraRig {
    TYPE(CameraFollow)
public:
    void OnFrame() override;

private:
    Ref<SceneObject> m_followTarget; // none: the runner
    Vector3 m_movementSmoothing, m_rotationSmoothing;
    bool m_followGrapnel = true;
    Vector3 m_grapnelOffset{0, -3, 0}, m_grapnelLookAhead{0, 0, 4}, m_grapnelMovementSmoothing;
    Vector3 m_globalSmoothingVec;
};

class CameraGrapnel : public CameraRig {
    TYPE(CameraGrapnel)
public:
    CameraGrapnel() { m_latitudinalRotationAngle = 180; }
    void OnFrame() override;

private:
    bool m_rotateWithCharacter = false;
    Vector3 m_movementSmoothing;
};

} // namespace Velox::Cameras
