// What flies beside a runner: one template for all companions (resources/companions/Companion), tinted by the colours
// of each. Written by tools/make_companions.py.
#pragma once
#include "engine/render/particles.h"
#include "game/namespaces.h"

namespace Krell {

// Which parts of the template are seen, by kind and level. The object of a particle effect holds all that belongs to
// it.
class SpriteEffects : public Component {
    TYPE(SpriteEffects)
public:
    using Effect = Ref<ParticleSystem>;
    Effect GetDurableEffect(int level) const { return At(m_durableEffects, level); }
    Effect GetDurableActiveEffect(int level) const
    {
        return At(m_durableActiveEffects, level);
    } // while its ability acts
    Effect GetConsumableEffect() const { return m_consumableEffect; }
    Effect GetConsumableActiveEffect() const { return m_consumableActiveEffect; }
    void DisableAllEffects();

private:
    static Effect At(const std::vector<Effect>& effects, int level)
    {
        return level >= 0 && level < int(effects.size()) ? effects[size_t(level)] : nullptr;
    }
    std::vector<Effect> m_durableEffects, m_durableActiveEffects;
    Effect m_consumableEffect, m_consumableActiveEffect;
};

// Tints the particles and the mesh of its object.
class SpriteColourModifier : public Component {
    TYPE(SpriteColourModifier)
public:
    enum class UseColour { Primary, Secondary };
    UseColour SelectedColour() const { return m_useColour; }
    void SetSelectedColour(UseColour colour) { m_useColour = colour; } // seen with the next SetColours
    void SetColours(Colour primary, Colour secondary);
    void ResetColours(); // as authored

    void OnCreate() override { Apply(); }

private:
    void Apply();
    void Show(Colour colour);
    UseColour m_useColour = UseColour::Primary;
    std::optional<Colour> m_originalStartColour; // once it has been tinted
    Colour m_primaryColour, m_secondaryColour;
};
ENUM(SpriteColourModifier::UseColour, Primary, Secondary)

} // namespace Krell
