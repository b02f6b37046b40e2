// TrackCollisionController: what it means for the runner to touch things: springs throw him, power-ups are collected,
// enemies are smashed or hurt him, obstacles cost him his rings or his life. It also gives him the shape of one who
// stands or of one who rolls.
#pragma once
#include "engine/physics/collider.h"
#include "game/runner/namespaces.h"
#include "game/util/visitor.h"

namespace Krell {
class BossInteractableMineController;
class BossMineController;
class BossPermanentMineController;
class Enemy;
class EnemyAttack;
class Hoop;
class Lungepad;
class ObstacleCollision;
class PowerUp;
class Splitter;
class Spring;
class TrackObstacle;
} // namespace Krell

namespace Velox::Player::Components {

class TrackCollisionController {
public:
    enum class Result { None, Hard, Soft, Bounce };
    struct CollisionData {
        Result m_result = Result::None;
        Ref<Collider> m_collider;
    };

    void Initialise(Character& character);
    void Reset() { EnableStandardCollider(); }

    void DisableAllColliders() { SwitchColliders(false, false); }
    void EnableStandardCollider();
    void EnableRollingCollider();

    void OnContactEnter(Collider& collider); // a contact of the runner's own colliders has begun
    bool CanTakeSoftDamage() const;

    // Authored; copied from the default parameters where they are missing.
    Ref<Collider> m_stardardCollider, m_rollingCollider;

private:
    struct TriggerEnterVisitor : Visitor {
        Ref<Collider> m_collider; // of the contact
    };
    template<class T> void Handle(void (TrackCollisionController::*handler)(T&));
    void CopyColliders();
    void SwitchColliders(bool standing, bool rolling);
    Ref<TrackObstacle> TouchedObstacle() const;
    void PlayKill(const Enemy& enemy);
    void Smash(Enemy& enemy);

    void OnContactEnter_Spring(Spring& spring);
    void OnContactEnter_Powerup(PowerUp& powerUp);
    void OnContactEnter_Lungepad(Lungepad& pad);
    void OnContactEnter_Hoop(Hoop& hoop);
    void OnContactEnter_Enemy(Enemy& enemy);
    void OnContactEnter_EnemyAttack(EnemyAttack& attack);
    void OnContactEnter_Splitter(Splitter& splitter);
    void OnContactEnter_Obstacle(ObstacleCollision& obstacle);
    void OnContactEnter_InteractableBossMine(BossInteractableMineController& mine);
    void OnContactEnter_PermanentBossMine(BossPermanentMineController& mine);
    bool RunsThroughBossMine();
    void HitBossMine(BossMineController& mine);
    void SmashObstacle();
    void HitSoftObstacle();

    Ref<Character> m_character;
    std::shared_ptr<TriggerEnterVisitor> m_collisionVisitor;
    Ref<Spring> m_lastSpring;
};
RECORD(TrackCollisionController, m_stardardCollider, m_rollingCollider)
RECORD(TrackCollisionController::CollisionData, m_result, m_collider)
ENUM(TrackCollisionController::Result, None, Hard, Soft, Bounce)

} // namespace Velox::Player::Components
