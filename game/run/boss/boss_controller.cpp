/*
 * Gives the rest of the game one way to the boss's parts, all reached through the behaviour that
 * Initialise finds on the same object. Until then, or without a behaviour, the getters return
 * null.
 */
#include "game/run/boss/boss_controller.h"
#include "game/run/boss/boss_vorbald_behaviour.h"

namespace Krell {

DESCRIBE(BossController, Component) {}

void BossController::Initialise(bool startBehaviour)
{
    m_vorbaldBoss = Get<BossVorbaldBehaviour>();
    if (m_vorbaldBoss && startBehaviour) m_vorbaldBoss->StartBehaviour();
}

void BossController::AddMinePosition(BossMine& marker)
{
    // A marker that is told while there is no weapon controller is dropped, not kept for later.
    if (auto weapon = VorbaldWeaponController()) weapon->AddMinePosition(marker);
}
void BossController::RemoveMinePosition(BossMine& marker)
{
    if (auto weapon = VorbaldWeaponController()) weapon->RemoveMinePosition(marker);
}

Ref<BossVorbaldWeaponController> BossController::VorbaldWeaponController() const
{
    return m_vorbaldBoss ? m_vorbaldBoss->m_weaponController : nullptr;
}
Ref<BossMovementController> BossController::MovementController() const
{
    return m_vorbaldBoss ? m_vorbaldBoss->m_movementController : nullptr;
}
Ref<BossVorbaldEffectsController> BossController::EffectsController() const
{
    return m_vorbaldBoss ? m_vorbaldBoss->m_effectsController : nullptr;
}

} // namespace Krell
