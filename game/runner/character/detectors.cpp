#include "game/runner/character/detectors.h"
#include "game/profile/progression/counting.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/boss/boss_mine_controllers.h"
#include "game/run/objects/enemy.h"
#include "game/run/objects/obstacle_collision.h"
#include "game/run/scoring.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/team.h"

namespace Velox::Player::Components {

DESCRIBE(JumpDetectionController, Component) {}
DESCRIBE(NearMissController, Component) { MEMBERS(m_sizeRunning, m_sizeRolling, m_center) }

static bool IsPlaying(const Ref<Character>& character)
{
    auto team = Team::Instance();
    return character && team && team->CurrentCharacter() == character && character->EnableInput() &&
           !character->IsDebugInvincible();
}
static void Show(Collider& collider, Visitor& visitor)
{
    if (auto visitable = collider.Owner().Get<Visitable>()) visitable->Accept(visitor);
}

// --- jumps -----------------------------------------------------------------------------------------------------------

void JumpDetectionController::OnCreate()
{
    m_character = GetAbove<Character>();
    m_collider = Get<SphereCollider>();
    m_nearVisitor.AddVisitor<Enemy>([](Enemy&, Visitor&) { Count(GenericPlayerStat::JumpedEnemy); });
    m_nearVisitor.AddVisitor<ObstacleCollision>(
        [](ObstacleCollision&, Visitor&) { Count(GenericPlayerStat::JumpedObstacle); });
}

void JumpDetectionController::OnFrame()
{
    auto* runner = m_character ? m_character->TrackRunner() : nullptr;
    if (!runner || !m_collider) return;
    Vector3 place = Owner().Position();
    Owner().SetPosition({place.x, runner->Position.y + m_collider->radius, place.z});
}

void JumpDetectionController::OnContactEnd(Collider& other)
{
    if (IsPlaying(m_character)) Show(other, m_nearVisitor);
}

// --- near misses -----------------------------------------------------------------------------------------------------

void NearMissController::OnCreate()
{
    m_character = GetAbove<Character>();
    m_collider = Get<BoxCollider>();
    SetShapeRunning();
    m_nearVisitor.AddVisitor<Enemy>([this](Enemy&, Visitor&) { IsMiss(); });
    m_nearVisitor.AddVisitor<ObstacleCollision>([this](ObstacleCollision&, Visitor&) { IsMiss(); });
    m_nearVisitor.AddVisitor<EnemyAttack>([this](EnemyAttack&, Visitor&) { IsMiss(); });
    m_nearVisitor.AddVisitor<BossInteractableMineController>(
        [this](BossInteractableMineController&, Visitor&) { IsMiss(); });
    m_nearVisitor.AddVisitor<BossPermanentMineController>([this](BossPermanentMineController&, Visitor&) { IsMiss(); });
}

void NearMissController::ShapeColliderAs(Vector3 size)
{
    if (!m_collider) return;
    m_collider->size = size;
    m_collider->centre = {m_center.x, size.y / 2, size.z / 2};
}

void NearMissController::OnFrame() { m_timer = std::max(m_timer - Time::Delta(), 0.f); }

void NearMissController::OnContactEnd(Collider& other)
{
    if (!IsPlaying(m_character) || m_timer > 0 || !other.Owner().IsActive()) return;
    auto& movement = *m_character->m_MainTrackMovementController;
    if (movement.IsJumping() || movement.IsDeadState() || m_character->m_invincibility.Invincible()) return;
    Show(other, m_nearVisitor);
}

void NearMissController::IsMiss()
{
    if (auto scoring = Scoring::Instance()) scoring->AddScore(ScoreCriteria::NearMiss, 1);
    Count(GenericPlayerStat::NearMiss);
    m_timer = m_character->CooldownTimeBetweenNearMisses();
}

} // namespace Velox::Player::Components
