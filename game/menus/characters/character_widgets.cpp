#include "game/menus/characters/character_widgets.h"
#include "game/profile/characters/character_unlocks.h"

namespace Velox::UI {

DESCRIBE(TeamColouriser, Component) {}
DESCRIBE(TeamColouriserGradient, Component) { MEMBERS(StartColours, EndColours) }
DESCRIBE(PerCharacterObject, BoundPropertyModifier) { MEMBERS(m_characterChildObjects) }
DESCRIBE(CharacterOwnershipHelper, Component)
{
    MEMBERS(m_character)
    READONLY(IsCharacterOwned, IsCharacterOwned)
    READONLY(IsCharacterNotOwned, IsCharacterNotOwned)
}

void TeamColouriser::Colourise(Image& image, CharacterDefines::Type character)
{
    using enum CharacterDefines::Type;
    switch (character) {
    case Korvo: image.colour = Colour32(243, 145, 10); break;
    case Brund: image.colour = Colour32(226, 0, 79); break;
    case Lira: image.colour = Colour32(221, 102, 161); break;
    case Wrenna: image.colour = Colour32(64, 102, 24); break;
    default: image.colour = Colour32(0, 40, 118); break;
    }
}

void TeamColouriser::OnEnable()
{
    auto image = Get<Image>();
    auto profile = PlayerState::Instance();
    if (image && profile) Colourise(*image, profile->GetCharacterSlot(1));
}

void TeamColouriserGradient::Colourise(CharacterDefines::Type character)
{
    if (auto gradient = Get<Gradient>()) Colourise(*gradient, character);
}
void TeamColouriserGradient::Colourise(Gradient& gradient, CharacterDefines::Type character) const
{
    size_t index = size_t(character);
    if (index < std::min(StartColours.size(), EndColours.size()))
        gradient.SetColours(StartColours[index], EndColours[index]);
}

void PerCharacterObject::OnCharacterChange(CharacterDefines::Type character)
{
    auto show = [this](size_t index, bool shown) {
        for (auto& child : m_characterChildObjects[index].m_children)
            if (child) child->SetActive(shown);
    };
    for (size_t i = 0; i < m_characterChildObjects.size(); ++i) show(i, false);
    if (size_t(character) < m_characterChildObjects.size()) show(size_t(character), true);
}

bool CharacterOwnershipHelper::IsCharacterOwned() const
{
    return m_character != CharacterDefines::Type::None && CharacterUnLocks::NotNull() &&
           CharacterUnLocks::GetIsUnlocked(m_character);
}

} // namespace Velox::UI
