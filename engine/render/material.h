// Material: how a mesh or a part of the canvas looks. A shader by name, and the values that it reads by theirs.
//
// Shaders are files: content/shaders/<name>.glsl, see the common.glsl there. Every uniform of a shader is looked up by
// name: first in the material, then among the global values (engine/render/render_settings.h), else it is 0.
#pragma once
#include "engine/maths/colour.h"
#include "engine/maths/vector.h"
#include "engine/reflect/declare.h"
#include "engine/render/picture.h"

namespace engine {

struct MaterialNumber {
    std::string name;
    float value = 0;
};
struct MaterialColour {
    std::string name;
    Colour value;
};
RECORD(MaterialNumber, name, value)
RECORD(MaterialColour, name, value)

class Material final : public AssetObject {
    TYPE(Material)
public:
    enum class Blend {
        Opaque,
        Transparent, // drawn after all that is opaque, the farthest first
        Additive,    // the same, only ever brighter
    };

    std::string shader = "Lit";
    Colour colour;
    Asset<Picture> picture; // none: white
    Blend blend = Blend::Opaque;
    bool bothSides = false; // back faces are drawn, too
    std::vector<MaterialNumber> numbers;
    std::vector<MaterialColour> colours;

    static Asset<Material> Make(std::string shader, Colour colour = {}, Blend blend = Blend::Opaque);
    Asset<Material> Copy() const;

    void SetColour(std::string_view name, Colour value);
};
ENUM(Material::Blend, Opaque, Transparent, Additive)

// Whether there is such a shader. A material that names another one is drawn in plain magenta.
bool ShaderExists(std::string_view name);

} // namespace engine
