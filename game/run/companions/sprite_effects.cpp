#include "game/run/companions/sprite_effects.h"

namespace Krell {

DESCRIBE(SpriteEffects, Component)
{
    MEMBERS(m_durableEffects, m_durableActiveEffects, m_consumableEffect, m_consumableActiveEffect)
}
DESCRIBE(SpriteColourModifier, Component) { MEMBERS(m_useColour) }

void SpriteEffects::DisableAllEffects()
{
    auto hide = [](const Effect& effect) {
        if (effect) effect->Owner().SetActive(false);
    };
    std::ranges::for_each(m_durableEffects, hide);
    std::ranges::for_each(m_durableActiveEffects, hide);
    hide(m_consumableEffect);
    hide(m_consumableActiveEffect);
}

void SpriteColourModifier::SetColours(Colour primary, Colour secondary)
{
    m_primaryColour = primary;
    m_secondaryColour = secondary;
    Apply();
}

void SpriteColourModifier::Apply()
{
    auto particles = Get<ParticleSystem>();
    if (particles && !m_originalStartColour) m_originalStartColour = particles->startColour;
    Show(m_useColour == UseColour::Primary ? m_primaryColour : m_secondaryColour);
}
void SpriteColourModifier::ResetColours()
{
    if (m_originalStartColour) Show(*m_originalStartColour);
}

void SpriteColourModifier::Show(Colour colour)
{
    if (auto mesh = Get<MeshRenderer>()) mesh->colour = colour;
    auto particles = Get<ParticleSystem>();
    if (!particles) return;
    particles->startColour = colour;
    particles->Clear(false);
}

} // namespace Krell
