// SpriteEvolveRequirements: up to three boxes that tell which companions an evolution asks for, and who was chosen.
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/companions/sprite_instance.h"
#include "game/ui/property_reference.h"

namespace Krell {

class SpriteEvolveRequirements : public Component {
    TYPE(SpriteEvolveRequirements)
public:
    static constexpr int Boxes = 3;
    void Refresh(Ref<SpriteInstance> companion);

private:
    void ShowBox(int box, const SpriteEvolveIngredient& ingredient);

    std::vector<PropertyReference> m_evolveIngredients; // whether each box is seen
    std::vector<PropertyReference> m_evolvePluses;      // before the second and the third
    std::vector<PropertyReference> m_evolveFilling;     // the box that the grid is for
    std::vector<PropertyReference> m_evolveNext;        // the one to go on with
    std::vector<Ref<engine::Text>> m_evolveText;
    std::vector<Ref<Image>> m_evolveImages; // of each box for nobody, then of each for who was chosen
    LanguageStringIdentifier m_durableAnyString = LanguageStringIdentifier::SPRITE_EVOLVE_REQ_DURABLE_ANY,
                             m_consumableAnyString = LanguageStringIdentifier::SPRITE_EVOLVE_REQ_CONSUMABLE_ANY,
                             m_durableLevelString = LanguageStringIdentifier::SPRITE_EVOLVE_REQ_DURABLE_LEVEL;
};

} // namespace Krell
