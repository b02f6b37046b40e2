// Colliders: shapes that are told of each other. Each time a physics step ends, those that have begun or ceased to
// overlap call OnContactBegin and OnContactEnd of the components on their own objects, never of parents.
//
// - Only where the shapes stand at the end of a step counts. What moves fast needs thick partners, see `trigger`.
// - A collider that was off in between, even between two steps, is new to everybody: its contacts begin again.
// - Switching off, deactivating and destroying end a contact in silence.
// - Colliders below the same Body, or on the same object, don't feel each other.
//
// The shape's fields may be written at any time. They grow with the object's scale.
#pragma once
#include "engine/objects/component.h"
#include "engine/physics/shape.h"

namespace engine {

class Body;

class Collider : public Component {
    TYPE(Collider)
public:
    // Felt by things that run into it at full speed. Content checks refuse it when it is thinner than kThinnestTrigger
    // along z, because it would be jumped over between two steps.
    static constexpr float kThinnestTrigger = 1.5f;
    bool trigger = false;
    Vector3 centre; // from the object

    Shape WorldShape() const;  // at its body's pose, or where the object stands when there is none
    Ref<Body> GetBody() const; // the nearest on the object or above

    void OnEnable() override;
    void OnDisable() override;

protected:
    // `own`: the numbers of the derived class that make its shape, so that changes are noticed.
    explicit Collider(std::span<const float> own) : m_own(own) {}
    virtual Shape MakeShape(Vector3 centre, const Quaternion& rotation, Vector3 scale) const = 0;

private:
    friend class ContactWorld;
    std::span<const float> m_own; // at most 3
    uint64_t m_number = 0;        // new each time it is switched on; 0: off
};

class SphereCollider final : public Collider {
    TYPE(SphereCollider)
public:
    SphereCollider() : Collider({&radius, 1}) {}
    float radius = 0.5f;

protected:
    Shape MakeShape(Vector3 centre, const Quaternion& rotation, Vector3 scale) const override;
};

class CapsuleCollider final : public Collider { // stands along the object's y axis
    TYPE(CapsuleCollider)
public:
    CapsuleCollider() : Collider({&radius, 2}) {}
    float radius = 0.5f, height = 2; // with both caps

protected:
    Shape MakeShape(Vector3 centre, const Quaternion& rotation, Vector3 scale) const override;
};

class BoxCollider final : public Collider {
    TYPE(BoxCollider)
public:
    BoxCollider() : Collider({&size.x, 3}) {}
    Vector3 size{1, 1, 1};

protected:
    Shape MakeShape(Vector3 centre, const Quaternion& rotation, Vector3 scale) const override;
};

} // namespace engine
