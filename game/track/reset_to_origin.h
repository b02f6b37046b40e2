// The world moves back now and then, so that coordinates stay small. "ResetToOrigin" carries the change; whoever keeps
// a place in the world takes part.
#pragma once
#include "engine/physics/body.h"
#include "game/util/vector_extensions.h"

namespace Krell {

inline void MoveBy(const Matrix4& reset, SceneObject& object)
{
    // A body may be shown between two places: its own is another.
    if (auto body = object.Get<Body>()) return body->MoveBy(reset);
    Matrix4 moved = reset * object.LocalToWorld();
    object.SetPositionAndRotation(moved.Position(), QuaternionExtensions::ExtractRotationFromMatrix(moved));
}

} // namespace Krell
