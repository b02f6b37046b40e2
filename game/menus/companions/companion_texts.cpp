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
static std::string InLanguage(const SpriteUIData& data, const std::string& effect)
{
    auto number = Parse<double>(effect);
    return number && data.EffectText() != LanguageStringIdentifier::None ? TextOf(data.EffectText(), *number) : effect;
}
std::string Effect(const SpriteInstance& companion)
{
    auto data = Data(companion);
    if (!data) return "";
    auto* durable = Durable(companion);
    return InLanguage(*data,
                      durable ? data->GetDurableEffectString(durable->GetLevel()) : data->GetConsumableEffectString());
}
std::string NextEffect(const SpriteInstance& companion)
{
    auto data = Data(companion);
    auto* durable = Durable(companion);
    return data && durable ? InLanguage(*data, data->GetDurableEffectString(durable->GetNextLevel())) : "";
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
