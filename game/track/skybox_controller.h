// SkyboxController: the sky of a zone. It follows the camera, and turns with the bend of the track and the runner's speed.
#pragma once
#include "engine/render/material.h"
#include "game/namespaces.h"

namespace Krell {

class SkyboxController : public Component {
    TYPE(SkyboxController)
public:
    Asset<Material> m_lowSkyboxMaterial; // stands in for it on weak devices
    Ref<SceneObject> m_verticalRotator, m_model;
    // Degrees: a second and unit of bend; a unit of bend; a unit of the camera's height.
    float m_horizontalRotationSpeed = 0.1f, m_verticalRotationStrength = 1, m_heightBasedRotationStrength = 0.15f;

    void OnCreate() override;
    void OnAfterFrame() override;

private:
    void Event_ResetToOrigin(Matrix4 reset);
};

} // namespace Krell
