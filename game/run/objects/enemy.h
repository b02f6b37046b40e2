// Enemy: a robot that stands, rolls or flies on a lane. Each kind has a pool of its own. What touching it means is the
// business of the runner's collisions; those who strike from afar find their targets by the queries here.
//
//     if (auto crab = Enemy::GetClosestEnemyOfType(place, 40, Enemy::Kind::Crab, TrackPiece::Lane::Any, distance))
//
// A strike that lands later must ask SpawnCount again: by then the object may be another enemy.
#pragma once
#include "engine/animation/animator.h"
#include "game/run/objects/enemy_attack.h"
#include "game/track/object_kinds.h"

namespace Krell {

class Enemy : public Component, public Visitable {
    TYPE(Enemy)
public:
    enum class Kind { Bee, Crab, Rollik, BeeWithAttack };
    using Lane = TrackPiece::Lane;

    static Ref<Enemy> Spawn(Enemy& source, const ObjectPlacement& placement);
    void Clear();             // before its object goes back to the pool
    void Kill();              // once in a life; its wreck flies to pieces
    void HitRunner();         // it has hurt him, and shows it
    void DistanceActivated(); // the runner has come near: it wakes up, and starts to move at its animation's word
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

    Ref<SceneObject> GetExplosionPoint() const; // where the effects of its end belong
    int SpawnCount() const { return m_spawnCount; }

    // Of all that are alive, in the order in which they came; Any stands for every lane. Arcs are degrees off a
    // direction; without a direction everything around counts.
    static int KillOverDistance(Vector3 position, float distance); // how many
    static std::vector<Ref<Enemy>> GetEnemyWithinDistance(Vector3 position, float distance, Lane lane);
    static std::vector<Ref<Enemy>> GetEnemiesWithinArc(Vector3 position, Vector3 arcDirection, float arcAngle,
                                                       float distance, Lane lane);
    static Ref<Enemy> GetClosestEnemyOfType(Vector3 position, float distance, Kind kind, Lane lane,
                                            float& distanceToEnemy)
    {
        return GetClosestEnemyOfTypeInArc(position, {}, 0, distance, kind, lane, distanceToEnemy);
    }
    static Ref<Enemy> GetClosestEnemyOfTypeInArc(Vector3 position, Vector3 arcDirection, float arcAngle, float distance,
                                                 Kind kind, Lane lane, float& distanceToEnemy);

    Kind m_kind = Kind::Bee;

    void OnFrame() override;

private:
    bool IsOnLane(Lane lane) const;
    void NoticePassing();
    void LeaveWreck() const;

    Ref<SceneObject> m_smashExplosionPoint;
    Ref<TrackMovable> m_movable;
    Ref<TrackObject> m_trackObject;
    Ref<Animator> m_animator;
    Ref<EnemyAttack> m_eAttack; // of the kind that attacks
    bool m_animatorStarted = false, m_previousMovableWasMovingAwayFromCharater = false;
    int m_spawnCount = 0;
};
ENUM(Enemy::Kind, Bee, Crab, Rollik, BeeWithAttack)

// What is left of a smashed enemy: its clip lets the parts fly ahead of a runner. With a faster one they keep up, or
// each would fill the whole picture for a moment, on its way through the camera.
class EnemyWreck : public Component {
    TYPE(EnemyWreck)
public:
    void OnFrame() override;

private:
    float m_clipSpeed = 0; // of the parts, units a second
};

} // namespace Krell
