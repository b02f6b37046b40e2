#include "engine/render/material.h"
#include "engine/files/files.h"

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

namespace {
template<class List> auto Find(List& list, std::string_view name) -> decltype(&list[0].value)
{
    for (auto& entry : list)
        if (entry.name == name) return &entry.value;
    return nullptr;
}
} // namespace

float Material::GetNumber(std::string_view name) const
{
    auto* value = Find(numbers, name);
    return value ? *value : 0;
}
void Material::SetNumber(std::string_view name, float value)
{
    if (auto* known = Find(numbers, name))
        *known = value;
    else
        numbers.push_back({std::string(name), value});
}
Colour Material::GetColour(std::string_view name) const
{
    auto* value = Find(colours, name);
    return value ? *value : Colour();
}
void Material::SetColour(std::string_view name, Colour value)
{
    if (auto* known = Find(colours, name))
        *known = value;
    else
        colours.push_back({std::string(name), value});
}

bool ShaderExists(std::string_view name)
{
    return Files::IsSafeRelative(name) && Files::Exists(Files::Content() / "shaders" / (std::string(name) + ".glsl"));
}

} // namespace engine
