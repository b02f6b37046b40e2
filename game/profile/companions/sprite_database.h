// SpriteDatabase: the catalogue of companions, collected from the objects below it as soon as it exists. Lists are in
// the catalogue's order.
#pragma once
#include "game/core/ordered_map.h"
#include "game/core/scene_singleton.h"
#include "game/profile/companions/sprite.h"

namespace Krell {

class SpriteDatabase : public SceneSingleton<SpriteDatabase> {
    TYPE(SpriteDatabase)
public:
    using Keys = std::vector<SpriteDefinition>;
    bool IsLoaded() const { return m_isLoaded; }

    // None for what isn't in the catalogue.
    Ref<Sprite> GetSprite(const SpriteDefinition& definition) const;
    Ref<DurableSprite> GetDurableSprite(const SpriteDefinition& definition) const;
    Ref<ConsumableSprite> GetConsumableSprite(const SpriteDefinition& definition) const;
    Ref<Sprite> GetSpriteByUniqueId(int id) const;
    bool IsSpriteEnabledInGame(const SpriteDefinition& definition) const;
    bool IsFTUESprite(const SpriteDefinition& definition) const;
    SpriteDefinition GetCosumeableFTUESprite() const; // what the tutorial gives away; an empty one if nothing
    SpriteDefinition GetDurableFTUESprite() const;

    // Of those that the player can get.
    Keys GetAllEnabledSprites() const; // durable ones first
    Keys GetAllEnabledDurableSprites() const;
    Keys GetEnabledDurableSpritesInDatabase() const { return GetAllEnabledDurableSprites(); }
    Keys GetEnabledConsumeableSpritesInDatabase(int rankFilter) const; // below 0: of all ranks

    // In gold rings, for companions without prices of their own.
    int GetDefaultDurableSpritePrice(int level) const;
    int GetDefaultConsumeableSpritePrice(int rank) const;

    void OnCreate() override;

private:
    template<class T> using Map = OrderedMap<SpriteDefinition, Ref<T>>;
    template<class T> void Collect(Map<T>& map, SpriteDefines::SpriteType type);

    bool m_isLoaded = false;
    Map<DurableSprite> m_durableSprites;
    Map<ConsumableSprite> m_consumableSprites;
};

} // namespace Krell
