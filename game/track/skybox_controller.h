// SkyboxController: the sky of a zone.
//
// So far only the material that stands in for it on weak devices.
#pragma once
#include "engine/render/material.h"
#include "game/namespaces.h"

namespace Krell {

class SkyboxController : public Component {
    TYPE(SkyboxController)
public:
    Asset<Material> m_lowSkyboxMaterial;
};

} // namespace Krell
