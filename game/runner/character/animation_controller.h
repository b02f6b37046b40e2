// CharacterAnimationController: tells the runner's animators what happens to him, by parameters of fixed names. All
// animators of a character get all of them; one that doesn't know a parameter passes over it.
//
// Each frame it also derives from the track runner how he leans, on what he runs and how fast his legs go.
#pragma once
#include "engine/animation/animator.h"
#include "game/runner/character/character_parameters.h"
#include "game/runner/namespaces.h"

namespace Velox::Player::Components {

// As the animators' controllers write them.
// clang-format off
#define ANIMATOR_TRIGGERS                                                                                              \
    On_Reset, On_Roll, On_Roll_PFX, On_RollStart_PFX, On_Land, On_Slam, On_SlamEnd, On_Death_Rebound, On_Death,        \
    On_Revive, On_Death_Trip, On_Celebrate, On_GoingToRails, On_Rail_Hop, On_Lunge_Kill, On_Stumble,                   \
    On_Run_Into_Gap, On_Intro, On_Intro_Short, On_EnterLungeing, On_ExitLungeing, On_Protected_Combo, On_Kill_Rollik,  \
    On_Kill_Crab, On_Kill_Bee, On_Kill_BeeAttack, On_Kill_Mine, On_Ring_Collect, On_Orb_Collect,                       \
    On_Large_Rings_Collect, On_Small_Rings_Collect, On_GRN_Collect, On_Hooped, On_Force_Korvo_Revive, On_Bank_Rings,   \
    On_PassedRollik, On_EnterTunnel, On_ExitTunnel, On_Korvo_Ability
#define ANIMATOR_BOOLS                                                                                                 \
    Enable_Jump, Enable_Roll, Enable_Grind, Rewind, Enable_Rail_Jump, Enable_Spring_To_Ground, Enable_Lungeing,        \
    Enable_LungeingEnding, Enable_Transition_Run, On_Enable_Grapnel, On_Disable_Grapnel, On_Magnet_Collect,            \
    On_Magnet_Expire, On_Shield_Collect, On_Shield_Expire, On_Smash_Collect, On_Smash_Expire, On_ScoreDoubler_Collect, \
    On_ScoreDoubler_Expire, On_Bonus_Ability_1_Unlocked, On_Bonus_Ability_2_Unlocked, EnableTrack, EnableRails,        \
    EnableBeam
#define ANIMATOR_FLOATS                                                                                                \
    Speed_Value, Direction_Value, Falling_Value, Spring_Jump_Value, Grapnel_Direction_Value,                           \
    Upgradable_Ability_Level, Amount_Bank_Rings
// clang-format on
enum class AnimatorParameter { ANIMATOR_TRIGGERS, ANIMATOR_BOOLS, ANIMATOR_FLOATS };
ENUM(AnimatorParameter, ANIMATOR_TRIGGERS, ANIMATOR_BOOLS, ANIMATOR_FLOATS)
#undef ANIMATOR_TRIGGERS
#undef ANIMATOR_BOOLS
#undef ANIMATOR_FLOATS

class CharacterAnimationController {
    using P = AnimatorParameter;

public:
    enum class TrackType { Main, Rails, Grapnel };

    void Initialise(Character& character);
    void Update(); // each frame
    void Reset();

    bool Enabled = false; // only the frame's own parameters wait for it
    float ReviveFromGapAnimDuration() const { return m_parameters->m_reviveFromGapAnimationLength; }
    float ReviveFromGroundAnimDuration() const { return m_parameters->m_reviveFromGroundAnimationLength; }

    void SetTrigger(AnimatorParameter parameter);
    void SetBool(AnimatorParameter parameter, bool value);
    void SetFloat(AnimatorParameter parameter, float value);

    // --- running
    void SetSpeedProgress(float value) { SetFloat(P::Speed_Value, value); }
    void SetDirection(float value) { SetFloat(P::Direction_Value, value); }
    void SetTrackType(TrackType type);
    void EnableTransitionRun() { SetBool(P::Enable_Transition_Run, true); }
    void DisableTransitionRun() { SetBool(P::Enable_Transition_Run, false); }
    void TriggerIntro(bool isShort) { SetTrigger(isShort ? P::On_Intro_Short : P::On_Intro); }
    void TriggerCelebration() { SetTrigger(P::On_Celebrate); }

    // --- jumps, rolls, falls
    void EnterJump() { SetBool(P::Enable_Jump, true); }
    void ExitJump() { SetBool(P::Enable_Jump, false); }
    void TriggerLanding();
    void EnterRoll();
    void ExitRoll() { SetBool(P::Enable_Roll, false); }
    void TriggerRollPFX() { SetTrigger(P::On_Roll_PFX); }
    void TriggerSlam() { SetTrigger(P::On_Slam); }
    void TriggerSlamEnd() { SetTrigger(P::On_SlamEnd); }
    void SetFall(float progress) { SetFloat(P::Falling_Value, progress); }
    void SetSpringToGround(bool on) { SetBool(P::Enable_Spring_To_Ground, on); }
    void SetSpringJumpValue(float value) { SetFloat(P::Spring_Jump_Value, value); }

    // --- rails and beam
    void EnterRailGlide() { SetBool(P::Enable_Grind, true); }
    void ExitRailGlide() { SetBool(P::Enable_Grind, false); }
    void EnterRailJump() { SetBool(P::Enable_Rail_Jump, true); }
    void ExitRailJump() { SetBool(P::Enable_Rail_Jump, false); }
    void TriggerRailsHop() { SetTrigger(P::On_Rail_Hop); }
    void GoingToRails() { SetTrigger(P::On_GoingToRails); }
    void JumpOnGrapnel() { SwitchGrapnel(true); }
    void LeaveGrapnel() { SwitchGrapnel(false); }
    void SetGrapnelDirection(float value) { SetFloat(P::Grapnel_Direction_Value, value); }

    // --- hits, deaths, revives
    void TriggerStumble() { SetTrigger(P::On_Stumble); }
    void TriggerReboundDeath() { SetTrigger(P::On_Death_Rebound); }
    void TriggerTripDeath() { SetTrigger(P::On_Death_Trip); }
    void TriggerDeathFinish() { SetTrigger(P::On_Death); }
    void TriggerFallIntoGap() { SetTrigger(P::On_Run_Into_Gap); }
    void Revive() { SetTrigger(P::On_Revive); }
    void TriggerForceKorvoRevive() { SetTrigger(P::On_Force_Korvo_Revive); }
    void SetKorvoReviveTrigger() { SetTrigger(P::On_Korvo_Ability); }
    void EnterRewind() { SetBool(P::Rewind, true); }
    void ExitRewind() { SetBool(P::Rewind, false); }
    void ProtectedCombo() { SetTrigger(P::On_Protected_Combo); }

    // --- lunge and fights
    void TriggerEnterLungeing();
    void EndingLungeing() { SetBool(P::Enable_LungeingEnding, true); }
    void TriggerExitLungeing();
    void TriggerSmashModeKill() { SetTrigger(P::On_Lunge_Kill); }
    void TriggerKillRollik() { SetTrigger(P::On_Kill_Rollik); }
    void TriggerKillCrab() { SetTrigger(P::On_Kill_Crab); }
    void TriggerKillBee() { SetTrigger(P::On_Kill_Bee); }
    void TriggerKillBeeAttack() { SetTrigger(P::On_Kill_BeeAttack); }
    void TriggerKillMine(); // shakes the camera, too
    void PassedRollik() { SetTrigger(P::On_PassedRollik); }

    // --- what he picks up
    void RingCollected() { SetTrigger(P::On_Ring_Collect); }
    void OrbCollected() { SetTrigger(P::On_Orb_Collect); }
    void LargeRingsCollect() { SetTrigger(P::On_Large_Rings_Collect); }
    void SmallRingsCollect() { SetTrigger(P::On_Small_Rings_Collect); }
    void GRNCollect() { SetTrigger(P::On_GRN_Collect); }
    void Hooped() { SetTrigger(P::On_Hooped); }
    void BankRings(float amount);
    void MagnetCollect() { SetMode(P::On_Magnet_Collect, P::On_Magnet_Expire, true); }
    void MagnetExpire() { SetMode(P::On_Magnet_Collect, P::On_Magnet_Expire, false); }
    void ShieldCollect() { SetMode(P::On_Shield_Collect, P::On_Shield_Expire, true); }
    void ShieldExpire() { SetMode(P::On_Shield_Collect, P::On_Shield_Expire, false); }
    void SmashCollect() { SetMode(P::On_Smash_Collect, P::On_Smash_Expire, true); }
    void SmashExpire() { SetMode(P::On_Smash_Collect, P::On_Smash_Expire, false); }
    void ScoreDoublerCollect() { SetMode(P::On_ScoreDoubler_Collect, P::On_ScoreDoubler_Expire, true); }
    void ScoreDoublerExpire() { SetMode(P::On_ScoreDoubler_Collect, P::On_ScoreDoubler_Expire, false); }

    // --- tunnels and abilities
    void EnterTunnel() { SetTrigger(P::On_EnterTunnel); }
    void ExitTunnel() { SetTrigger(P::On_ExitTunnel); }
    void OnBonusAbility1Unlocked() { SetBool(P::On_Bonus_Ability_1_Unlocked, true); }
    void OnBonusAbility2Unlocked() { SetBool(P::On_Bonus_Ability_2_Unlocked, true); }
    void UpgradableAbilityLevel(float level);

    // --- authored with the character
    std::vector<Ref<Animator>> m_animator;
    std::vector<Asset<Template>> m_templateAnimatorsToSpawn; // further ones, made once

private:
    void SetMode(AnimatorParameter collect, AnimatorParameter expire, bool on);
    void SwitchGrapnel(bool on);
    float Lean() const;

    Ref<Character> m_character;
    ParametersOf<AnimationControllerParameters> m_parameters;
    TrackType m_currentTrackType = TrackType::Main;
    float m_abilityLevel = 0;
    bool m_templateAnimatorsSpawned = false;
};
RECORD(CharacterAnimationController, m_animator, m_templateAnimatorsToSpawn)

} // namespace Velox::Player::Components
