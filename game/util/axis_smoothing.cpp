/*
 * Applies one scalar smoothing function to x, y and z in turn; the two public functions differ
 * only in which one they hand over.
 */
#include "game/util/axis_smoothing.h"
#include "engine/app/time.h"
#include "engine/maths/scalar.h"

namespace Velox::Utils::Vector3Extensions {

template<float (*smooth)(float, float, float&, float, float)>
static Vector3 EachAxis(Vector3 current, Vector3 target, Vector3& velocity, Vector3 smoothTimes)
{
    // Each velocity component is updated in place, so the caller must keep the vector and pass it
    // again next frame.
    for (int axis = 0; axis < 3; ++axis)
        current[axis] = smooth(current[axis], target[axis], velocity[axis], smoothTimes[axis], Time::Delta());
    return current;
}
Vector3 SmoothDampIndependentAxis(Vector3 current, Vector3 target, Vector3& velocity, Vector3 smoothTimes)
{
    return EachAxis<&SmoothDamp>(current, target, velocity, smoothTimes);
}
Vector3 SmoothDampAngleIndependentAxis(Vector3 current, Vector3 target, Vector3& velocity, Vector3 smoothTimes)
{
    return EachAxis<&SmoothDampAngle>(current, target, velocity, smoothTimes);
}

} // namespace Velox::Utils::Vector3Extensions
