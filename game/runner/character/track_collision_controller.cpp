/*
 * Turns contacts of the runner's colliders into jumps, score, counts, animations, damage or
 * destruction. Initialise has to run first: it stores the character and fills a visitor with one
 * handler for each type of thing. OnContactEnter then notes the touched collider in that visitor
 * and lets the thing choose its handler by its own type. Whether he is hurt is decided at the
 * moment of contact from the character, his movement controller and the global lunge, as no
 * protection is remembered here. The standing and rolling shapes are switched together with that
 * of the near-miss detector.
 */
#include "game/runner/character/track_collision_controller.h"
#include "engine/animation/clip_player.h"
#include "game/profile/progression/counting.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/boss/boss_mine_controllers.h"
#include "game/run/lungeing.h"
#include "game/run/objects/checkpoints.h"
#include "game/run/objects/enemy.h"
#include "game/run/objects/obstacle_collision.h"
#include "game/run/objects/overlay_trigger.h"
#include "game/run/objects/power_up.h"
#include "game/run/objects/spring.h"
#include "game/run/objects/track_furniture.h"
#include "game/run/power_up_manager.h"
#include "game/run/scoring.h"
#include "game/runner/character/character.h"
#include "game/runner/character/detectors.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/track/run_events.h"
#include "game/track/track_obstacle.h"
#include "game/track/tracks_manager.h"
#include "game/views/tutorial_view.h"

namespace Velox::Player::Components {

void TrackCollisionController::Initialise(Character& character)
{
    m_character = &character;
    if (character.m_nearMissDetector) {
        CopyColliders();
        EnableStandardCollider();
    }
    // A fresh visitor on each call, so that a second Initialise replaces the handlers instead of
    // adding to them.
    m_collisionVisitor = std::make_shared<TriggerEnterVisitor>();
    using Self = TrackCollisionController;
    Handle(&Self::OnContactEnter_Spring);
    Handle(&Self::OnContactEnter_Powerup);
    Handle(&Self::OnContactEnter_Lungepad);
    Handle(&Self::OnContactEnter_Hoop);
    Handle(&Self::OnContactEnter_Enemy);
    Handle(&Self::OnContactEnter_EnemyAttack);
    Handle(&Self::OnContactEnter_Splitter);
    Handle(&Self::OnContactEnter_Obstacle);
    Handle(&Self::OnContactEnter_InteractableBossMine);
    Handle(&Self::OnContactEnter_PermanentBossMine);
    // These three need nothing from the runner, so the contact is passed straight on to the thing
    // touched.
    m_collisionVisitor->AddVisitor<OverlayTrigger>([](OverlayTrigger& trigger, Visitor&) { trigger.Trigger(); });
    m_collisionVisitor->AddVisitor<RewindCheckpoint>([](RewindCheckpoint& point, Visitor&) { point.OnPlayerEnter(); });
    m_collisionVisitor->AddVisitor<SlowdownCheckpoint>(
        [](SlowdownCheckpoint& point, Visitor&) { point.OnPlayerEnter(); });
}

template<class T> void TrackCollisionController::Handle(void (TrackCollisionController::*handler)(T&))
{
    // T is deduced from the handler's parameter, which also makes it the type the visitor looks
    // for. The lambda holds this, so the controller has to stay where it is in memory while the
    // visitor is in use; a copy would share the visitor and still call into the first one.
    m_collisionVisitor->AddVisitor<T>([this, handler](T& touched, Visitor&) { (this->*handler)(touched); });
}

// --- the runner's own shape ------------------------------------------------------------------------------------------

void TrackCollisionController::CopyColliders()
{
    auto source = CharacterDefaultParameters::Instance()->m_characterCollidables;
    if (!source) return;
    // A missing source collider gives null rather than a copy, and SwitchColliders later passes
    // over it.
    auto copyOf = [&](const Ref<Collider>& collider) -> Ref<Collider> {
        return collider ? static_cast<Collider*>(&CopyComponent(*collider, m_character->Owner())) : nullptr;
    };
    // What is already set is kept, so calling this again adds no second collider to the character.
    if (!m_stardardCollider) m_stardardCollider = copyOf(source->Get<CapsuleCollider>());
    if (!m_rollingCollider) m_rollingCollider = copyOf(source->Get<SphereCollider>());
}

void TrackCollisionController::SwitchColliders(bool standing, bool rolling)
{
    if (m_stardardCollider) m_stardardCollider->SetEnabled(standing);
    if (m_rollingCollider) m_rollingCollider->SetEnabled(rolling);
}

void TrackCollisionController::EnableStandardCollider()
{
    // The detector has to follow the collider, or near misses would be judged by the shape he had
    // before.
    SwitchColliders(true, false);
    if (auto detector = m_character->m_nearMissDetector) detector->SetShapeRunning();
}

void TrackCollisionController::EnableRollingCollider()
{
    SwitchColliders(false, true);
    if (auto detector = m_character->m_nearMissDetector) detector->SetShapeRolling();
}

void TrackCollisionController::OnContactEnter(Collider& collider)
{
    if (m_character->IsDead()) return;
    auto visitable = collider.Owner().Get<Visitable>();
    if (!visitable) return;
    // Handlers are given only the component that was found, not the collider. TouchedObstacle
    // reads it from here, so it has to be set before Accept.
    m_collisionVisitor->m_collider = &collider;
    visitable->Accept(*m_collisionVisitor);
}

static void Score(ScoreCriteria criteria, float quantity = 1)
{
    if (auto scoring = Scoring::Instance()) scoring->AddScore(criteria, quantity);
}

bool TrackCollisionController::CanTakeSoftDamage() const
{
    auto& c = *m_character;
    // All of these have to allow it: one protection is enough to refuse the damage. Of the
    // handlers here only HitBossMine asks this; those for enemies and obstacles make their own
    // checks.
    return c.EnableInput() && !c.m_invincibility.Invincible() && !c.IsDebugInvincible() &&
           !TutorialView::Current().GameplayTutorialInProgress() && !Lungeing::IsUnderWay() && !c.IsInShieldMode() &&
           !c.m_MainTrackMovementController->IsResurrecting();
}

// --- what carries him on ---------------------------------------------------------------------------------------------

static void SetInMotion(const Component& touched)
{
    // Looks for the clip player on or below the touched thing; one without it simply stays still.
    if (auto part = touched.GetBelow<ClipPlayer>()) part->Play();
}

void TrackCollisionController::OnContactEnter_Spring(Spring& spring)
{
    if (m_character->IsJumpingToGrapnel()) return; // nothing on the ground takes him off the beam
    SetInMotion(spring);
    // Only the latest spring is remembered, and it is reset when the next one is touched. Touching
    // the same spring twice resets it too.
    if (m_lastSpring) m_lastSpring->Reset();
    m_lastSpring = &spring;
    Score(ScoreCriteria::SpringHit);
    Count(GenericPlayerStat::UsedSpring);
    using enum Krell::Track::Type;
    auto& movement = *m_character->m_MainTrackMovementController;
    // The jump is started before the change of track below. Another target level starts no jump
    // here, but may still move him to its track.
    if (spring.m_targetLevel == Main) movement.TriggerSpringJump();
    if (spring.m_targetLevel == Rails) movement.TriggerJumpToRails();
    auto track = TracksManager::Instance()->GetTrack(spring.m_targetLevel);
    auto* runner = movement.TrackRunner();
    // With the target track missing or already under him there is nothing to recalculate, and the
    // jump alone is enough.
    if (!track || !runner || track == runner->GetCurrentTrack()) return;
    auto lane = runner->ChangingLanes() ? runner->GetWantedLane() : TrackPiece::Lane::Any; // no swipe gets lost
    runner->RecalculatePosition(*track, m_character->BodyPosition(), lane);
}

void TrackCollisionController::OnContactEnter_Lungepad(Lungepad& pad)
{
    if (m_character->IsJumpingToGrapnel()) return;
    Score(ScoreCriteria::LungePadHit);
    m_character->m_MainTrackMovementController->TriggerLungepadding();
    Count(GenericPlayerStat::UsedLungepad);
    // Once used, the pad's collider is switched off so that the same pad doesn't count and score
    // again.
    pad.DeactivateCollider();
}

void TrackCollisionController::OnContactEnter_Hoop(Hoop& hoop)
{
    SetInMotion(hoop);
    Score(ScoreCriteria::Hoop);
    m_character->m_animationController.Hooped();
    Count(GenericPlayerStat::EnteredHoop);
}

void TrackCollisionController::OnContactEnter_Splitter(Splitter& splitter)
{
    if (auto* runner = m_character->TrackRunner()) runner->SendToLane(splitter.LaneToGo);
}

void TrackCollisionController::OnContactEnter_Powerup(PowerUp& powerUp)
{
    using enum PowerUp::Type;
    using enum GenericPlayerStat;
    auto& c = *m_character;
    // For those that count both under their own name and in the total of power-ups. The ring
    // bundles and the garnet ring stay out of that total.
    auto countPowerUp = [](GenericPlayerStat stat) {
        Count(stat);
        Count(CollectedPowerup);
    };
    switch (powerUp.m_powerUpType) {
    case Grapnel:
        c.m_MainTrackMovementController->TriggerJumpToGrapnel();
        countPowerUp(UsedGrapnel);
        break;
    case Magnet:
        c.SetMagnetMode(true, Magnetizer::MagneticObject::Rings);
        countPowerUp(CollectedMagnet);
        break;
    case Shield:
        c.SetShieldMode(true);
        countPowerUp(CollectedShield);
        break;
    case ScoreDoubler:
        c.SetScoreDoublerMode(true);
        countPowerUp(CollectedScoreDoubler);
        break;
    case RingsSmall:
        c.m_animationController.SmallRingsCollect();
        // The quantity is the number of rings scored: 10 for a small bundle, 20 for a large one.
        Score(ScoreCriteria::RingsCollected, 10);
        Count(RingsBundleSmallCollected);
        break;
    case RingsLarge:
        c.m_animationController.LargeRingsCollect();
        Score(ScoreCriteria::RingsCollected, 20);
        Count(RingsBundleBigCollected);
        break;
    case GarnetRing:
        c.m_animationController.GRNCollect();
        if (auto manager = PowerUpManager::Instance()) manager->GRNCollected();
        break;
    // Nothing happens to the runner for these four, but the object is still collected below.
    case SmashMode:
    case OrbMagnet:
    case RandomPowerUp:
    case RandomGRNorRingBundles: break;
    }
    powerUp.Collect();
}

// --- enemies ---------------------------------------------------------------------------------------------------------

void TrackCollisionController::PlayKill(const Enemy& enemy)
{
    using enum Enemy::Kind;
    auto& animation = m_character->m_animationController;
    if (enemy.m_kind == Crab)
        animation.TriggerKillCrab();
    else if (enemy.m_kind == Rollik)
        animation.TriggerKillRollik();
    else
        animation.TriggerKillBee();
}

void TrackCollisionController::Smash(Enemy& enemy)
{
    // Listeners are told before the enemy is killed, so they still get it as it was when struck.
    TellRun("OnEnemyAttacked", &enemy);
    enemy.Kill();
    PlayKill(enemy);
}

void TrackCollisionController::OnContactEnter_Enemy(Enemy& enemy)
{
    auto& c = *m_character;
    auto& movement = *c.m_MainTrackMovementController;
    if (movement.IsResurrecting()) return;
    // Taken before anything is smashed. Exposed means that his movement leaves him open to enemies
    // and that he has no protection against this one.
    bool isExposed = movement.isVulnerabletoEnemies() && !c.ProtectedAgainst(enemy);
    // Any of the three destroys the enemy, even while he is invincible. The shield is spent only
    // if nothing stronger did the work and he was exposed: with a shield during a lunge, the enemy
    // dies and the shield stays.
    if (c.IsInSmashMode() || Lungeing::IsUnderWay() || c.IsInShieldMode()) {
        Smash(enemy);
        if (c.IsInSmashMode() || !c.IsInShieldMode()) c.m_animationController.TriggerSmashModeKill();
        if (!c.IsInSmashMode() && !Lungeing::IsUnderWay() && isExposed) c.BreakShield();
    } else if (!c.IsDebugInvincible() && !c.m_invincibility.Invincible()) {
        // Without those, an exposed runner is hurt, and one whose movement beats enemies smashes
        // it. If he is vulnerable but protected against this kind, neither happens and both go on.
        if (isExposed) {
            c.TakeSoftHit(false);
            enemy.HitRunner();
        } else if (!movement.isVulnerabletoEnemies())
            Smash(enemy);
    }
}

void TrackCollisionController::OnContactEnter_EnemyAttack(EnemyAttack& attack)
{
    auto& c = *m_character;
    if (c.m_MainTrackMovementController->IsResurrecting()) return;
    // The attack is used up by the touch, whether or not it hurts him; only the hit below depends
    // on his protection.
    attack.Kill();
    c.m_animationController.TriggerKillBeeAttack();
    if (!c.IsDebugInvincible() && !c.m_invincibility.Invincible() && !c.IsInSmashMode() && !Lungeing::IsUnderWay() &&
        !c.ProtectedAgainstStingard())
        c.TakeSoftHit(false);
}

void TrackCollisionController::OnContactEnter_InteractableBossMine(BossInteractableMineController& mine)
{
    // The order matters: RunsThroughBossMine may break the shield, so it is asked only if his
    // movement doesn't already beat the mine.
    if (!m_character->m_MainTrackMovementController->isVulnerabletoEnemies() || RunsThroughBossMine())
        mine.OnAttackedByCharacter();
    else
        HitBossMine(mine);
}

void TrackCollisionController::OnContactEnter_PermanentBossMine(BossPermanentMineController& mine)
{
    if (!RunsThroughBossMine()) return HitBossMine(mine);
    Score(ScoreCriteria::Mine);
    m_character->m_animationController.TriggerKillMine();
    mine.OnAttackedByCharacter();
}

// A lunge lasts; a shield is used up, as by an obstacle.
bool TrackCollisionController::RunsThroughBossMine()
{
    auto& c = *m_character;
    // The lunge is tested first, so a runner who has both keeps his shield. The result tells the
    // caller that the mine is beaten, and by then the animation or the loss of the shield has
    // already happened.
    if (Lungeing::IsUnderWay())
        c.m_animationController.TriggerSmashModeKill();
    else if (c.IsInShieldMode())
        c.BreakShield();
    else
        return false;
    return true;
}

void TrackCollisionController::HitBossMine(BossMineController& mine)
{
    // If he can't be hurt now, the mine isn't told of a hit either and stays as it is.
    if (!CanTakeSoftDamage()) return;
    m_character->TakeSoftHit(false);
    m_character->m_animationController.TriggerKillMine();
    mine.OnHitCharacter();
}

// --- obstacles -------------------------------------------------------------------------------------------------------

Ref<TrackObstacle> TrackCollisionController::TouchedObstacle() const
{
    // Searches upwards from the collider of the present contact, so it has a meaning only while a
    // handler runs.
    return m_collisionVisitor->m_collider->GetAbove<TrackObstacle>();
}

void TrackCollisionController::OnContactEnter_Obstacle(ObstacleCollision& obstacle)
{
    auto& c = *m_character;
    // These leave the obstacle untouched as well: he passes without harm, and nothing is
    // destroyed.
    if (!c.EnableInput() || c.m_invincibility.Invincible() || c.IsDebugInvincible() ||
        TutorialView::Current().GameplayTutorialInProgress())
        return;
    // Comes before the density is looked at, so a lunge or a shield also gets him through a hard
    // obstacle.
    if (Lungeing::IsUnderWay() || c.IsInShieldMode()) return SmashObstacle();
    if (obstacle.m_collisionType == ObstacleCollision::Density::Soft) return HitSoftObstacle();
    if (c.IsAlive) c.m_MainTrackMovementController->OnImpactEnter({Result::Hard, m_collisionVisitor->m_collider});
}

void TrackCollisionController::SmashObstacle()
{
    auto& c = *m_character;
    auto obstacle = TouchedObstacle();
    // Only a shield without a lunge can be lost here, and it is kept if he is protected against
    // this type of obstacle. With no TrackObstacle found, that protection can't be asked for and
    // the shield breaks.
    if (!c.IsInShieldMode() || Lungeing::IsUnderWay())
        c.m_animationController.TriggerSmashModeKill();
    else if (!obstacle || !c.ProtectedAgainst(obstacle->m_type))
        c.BreakShield();
    if (!obstacle) return;
    obstacle->Kill(true);
    if (obstacle->m_type == TrackObstacle::Type::Mine) c.m_animationController.TriggerKillMine();
}

void TrackCollisionController::HitSoftObstacle()
{
    auto obstacle = TouchedObstacle();
    if (!obstacle) return;
    // Protection spares him the hit but not the rest: a mine still goes off, while other soft
    // obstacles stay where they are.
    if (!m_character->ProtectedAgainst(obstacle->m_type)) m_character->TakeSoftHit(false);
    if (obstacle->m_type != TrackObstacle::Type::Mine) return;
    obstacle->Kill(false);
    m_character->m_animationController.TriggerKillMine();
}

} // namespace Velox::Player::Components
