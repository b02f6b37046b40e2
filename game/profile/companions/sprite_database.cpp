/*
 * Builds the companion catalogue once, at creation, and answers all later questions from two
 * ordered maps, one for each kind. Collect fills the maps from the objects below and gives each
 * companion its definition, which is also its key. The checks after that only log errors and
 * remove nothing. Lookups by id or tutorial mark walk the maps and return the first match, while
 * lists hold definitions that the caller turns into companions through GetSprite.
 */
#include "game/profile/companions/sprite_database.h"
#include "engine/objects/objects.h"
#include <set>

namespace Krell {

using SpriteType = SpriteDefines::SpriteType;

// The definition isn't listed, because Collect makes it from the object's name.
DESCRIBE(Sprite, Component)
{
    MEMBERS(m_isEnabledInGame, m_uniqueId, m_IsFTUESprite, m_cost, m_costGarnetRings, m_sortWeighting, m_effectTemplate,
            m_primaryColour, m_secondaryColour, DropRate, NameStringIdentifier, AbilityStringIdentifier)
}
DESCRIBE(ConsumableSprite, Sprite) { MEMBERS(m_displayImage, m_buttonImage, m_SpriteRank) }
DESCRIBE(DurableSprite, Sprite)
{
    MEMBERS(m_displayImageChild, m_displayImageTeen, m_displayImageAdult, m_buttonImageChild, m_buttonImageTeen,
            m_buttonImageAdult, m_firstEvolveAwardedXP, m_secondEvolveAwardedXP, m_maxLevelAwardedXP,
            m_teenEvolveRecipe, m_adultEvolveRecipe)
}
DESCRIBE(SpriteSellPrices, Component) { MEMBERS(m_durableSellPrices, m_consumableSellPrices) }
DESCRIBE(SpriteUIData, Component) { MEMBERS(m_effectText, m_durableEffectStrings, m_consumableEffectString) }
DESCRIBE(SpriteDatabase, SingletonComponent) {}

void SpriteDatabase::OnCreate()
{
    SceneSingleton::OnCreate();
    // A database that isn't the current instance stays empty and never counts as loaded.
    if (Instance() != this) return;
    Collect(m_durableSprites, SpriteType::Durable);
    Collect(m_consumableSprites, SpriteType::Consumable);
    std::set<int> ids;
    // Only enabled companions are checked, so the maps must be filled before. The insertion comes
    // first in the test and records each id: of 1, 2, 2 the second 2 is reported.
    for (auto& definition : GetAllEnabledSprites())
        if (int id = GetSprite(definition)->UniqueId(); !ids.insert(id).second || id < 1 || id > 255)
            Log::Error(*definition.Name + ": a companion needs an m_uniqueId of its own, from 1 to 255, not " +
                       ToText(id));
    for (auto& definition : GetAllEnabledDurableSprites()) {
        auto sprite = GetDurableSprite(definition);
        // The default teen recipe holds an ingredient of type None, so an enabled durable
        // companion without a teen recipe of its own is reported here. A recipe is named once,
        // however many such ingredients it has.
        for (auto* recipe : {&sprite->GetTeenEvolveRecipe(), &sprite->GetAdultEvolveRecipe()})
            if (std::ranges::find(*recipe, SpriteType::None, &SpriteEvolveIngredient::m_type) != recipe->end())
                Log::Error(*definition.Name + ": nobody can be given for an ingredient without an m_type");
    }
    // Set even if errors were logged: it says that collecting is over, not that the catalogue is
    // faultless.
    m_isLoaded = true;
}

template<class T> void SpriteDatabase::Collect(Map<T>& map, SpriteType type)
{
    for (auto& sprite : Owner().GetAllBelow<T>(true)) {
        // The kind is part of the key, so a durable and a consumable companion may share a name.
        auto definition = SpriteDefinition::Create(type, sprite->Owner().Name());
        if (map.Find(definition)) {
            Log::Error("Two companions of one kind are called " + sprite->Owner().Name() + "; the first one counts");
            continue;
        }
        // Gives the companion the same definition as its key, so that what Definition() returns
        // finds it again. A skipped duplicate doesn't get one.
        sprite->Initialise(definition);
        map.Add(definition, sprite);
    }
}

// --- single ones -----------------------------------------------------------------------------------------------------

Ref<DurableSprite> SpriteDatabase::GetDurableSprite(const SpriteDefinition& definition) const
{
    auto sprite = m_durableSprites.Find(definition);
    return sprite ? *sprite : nullptr;
}
Ref<ConsumableSprite> SpriteDatabase::GetConsumableSprite(const SpriteDefinition& definition) const
{
    auto sprite = m_consumableSprites.Find(definition);
    return sprite ? *sprite : nullptr;
}
// At most one map can hold the definition, as its kind is part of it, so the order of the two
// lookups doesn't change the result.
Ref<Sprite> SpriteDatabase::GetSprite(const SpriteDefinition& definition) const
{
    if (auto durable = GetDurableSprite(definition)) return durable;
    return GetConsumableSprite(definition);
}

// If nothing fits, the result has type None, for which IsValid() is false.
template<class Map, class F> static SpriteDefinition First(const Map& map, F&& fits)
{
    for (auto& [definition, sprite] : map)
        if (fits(*sprite)) return definition;
    return SpriteDefinition::CreateEmpty();
}

Ref<Sprite> SpriteDatabase::GetSpriteByUniqueId(int id) const
{
    auto fits = [id](const Sprite& sprite) { return sprite.UniqueId() == id; };
    auto definition = First(m_durableSprites, fits);
    // The consumables are searched only if no durable companion has the id. If neither has it, the
    // empty definition is in no map and the result is null. Disabled companions are found, too.
    return GetSprite(definition.IsValid() ? definition : First(m_consumableSprites, fits));
}

bool SpriteDatabase::IsSpriteEnabledInGame(const SpriteDefinition& definition) const
{
    auto sprite = GetSprite(definition);
    return sprite && sprite->GetIsEnabledInGame();
}
bool SpriteDatabase::IsFTUESprite(const SpriteDefinition& definition) const
{
    auto sprite = GetSprite(definition);
    return sprite && sprite->GetIsFTUESprite();
}

static bool IsForTutorial(const Sprite& sprite) { return sprite.GetIsFTUESprite(); }
SpriteDefinition SpriteDatabase::GetCosumeableFTUESprite() const { return First(m_consumableSprites, IsForTutorial); }
SpriteDefinition SpriteDatabase::GetDurableFTUESprite() const { return First(m_durableSprites, IsForTutorial); }

// --- lists -----------------------------------------------------------------------------------------------------------

SpriteDatabase::Keys SpriteDatabase::GetAllEnabledSprites() const
{
    auto all = GetAllEnabledDurableSprites();
    // -1 switches the rank filter off; 0 would ask for rank 0 alone.
    for (auto& consumable : GetEnabledConsumeableSpritesInDatabase(-1)) all.push_back(consumable);
    return all;
}
SpriteDatabase::Keys SpriteDatabase::GetAllEnabledDurableSprites() const
{
    Keys keys;
    for (auto& [definition, sprite] : m_durableSprites)
        if (sprite->GetIsEnabledInGame()) keys.push_back(definition);
    return keys;
}
SpriteDatabase::Keys SpriteDatabase::GetEnabledConsumeableSpritesInDatabase(int rankFilter) const
{
    Keys keys;
    for (auto& [definition, sprite] : m_consumableSprites)
        if (sprite->GetIsEnabledInGame() && (rankFilter < 0 || sprite->Rank() == rankFilter))
            keys.push_back(definition);
    return keys;
}

// The prices are a component beside this one; without it the price is 0. Levels index the list
// from 0: with prices 10, 20, 30 level 1 brings 20, and level 3, beyond the end, brings 10.
int SpriteDatabase::GetDefaultDurableSpritePrice(int level) const
{
    auto prices = Get<SpriteSellPrices>();
    return prices ? prices->GetDurableSellPrice(level) : 0;
}
int SpriteDatabase::GetDefaultConsumeableSpritePrice(int rank) const
{
    auto prices = Get<SpriteSellPrices>();
    return prices ? prices->GetConsumableSellPrice(rank) : 0;
}

} // namespace Krell
