// EnemyAttack: what the attacking kind throws in the runner's way, on a child that is switched off until he is near.
#pragma once
#include "game/namespaces.h"
#include "game/util/visitor.h"

namespace Krell {

class EnemyAttack : public Component, public Visitable {
    TYPE(EnemyAttack)
public:
    // Begins once the runner needs no more than PreLoadTime to its enemy, and lasts for its duration.
    bool Update(Vector3 enemy); // each frame; true when it begins
    void Spawn();
    void Kill() { Show(false); } // it has hit the runner
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
    float PreLoadTime() const { return m_attackPreLoadTime; }

private:
    void Show(bool visible);

    float m_attackPreLoadTime = 1;                              // seconds
    float m_attackDuration = std::numeric_limits<float>::max(); // seconds
    Ref<SceneObject> m_attackRepresentation;                    // what is seen of it
    float m_timer = 0;                                          // seconds left
};

} // namespace Krell
