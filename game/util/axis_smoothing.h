// The game's own vector functions. Other than those of the studio's library, the smoothing here works on an axis that
// has arrived, too, so that its velocity fades out.
#pragma once
#include "engine/maths/matrix.h"
#include "game/namespaces.h"

namespace Velox::Utils::Vector3Extensions {

constexpr Vector3 LerpUnclamped(Vector3 from, Vector3 to, float t) { return from + (to - from) * t; }
// Each axis with its own smoothing time. In a frame without length nothing changes.
Vector3 SmoothDampIndependentAxis(Vector3 current, Vector3 target, Vector3& velocity, Vector3 smoothTimes);
// The same for Euler angles, each turning the short way.
Vector3 SmoothDampAngleIndependentAxis(Vector3 current, Vector3 target, Vector3& velocity, Vector3 smoothTimes);
inline Vector3 ExtractTranslationFromMatrix(const Matrix4& matrix) { return matrix.Position(); }

} // namespace Velox::Utils::Vector3Extensions
