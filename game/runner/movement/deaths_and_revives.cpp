// How a run ends, and how it may go on after all. See main_track_movement_controller.h.
//
// Each death comes to DecideResurrection when anything can bring the runner back: his own bonus, a companion, or the
// dialog, which answers through the team. Otherwise the run is over.
#include "engine/log/guard.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/progression/counting.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/bonus_revive_controller.h"
#include "game/runner/character/character.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/team.h"
#include "game/track/run_events.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/ui/transitions.h"
#include "game/views/companion_feedback.h"
#include "game/views/tutorial_view.h"

namespace Velox::Player::Components {

static void CountDeath()
{
    // Called on lying down, falling or running into a gap, not on a rebound or trip, since those
    // end in one of the first two and would count twice.
    Count(GenericPlayerStat::Deaths);
    TutorialView::Current().FirstRunTelemetry();
}

void MainTrackMovementController::BeginDeath() const
{
    m_character->m_animationController.SetFall(0);
    m_character->BreakCombo(true);
}

// A listener that fails must not leave him lying there for ever.
void MainTrackMovementController::TellOfDeath() const
{
    Guard("OnPlayerDeath", [this] { m_character->GenerateOnPlayerDeathEvent(); });
}

// --- thrown back by a wall, or over what lay in the way --------------------------------------------------------------

void MainTrackMovementController::Enter_DeathRebounding()
{
    m_character->m_animationController.TriggerReboundDeath();
    m_deathReboundPatternY.Reset();
    BeginDeath();
}

void MainTrackMovementController::Update_DeathRebounding()
{
    m_deathReboundPatternY.Update();
    float rise = m_deathReboundPatternY.Evaluate(), above = 0;
    Vector3 velocity(0, rise, m_parameters->m_deathReboundZVelocity);
    // The pattern gives a vertical speed, not a height, and the push along z is turned with his
    // body. A rise of 2 over 0.02 s lifts him by 0.04.
    Vector3 place = Place() + m_character->m_rigidBody->Rotation() * velocity * Time::Delta();
    // The floor is looked for only on the way down; at the start he is still at track height and
    // would land at once.
    if (rise < 0) {
        m_trackRunner->RecalculatePosition(*m_trackRunner->GetCurrentTrack(), place, Lane::Any);
        auto floor = CheckForFloor(place, above, false);
        // Over a gap he falls on, on the floor he is set to the track's height, and still above it
        // the flight goes on.
        if (floor == FloorCheckResult::FallingIntoGap)
            Request(State::DeathFalling);
        else if (floor != FloorCheckResult::AboveTrack) {
            place.y = m_trackRunner->Position.y;
            Request(State::DeathLayingOnTrack);
        }
    }
    MoveTo(place);
}

void MainTrackMovementController::Enter_DeathTrip()
{
    m_character->m_animationController.TriggerTripDeath();
    m_deathTripPatternY.Reset();
    BeginDeath();
}

void MainTrackMovementController::Update_DeathTrip()
{
    m_deathTripPatternY.Update();
    float rise = m_deathTripPatternY.Evaluate();
    // Unlike the rebound, the trip carries on with his running speed: at speed 10 and a multiplier
    // of 0.5 he slides on at 5.
    Vector3 velocity(0, rise, m_trackRunner->CurrentSpeed * m_parameters->m_deathTripZVelocitySpeedMultiplier);
    Vector3 place = Place() + m_character->m_rigidBody->Rotation() * velocity * Time::Delta();
    if (rise < 0) {
        m_trackRunner->RecalculatePosition(*m_trackRunner->GetCurrentTrack(), place, Lane::Any);
        // The small margin counts him as down when he is within 0.01 of the track, so rounding
        // can't keep him in the air.
        bool isDown = place.y <= m_trackRunner->Position.y + 0.01f;
        if (isDown && m_character->isOverGap())
            Request(State::DeathFalling);
        else if (isDown) {
            place.y = m_trackRunner->Position.y;
            Request(State::DeathLayingOnTrack);
        }
    }
    MoveTo(place);
}

void MainTrackMovementController::Enter_DeathLayingOnTrack()
{
    m_character->m_animationController.TriggerDeathFinish();
    m_character->m_animationController.SetFall(0);
    CountDeath();
}

void MainTrackMovementController::Update_DeathLayingOnTrack()
{
    // His own bonus doesn't wait for the delay below, which holds back the other ways and the end
    // of the run.
    auto bonus = BonusReviveController::Instance();
    if (bonus && bonus->CanUseCharacterBonusRevive(m_character->m_characterDefineType))
        return Request(State::DecideResurrection);
    if (m_stateMachine->getTimeInState() <= m_parameters->m_deathLyingOnTrackDelay) return;
    // A tall collision keeps its own cause; any other becomes a death on the track.
    if (m_causeOfDeath != CauseOfDeath::DeathTallCollision) m_causeOfDeath = CauseOfDeath::DeathOnTrack;
    Decide();
}

// --- fallen ----------------------------------------------------------------------------------------------------------

void MainTrackMovementController::Enter_DeathFalling()
{
    m_deathFallTimer = m_fallingVelocity = 0;
    m_character->m_animationController.TriggerFallIntoGap();
    CountDeath();
    BeginDeath();
}

void MainTrackMovementController::Update_DeathFalling()
{
    // Sideways and forwards he stays with the virtual track position, while his height comes only
    // from the growing fall speed. With an acceleration of 30 and a step of 0.02 s, the speed goes
    // from 0 to -0.6 and he sinks by 0.012.
    Vector3 way = CalculateVirtualTrackPosition().m_location - Place();
    m_fallingVelocity -= m_parameters->m_fallingAcceleration * Time::Delta();
    MoveTo(Place() + Vector3(way.x, m_fallingVelocity * Time::Delta(), way.z));
    DieOnceFallen();
}

void MainTrackMovementController::Enter_RunIntoGap()
{
    m_deathFallTimer = 0;
    m_character->m_animationController.TriggerFallIntoGap();
    CountDeath();
    BeginDeath();
}

void MainTrackMovementController::Update_RunIntoGap()
{
    // Here the height is taken from the virtual track position too, so no fall speed of his own is
    // needed.
    MoveTo(CalculateVirtualTrackPosition().m_location);
    DieOnceFallen();
}

void MainTrackMovementController::DieOnceFallen()
{
    m_deathFallTimer += Time::Delta();
    // This is called on every update of a fall, so the check for life stops it once KillPlayer has
    // ended the run.
    if (m_deathFallTimer <= m_parameters->m_deathFallTime || !m_character->IsAlive) return;
    // Has to be set before Decide, because an animated revival picks its duration by the cause.
    m_causeOfDeath = CauseOfDeath::DeathFall;
    Decide();
}

// --- the decision ----------------------------------------------------------------------------------------------------

static Ref<FreeReviveBehaviour> CompanionWithRevive(Ref<SpriteInstance>& companion)
{
    auto ability = SpriteInventory::GetEquippedBehaviour<FreeReviveBehaviour>(companion);
    return ability && ability->HasFreeRevive() ? ability : nullptr;
}
static bool UseCompanionsRevive()
{
    Ref<SpriteInstance> companion;
    auto ability = CompanionWithRevive(companion);
    auto team = Team::Instance();
    // Both are checked before anything is used, so no revive is spent without a team to carry it
    // out.
    if (!ability || !team) return false;
    ability->UseFreeRevive();
    Count(GenericPlayerStat::FreeSpriteRevive);
    team->FreeRevive("Sprite Ability");
    // Read after the use, so this one is included: 3 at first and 2 remaining shows 1 used.
    int used = ability->InitialNumRevives() - ability->RevivesRemaining();
    OverlaySystem::Instance().ShowPage(
        OverlayPageIdentifier::sprite_ingame_feedback,
        Value(CompanionFeedback{CompanionFeedback::Deed::Revived, companion->DisplayImage(), companion->PrimaryColour(),
                                used, ability->InitialNumRevives()}));
    return true;
}

// The free ways back count as much as those that are paid for.
bool MainTrackMovementController::CanComeBack() const
{
    auto bonus = BonusReviveController::Instance();
    auto team = Team::Instance();
    Ref<SpriteInstance> companion;
    // This only asks. What is found is used up in Enter_DecideResurrection, which looks again in
    // its own order.
    return isAbleToResurrect() || (team && team->CanVipRevive()) || CompanionWithRevive(companion) ||
           (bonus && bonus->CanUseCharacterBonusRevive(m_character->m_characterDefineType));
}

void MainTrackMovementController::Decide()
{
    // On this way the death is told on entering the next state, so it isn't told here as well.
    if (CanComeBack()) return Request(State::DecideResurrection);
    if (!m_character->IsAlive) return; // told already
    TellOfDeath();
    m_character->KillPlayer();
}

void MainTrackMovementController::Enter_DecideResurrection()
{
    m_trackRunner->IncreaseSpeed = false;
    TellOfDeath();
    auto bonus = BonusReviveController::Instance();
    // The order decides what is spent: first his own bonus, then a companion's revive, and the
    // dialog only if neither was used. Returning here keeps the companion's for another death.
    if (bonus && bonus->UseCharacterBonusRevive(m_character->m_characterDefineType)) {
        Request(State::AnimatedResurrecting);
        Count(GenericPlayerStat::FreeCharacterAbilityRevive);
        Count(GenericPlayerStat::UsedRevive);
        OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::ingame_freerevive);
        return;
    }
    m_character->SetEnableInput(false); // until he has got up
    if (UseCompanionsRevive()) return;
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::revive);
}

// --- back to life ----------------------------------------------------------------------------------------------------

void MainTrackMovementController::ReturnToLife()
{
    if (auto bloom = MenuBloomTransition::Instance()) bloom->StartTransition(0.13f, false);
    // Undoes what Enter_DecideResurrection switched off.
    m_trackRunner->IncreaseSpeed = true;
    m_lerpToTargetPosition = 1;
    // Cleared only now, as the animated revival reads the cause on each update until it ends here.
    m_causeOfDeath = CauseOfDeath::DeathNotDead;
    m_character->ClearPlaceablesAfterRevive();
    TellRun("OnRevive");
    m_character->Revive();
    Request(State::Running);
}

void MainTrackMovementController::Enter_Resurrecting()
{
    // The runner is moved past any gap first, so that he isn't put back over the hole he fell
    // into. ReturnToLife then already asks for Running, and leaving this state gives him his input
    // again.
    m_trackRunner->AdvanceCurrentLaneToNearestNonGap(Place());
    PutAt(m_trackRunner->Position);
    ReturnToLife();
    m_character->m_animationController.Reset();
    m_character->m_animationController.Revive();
}
void MainTrackMovementController::Exit_Resurrecting() { m_character->SetEnableInput(true); }

void MainTrackMovementController::Enter_AnimatedResurrecting()
{
    m_character->SetEnableInput(false);
    m_character->m_animationController.SetKorvoReviveTrigger();
    // Kept before the next line moves the track runner, since the update glides from this place to
    // the new one.
    m_sourceRevivePosition = m_trackRunner->Position;
    m_trackRunner->AdvanceCurrentLaneToNearestNonGap(Place());
    m_character->m_animationController.TriggerForceKorvoRevive();
}

void MainTrackMovementController::Update_AnimatedResurrecting()
{
    auto& animation = m_character->m_animationController;
    float duration = m_causeOfDeath == CauseOfDeath::DeathFall ? animation.ReviveFromGapAnimDuration()
                                                               : animation.ReviveFromGroundAnimDuration();
    // Half a second into a clip of 2 s is a progress of 0.25. The curve turns that into the share
    // of the way, clamped so that he can't overshoot either end.
    float progress = m_stateMachine->getTimeInState() / duration;
    if (progress > 1) return ReturnToLife();
    float share = std::clamp(m_parameters->m_animatedReviveHorizontalMovement.Evaluate(progress), 0.f, 1.f);
    MoveTo(Lerp(m_sourceRevivePosition, m_trackRunner->Position, share));
}
void MainTrackMovementController::Exit_AnimatedResurrecting() { m_character->SetEnableInput(true); }

} // namespace Velox::Player::Components
