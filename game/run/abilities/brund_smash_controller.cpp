#include "game/run/abilities/brund_smash_controller.h"
#include "game/foundation/event_dispatch.h"
#include "game/runner/team/team.h"

namespace Krell {

DESCRIBE(BrundSmashController, Component) { PRIVATE_MEMBERS(m_affectDistance, m_affectWaveTime, Event_OnGroundSlam) }

void BrundSmashController::OnStart()
{
    m_wave = PooledEffect::Of(*this, "smash_wave");
    m_smash = PooledEffect::Of(*this, "smash_enemy");
    QXEventDispatch::RegisterInterest("OnGroundSlam", this);
}

void BrundSmashController::Event_OnGroundSlam()
{
    auto team = Team::Instance();
    if (!team || !team->CurrentCharacter() || team->CurrentCharacterType() != CharacterDefines::Type::Brund) return;
    auto& brund = team->CurrentCharacter()->Owner();
    Vector3 centre = brund.Position();
    m_wave.Show(centre, &brund);
    for (auto& enemy : Enemy::GetEnemyWithinDistance(centre, m_affectDistance, TrackPiece::Lane::Any)) {
        float distance = Distance(enemy->Owner().Position(), centre);
        StartRoutine(DelayedKill(enemy, m_affectWaveTime / m_affectDistance * distance, m_smash));
    }
}

} // namespace Krell
