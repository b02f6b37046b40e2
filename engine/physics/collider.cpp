#include "engine/physics/collider.h"
#include "engine/content/resources.h"
#include "engine/physics/contact_world.h"

namespace engine {

DESCRIBE(Collider, Component) { MEMBERS(trigger, centre) }
DESCRIBE(SphereCollider, Collider) { MEMBERS(radius) }
DESCRIBE(CapsuleCollider, Collider) { MEMBERS(radius, height) }
DESCRIBE(BoxCollider, Collider) { MEMBERS(size) }

void Collider::OnEnable() { ContactWorld::Get().Add(*this); }
void Collider::OnDisable() { ContactWorld::Get().Remove(*this); }

Ref<Body> Collider::GetBody() const { return GetAbove<Body>(); }

Shape Collider::WorldShape() const
{
    const Matrix4& matrix = Owner().LocalToWorld();
    auto length = [&](int column) { return Vector3(matrix(0, column), matrix(1, column), matrix(2, column)).Length(); };
    Vector3 position = matrix.MultiplyPoint(centre);
    Quaternion rotation = Owner().Rotation();
    if (auto body = GetBody(); body && body->m_between) { // what the object shows is for the eye only
        Quaternion turn = body->m_pose.rotation * body->m_shown.rotation.Inverse();
        position = body->m_pose.position + turn * (position - body->m_shown.position);
        rotation = turn * rotation;
    }
    return MakeShape(position, rotation, {length(0), length(1), length(2)});
}

Shape SphereCollider::MakeShape(Vector3 centre, const Quaternion&, Vector3 scale) const
{
    return Shape::Sphere(centre, radius * std::max({scale.x, scale.y, scale.z}));
}
Shape CapsuleCollider::MakeShape(Vector3 centre, const Quaternion& rotation, Vector3 scale) const
{
    return Shape::Capsule(centre, rotation, radius * std::max(scale.x, scale.z), height * scale.y);
}
Shape BoxCollider::MakeShape(Vector3 centre, const Quaternion& rotation, Vector3 scale) const
{
    return Shape::Box(centre, rotation, Scaled(size, scale));
}

static const ContentCheck s_check([](const SceneObject& root, const ContentCheck::Report& report) {
    root.VisitBelow<Collider>(true, [&](Collider& collider) {
        if (collider.trigger && collider.WorldShape().Reach().z * 2 < Collider::kThinnestTrigger)
            report(collider.Owner(), "a trigger thinner than 1.5 along z is jumped over by what moves fast");
        return true;
    });
});

} // namespace engine
