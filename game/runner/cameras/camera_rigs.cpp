#include "game/runner/cameras/camera_rigs.h"
#include "engine/maths/scalar.h"
#include "game/foundation/event_dispatch.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/current_runner.h"
#include "game/runner/team/team.h"
#include "game/track/reset_to_origin.h"
#include "game/track/tracks_manager.h"
#include "game/util/axis_smoothing.h"
#include "game/util/vector_extensions.h"

namespace Velox::Cameras {

using Ostrel::Vector3Extensions::UnitOrZero;
using Player::Character;
using Utils::Vector3Extensions::SmoothDampAngleIndependentAxis;
using Utils::Vector3Extensions::SmoothDampIndependentAxis;

DESCRIBE(CameraRig, Component)
{
    ORDER(50) // behind the runners
    MEMBERS(m_latitudinalRotationAngle, m_longditudinalRotationAngle, m_distanceFromTarget, m_lookAheadOffset,
            m_rollMultiplier, Event_ResetToOrigin)
}
DESCRIBE(CameraSplineTrackFollow, CameraRig)
{
    ORDER(50)
    MEMBERS(m_laneChangeSmoothing, m_yAxisFallingSmoothing, m_yAxisAscendingSmoothing, m_rotationSmoothing,
            m_middleLaneWeight, m_followJumping, m_groundLockThreshold, m_groundUnlockCharacterThreshold,
            m_groundUnlockTrackerThreshold, m_lockTransitionOffsetOnGroundSmoothing,
            m_lockTransitionOffsetInAirSmoothing, m_yAxisSpringJumpSmoothing)
    PRIVATE_MEMBERS(Event_StartRunning, Event_TeamSwapCharacterSelected)
}
DESCRIBE(CameraFollow, CameraRig)
{
    ORDER(50)
    MEMBERS(m_followTarget, m_movementSmoothing, m_rotationSmoothing, m_followGrapnel, m_grapnelOffset,
            m_grapnelLookAhead, m_grapnelMovementSmoothing)
}
DESCRIBE(CameraGrapnel, CameraRig)
{
    ORDER(50)
    MEMBERS(m_rotateWithCharacter, m_movementSmoothing)
}

static Quaternion YawOf(const Character& runner)
{
    return Quaternion::Euler(0, runner.Owner().Rotation().EulerAngles().y, 0);
}

void CameraRig::OnStart() { QXEventDispatch::RegisterInterest("ResetToOrigin", this); }
void CameraRig::Event_ResetToOrigin(Matrix4 reset) { MoveBy(reset, Owner()); }

Vector3 CameraRig::SphericalOffset() const
{
    Quaternion turn = Quaternion::AngleAxis(m_latitudinalRotationAngle, {0, 1, 0}) *
                      Quaternion::AngleAxis(m_longditudinalRotationAngle, {1, 0, 0});
    return turn * Vector3(0, 0, m_distanceFromTarget);
}
Vector3 CameraRig::UpFor(Quaternion followed) const
{
    return Lerp(Vector3(0, 1, 0), followed * Vector3(0, 1, 0), std::clamp(m_rollMultiplier, 0.f, 1.f));
}

// --- along the track -------------------------------------------------------------------------------------------------

void CameraSplineTrackFollow::OnStart()
{
    CameraRig::OnStart();
    m_middleLaneWeightToUse = m_middleLaneWeight;
    for (auto* event : {"TeamSwapCharacterSelected", "StartRunning"}) QXEventDispatch::RegisterInterest(event, this);
}

void CameraSplineTrackFollow::OnFrame()
{
    auto runner = CurrentRunner();
    if (Time::Delta() <= 0 || !runner || !runner->TrackRunner()) return;
    PullToMiddleLane(*runner);
    LockToTrack(*runner);

    Quaternion yaw = YawOf(*runner), frame = runner->Owner().Rotation();
    Vector3 place = runner->CurrentPosition(), followed = FollowPoint(*runner);
    auto toLocal = [&](Vector3 point) { return frame.Inverse() * (point - place); };
    auto toWorld = [&](Vector3 point) { return place + frame * point; };
    Vector3 desired = toLocal(followed + yaw * SphericalOffset()), present = toLocal(Owner().Position());
    Vector3 times(m_laneChangeSmoothing, HeightSmoothing(*runner, desired.y < present.y), 0);
    Vector3 smoothed = SmoothDampIndependentAxis(present, desired, m_positionSmoothingVec, times);

    bool isJumpingToRails = runner->m_MainTrackMovementController->IsSpringJumpingToRails();
    float lookHeight = GetVirualPositionYValueForRotation(isJumpingToRails, desired.y, smoothed.y);
    Vector3 from = toWorld({desired.x, lookHeight, smoothed.z});
    Quaternion look = Quaternion::Look(UnitOrZero(followed + yaw * m_lookAheadOffset - from), UpFor(frame));
    Vector3 angles = SmoothDampAngleIndependentAxis(Owner().Rotation().EulerAngles(), look.EulerAngles(),
                                                    m_rotationSmoothingVec, m_rotationSmoothing);
    Owner().SetPositionAndRotation(toWorld(smoothed), Quaternion::Euler(angles));
    m_lastCharacterPosition = place;
}

void CameraSplineTrackFollow::PullToMiddleLane(const Character& runner)
{
    auto piece = runner.CurrentPiece();
    bool isTurning =
        piece && (piece->m_type == TrackPiece::Type::TurnLeft || piece->m_type == TrackPiece::Type::TurnRight);
    m_middleLaneWeightToUse = engine::SmoothDamp(m_middleLaneWeightToUse, isTurning ? 0 : m_middleLaneWeight,
                                                 m_middleLaneWeightSmoothVelocity, 0.1f, Time::Delta());
}

void CameraSplineTrackFollow::LockToTrack(const Character& runner)
{
    auto& movement = *runner.m_MainTrackMovementController;
    Vector3 lane = runner.LanePosition(), place = runner.CurrentPosition();
    float rise = lane.y - m_lastTrackerPosition.y;
    m_unlockDistanceFromTracker = std::abs(rise);
    bool isLeaving = movement.IsSpringJumping() || movement.IsRailHopping();
    if (!m_lockedToTracker) {
        m_lockedToTracker = !isLeaving && Distance(place, lane) <= m_groundLockThreshold;
        if (m_lockedToTracker) m_lockTransitionOffsetY = place.y - lane.y;
    } else if (std::abs(lane.y - place.y) > m_groundUnlockCharacterThreshold ||
               m_unlockDistanceFromTracker > m_groundUnlockTrackerThreshold || isLeaving) {
        m_lockedToTracker = false;
        m_lockTransitionOffsetY = rise > 0 ? 0 : m_lastTrackerPosition.y - place.y;
    }
    m_lastTrackerPosition = lane;
    if (movement.IsJumping() && !m_lockedToTracker) m_lockTransitionOffsetY -= place.y - m_lastCharacterPosition.y;
    float time = m_lockedToTracker ? m_lockTransitionOffsetOnGroundSmoothing : m_lockTransitionOffsetInAirSmoothing;
    m_lockTransitionOffsetY =
        engine::SmoothDamp(m_lockTransitionOffsetY, 0, m_lockTransitionOffsetYVelocity, time, Time::Delta());
}

Vector3 CameraSplineTrackFollow::FollowPoint(const Character& runner) const
{
    auto& lanes = *runner.TrackRunner();
    Vector3 point = runner.CurrentPosition(), lane = runner.LanePosition();
    if (!m_followJumping) point.y = (m_lockedToTracker ? lane.y : point.y) + m_lockTransitionOffsetY;
    Vector3 right = runner.Owner().Rotation() * Vector3(1, 0, 0);
    float toMiddle = Dot(lanes.getLaneTransform(TrackPiece::Lane::Middle).m_location - point, right);
    point += right * (toMiddle * std::clamp(m_middleLaneWeightToUse, 0.f, 1.f));
    if (lanes.TrackType() == Krell::Track::Type::Main)
        point.y = std::max(point.y, lanes.getLowestTrackerPosition().y + lane.y - lanes.Position.y);
    return point;
}

float CameraSplineTrackFollow::HeightSmoothing(const Character& runner, bool isBelow) const
{
    auto& movement = *runner.m_MainTrackMovementController;
    if (isBelow) return m_yAxisFallingSmoothing;
    if (movement.IsSpringJumpingToRails()) return m_yAxisSpringJumpSmoothing;
    return movement.IsSpringJumping() ? 0 : m_yAxisAscendingSmoothing.Evaluate(m_unlockDistanceFromTracker);
}

// From which height it looks: on the way to the rails its own, else the one that it wants. What differs when that
// changes fades out.
float CameraSplineTrackFollow::GetVirualPositionYValueForRotation(bool isJumpingToRails, float desired, float smoothed)
{
    if (isJumpingToRails == m_usingLocalPosition) {
        m_usingLocalPosition = !isJumpingToRails;
        m_yOffset = isJumpingToRails ? desired - smoothed : smoothed - desired;
    }
    m_yOffset = engine::SmoothDamp(m_yOffset, 0, m_yOffsetVelocity, 0.1f, Time::Delta());
    return (isJumpingToRails ? smoothed : desired) + m_yOffset;
}

// Behind somebody who was put there, without a way from where the last one was.
void CameraSplineTrackFollow::JumpToRunner()
{
    auto runner = CurrentRunner();
    if (!runner) return;
    m_lastCharacterPosition = m_lastTrackerPosition = runner->CurrentPosition();
    m_positionSmoothingVec = m_rotationSmoothingVec = {};
    Quaternion yaw = YawOf(*runner);
    Vector3 way = yaw * SphericalOffset();
    Owner().SetPositionAndRotation(m_lastCharacterPosition + way, Quaternion::Look(yaw * m_lookAheadOffset - way));
}

void CameraSplineTrackFollow::Event_ResetToOrigin(Matrix4 reset)
{
    CameraRig::Event_ResetToOrigin(reset);
    m_lastTrackerPosition = reset.MultiplyPoint(m_lastTrackerPosition);
    m_lastCharacterPosition = reset.MultiplyPoint(m_lastCharacterPosition);
}

// --- anything --------------------------------------------------------------------------------------------------------

void CameraFollow::OnFrame()
{
    auto runner = CurrentRunner();
    auto target = m_followTarget ? m_followTarget : runner ? Ref<SceneObject>(&runner->Owner()) : nullptr;
    if (!target) return;
    LightweightTransform followed(*target);
    Vector3 lookAhead = m_lookAheadOffset;
    bool isOnBeam = !m_followTarget && m_followGrapnel && runner->isOnGrapnel() &&
                    runner->GetGrapnelTransform(followed.m_location, followed.m_orientation);
    if (isOnBeam) {
        followed.m_location += m_grapnelOffset;
        lookAhead += m_grapnelLookAhead;
    }
    Quaternion turn = Owner().Rotation();
    Vector3 from = Owner().Position(), desired = followed.m_location + followed.m_orientation * SphericalOffset();
    auto smooth = [&](Quaternion frame, Vector3 way, Vector3& velocity, Vector3 times) {
        return frame * SmoothDampIndependentAxis({}, frame.Inverse() * way, velocity, times);
    };
    Vector3 way = smooth(turn, desired - from, m_positionSmoothingVec, m_movementSmoothing);
    if (isOnBeam) {
        Quaternion track = TracksManager::Instance()->GetTrackRotation(Krell::Track::Type::Grapnel);
        way = smooth(track, way, m_globalSmoothingVec, m_grapnelMovementSmoothing);
    }
    Vector3 look = UnitOrZero(followed.m_location + followed.m_orientation * lookAhead - from - way);
    Vector3 wanted = Quaternion::Look(look, UpFor(followed.m_orientation)).EulerAngles();
    Vector3 angles =
        SmoothDampAngleIndependentAxis(turn.EulerAngles(), wanted, m_rotationSmoothingVec, m_rotationSmoothing);
    Owner().SetPositionAndRotation(from + way, Quaternion::Euler(angles));
}

// --- below the beam --------------------------------------------------------------------------------------------------

void CameraGrapnel::OnFrame()
{
    auto runner = CurrentRunner();
    if (!runner) return;
    Vector3 place = runner->CurrentPosition();
    Quaternion own = runner->Owner().Rotation(), frame = m_rotateWithCharacter ? own : Quaternion();
    Vector3 desired = place + frame * SphericalOffset();
    Vector3 smoothed =
        SmoothDampIndependentAxis(own.Inverse() * (Owner().Position() - place), own.Inverse() * (desired - place),
                                  m_positionSmoothingVec, m_movementSmoothing);
    Quaternion look = Quaternion::Look(place + frame * m_lookAheadOffset - desired, UpFor(own));
    Owner().SetPositionAndRotation(place + own * smoothed, look);
}

} // namespace Velox::Cameras
