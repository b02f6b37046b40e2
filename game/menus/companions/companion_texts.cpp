#include "game/menus/companions/companion_texts.h"
#include "game/foundation/language_string_identifier.h"

namespace Krell::CompanionTexts {

static Ref<SpriteUIData> Data(const SpriteInstance& companion)
{
    auto parent = companion.Parent();
    return parent ? parent->Owner().GetBelow<SpriteUIData>(true) : nullptr;
}
static const DurableSpriteInstance* Durable(const SpriteInstance& companion)
{
    return dynamic_cast<const DurableSpriteInstance*>(&companion);
}

std::string Name(const SpriteInstance& companion)
{
    auto parent = companion.Parent();
    return parent ? TextOf(parent->NameStringIdentifier) : "";
}
// Content writes effects in English: "0.5 s". A number with another unit, or with none, stays as it is.
static std::string InLanguage(const std::string& effect)
{
    using Id = LanguageStringIdentifier;
    static constexpr std::pair<std::string_view, Id> units[] = {
        {"%", Id::LABEL_PROGRESS_PERCENTAGE}, {" s", Id::LABEL_SPRITE_COUNTDOWN_S}, {" m", Id::TEXT_METRES}};
    for (auto& [unit, text] : units)
        if (effect.ends_with(unit))
            if (auto number = Parse<double>(effect.substr(0, effect.size() - unit.size()))) return TextOf(text, *number);
    return effect;
}
std::string Effect(const SpriteInstance& companion)
{
    auto data = Data(companion);
    if (!data) return "";
    auto* durable = Durable(companion);
    return InLanguage(durable ? data->GetDurableEffectString(durable->GetLevel()) : data->GetConsumableEffectString());
}
std::string NextEffect(const SpriteInstance& companion)
{
    auto data = Data(companion);
    auto* durable = Durable(companion);
    return data && durable ? InLanguage(data->GetDurableEffectString(durable->GetNextLevel())) : "";
}
std::string Ability(const SpriteInstance& companion, std::string_view effect)
{
    auto parent = companion.Parent();
    return parent ? TextOf(parent->AbilityStringIdentifier, effect) : "";
}
std::string Level(const SpriteInstance& companion)
{
    auto* durable = Durable(companion);
    return durable ? std::to_string(durable->GetLevel() + 1) : "";
}

} // namespace Krell::CompanionTexts
