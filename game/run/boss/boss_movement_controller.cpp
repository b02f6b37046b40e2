/*
 * Flies the boss in three stages at each physics step: a track runner advances ahead of the
 * player, a smoothed point is drawn at limited speed towards that place plus an offset, and the
 * body follows the smoothed point, its height through a spring. MoveTo and MoveToImmediate just
 * store what is wanted, and the next OnStep acts on it. OnStep does nothing until OnEnable has
 * found the main track and built the track runner.
 */
#include "game/run/boss/boss_movement_controller.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/runner/team/current_runner.h"
#include "game/runner/team/team.h"
#include "game/track/reset_to_origin.h"
#include "game/track/tracks_manager.h"

namespace Krell {

DESCRIBE(BossMovementController, Component)
{
    PRIVATE_MEMBERS(m_pullFactor, m_airResistance, Event_OnRevive, Event_ResetToOrigin)
}

void BossMovementController::OnCreate()
{
    m_rigidbody = Get<Body>();
    QXEventDispatch::RegisterInterest("ResetToOrigin", this);
    QXEventDispatch::RegisterInterest("OnRevive", this);
}

void BossMovementController::OnEnable()
{
    auto tracks = TracksManager::Instance();
    auto main = tracks ? tracks->GetTrack(Krell::Track::Type::Main) : nullptr;
    if (!main) return;
    m_trackRunner = std::make_unique<TrackRunner>(*main, TrackPiece::Lane::Middle, Owner().Position(),
                                                  TrackResourcesManager::Instance()->GetSpeedDescriptor());
    m_recalculateSplinePosition = true;
}

void BossMovementController::MoveTo(float splineOffsetFromCharacter, Vector3 offsetFromSpline, float speed)
{
    m_targetSplineOffsetFromCharacter = splineOffsetFromCharacter;
    m_targetOffsetFromSpline = offsetFromSpline;
    m_targetMovementSpeed = speed;
}
void BossMovementController::MoveToImmediate(float splineOffsetFromCharacter, Vector3 offsetFromSpline)
{
    MoveTo(splineOffsetFromCharacter, offsetFromSpline, 0);
    // The jump waits for the next OnStep, so a MoveTo before that step also changes where it
    // lands.
    m_immediatelyMoveTo = true;
}
bool BossMovementController::IsAtDestination(float tolerance) const
{
    if (!m_trackRunner || m_immediatelyMoveTo) return false;
    return Distance(m_virtualPositon, m_trackRunner->Position + m_targetOffsetFromSpline) <= tolerance;
}

float BossMovementController::ShownTrackZ() const
{
    return m_trackRunner ? m_trackRunner->Position.z + Owner().Position().z - m_rigidbody->Position().z : 0;
}

// Back to the place ahead of the player when that is another one, or when he got away: on his way to the rails and on
// the beam he has a pace of his own.
void BossMovementController::FollowRunner(Vector3 runner)
{
    // With an offset of 5 and the player at z 100 the wanted place is 105: a track runner at 107.9
    // is left alone, one at 108 is put back.
    constexpr float kMostDrift = 3;
    Vector3 wanted = runner + Vector3(0, 0, m_targetSplineOffsetFromCharacter);
    bool isNear = std::abs(wanted.z - m_trackRunner->Position.z) < kMostDrift;
    if (m_currentSplineOffsetFromJorrin == m_targetSplineOffsetFromCharacter && !m_recalculateSplinePosition && isNear)
        return;
    m_trackRunner->RecalculatePosition(wanted);
    m_recalculateSplinePosition = false;
    m_currentSplineOffsetFromJorrin = m_targetSplineOffsetFromCharacter;
}

void BossMovementController::OnStep()
{
    auto runner = CurrentRunner();
    if (!runner || !m_trackRunner || !m_rigidbody) return;
    FollowRunner(runner->BodyPosition());
    // Taken after FollowRunner, so that a correction made there doesn't count as carried below: he
    // flies to the new place at his own speed.
    Vector3 before = m_rigidbody->Position(), trackBefore = m_trackRunner->Position;
    m_trackRunner->Update(trackBefore, runner->GetMovementSpeedMultiplier());
    Vector3 target = m_trackRunner->Position + m_targetOffsetFromSpline;
    if (std::exchange(m_immediatelyMoveTo, false)) {
        m_virtualPositon = target;
        m_velocity = 0;
        m_rigidbody->SetPosition(target);
    } else {
        // Moves the old point along with the track first, so that the speed comes on top of the
        // player's pace. If he was 1 behind and the track runner advances 0.2, away is -1.2 + 0.2
        // = -1; a speed of 10 over a step of 0.02 leaves -0.8.
        Vector3 carried = m_trackRunner->Position - trackBefore;
        Vector3 away = m_virtualPositon - target + Vector3(carried.x, 0, carried.z);
        m_virtualPositon = target + MoveTowards(away, {}, m_targetMovementSpeed * Time::Step());
        // Half a unit too low adds 10 to the upward speed at the default pull. That speed remains
        // when the height is reached, so he overshoots and bobs.
        m_velocity += (m_virtualPositon.y - before.y) * m_pullFactor - m_velocity * m_airResistance;
        m_rigidbody->Move({m_virtualPositon.x, before.y + m_velocity * Time::Step(), m_virtualPositon.z});
    }
    bool looksAhead = m_lookAtDirection == LookAt::MovementDirection;
    Face(looksAhead ? m_virtualPositon - before : runner->BodyPosition() - before);
}

void BossMovementController::Face(Vector3 way) const
{
    if (way.SquaredLength() > 1e-6f) m_rigidbody->Turn(Quaternion::Look(way));
}

void BossMovementController::Event_ResetToOrigin(Matrix4 reset)
{
    MoveBy(reset, Owner());
    // The smoothed point must shift with the world too, or the next step would find him far from
    // his target and fly him there at his movement speed.
    m_virtualPositon += reset.Position();
    if (m_trackRunner) m_trackRunner->RecalculatePosition(m_virtualPositon - m_targetOffsetFromSpline);
}

} // namespace Krell
