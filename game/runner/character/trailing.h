// Trailing: hair, a scarf, a tail. It hangs from its parent, lags behind what that one does, and streams back with the
// speed of the run. A chain is one below the other.
#pragma once
#include "engine/objects/component.h"
#include "game/runner/namespaces.h"

namespace Velox::Player {

class Trailing : public Component {
    TYPE(Trailing)
public:
    void OnCreate() override;
    void OnEnable() override { m_isAtRest = true; }
    void OnAfterFrame() override;

private:
    void Swing(float seconds, float wind, Vector3 joint, Vector3 rest);
    float Wind(float seconds); // the body's speed over the ground, for what is this light

    Ref<SceneObject> m_body; // turns and moves with the runner, and by no animation
    float m_length = 0.3f;   // from the joint down to the tip
    float m_stiffness = 120; // with which it goes back to its rest
    float m_lightness = 1;   // how much the wind does with it

    Quaternion m_restRotation;
    Vector3 m_tip, m_velocity, m_bodyWas; // the first two as seen from the body
    float m_wind = 0, m_flutter = 0;
    bool m_isAtRest = true;
};

} // namespace Velox::Player
