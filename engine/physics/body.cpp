#include "engine/physics/body.h"
#include "engine/physics/contact_world.h"

namespace engine {

DESCRIBE(Body, Component)
{
    MEMBERS(interpolation)
    PROPERTY(position, Position, SetPosition)
    PROPERTY(rotation, Rotation, SetRotation)
}

void Body::OnEnable() { ContactWorld::Get().Add(*this); }
void Body::OnDisable()
{
    ContactWorld::Get().Remove(*this);
    m_move.reset();
    m_turn.reset();
}

// --- what the game asks for ------------------------------------------------------------------------------------------

Vector3 Body::Position()
{
    Follow();
    return m_pose.position;
}
Quaternion Body::Rotation()
{
    Follow();
    return m_pose.rotation;
}
void Body::SetPosition(Vector3 position)
{
    Follow();
    m_move.reset();
    m_pose.position = m_before.position = position;
    Show({position, m_shown.rotation});
}
void Body::SetRotation(Quaternion rotation)
{
    Follow();
    m_turn.reset();
    m_pose.rotation = m_before.rotation = rotation;
    Show({m_shown.position, rotation});
}
void Body::Move(Vector3 position)
{
    Follow();
    m_move = position;
}
void Body::Turn(Quaternion rotation)
{
    Follow();
    m_turn = rotation;
}

void Body::MoveBy(const Matrix4& change)
{
    Follow();
    Quaternion turn = change.Rotation();
    auto move = [&](Pose& pose) { pose = {change.MultiplyPoint(pose.position), turn * pose.rotation}; };
    move(m_pose);
    move(m_before);
    if (m_move) m_move = change.MultiplyPoint(*m_move);
    if (m_turn) m_turn = turn * *m_turn;
    Pose shown = m_shown;
    move(shown);
    Show(shown);
}

// --- the object and the body -----------------------------------------------------------------------------------------

void Body::Follow()
{
    SceneObject& object = Owner();
    if (m_known && object.MoveCount() == m_moveCount) return;
    Pose now{object.Position(), object.Rotation()};
    m_moveCount = object.MoveCount();
    bool isPlaced = object.LocalPosition() != m_shownLocal, isTurned = object.LocalRotation() != m_shownLocalRotation;
    if (m_between && !isPlaced && !isTurned) { // the object's own place would cost the rest of a step
        Quaternion turn = now.rotation * m_shown.rotation.Inverse();
        for (Pose* pose : {&m_pose, &m_before})
            *pose = {now.position + turn * (pose->position - m_shown.position), turn * pose->rotation};
    } else {
        if (!m_known || now.position != m_shown.position) m_pose.position = m_before.position = now.position;
        if (!m_known || now.rotation != m_shown.rotation) m_pose.rotation = m_before.rotation = now.rotation;
    }
    // A parent that moves takes the body along and leaves its request alone.
    if (isPlaced) m_move.reset();
    if (isTurned) m_turn.reset();
    m_shown = now;
    m_shownLocal = object.LocalPosition();
    m_shownLocalRotation = object.LocalRotation();
    m_known = true;
}

void Body::Show(const Pose& pose)
{
    SceneObject& object = Owner();
    object.SetPositionAndRotation(pose.position, pose.rotation);
    m_shown = {object.Position(), object.Rotation()}; // what rounding below a parent made of it
    m_shownLocal = object.LocalPosition();
    m_shownLocalRotation = object.LocalRotation();
    m_moveCount = object.MoveCount();
}

// --- steps -----------------------------------------------------------------------------------------------------------

void Body::BeginStep()
{
    Follow();
    if (m_between) Show(m_pose);
    m_between = false;
}

void Body::EndStep()
{
    Follow();
    m_before = m_pose;
    if (m_move) m_pose.position = *m_move;
    if (m_turn) m_pose.rotation = *m_turn;
    m_move.reset();
    m_turn.reset();
    if (m_pose != m_before) Show(m_pose);
}

void Body::ShowBetween(float share)
{
    Follow();
    if (interpolation == Interpolation::None || m_pose == m_before) {
        if (m_between) Show(m_pose);
        m_between = false;
        return;
    }
    if (interpolation == Interpolation::Extrapolate) share += 1;
    Show({LerpUnclamped(m_before.position, m_pose.position, share),
          SlerpUnclamped(m_before.rotation, m_pose.rotation, share)});
    m_between = true;
}

} // namespace engine
