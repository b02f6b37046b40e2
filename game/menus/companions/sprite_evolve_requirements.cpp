#include "game/menus/companions/sprite_evolve_requirements.h"
#include "game/menus/companions/companion_texts.h"
#include "game/menus/companions/sprite_select_page.h"

namespace Krell {

DESCRIBE(SpriteEvolveRequirements, Component)
{
    MEMBERS(m_evolveIngredients, m_evolvePluses, m_evolveText, m_evolveImages, m_durableAnyString,
            m_consumableAnyString, m_durableLevelString)
}

template<class T> static T* At(std::vector<T>& list, int index)
{
    return index >= 0 && index < int(list.size()) ? &list[size_t(index)] : nullptr;
}
template<class T> static Ref<T> PartAt(const std::vector<Ref<T>>& list, int index)
{
    return index >= 0 && index < int(list.size()) ? list[size_t(index)] : nullptr;
}

void SpriteEvolveRequirements::Refresh(Ref<SpriteInstance> companion)
{
    auto durable = companion.As<DurableSpriteInstance>();
    auto* recipe = durable ? durable->GetEvolveRecipe() : nullptr;
    for (int box = 0; box < Boxes; ++box) {
        bool needed = recipe && box < int(recipe->size());
        if (auto* shown = At(m_evolveIngredients, box); shown && shown->IsValid()) shown->Set(needed);
        if (auto* shown = At(m_evolvePluses, box - 1); shown && shown->IsValid()) shown->Set(needed);
        if (needed) ShowBox(box, (*recipe)[size_t(box)]);
    }
}

void SpriteEvolveRequirements::ShowBox(int box, const SpriteEvolveIngredient& ingredient)
{
    auto page = SpriteSelectPage::Instance();
    auto chosen = page ? page->GetEvolveIngredient(box) : nullptr;
    if (auto nobody = PartAt(m_evolveImages, box)) nobody->Owner().SetActive(!chosen);
    if (auto image = PartAt(m_evolveImages, box + Boxes)) {
        image->Owner().SetActive(bool(chosen));
        if (chosen) image->picture = chosen->DisplayImage();
    }
    auto text = PartAt(m_evolveText, box);
    if (!text) return;
    text->Owner().SetActive(!chosen);
    if (ingredient.RequiredType() != SpriteDefines::SpriteType::Durable)
        text->text = TextOf(m_consumableAnyString);
    else if (ingredient.RequiredLevel() <= 0)
        text->text = TextOf(m_durableAnyString);
    else
        text->text = TextOf(m_durableLevelString, ingredient.RequiredLevel() + 1);
}

} // namespace Krell
