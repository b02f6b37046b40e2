/*
 * Takes one pooled shot from launch to its return. Initialize resets it and sends it off from the
 * runner's place. OnFrame adds up the distance covered and OnContactBegin sorts contacts through a
 * visitor, and both lead to Retire. Retire lets the first end win and starts ShowEnd, which shows
 * the effect for that end and gives the object back to the controller.
 */
#include "game/run/abilities/ossik_attack.h"
#include "engine/app/time.h"
#include "game/run/abilities/ossik_mine_sweep_controller.h"
#include "game/run/boss/boss_mine_controllers.h"
#include "game/run/objects/obstacle_collision.h"
#include "game/run/objects/track_furniture.h"
#include "game/runner/team/team.h"
#include "game/runner/track_runner.h"
#include "game/track/track_movable.h"
#include "game/track/track_segment.h"

namespace Krell {

DESCRIBE(OssikAttack, TrackPlaceable)
{
    PRIVATE_MEMBERS(m_attack, m_attackFade, m_attackExplosion, m_attackFadeDuration, m_attackExplosionDuration)
}

static OssikMineSweepController& Controller() { return *OssikMineSweepController::Instance(); }
static void Show(const Ref<SceneObject>& visual, bool visible)
{
    if (visual) visual->SetActive(visible);
}

void OssikAttack::OnCreate()
{
    TrackPlaceable::OnCreate();
    m_attackMovable = Get<TrackMovable>();
    m_collisionVisitor = std::make_shared<TriggerEnterVisitor>();
    auto& visitor = *m_collisionVisitor;
    // The kill runs as a routine of the controller, so it goes on after this object has returned
    // to its pool.
    visitor.AddVisitor<Enemy>([this](Enemy& enemy, Visitor&) {
        Controller().BlastEnemy(enemy);
        Retire(false, false);
    });
    visitor.AddVisitor<ObstacleCollision>([this](ObstacleCollision&, Visitor&) { MeetObstacle(); });
    visitor.AddVisitor<Splitter>([this](Splitter&, Visitor&) { Retire(true, false); });
    visitor.AddVisitor<BossInteractableMineController>(
        [this](BossInteractableMineController&, Visitor&) { Retire(true, false); });
    visitor.AddVisitor<BossPermanentMineController>(
        [this](BossPermanentMineController&, Visitor&) { Retire(true, false); });
}

// Needs a current character on a segment; the controller checks both before it spawns an attack.
void OssikAttack::Initialize(float distance)
{
    auto runner = Team::Instance()->CurrentCharacter();
    auto segment = runner->CurrentSegment();
    m_lane = runner->TrackRunner()->GetTargetLane();
    auto piece = segment->GetPiece(m_lane);
    m_spline = piece ? piece->m_spline : nullptr;
    m_maxDistance = distance;
    m_currentDistance = 0;
    m_laneValid = true;
    // A reused object still carries the flag from its last end, and with it OnFrame and
    // OnContactBegin would do nothing.
    m_isRetired = false;
    Owner().SetParent(&segment->Owner());
    Owner().SetPositionAndRotation(runner->CurrentPosition(), {});
    m_attackMovable->Initialize(m_lane);
    m_attackMovable->ForceActivate();
    Show(m_attack, true);
    Show(m_attackFade, false);
    Show(m_attackExplosion, false);
}

void OssikAttack::OnFrame()
{
    if (m_isRetired) return;
    auto speed = m_attackMovable->GetSpeedDescriptor();
    // At speed 30 and a maximum of 15 the attack fades after half a second. Without a speed
    // descriptor the distance stands still, and only a contact ends it.
    m_currentDistance += (speed ? speed->GetSpeed() : 0) * Time::Delta();
    if (m_currentDistance >= m_maxDistance) Retire(false, true);
}

void OssikAttack::OnContactBegin(Collider& other)
{
    auto visitable = m_isRetired ? nullptr : other.Owner().Get<Visitable>();
    if (!visitable) return;
    // The handlers get only the visitable, so the collider is stored first for MeetObstacle to
    // read.
    m_collisionVisitor->Collider = &other;
    visitable->Accept(*m_collisionVisitor);
}

void OssikAttack::MeetObstacle()
{
    auto obstacle = m_collisionVisitor->Collider->GetAbove<TrackObstacle>();
    if (!obstacle) return;
    // A mine gets its blast from the controller, so the attack shows no explosion of its own
    // there. Any other obstacle makes it explode.
    bool isMine = obstacle->m_type == TrackObstacle::Type::Mine;
    if (isMine) Controller().BlastMine(*obstacle);
    Retire(!isMine, false);
}

void OssikAttack::Retire(bool explode, bool fade)
{
    // Tests and sets in one step. A second contact, or one in the frame in which the distance runs
    // out, would otherwise start ShowEnd twice and return the object twice.
    if (std::exchange(m_isRetired, true)) return;
    m_attackMovable->ForceStop();
    if (auto track = GetAbove<Track>()) Owner().SetParent(&track->Owner()); // its segment may go before its end is seen
    Show(m_attack, false);
    if (explode)
        StartRoutine(ShowEnd(m_attackExplosion, m_attackExplosionDuration));
    else
        StartRoutine(ShowEnd(fade ? m_attackFade : nullptr, fade ? m_attackFadeDuration : 0));
}

Routine OssikAttack::ShowEnd(Ref<SceneObject> visual, float seconds)
{
    Show(visual, true);
    if (seconds > 0) co_await Seconds(seconds);
    Show(visual, false);
    m_attackMovable->Clear();
    // Must come last: from here on the pool may hand the object out for another launch.
    Controller().DestroyAttack(*this);
}

} // namespace Krell
