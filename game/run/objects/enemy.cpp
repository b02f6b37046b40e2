#include "game/run/objects/enemy.h"
#include "engine/app/time.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/scoring.h"
#include "game/runner/team/current_runner.h"
#include "game/track/track_movable.h"
#include "game/track/track_resources_manager.h"

namespace Krell {

DESCRIBE(Enemy, Component) { MEMBERS(m_kind, m_smashExplosionPoint) }
DESCRIBE(EnemyWreck, Component) { PRIVATE_MEMBERS(m_clipSpeed) }

static const ObjectKindOf<Enemy> s_enemyKind({.spawn = &Enemy::Spawn,
                                              .despawn = [](Enemy& enemy) { enemy.Clear(); },
                                              .activatedByDistance = [](Enemy& enemy) { enemy.DistanceActivated(); },
                                              .isDangerous = true});

static Session<std::vector<Ref<Enemy>>> s_enemyList; // those alive

// What differs between the kinds. Pools are those of content/resources/Track.
struct EnemyKind {
    std::string_view pool, wreckPool;
    GenericPlayerStat destroyed;
};

#pragma GCC diagnostic error "-Wswitch" // a kind without a line here would crash when it is destroyed
static EnemyKind KindOf(Enemy::Kind kind)
{
    using enum GenericPlayerStat;
    switch (kind) {
    case Enemy::Kind::Bee: return {"EnemyBee", "BeeWreck", BeeDestroyed};
    case Enemy::Kind::Crab: return {"EnemyCrab", "CrabWreck", CrabDestroyed};
    case Enemy::Kind::Rollik: return {"EnemyRollik", "RollikWreck", RollikDestroyed};
    case Enemy::Kind::BeeWithAttack: return {"EnemyBeeWithAttack", "BomberWreck", BeeDestroyed};
    }
    throw std::logic_error("no such enemy");
}

// --- life ------------------------------------------------------------------------------------------------------------

Ref<Enemy> Enemy::Spawn(Enemy& source, const ObjectPlacement& placement)
{
    auto enemy = placement.Spawn<Enemy>(KindOf(source.m_kind).pool);
    if (!enemy) return nullptr;
    if (enemy->m_kind == Kind::BeeWithAttack) enemy->m_eAttack = enemy->GetBelow<EnemyAttack>(true);
    if (enemy->m_eAttack) enemy->m_eAttack->Owner().SetActive(false);
    enemy->m_movable = enemy->Get<TrackMovable>();
    enemy->m_trackObject = enemy->Get<TrackObject>();
    enemy->m_animator = enemy->GetBelow<Animator>();
    enemy->m_animatorStarted = enemy->m_previousMovableWasMovingAwayFromCharater = false;
    ++enemy->m_spawnCount;
    if (s_enemyList->empty()) s_enemyList->reserve(32);
    s_enemyList->push_back(enemy);
    return enemy;
}

void Enemy::Clear()
{
    std::erase(*s_enemyList, this);
    if (m_eAttack) m_eAttack->Kill();
}

void Enemy::Kill()
{
    if (!Owner().IsActiveSelf()) return;
    std::erase(*s_enemyList, this);
    if (auto scoring = Scoring::Instance()) scoring->AddScore(ScoreCriteria::EnemiesDestroyed, 1);
    LeaveWreck();
    Owner().SetActive(false);
    auto stats = PlayerStats::Instance();
    if (!stats) return;
    stats->IncreaseStatBy(GenericPlayerStat::EnemiesDestroyed, 1);
    stats->IncreaseStatBy(KindOf(m_kind).destroyed, 1);
}

void Enemy::LeaveWreck() const
{
    constexpr float kSeconds = 0.9f; // as long as its clip
    auto objects = TrackResourcesManager::ObjectPools();
    auto pool = objects ? objects->GetPool(KindOf(m_kind).wreckPool) : std::nullopt;
    auto wreck = pool ? objects->Spawn(*pool) : nullptr;
    if (!wreck) return;
    wreck->SetPositionAndRotation(Owner().Position(), Owner().Rotation());
    objects->Despawn(*pool, wreck, kSeconds);
}

void EnemyWreck::OnFrame()
{
    auto runner = CurrentRunner();
    float faster = runner ? runner->CurrentActualSpeed() - m_clipSpeed : 0;
    if (faster > 0) Owner().SetPosition(Owner().Position() + Owner().Forward() * (faster * Time::Delta()));
}

Ref<SceneObject> Enemy::GetExplosionPoint() const
{
    if (m_smashExplosionPoint) return m_smashExplosionPoint;
    return m_animator ? &m_animator->Owner() : nullptr;
}

// --- what it does ----------------------------------------------------------------------------------------------------

void Enemy::OnFrame()
{
    NoticePassing();
    if (m_eAttack && m_eAttack->Update(Owner().Position()) && m_animator) m_animator->SetTrigger("On_Attack");
}

// The runner looks after a roller that has missed him.
void Enemy::NoticePassing()
{
    if (m_kind != Kind::Rollik || !m_movable) return;
    bool leaves = m_movable->IsMovingAwayFromCharacter;
    if (std::exchange(m_previousMovableWasMovingAwayFromCharater, leaves) || !leaves) return;
    auto team = Velox::Player::Team::Instance();
    if (auto runner = team ? team->CurrentCharacter() : nullptr) runner->m_animationController.PassedRollik();
}

void Enemy::DistanceActivated()
{
    if (std::exchange(m_animatorStarted, true)) return;
    if (m_animator)
        m_animator->SetTrigger("On_Activate_Distance");
    else if (m_movable)
        m_movable->HaveConfirmation = true; // nothing plays that would tell it to start
}

void Enemy::HitRunner()
{
    if (m_animator) m_animator->SetTrigger("On_Hit_Runner");
}

// --- questions -------------------------------------------------------------------------------------------------------

bool Enemy::IsOnLane(Lane lane) const
{
    return m_trackObject && !m_trackObject->m_laneValid && (lane == Lane::Any || m_trackObject->m_lane == lane);
}

static bool IsInArc(Vector3 direction, float angle, Vector3 way)
{
    return direction.SquaredLength() < 1e-10f || Angle(direction, way) <= angle;
}

// visit(enemy, way to it). Those that were cleared away where a runner lands are out of the game.
template<class F> static void VisitAll(Vector3 position, F&& visit)
{
    for (auto& enemy : *s_enemyList)
        if (enemy && enemy->Owner().IsActive()) visit(enemy, enemy->Owner().Position() - position);
}

int Enemy::KillOverDistance(Vector3 position, float distance)
{
    std::vector<Ref<Enemy>> near;
    VisitAll(position, [&](auto& enemy, Vector3 way) {
        if (way.SquaredLength() < distance * distance) near.push_back(enemy);
    });
    for (auto& enemy : near) enemy->Kill();
    return int(near.size());
}

std::vector<Ref<Enemy>> Enemy::GetEnemyWithinDistance(Vector3 position, float distance, Lane lane)
{
    std::vector<Ref<Enemy>> found;
    VisitAll(position, [&](auto& enemy, Vector3 way) {
        if (enemy->IsOnLane(lane) && way.SquaredLength() < distance * distance) found.push_back(enemy);
    });
    return found;
}

std::vector<Ref<Enemy>> Enemy::GetEnemiesWithinArc(Vector3 position, Vector3 arcDirection, float arcAngle,
                                                   float distance, Lane lane)
{
    std::vector<Ref<Enemy>> found;
    VisitAll(position, [&](auto& enemy, Vector3 way) {
        if (enemy->IsOnLane(lane) && way.SquaredLength() <= distance * distance && IsInArc(arcDirection, arcAngle, way))
            found.push_back(enemy);
    });
    return found;
}

Ref<Enemy> Enemy::GetClosestEnemyOfTypeInArc(Vector3 position, Vector3 arcDirection, float arcAngle, float distance,
                                             Kind kind, Lane lane, float& distanceToEnemy)
{
    Ref<Enemy> closest;
    float least = std::numeric_limits<float>::max();
    VisitAll(position, [&](auto& enemy, Vector3 way) {
        float squared = way.SquaredLength();
        if (enemy->m_kind != kind || !enemy->IsOnLane(lane) || squared > distance * distance || squared >= least ||
            !IsInArc(arcDirection, arcAngle, way))
            return;
        closest = enemy;
        least = squared;
    });
    distanceToEnemy = std::sqrt(least);
    return closest;
}

} // namespace Krell
