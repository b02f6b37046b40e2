// Enemy: a robot that stands, rolls or flies on a lane. Each kind has a pool of its own.
//
// So far: its kind, its place on the track and its end. It does not attack yet.
#pragma once
#include "game/track/object_kinds.h"
#include "game/util/visitor.h"

namespace Krell {

class Enemy : public Component, public Visitable {
    TYPE(Enemy)
public:
    enum class Kind { Bee, Crab, Rollik, BeeWithAttack };

    static Ref<Enemy> Spawn(Enemy& source, const ObjectPlacement& placement);
    // The nearest active one of a kind in that lane, at most so many degrees off the direction.
    static Ref<Enemy> GetClosestEnemyOfTypeInArc(Vector3 position, Vector3 direction, float angle, float distance,
                                                 Kind kind, TrackPiece::Lane lane, float& closestDistance);
    void Kill();              // by the runner
    void DistanceActivated(); // the runner has come near: it wakes up, and starts to move at its animation's word
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

    Kind m_kind = Kind::Bee;

private:
    bool m_animatorStarted = false;
};
ENUM(Enemy::Kind, Bee, Crab, Rollik, BeeWithAttack)

// What the attacking kind throws at the runner.
class EnemyAttack : public Component, public Visitable {
    TYPE(EnemyAttack)
public:
    void Kill() { Owner().SetActive(false); }
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Krell
