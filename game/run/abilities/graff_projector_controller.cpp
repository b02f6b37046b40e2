#include "game/run/abilities/graff_projector_controller.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/team.h"

namespace Krell {

DESCRIBE(GraffProjectorController, Component)
{
    PRIVATE_MEMBERS(m_affectDistance, m_affectWaveTime, m_waveDetectionDuration, m_arcAngle, m_arcYAxisRotation,
                    m_enemyDeathEffectName, Event_OnEnterRoll)
    ORDER(10) // behind the runners: they tell whether he rolls
}

void GraffProjectorController::OnStart()
{
    m_wave = PooledEffect::Of(*this, "projector_wave");
    m_enemyDeathEffect = PooledEffect::Of(*this, m_enemyDeathEffectName);
    QXEventDispatch::RegisterInterest("OnEnterRoll", this);
}

static Ref<Character> Graff()
{
    auto team = Team::Instance();
    return team && team->CurrentCharacterType() == CharacterDefines::Type::Graff ? team->CurrentCharacter() : nullptr;
}

std::vector<Ref<Enemy>> GraffProjectorController::EnemiesInArc() const
{
    auto& runner = Graff()->Owner();
    Vector3 direction = Quaternion::AngleAxis(m_arcYAxisRotation, runner.Up()) * runner.Forward();
    return Enemy::GetEnemiesWithinArc(runner.Position(), direction, m_arcAngle, m_affectDistance,
                                      TrackPiece::Lane::Any);
}

void GraffProjectorController::Event_OnEnterRoll()
{
    auto runner = Graff();
    if (!runner || m_wasRolling) return; // a roll that follows on another has no wave of its own
    m_wave.Show(runner->CurrentPosition(), &runner->Owner());
    m_tracking = true;
    m_waveTimer = 0;
    for (auto& enemy : EnemiesInArc()) {
        float distance = Distance(enemy->Owner().Position(), runner->CurrentPosition());
        Mark(enemy, m_affectWaveTime / m_affectDistance * distance);
    }
}

void GraffProjectorController::OnFrame()
{
    auto runner = Graff();
    m_wasRolling = runner && runner->m_MainTrackMovementController->IsRolling;
    if (!runner || !m_tracking) return;
    m_waveTimer += Time::Delta();
    float delay = m_affectWaveTime * (1 - m_waveTimer / m_waveDetectionDuration);
    for (auto& enemy : EnemiesInArc()) Mark(enemy, std::clamp(delay, 0.f, m_affectWaveTime));
    if (m_waveTimer >= m_waveDetectionDuration) m_tracking = false;
}

void GraffProjectorController::Mark(const Ref<Enemy>& enemy, float delay)
{
    if (std::ranges::find(m_enemiesMarkedForDeath, enemy) != m_enemiesMarkedForDeath.end()) return;
    m_enemiesMarkedForDeath.push_back(enemy);
    StartRoutine(KillMarked(enemy, delay));
}

Routine GraffProjectorController::KillMarked(Ref<Enemy> enemy, float delay)
{
    co_await DelayedKill(enemy, delay, m_enemyDeathEffect);
    std::erase(m_enemiesMarkedForDeath, enemy);
}

} // namespace Krell
