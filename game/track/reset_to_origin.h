// The world moves back now and then, so that coordinates stay small. "ResetToOrigin" carries the change; whoever keeps a
// place in the world takes part.
#pragma once
#include "game/util/vector_extensions.h"

namespace Krell {

inline void MoveBy(const Matrix4& reset, SceneObject& object)
{
    Matrix4 moved = reset * object.LocalToWorld();
    object.SetPositionAndRotation(moved.Position(), QuaternionExtensions::ExtractRotationFromMatrix(moved));
}

} // namespace Krell
