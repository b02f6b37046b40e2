#include "engine/render/material.h"
#include "engine/files/files.h"
#include <algorithm>

namespace engine {

DESCRIBE(Material, AssetObject) { MEMBERS(shader, colour, picture, blend, bothSides, numbers, colours) }

Asset<Material> Material::Make(std::string shader, Colour colour, Blend blend)
{
    auto material = Asset<Material>::Make();
    material->shader = std::move(shader);
    material->colour = colour;
    material->blend = blend;
    return material;
}

Asset<Material> Material::Copy() const
{
    auto copy = Make(shader, colour, blend);
    copy->SetName(Name());
    copy->picture = picture;
    copy->bothSides = bothSides;
    copy->numbers = numbers;
    copy->colours = colours;
    return copy;
}

void Material::SetColour(std::string_view name, Colour value)
{
    auto known = std::ranges::find(colours, name, &MaterialColour::name);
    if (known != colours.end())
        known->value = value;
    else
        colours.push_back({std::string(name), value});
}

bool ShaderExists(std::string_view name)
{
    return Files::IsSafeRelative(name) && Files::Exists(Files::Content() / "shaders" / (std::string(name) + ".glsl"));
}

} // namespace engine
