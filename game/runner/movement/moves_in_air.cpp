// Jumps, falls, slams and flights to the side tracks. See main_track_movement_controller.h.
//
// In the air the runner follows the track ahead and to the side; only his height is his own.
#include "engine/physics/physics.h"
#include "game/run/lungeing.h"
#include "game/run/objects/ring_streak.h"
#include "game/run/presentation/zone_lighting.h"
#include "game/run/scoring.h"
#include "game/runner/cameras/camera_state_machine.h"
#include "game/runner/character/character.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/track/run_events.h"
#include "game/track/tracks_manager.h"
#include "game/util/vector_extensions.h"

namespace Velox::Player::Components {

using Ostrel::Vector3Extensions::UnitOrZero;

static constexpr float kGravity = 9.8f; // units/s²
static const Vector3 kUp(0, 1, 0);

static Vector3 Level(Vector3 way) { return {way.x, 0, way.z}; }

// --- jump ------------------------------------------------------------------------------------------------------------

void MainTrackMovementController::Enter_Jumping()
{
    m_jumpPattern.Reset();
    m_previousJumpHeight = 0;
    m_jumpDirection = m_trackRunner->Up;
    m_character->m_animationController.EnterJump();
    SwitchJumpDetector(true);
}
void MainTrackMovementController::Exit_Jumping()
{
    if (m_stateMachine->GetPendingState() != int(State::Falling)) SwitchJumpDetector(false);
    m_character->m_animationController.ExitJump();
}

// The rise only; what follows is a fall.
void MainTrackMovementController::Update_Jumping()
{
    m_jumpPattern.Update();
    Vector3 way = CalculateVirtualTrackPosition().m_location - m_previousVirtualTransform.m_location;
    way -= m_jumpDirection * Dot(way, m_jumpDirection);
    float height = m_jumpPattern.Evaluate() * m_parameters->m_jumpHeight;
    Vector3 place = Place() + way + m_jumpDirection * (height - std::exchange(m_previousJumpHeight, height));
    TurnTo(Heading());
    float above = 0;
    if (CheckForFloor(place, above, true) == FloorCheckResult::OnTrack)
        place.y -= std::min(above, 0.f);
    else if (m_jumpPattern.Finished())
        TriggerFalling();
    MoveTo(place);
}

Quaternion MainTrackMovementController::Heading() const
{
    Vector3 forward = Level(m_trackRunner->Forward);
    return forward.SquaredLength() > 0 ? Quaternion::Look(forward) : m_trackRunner->Orientation;
}

// What is as high as his head stops him; anything else only costs his rings.
void MainTrackMovementController::HitInTheAir(const CollisionData& collision)
{
    auto head = m_character->m_headBone ? m_character->m_headBone : Ref<SceneObject>(&m_character->Owner());
    Ray ahead{head->Position(), m_character->Owner().Rotation() * Vector3(0, 0, 1)};
    if (collision.m_collider && Physics::CastRay(ahead, *collision.m_collider, 10)) return ForceDeath();
    if (m_parameters->m_replaceTripWithSofthit)
        m_character->TakeSoftHit(true);
    else
        Request(State::DeathTrip);
}

// Between rails is nothing to slide on. He may have swiped since the step in which he came down.
void MainTrackMovementController::HopIfChangingLanes()
{
    bool landsOnRails = m_stateMachine->GetPendingState() == int(State::RailGrinding);
    if (landsOnRails && m_trackRunner->ChangingLanes()) Request(State::RailGrindingLaneChanging);
}

// --- fall ------------------------------------------------------------------------------------------------------------

void MainTrackMovementController::Enter_Falling()
{
    m_wasAboveTrack = false;
    m_fallingVelocity = 0;
    m_character->m_animationController.SetFall(2);
}
void MainTrackMovementController::Exit_Falling()
{
    SwitchJumpDetector(false);
    HopIfChangingLanes();
}

void MainTrackMovementController::Update_Falling()
{
    Vector3 lane = CalculateVirtualTrackPosition().m_location;
    Vector3 place = Place() + Level(lane - m_previousVirtualTransform.m_location);
    m_fallingVelocity -= m_parameters->m_fallingAcceleration * Time::Delta();
    if (lane.y < place.y) place -= UnitOrZero(lane - place) * (m_fallingVelocity * Time::Delta());
    float above = 0;
    auto floor = CheckForFloor(place, above, false);
    auto lunge = Lungeing::Instance();
    bool mayLand = m_wasAboveTrack || m_character->IsDebugInvincible() || (lunge && lunge->IsLungeing());
    bool isBetweenRails = IsOnRail() && m_trackRunner->ChangingLanes();
    if (isBetweenRails && m_wasAboveTrack && above <= HopHeight()) {
        place.y += HopHeight() - above;
        Land();
    } else if (floor == FloorCheckResult::AboveTrack)
        m_wasAboveTrack = true;
    else if (floor == FloorCheckResult::OnTrack || (floor == FloorCheckResult::BelowTrack && mayLand)) {
        place.y -= std::min(above, 0.f);
        Land();
    } else {
        if (m_trackRunner->TrackType() != Krell::Track::Type::Main)
            RejoinTrack(place, m_trackRunner->GetCurrentLane());
        else
            Request(State::DeathFalling);
    }
    Quaternion ahead = Quaternion::Look(m_trackRunner->Forward);
    TurnTo(Slerp(m_character->m_rigidBody->Rotation(), ahead, Time::Delta() * 4));
    MoveTo(place);
}

// --- slam ------------------------------------------------------------------------------------------------------------

void MainTrackMovementController::Enter_Slamming()
{
    m_slamPattern.Reset();
    auto& animation = m_character->m_animationController;
    animation.ExitJump();
    animation.EnterRoll();
    animation.TriggerSlam();
}
void MainTrackMovementController::Exit_Slamming()
{
    if (m_stateMachine->GetPendingState() != int(State::Rolling)) m_character->m_animationController.ExitRoll();
}

void MainTrackMovementController::Update_Slamming()
{
    m_slamPattern.Update();
    Vector3 way = CalculateVirtualTrackPosition().m_location - m_previousVirtualTransform.m_location;
    Vector3 place = Place() + Level(way) - kUp * (m_slamPattern.Evaluate() * Time::Delta());
    float above = 0;
    auto floor = CheckForFloor(place, above, false);
    if (floor == FloorCheckResult::OnTrack || floor == FloorCheckResult::BelowTrack) {
        place.y -= above;
        m_character->m_animationController.TriggerSlamEnd();
        if (!RollIfPossible()) {
            Land(); // or he would hit the ground again in every step
            m_vulnerableToEnemysGracePeriodTimer = m_parameters->m_rollEnemyInvulnerabilityGraceTime;
        }
        TellRun("OnGroundSlam");
    } else if (floor == FloorCheckResult::FallingIntoGap)
        TriggerFalling();
    MoveTo(place);
}

// --- spring ----------------------------------------------------------------------------------------------------------

void MainTrackMovementController::Enter_SpringJump()
{
    auto& p = *m_parameters;
    m_flightStart = Place();
    m_verticalSpeed = std::sqrt(p.m_springJumpGravityMultiplier * kGravity * 2 * p.m_springJumpArcHeight);
    m_character->m_animationController.SetSpringToGround(true);
    if (auto cameras = CameraStateMachine::Instance()) cameras->SetState(CameraStates::SpringJumping);
}
void MainTrackMovementController::Exit_SpringJump()
{
    if (auto scoring = Scoring::Instance()) scoring->AddScore(ScoreCriteria::Touchdown, 1);
    m_character->m_animationController.SetSpringJumpValue(0);
}

void MainTrackMovementController::Update_SpringJump()
{
    auto& p = *m_parameters;
    auto& animation = m_character->m_animationController;
    float apex = m_flightStart.y + p.m_springJumpArcHeight;
    m_verticalSpeed -= p.m_springJumpGravityMultiplier * kGravity * Time::Delta();
    Vector3 way = CalculateVirtualTrackPosition().m_location - Place();
    Vector3 place = Place() + Level(way) + kUp * (m_verticalSpeed * Time::Delta());
    if (m_verticalSpeed > 0)
        animation.SetSpringJumpValue(std::clamp((place.y - m_flightStart.y) / p.m_springJumpArcHeight, 0.f, 1.f));
    else {
        float wholeFall = std::max(std::abs(apex - m_trackRunner->Position.y), 0.01f), above = 0;
        animation.SetSpringJumpValue(std::abs(apex - place.y) / wholeFall + 1);
        auto floor = CheckForFloor(place, above, false);
        if (floor == FloorCheckResult::FallingIntoGap)
            Request(State::DeathFalling);
        else if (floor != FloorCheckResult::AboveTrack) {
            place.y -= above;
            Land();
        }
    }
    TurnTo(Heading());
    MoveTo(place);
    LightWeightRingStreak::MagnetizeRingsAheadAndBehindAtDistanceFromCharacter(
        Magnetizer::MagneticObject::All, place, 2, 0.1f, m_character->Owner().Rotation() * Vector3(0, 0, 1), 0.5f);
}

// --- onto the rails --------------------------------------------------------------------------------------------------

// He is thrown at a place that doesn't move: the track runner waits for him there.
void MainTrackMovementController::Enter_JumpingToRails()
{
    auto& p = *m_parameters;
    auto& animation = m_character->m_animationController;
    auto rails = TracksManager::Instance()->GetTrack(Krell::Track::Type::Rails);
    bool isChosen = m_trackRunner->GetCurrentTrack() == rails; // by the spring, or since then by a swipe
    m_trackRunner->RecalculatePosition(*rails, Place(), isChosen ? m_trackRunner->GetTargetLane() : Lane::Any);
    animation.SetSpringToGround(false);
    animation.GoingToRails();
    LightingManager::SetCloudsActive(true);
    m_flightStart = Place();
    float gravity = kGravity * p.m_jumpToRailsGravityMultiplier, above = p.m_jumpToRailsArcHeightAboveRails;
    float height = m_trackRunner->Position.y - m_flightStart.y;
    float rise = std::max(height + above, 0.f); // he may start above them
    m_flightTime = std::sqrt(2 * rise / gravity) + std::sqrt(2 * above / gravity);
    m_flightTime = std::ceil(m_flightTime / Time::Delta()) * Time::Delta(); // he arrives with a step
    m_verticalSpeed = height / m_flightTime + gravity * m_flightTime / 2;
    m_apexTime = m_verticalSpeed / gravity;
    Vector3 ahead = Level(m_trackRunner->Orientation * Vector3(0, 0, m_trackRunner->CurrentSpeed * m_flightTime));
    m_trackRunner->RecalculatePosition(*rails, m_flightStart + ahead, m_trackRunner->GetCurrentLane());
    m_character->EnterHighRails();
}
void MainTrackMovementController::Exit_JumpingToRails()
{
    m_character->m_animationController.EnterRailGlide();
    m_character->m_animationController.SetSpringJumpValue(0);
    HopIfChangingLanes();
}

void MainTrackMovementController::Update_JumpingToRails()
{
    float time = std::min(m_stateMachine->getTimeInState(), m_flightTime);
    float share = time / m_flightTime, falling = std::max(m_flightTime - m_apexTime, 0.01f);
    float height = m_verticalSpeed * time - kGravity * m_parameters->m_jumpToRailsGravityMultiplier * time * time / 2;
    Vector3 place = m_flightStart + Level(m_trackRunner->Position - m_flightStart) * share + kUp * height;
    bool isRising = time < m_apexTime;
    if (!isRising) place.y = std::max(place.y, m_trackRunner->Position.y + HopHeight()); // his last swipe ends in a hop
    MoveTo(place);
    m_character->m_animationController.SetSpringJumpValue(isRising ? time / m_apexTime
                                                                   : (time - m_apexTime) / falling + 1);
    if (time < m_flightTime - Time::Delta() / 2) return;
    m_character->m_animationController.TriggerLanding();
    TriggerRailGrinding();
}

// --- onto the beam ---------------------------------------------------------------------------------------------------

void MainTrackMovementController::Enter_JumpingToGrapnel()
{
    m_character->m_animationController.JumpOnGrapnel();
    m_character->ClearPlaceablesBeforeBeam();
    LightingManager::SetCloudsActive(true);
}

void MainTrackMovementController::Update_JumpingToGrapnel()
{
    if (m_stateMachine->getTimeInState() > m_character->GrapnelLaunchTime()) {
        m_character->MoveToBeam(); // from here on the other controller has him
        if (auto cameras = CameraStateMachine::Instance(); cameras && m_character->isOnGrapnel())
            cameras->SetState(CameraStates::GrapnelFollowing);
        return;
    }
    constexpr float kGlide = 0.25f; // a step; he may have been in the air
    auto lane = CalculateVirtualTrackPosition();
    float height = Place().y, above = height - lane.m_location.y;
    lane.m_location.y = std::abs(above) > 1 ? height : height - std::clamp(above, -kGlide, kGlide);
    MoveTo(lane.m_location);
    TurnTo(lane.m_orientation);
}

// Wherever he goes: he would hang there for the rest of the run.
void MainTrackMovementController::Exit_JumpingToGrapnel() { m_character->m_animationController.LeaveGrapnel(); }

// --- the jumps of a lunge --------------------------------------------------------------------------------------------

void MainTrackMovementController::Enter_LungeFixedJump()
{
    float gravity = kGravity * m_parameters->m_lungeFixedJumpGravityMultiplier;
    m_flightTime = std::max(m_lungeFixedJumpLength / m_trackRunner->CurrentModifiedSpeed, Time::Delta());
    m_verticalSpeed = m_lungeFixedJumpHeight / m_flightTime + gravity * m_flightTime / 2;
    m_pendingInputDirection.reset();
    m_character->m_animationController.EnterJump();
}

void MainTrackMovementController::Update_LungeFixedJump()
{
    Vector3 way = CalculateVirtualTrackPosition().m_location - Place();
    m_verticalSpeed -= kGravity * m_parameters->m_lungeFixedJumpGravityMultiplier * Time::Delta();
    m_flightTime -= Time::Delta();
    Vector3 place = Place() + Level(way) + kUp * (m_verticalSpeed * Time::Delta());
    if (m_flightTime <= 0) {
        constexpr float kStep = 0.5f; // the track may go on lower down
        float above = 0;
        CheckForFloor(place, above, false);
        above > kStep ? TriggerFalling() : Land();
    }
    MoveTo(place);
}

} // namespace Velox::Player::Components
