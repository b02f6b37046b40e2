#include "game/run/objects/enemy.h"
#include "engine/animation/animator.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/scoring.h"
#include "game/track/runner_view.h"
#include "game/track/track.h"
#include "game/track/track_movable.h"
#include "game/track/track_segment.h"

namespace Krell {

DESCRIBE(Enemy, Component) { MEMBERS(m_kind) }
DESCRIBE(EnemyAttack, Component) {}

static const ObjectKindOf<Enemy> s_kind({.spawn = &Enemy::Spawn,
                                         .activatedByDistance = [](Enemy& enemy) { enemy.DistanceActivated(); },
                                         .isDangerous = true});

Ref<Enemy> Enemy::Spawn(Enemy& source, const ObjectPlacement& placement)
{
    constexpr std::string_view pools[] = {"EnemyBee", "EnemyCrab", "EnemyRollik", "EnemyBeeWithAttack"};
    auto enemy = placement.Spawn<Enemy>(pools[size_t(source.m_kind)]);
    if (enemy) enemy->m_animatorStarted = false;
    return enemy;
}

Ref<Enemy> Enemy::GetClosestEnemyOfTypeInArc(Vector3 position, Vector3 direction, float angle, float distance,
                                             Kind kind, TrackPiece::Lane lane, float& closestDistance)
{
    static Session<std::vector<Ref<TrackObject>>> s_near;
    auto runner = RunnerView::Current();
    auto track = runner ? runner->CurrentTrack() : nullptr;
    auto segment = track ? runner->CurrentSegment() : nullptr;
    if (!segment) return nullptr;
    track->GetObjectsNear(segment, position, distance, lane, true, true, *s_near);
    Ref<Enemy> closest;
    closestDistance = distance;
    for (auto& object : *s_near) {
        auto enemy = object->Get<Enemy>();
        Vector3 way = object->Owner().Position() - position;
        if (!enemy || enemy->m_kind != kind || !object->Owner().IsActive() || way.Length() > closestDistance) continue;
        if (Angle(direction, way) > angle) continue;
        closest = enemy;
        closestDistance = way.Length();
    }
    return closest;
}

void Enemy::Kill()
{
    if (auto scoring = Scoring::Instance()) scoring->AddScore(ScoreCriteria::EnemiesDestroyed, 1);
    Owner().SetActive(false);
    auto stats = PlayerStats::Instance();
    if (!stats) return;
    using enum GenericPlayerStat;
    constexpr GenericPlayerStat kinds[] = {BeeDestroyed, CrabDestroyed, RollikDestroyed, BeeDestroyed};
    stats->IncreaseStatBy(EnemiesDestroyed, 1);
    stats->IncreaseStatBy(kinds[size_t(m_kind)], 1);
}

void Enemy::DistanceActivated()
{
    if (std::exchange(m_animatorStarted, true)) return;
    if (auto animator = GetBelow<Animator>())
        animator->SetTrigger("On_Activate_Distance");
    else if (auto movable = Get<TrackMovable>())
        movable->HaveConfirmation = true; // nothing plays that would tell it to start
}

} // namespace Krell
