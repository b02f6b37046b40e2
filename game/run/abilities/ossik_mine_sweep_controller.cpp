/*
 * Launches Ossik's attack and carries out what it hits. The roll event spawns an attack from the
 * pool, which later calls back to blast an enemy or a mine and to be despawned. MineChain blows up
 * one mine and starts a further MineChain or DelayedKill for each mine and enemy in reach, so the
 * blast spreads by routines that each wait their own time.
 */
#include "game/run/abilities/ossik_mine_sweep_controller.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/abilities/ossik_attack.h"
#include "game/runner/team/team.h"
#include "game/track/track_obstacle.h"

namespace Krell {

DESCRIBE(OssikMineSweepController, SingletonComponent)
{
    PRIVATE_MEMBERS(m_mainEffectDistance, m_mineExplosionDistance, m_mineExplosionTime, Event_OnEnterRoll)
}

void OssikMineSweepController::OnStart()
{
    m_attacks = PooledEffect::Of(*this, "OssikMineSweepAttack");
    m_mineBlast = PooledEffect::Of(*this, "WaveMineExplosion_PFX");
    m_smash = PooledEffect::Of(*this, "smash_enemy");
    QXEventDispatch::RegisterInterest("OnEnterRoll", this);
}

void OssikMineSweepController::Event_OnEnterRoll()
{
    auto team = Team::Instance();
    auto runner = team ? team->CurrentCharacter() : nullptr;
    // Initialize reads the segment without a check, so the roll is ignored while the runner has
    // none.
    if (!runner || team->CurrentCharacterType() != CharacterDefines::Type::Ossik || !runner->CurrentSegment()) return;
    auto object = m_attacks.pools ? m_attacks.pools->Spawn(m_attacks.pool) : nullptr;
    if (auto attack = object ? object->Get<OssikAttack>() : nullptr) attack->Initialize(m_mainEffectDistance);
}

void OssikMineSweepController::DestroyAttack(OssikAttack& attack)
{
    m_attacks.pools->Despawn(m_attacks.pool, &attack.Owner());
}
void OssikMineSweepController::BlastEnemy(Enemy& enemy) { StartRoutine(DelayedKill(&enemy, 0, m_smash)); }
void OssikMineSweepController::BlastMine(TrackObstacle& mine) { StartRoutine(MineChain(&mine, 0)); }

Routine OssikMineSweepController::MineChain(Ref<TrackObstacle> mine, float delay)
{
    // Remembers which life of the mine is meant. If the object is taken away and spawned again
    // during the wait, the count differs and the new mine is left alone.
    int life = mine->SpawnCount();
    if (delay > 0) co_await Seconds(delay);
    if (!mine || !mine->IsActiveAndEnabled() || mine->SpawnCount() != life) co_return;
    // Place and segment are read before the kill, as the search below needs both and the mine may
    // have left its segment by then.
    Vector3 place = mine->Owner().Position();
    m_mineBlast.Show(place);
    auto segment = mine->GetAbove<TrackSegment>();
    mine->Kill(true);

    using enum TrackPiece::Lane;
    auto team = Team::Instance();
    auto runner = team ? team->CurrentCharacter() : nullptr;
    std::vector<Ref<TrackObstacle>> obstacles;
    if (auto track = runner ? runner->CurrentTrack() : nullptr; track && segment)
        track->GetObstaclesNear(segment, place, m_mineExplosionDistance, Any, true, true, obstacles);
    // The delay grows with distance: with a time of 1 and a reach of 15, a mine 6 away goes off
    // after 0.4 seconds and then spreads from its own place.
    for (auto& other : std::views::reverse(obstacles))
        if (other->m_type == TrackObstacle::Type::Mine)
            StartRoutine(MineChain(other, DelayTo(other->Owner().Position(), place)));
    for (auto& enemy : Enemy::GetEnemyWithinDistance(place, m_mineExplosionDistance, Any))
        StartRoutine(DelayedKill(enemy, DelayTo(enemy->Owner().Position(), place), m_smash));
}

} // namespace Krell
