// Pool: carries scene objects along splines, each by a curve that tells how far it is after how many seconds.
//
// An object that has arrived gets the message "SplinePoolTraversalFinished".
#pragma once
#include "engine/maths/curve.h"
#include "game/track/splines/spline.h"

namespace Krell {

class Pool : public Component {
    TYPE(Pool)
public:
    // The curve gives the part of the spline, 0 to 1, at a time in seconds; its last key ends the ride.
    static void Add(SceneObject& poolObject, Spline& spline, Curve curve);
    static void Remove(SceneObject& poolObject); // takes it off where it is, without a message
    static Pool& InitialisePool();               // the one that is there, or a new one on an object "Spline Pool"

    void OnFrame() override;

private:
    struct Pair {
        Ref<SceneObject> m_object; // none: the slot is free
        Ref<Spline> m_spline;
        Curve m_curve;
        float m_time = 0, m_endTime = 0;
    };
    std::vector<Pair> m_splinePool = std::vector<Pair>(10); // only grows
};

} // namespace Krell
