// Widgets that look different for each character.
#pragma once
#include "game/menus/characters/bound_property_modifier.h"
#include "game/ui/effects/mesh_effects.h"

namespace Velox::UI {

// The image beside it gets the colour of the character who runs first in the player's team.
class TeamColouriser : public Component {
    TYPE(TeamColouriser)
public:
    static void Colourise(Image& image, CharacterDefines::Type character);
    void OnEnable() override;
};

class TeamColouriserGradient : public Component {
    TYPE(TeamColouriserGradient)
public:
    void Colourise(CharacterDefines::Type character); // the gradient beside it
    void Colourise(Gradient& gradient, CharacterDefines::Type character) const;

private:
    std::vector<Colour> StartColours, EndColours; // by character, the first for none
};

// Shows the objects of its character and hides those of all others.
class PerCharacterObject : public BoundPropertyModifier {
    TYPE(PerCharacterObject)
public:
    struct CharacterChildObjects {
        std::vector<Ref<SceneObject>> m_children;
    };
    using BoundPropertyModifier::OnCharacterChange;
    void OnCharacterChange(CharacterDefines::Type character) override;

private:
    std::vector<CharacterChildObjects> m_characterChildObjects; // by character, the first for none
};
RECORD(PerCharacterObject::CharacterChildObjects, m_children)

// For bindings: whether the player owns the character.
class CharacterOwnershipHelper : public Component {
    TYPE(CharacterOwnershipHelper)
public:
    bool IsCharacterOwned() const;
    bool IsCharacterNotOwned() const { return !IsCharacterOwned(); }

private:
    CharacterDefines::Type m_character{};
};

} // namespace Velox::UI
