// Body: lets an object be moved in physics steps and still be drawn smoothly.
//
// Move and Turn ask for a pose; it is taken at the end of the step's OnStep hooks, and a read before gives the old one.
// Writing Position, Rotation or the object's own placement counts at once for both, and drops what was asked for.
//
// Between the steps the object may show a pose between the last two (Interpolate) or beyond the last (Extrapolate),
// while the body and its colliders stay where the last step left them. Who moves the whole world about uses MoveBy:
// written to the object's placement, the same move would take the pose that is shown for the body's own. Below a parent
// that is moved, the body comes along by itself.
#pragma once
#include "engine/objects/component.h"

namespace engine {

enum class Interpolation { None, Interpolate, Extrapolate };
ENUM(Interpolation, None, Interpolate, Extrapolate)

class Body final : public Component {
    TYPE(Body)
public:
    Interpolation interpolation = Interpolation::None;

    Vector3 Position();
    Quaternion Rotation();
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void Move(Vector3 position);
    void Turn(Quaternion rotation);
    void MoveBy(const Matrix4& change); // with all it is on its way to; of a matrix without scale

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Collider;
    friend class ContactWorld;
    struct Pose {
        Vector3 position;
        Quaternion rotation;
        bool operator==(const Pose&) const = default;
    };
    void Follow(); // takes over what was written to the object since the last look
    void Show(const Pose& pose);
    void BeginStep();
    void EndStep();
    void ShowBetween(float share); // of a step, since the last one

    Pose m_pose, m_before; // of the last step and of the one before
    Pose m_shown;          // where the object stood at the last look
    Vector3 m_shownLocal;
    Quaternion m_shownLocalRotation;
    std::optional<Vector3> m_move;
    std::optional<Quaternion> m_turn;
    uint32_t m_moveCount = 0;
    bool m_known = false;   // the object has been looked at
    bool m_between = false; // the object shows another pose than the last step's
};

} // namespace engine
