#include "game/runner/character/animation_controller.h"
#include "game/run/presentation/zone_lighting.h"
#include "game/runner/cameras/camera_wobble.h"
#include "game/runner/character/character.h"
#include "game/runner/track_runner.h"

namespace Velox::Player::Components {

static int HashOf(AnimatorParameter parameter)
{
    static const auto hashes = [] {
        std::vector<int> all;
        for (auto& member : EnumOf<AnimatorParameter>().Members()) all.push_back(Animator::Hash(member.name));
        return all;
    }();
    return hashes[size_t(parameter)];
}

void CharacterAnimationController::SetTrigger(AnimatorParameter parameter)
{
    for (auto& animator : m_animator)
        if (animator) animator->SetTrigger(HashOf(parameter));
}
void CharacterAnimationController::SetBool(AnimatorParameter parameter, bool value)
{
    for (auto& animator : m_animator)
        if (animator) animator->SetBool(HashOf(parameter), value);
}
void CharacterAnimationController::SetFloat(AnimatorParameter parameter, float value)
{
    for (auto& animator : m_animator)
        if (animator) animator->SetFloat(HashOf(parameter), value);
}

void CharacterAnimationController::Initialise(Character& character)
{
    m_character = &character;
    if (!std::exchange(m_templateAnimatorsSpawned, true))
        for (auto& source : m_templateAnimatorsToSpawn) {
            if (!source) continue;
            auto& made = Copy(source, &character.Owner());
            made.SetLocalPosition({});
            made.SetLocalRotation({});
            if (auto animator = made.GetBelow<Animator>(true)) m_animator.push_back(animator);
        }
    m_parameters = ParametersOf<AnimationControllerParameters>(character.Owner());
    Enabled = true;
    for (auto& animator : m_animator)
        if (animator) animator->warnings = false;
    Reset();
}

void CharacterAnimationController::Reset()
{
    SetDirection(0);
    ExitJump();
    ExitRoll();
    TriggerExitLungeing();
    ExitRailGlide();
    ExitRailJump();
    LeaveGrapnel();
    DisableTransitionRun();
    ExitRewind();
    ExitTunnel();
    LightingManager::SetCloudsActive(false);
    SetTrigger(P::On_Reset);
}

// --- each frame ------------------------------------------------------------------------------------------------------

void CharacterAnimationController::Update()
{
    auto* runner = m_character ? m_character->TrackRunner() : nullptr;
    if (!Enabled || !runner) return;
    SetDirection(Lean());
    SetTrackType(m_character->isOnGrapnel() ? TrackType::Grapnel
                 : m_character->isOnRails() ? TrackType::Rails
                                            : TrackType::Main);
    float pitch = runner->Orientation.EulerAngles().x;
    auto& gradient = m_parameters->m_gradientAnimationMultiplier;
    SetSpeedProgress(runner->CurrentSpeed * (gradient ? gradient.Evaluate(pitch) : 1));
}

float CharacterAnimationController::Lean() const
{
    auto* runner = m_character->TrackRunner();
    if (m_character->isOnRails() || !runner->ChangingLanes()) return 0;
    float lean = m_parameters->m_leanCurve.Evaluate(runner->ChangingLaneProgress());
    return runner->ChangingLanesDirection() == Krell::TrackRunner::Direction::Right ? lean : -lean;
}

void CharacterAnimationController::SetTrackType(TrackType type)
{
    if (type == m_currentTrackType) return;
    m_currentTrackType = type;
    SetBool(P::EnableBeam, type == TrackType::Grapnel);
    SetBool(P::EnableRails, type == TrackType::Rails);
    SetBool(P::EnableTrack, type == TrackType::Main);
}

// --- what takes more than one parameter ------------------------------------------------------------------------------

void CharacterAnimationController::TriggerLanding()
{
    ExitJump();
    SetTrigger(P::On_Land);
}

void CharacterAnimationController::EnterRoll()
{
    SetBool(P::Enable_Roll, true);
    SetTrigger(P::On_Roll);
    SetTrigger(P::On_RollStart_PFX);
    SetTrigger(P::On_Roll_PFX);
}

void CharacterAnimationController::TriggerEnterLungeing()
{
    SetTrigger(P::On_EnterLungeing);
    SetBool(P::Enable_Lungeing, true);
}

void CharacterAnimationController::TriggerExitLungeing()
{
    SetTrigger(P::On_ExitLungeing);
    SetBool(P::Enable_Lungeing, false);
    SetBool(P::Enable_LungeingEnding, false);
}

void CharacterAnimationController::TriggerKillMine()
{
    SetTrigger(P::On_Kill_Mine);
    CameraWobble::WobbleCamera(5);
}

void CharacterAnimationController::BankRings(float amount)
{
    SetFloat(P::Amount_Bank_Rings, amount);
    SetTrigger(P::On_Bank_Rings);
}

void CharacterAnimationController::SetMode(AnimatorParameter collect, AnimatorParameter expire, bool on)
{
    SetBool(collect, on);
    SetBool(expire, !on);
}

void CharacterAnimationController::SwitchGrapnel(bool on)
{
    SetBool(P::On_Enable_Grapnel, on);
    SetBool(P::On_Disable_Grapnel, !on);
    SetGrapnelDirection(0);
}

void CharacterAnimationController::UpgradableAbilityLevel(float level)
{
    if (level == m_abilityLevel) return;
    m_abilityLevel = level;
    SetFloat(P::Upgradable_Ability_Level, level);
}

} // namespace Velox::Player::Components
