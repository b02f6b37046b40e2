// Small parts that fit drawing to the device.
#pragma once
#include "game/namespaces.h"

namespace Krell {

// How much of the shaders a class of devices gets.
class SupportedShaderLOD : public Component {
    TYPE(SupportedShaderLOD)
public:
    void OnCreate() override { StartRoutine(Apply()); }

private:
    Routine Apply();
    std::vector<int> m_shaderLods; // by SupportedDevices::Type; devices beyond its end keep all
};

// Marks without a function: what they were for, the engine does by itself.
class HiResMaterialLoader : public Component {
    TYPE(HiResMaterialLoader)
};
class facecamera : public Component {
    TYPE(facecamera)
};

} // namespace Krell
