// The runner's two feelers. They stand on children of his, so that what they feel never counts as a hit, and look at
// what leaves them: JumpDetectionController at what he has jumped over, NearMissController at what has just missed him.
#pragma once
#include "engine/physics/collider.h"
#include "game/runner/namespaces.h"
#include "game/util/visitor.h"

namespace Velox::Player::Components {

// Beside a sphere. Active only while the runner is in the air: his movement machine switches its object.
class JumpDetectionController : public Component {
    TYPE(JumpDetectionController)
public:
    void OnCreate() override;
    void OnFrame() override; // rests on the track below him
    void OnContactEnd(Collider& other) override;

private:
    Ref<Character> m_character;
    Ref<SphereCollider> m_collider;
    Visitor m_nearVisitor;
};

// Beside a box that stands on his feet and reaches forward.
class NearMissController : public Component {
    TYPE(NearMissController)
public:
    void SetShapeRunning() { ShapeColliderAs(m_sizeRunning); }
    void SetShapeRolling() { ShapeColliderAs(m_sizeRolling); }
    void ShapeColliderAs(Vector3 size);

    void OnCreate() override;
    void OnFrame() override;
    void OnContactEnd(Collider& other) override;

private:
    void IsMiss();

    Vector3 m_sizeRunning, m_sizeRolling;
    Vector3 m_center; // its height and depth follow from the size
    Ref<BoxCollider> m_collider;
    Ref<Character> m_character;
    Visitor m_nearVisitor;
    float m_timer = 0; // seconds until the next one counts
};

} // namespace Velox::Player::Components
