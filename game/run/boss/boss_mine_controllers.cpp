/*
 * Runs a boss's mine from the throw to its end. StartFiring starts two routines side by side: one
 * carries the mine to its staging place, holds it there and drops it on the marker, while the
 * other turns its model. Staging positions keep their z relative to the boss and take his z anew
 * each frame. Once landed, the mine can be touched; an interactable one that is attacked flies
 * back to the boss and explodes.
 */
#include "game/run/boss/boss_mine_controllers.h"
#include "engine/app/random.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/boss/boss_vorbald_behaviour.h"
#include "game/runner/team/current_runner.h"
#include "game/runner/team/team.h"
#include "game/util/axis_smoothing.h"
#include <numbers>

namespace Krell {

DESCRIBE(BossMineController, Component)
{
    PRIVATE_MEMBERS(m_collider, m_onCreate, m_onLower, m_onLand, m_onExpire, m_renderableSceneObject, m_shadow,
                    ShadowZOffset, m_shadowScaleCurve)
    MEMBERS(Event_ResetToOrigin)
}
DESCRIBE(BossPermanentMineController, BossMineController) { PRIVATE_MEMBERS(m_burstEffects) }
DESCRIBE(BossInteractableMineController, BossMineController)
{
    PRIVATE_MEMBERS(m_returnSpeed, m_returnArcHeight, m_distanceFromBossToExplode, m_explosionEffects)
}

// --- life ------------------------------------------------------------------------------------------------------------

void BossMineController::OnCreate()
{
    if (!m_collider) m_collider = Get<Collider>();
    // Stays off until StartFiringCoroutine has landed the mine, so nothing can touch it in the
    // air.
    DisableCollider();
    m_shadowScale = m_shadow ? m_shadow->Owner().LocalScale() : Vector3();
    SetShadowEnabled(false);
    QXEventDispatch::RegisterInterest("ResetToOrigin", this);
}

void BossMineController::SwitchCollider(bool on)
{
    if (m_collider) m_collider->SetEnabled(on);
}
void BossMineController::SetShadowEnabled(bool enabled)
{
    if (m_shadow) m_shadow->SetEnabled(enabled);
}

void BossMineController::Hide()
{
    if (m_renderableSceneObject) m_renderableSceneObject->SetActive(false);
    SetShadowEnabled(false);
    DisableCollider();
}
void BossMineController::OnHitCharacter()
{
    Hide();
    if (BossBehaviour) BossBehaviour->m_effectsController->TriggerPlayerTakesHit();
}

void BossMineController::Leave(float delay)
{
    // With a boss, his weapon controller sees to the removal, as it also keeps the staging queue;
    // otherwise the mine destroys itself.
    if (BossBehaviour)
        BossBehaviour->m_weaponController->DestroyMineController(*this, delay);
    else
        DestroyAfter(delay);
}
void BossMineController::DestroyAfter(float seconds)
{
    if (seconds > 0)
        StartRoutine(DestroyLater(seconds));
    else
        Destroy(Owner());
}
Routine BossMineController::DestroyLater(float seconds)
{
    co_await Seconds(seconds);
    Destroy(Owner());
}

void BossMineController::Event_ResetToOrigin(Matrix4 reset)
{
    // Only the shift counts. With a shift of -1000 in z, a destination at 1040 moves to 40, while
    // a staging z of 10 stays, being measured from the boss.
    Vector3 way = reset.Position(), aside(way.x, way.y, 0);
    Owner().SetLocalPosition(Owner().LocalPosition() + way);
    MineDestination.m_location += way;
    m_returning += way;
    m_start += aside; // the boss takes their z along
    m_staging += aside;
}

// --- flight ----------------------------------------------------------------------------------------------------------

void BossMineController::StartFiring(const MineFlight& flight)
{
    m_flight = flight;
    StartRoutine(StartFiringCoroutine());
    StartRoutine(StartRotation());
}

// As it is drawn: the boss's body may be shown between two physics steps.
float BossMineController::BossZ() const
{
    auto movement = BossBehaviour ? BossBehaviour->m_movementController : nullptr;
    return movement ? movement->ShownTrackZ() : 0;
}

Vector3 BossMineController::WaitingPlace()
{
    int place = BossBehaviour ? BossBehaviour->m_weaponController->GetPositionInStagingQueue(*this, Lane) : 0;
    // Place 2 in the queue aims at twice the queue offset and place 0 at none. The smoothing lets
    // the mine glide when its place changes, and each call moves it on a step.
    m_currentQueueOffset = Velox::Utils::Vector3Extensions::SmoothDampIndependentAxis(
        m_currentQueueOffset, m_flight.m_queueOffset * float(place), m_queueVelocity,
        Vector3::One() * m_flight.m_queueOffsetSmoothing);
    return m_staging + m_currentQueueOffset + Vector3(0, 0, BossZ());
}

bool BossMineController::IsTimeToFall(Vector3 place) const
{
    // The fall begins one fall's run before the marker: at base speed 20 and a fall of 0.5
    // seconds, a marker at z 300 is due once the mine reaches 290.
    return place.z >=
           MineDestination.m_location.z - CurrentRunner()->CurrentBaseSpeed() * m_flight.m_fallToGroundDuration;
}

Routine BossMineController::StartFiringCoroutine()
{
    {
        auto runner = CurrentRunner();
        Vector3 from = SourceBoss->Position() + SourceBossOffset, to = MineDestination.m_location;
        m_start = {from.x, from.y, 0};
        // The z is a lead over the boss. At speed 20 with 2 seconds to dodge, the runner at 100
        // and the boss at 130, it is 40 + 100 - 130 = 10, so the mine waits at 140, which is 40
        // ahead of the runner.
        m_staging = {to.x, to.y + m_flight.m_stagingYOffset,
                     runner->CurrentBaseSpeed() * m_flight.m_timeToDodgeMine + runner->CurrentPosition().z - from.z};
        // Set without smoothing, so that the mine heads for its own place in the queue from the
        // start.
        m_currentQueueOffset =
            m_flight.m_queueOffset * float(BossBehaviour->m_weaponController->GetPositionInStagingQueue(*this, Lane));
        TriggerEffects(m_onCreate);
    }
    // The pass that goes beyond 1 still runs, clamped. With a duration of 0.5 and frames of 0.2
    // seconds, progress is 0.4, 0.8 and 1.2, and the last puts the mine at its staging place in
    // full size.
    for (float progress = 0; progress <= 1; co_await NextFrame()) {
        progress += Time::Delta() / m_flight.m_firingDuration;
        float share = Clamp01(progress);
        Owner().SetPosition(m_currentQueueOffset + Lerp(m_start, m_staging, share) + Vector3(0, 0, BossZ()));
        Owner().SetLocalScale(Vector3::One() * share);
    }
    for (;; co_await NextFrame()) {
        Vector3 place = WaitingPlace();
        Owner().SetPosition(place);
        auto runner = CurrentRunner();
        // When the runner is gone or stands still, the mine expires instead of waiting on. The
        // test comes before IsTimeToFall, which uses the runner without checking for null.
        if (!runner || runner->CurrentActualSpeed() < 0.001f) {
            TriggerEffects(m_onExpire);
            Hide();
            Leave(3);
            co_return;
        }
        if (IsTimeToFall(place)) break;
    }
    TriggerEffects(m_onLower);
    SetShadowEnabled(true);
    BossBehaviour->m_weaponController->RemoveFromStagingQueue(*this);
    for (float progress = 0; progress <= 1; co_await NextFrame()) {
        progress += Time::Delta() / m_flight.m_fallToGroundDuration;
        Fall(progress);
    }
    // The last step of the fall can have a progress above 1, so the mine is now set exactly on its
    // marker.
    Owner().SetPosition(MineDestination.m_location);
    TriggerEffects(m_onLand);
    EnableCollider();
}

// Faster and faster onto the marker's height and lane; along the track with the boss until it is above the marker.
void BossMineController::Fall(float progress)
{
    Vector3 from = WaitingPlace(), to = MineDestination.m_location;
    // The square makes it speed up: halfway through the time it has covered a quarter of the way,
    // so from height 8 to 0 it is still at 6.
    Vector3 place = Lerp(from, to, progress * progress);
    Owner().SetPosition({place.x, place.y, std::min(from.z, to.z)});
    if (!m_shadow) return;
    m_shadow->Owner().SetLocalScale(m_shadowScale * m_shadowScaleCurve.Evaluate(progress));
    m_shadow->Owner().SetPosition(to + MineDestination.Up() * ShadowZOffset);
}

Routine BossMineController::StartRotation()
{
    if (!m_renderableSceneObject) co_return;
    // The model's own angles are the end of the turn, so they are read before the first step
    // changes them.
    Vector3 end = m_renderableSceneObject->LocalEulerAngles(), start = m_flight.m_firingRotations;
    // One random mix of the two curves for the whole flight, so that mines thrown alike still turn
    // differently.
    float blend = Random::Float(0, 1);
    for (float progress = 0; progress <= 1; co_await NextFrame()) {
        progress += Time::Delta() / m_flight.m_rotationTime;
        float a = m_flight.m_rotationCurve.Evaluate(progress), b = m_flight.m_rotationCurve2.Evaluate(progress);
        m_renderableSceneObject->SetLocalEulerAngles(start + (end - start) * Clamp01(Lerp(a, b, blend)));
    }
}

void BossPermanentMineController::OnAttackedByCharacter()
{
    TriggerEffects(m_burstEffects);
    Hide();
}

// --- back to the boss ------------------------------------------------------------------------------------------------

void BossInteractableMineController::OnAttackedByCharacter()
{
    SetShadowEnabled(false);
    DisableCollider();
    // A second attack must not start another flight back.
    if (std::exchange(m_isReturning, true)) return;
    Leave(5); // its marker may be gone before it arrives
    StartRoutine(ReturnToBoss());
}

Routine BossInteractableMineController::ReturnToBoss()
{
    // Holds the straight path without the arc. It is a member so that Event_ResetToOrigin can
    // shift it in mid-flight.
    m_returning = Owner().Position();
    // The lower limit keeps the division by the whole distance from dividing by zero.
    float whole = std::max(0.01f, Distance(m_returning, SourceBoss->Position()));
    float left = whole;
    // A mine that is already nearer than the limit skips the flight and explodes at once.
    for (; left >= m_distanceFromBossToExplode; co_await NextFrame()) {
        if (!SourceBoss) co_return;
        Vector3 target = SourceBoss->Position();
        m_returning = MoveTowards(m_returning, target, m_returnSpeed * Time::Delta());
        left = Distance(m_returning, target);
        // Half a sine wave over the way back, zero at the start. With a whole of 40 and an arc
        // height of 6, the mine is 6 up when 20 are left and about 4.2 when 10 are left.
        float height = std::sin(std::numbers::pi_v<float> * left / whole) * m_returnArcHeight;
        Owner().SetPosition(m_returning + Vector3(0, height, 0));
    }
    TriggerEffects(m_explosionEffects);
    Hide();
    SendAbove(*SourceBoss, "OnMineHit");
}

} // namespace Krell
