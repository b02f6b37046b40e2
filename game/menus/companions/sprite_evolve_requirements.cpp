#include "game/menus/companions/sprite_evolve_requirements.h"
#include "game/menus/companions/companion_texts.h"
#include "game/menus/companions/sprite_select_page.h"

namespace Krell {

DESCRIBE(SpriteEvolveRequirements, Component)
{
    MEMBERS(m_evolveIngredients, m_evolvePluses, m_evolveFilling, m_evolveNext, m_evolveText, m_evolveImages,
            m_durableAnyString, m_consumableAnyString, m_durableLevelString)
}

static void Set(std::vector<PropertyReference>& list, int index, bool value)
{
    if (index >= 0 && index < int(list.size()) && list[size_t(index)].IsValid()) list[size_t(index)].Set(value);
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
        Set(m_evolveIngredients, box, needed);
        Set(m_evolvePluses, box - 1, needed);
        if (needed) ShowBox(box, (*recipe)[size_t(box)]);
    }
}

void SpriteEvolveRequirements::ShowBox(int box, const SpriteEvolveIngredient& ingredient)
{
    auto page = SpriteSelectPage::Instance();
    auto chosen = page ? page->GetEvolveIngredient(box) : nullptr;
    Set(m_evolveFilling, box, page && page->IsFilling(box));
    Set(m_evolveNext, box, page && page->NextIngredient() == box);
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
