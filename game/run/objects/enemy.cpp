#include "game/run/objects/enemy.h"
#include "engine/animation/animator.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/scoring.h"
#include "game/track/track_movable.h"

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
