/*
 * Passes changes of animator state on to the loaded boss: his weapon fires the primed mine, and
 * his effects controller plays the clips. The boss is looked up at each call and not kept, since
 * he can be unloaded while the game runs. With no boss, or without the controller needed, the call
 * does nothing.
 */
#include "game/run/boss/boss_animator_hooks.h"
#include "game/run/boss/boss_loader.h"
#include "game/run/boss/boss_vorbald_behaviour.h"

namespace Krell {

DESCRIBE(BossVorbaldAnimationController, Component) { PRIVATE_MEMBERS(m_animator, m_maxTakeHitVariants) }
DESCRIBE(BossVorbaldEffectsController, Component)
{
    PRIVATE_MEMBERS(m_mineFiringEffects, m_bossTakesHitEffects, m_playerTakesHitEffects, m_onIntroStartEffects,
                    m_introEffects, m_outroEffects, m_animationDriveSFXSource)
}
DESCRIBE(SMBMineFiring, StateHook) {}
DESCRIBE(SMBPlayBossAudio, StateHook) { PRIVATE_MEMBERS(m_playOnEnterAudioClip, m_playOnExitAudioClip) }

void SMBMineFiring::OnStateExit(Animator&)
{
    auto boss = CurrentBoss();
    if (auto weapon = boss ? boss->VorbaldWeaponController() : nullptr) weapon->FirePrimedMine();
}

void SMBPlayBossAudio::Play(const Asset<AudioClip>& clip)
{
    auto boss = CurrentBoss();
    if (auto effects = boss ? boss->EffectsController() : nullptr) effects->PlayAudioFromAnimationStateMachine(clip);
}

} // namespace Krell
