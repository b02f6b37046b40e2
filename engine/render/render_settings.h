// What all drawing shares: light, fog, sky, effort, and the global values that shaders read by name.
//
//     Rendering().SetVector("_Wind", {1, 0, 0.5f, 0});
//     Rendering().SetKeyword("SNOW_ON", true);       // reads as 1 in shaders, else 0
#pragma once
#include "engine/maths/colour.h"
#include "engine/maths/vector.h"
#include "engine/render/material.h"
#include <map>

namespace engine {

class RenderSettings {
public:
    Colour ambientLight{0.62f, 0.68f, 0.8f}; // what reaches the sides that no lamp lights
    Colour fogColour{0.7f, 0.82f, 0.93f};
    Asset<Material> sky;           // behind everything, for cameras that clear to it; none: the shader "Sky"
    int maximumShaderDetail = 600; // shaders leave out what is marked with a higher number
    float scale = 1;               // of the drawn picture; less than 1 is quicker and blurred

    void SetVector(std::string_view name, Vector4 value);
    void SetColour(std::string_view name, Colour value) { SetVector(name, {value.r, value.g, value.b, value.a}); }
    void SetKeyword(std::string_view name, bool on) { SetVector(name, on ? Vector4(1, 1, 1, 1) : Vector4()); }
    Vector4 GetVector(std::string_view name) const; // zero when it was never set
    const auto& Vectors() const { return m_values; }

private:
    std::map<std::string, Vector4, std::less<>> m_values;
};

RenderSettings& Rendering(); // of the running engine; at their defaults when it starts

} // namespace engine
