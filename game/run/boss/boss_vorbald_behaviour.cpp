/*
 * Runs the boss's part of a run as a single routine, which waits for a character, plays the intro
 * and then holds him ahead of the runner. Movement and weapon are switched off at creation; the
 * routine switches movement on during the intro and the weapon only after the taunt has been
 * triggered. Hits by returned mines arrive through OnMineHit, which shows and books them without
 * touching the routine.
 */
#include "game/run/boss/boss_vorbald_behaviour.h"
#include "engine/app/random.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/scoring.h"
#include "game/runner/team/team.h"
#include "game/track/run_events.h"

namespace Krell {

DESCRIBE(BossVorbaldBehaviour, Component)
{
    PRIVATE_MEMBERS(m_offsetFromTrack, m_splineOffsetFromCharacter, m_movementSpeed, m_vorbaldRenderable,
                    m_introStartOffset, m_introTauntOffset, m_introInitialPause, Event_StartRunning)
    MEMBERS(OnMineHit)
}

void BossVorbaldBehaviour::OnCreate()
{
    m_movementController = Get<BossMovementController>();
    m_animationController = Get<BossVorbaldAnimationController>();
    m_weaponController = Get<BossVorbaldWeaponController>();
    m_effectsController = Get<BossVorbaldEffectsController>();
    m_movementController->SetEnabled(false);
    m_weaponController->SetEnabled(false);
    SetRenderableEnabled(false);
    QXEventDispatch::RegisterInterest("StartRunning", this, QXEventDispatch::Priority::Lowest);
}

void BossVorbaldBehaviour::SetRenderableEnabled(bool enabled)
{
    if (m_vorbaldRenderable) m_vorbaldRenderable->SetActive(enabled);
}

void BossVorbaldBehaviour::StartBehaviour()
{
    // The routine loops without end, so the handle stays set and a further StartRunning doesn't
    // start a second one.
    if (!m_behaviour) m_behaviour = StartRoutine(PerformBehaviour());
}

Routine BossVorbaldBehaviour::PerformBehaviour()
{
    auto hasRunner = [] {
        auto team = Team::Instance();
        return team && team->CurrentCharacter();
    };
    // Without a runner the movement controller's OnStep returns early, so the intro would never
    // see him arrive.
    co_await Until(hasRunner);
    co_await PerformIntro();
    m_weaponController->SetEnabled(true);
    m_movementController->LookAtCharacter();
    // MoveTo just stores its values, so repeating it each frame is cheap and lets changed settings
    // take effect during the run.
    for (;; co_await NextFrame())
        m_movementController->MoveTo(m_splineOffsetFromCharacter, m_offsetFromTrack, m_movementSpeed);
}

Routine BossVorbaldBehaviour::PerformIntro()
{
    TellRun("CutsceneFinished"); // the run goes on meanwhile
    co_await Seconds(m_introInitialPause);
    // Asked for before movement is switched on, so that its first working step already puts him at
    // the start offset.
    m_movementController->MoveToImmediate(0, m_introStartOffset);
    m_movementController->LookAtCharacter();
    m_movementController->SetEnabled(true);
    SetRenderableEnabled(true);
    co_await NextFrame();
    m_effectsController->TriggerIntroStartEffects();
    m_movementController->MoveTo(0, m_introTauntOffset, m_movementSpeed);
    co_await NextFrame();
    // A jump still pending counts as not arrived, so this waits for it as well. The default
    // offsets are equal, and the loop then ends soon after the jump; if they differ, the speed
    // must be above 0 or he never gets there.
    while (!m_movementController->IsAtDestination(0.1f)) {
        m_movementController->MoveTo(0, m_introTauntOffset, m_movementSpeed);
        co_await NextFrame();
    }
    m_movementController->LookAtCharacter();
    m_animationController->TriggerIntro();
    m_effectsController->TriggerIntroEffects();
}

void BossVorbaldBehaviour::OnMineHit()
{
    // The animation controller reduces the number to its variants: with 4 of them, 4321 shows hit
    // 1.
    m_animationController->TriggerTakeHit(Random::Int(0, 9999));
    m_effectsController->TriggerTakeHit();
    Ref<SpriteInstance> companion;
    auto ability = SpriteInventory::GetEquippedBehaviour<BossDamageMultiplier>(companion);
    // A companion's multiplier raises both statistics, but the score below still counts one mine.
    int hits = ability ? ability->GetMultiplier(*companion) : 1;
    if (auto stats = PlayerStats::Instance()) {
        stats->IncreaseStatBy(GenericPlayerStat::VorbaldHit, hits);
        stats->IncreaseStatBy(GenericPlayerStat::BossHit, hits);
    }
    if (auto scoring = Scoring::Instance()) scoring->AddScore(ScoreCriteria::BossMine, 1);
}

} // namespace Krell
