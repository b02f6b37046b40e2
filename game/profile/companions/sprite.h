// Companions as the catalogue describes them. Each is an object below the SpriteDatabase, called by its name, with a
// DurableSprite or a ConsumableSprite, a behaviour (sprite_behaviours.h), and SpriteUIData or prices of its own if need
// be. The catalogue is written by tools/make_companions.py.
#pragma once
#include "engine/maths/colour.h"
#include "engine/objects/template.h"
#include "engine/render/picture.h"
#include "game/foundation/language.h"
#include "game/profile/companions/sprite_definition.h"

namespace Krell {

class Sprite : public Component {
    TYPE(Sprite)
public:
    void Initialise(SpriteDefinition definition) { m_definition = std::move(definition); }
    const SpriteDefinition& Definition() const { return m_definition; }
    SpriteDefines::SpriteType Type() const { return m_definition.Type; }
    std::string Name() const { return m_definition.Name.value_or(""); }
    int UniqueId() const { return m_uniqueId; }
    int SortWeighting() const { return m_sortWeighting; }
    int CostRings() const { return m_costGarnetRings ? 0 : m_cost; }
    int CostGarnetRings() const { return m_costGarnetRings ? m_cost : 0; }
    Colour PrimaryColour() const { return m_primaryColour; }
    Colour SecondaryColour() const { return m_secondaryColour; }
    Asset<Template> EffectTemplate() const { return m_effectTemplate; } // with SpriteEffects; none: nothing flies along
    bool GetIsEnabledInGame() const { return m_isEnabledInGame; }       // otherwise nobody can get it
    bool GetIsFTUESprite() const { return m_IsFTUESprite; } // the tutorial gives away the first of each kind

    float DropRate = 1; // weight among others of its kind
    LanguageStringIdentifier NameStringIdentifier{};
    LanguageStringIdentifier AbilityStringIdentifier{}; // {0}: the text of SpriteUIData

protected:
    bool m_isEnabledInGame = true, m_IsFTUESprite = false, m_costGarnetRings = false;
    int m_uniqueId = -1; // 1 to 255, among both kinds; kept by the server: never change one
    int m_cost = 0, m_sortWeighting = 0;
    Asset<Template> m_effectTemplate;
    Colour m_primaryColour, m_secondaryColour;

private:
    SpriteDefinition m_definition; // from the database
};

class ConsumableSprite : public Sprite {
    TYPE(ConsumableSprite)
public:
    int Rank() const { return m_SpriteRank; }
    Asset<Picture> DisplayImage() const { return m_displayImage; }
    Asset<Picture> ButtonImage() const { return m_buttonImage; }

private:
    Asset<Picture> m_displayImage, m_buttonImage;
    int m_SpriteRank = 0; // the higher, the rarer
};

// One companion that an evolution asks for.
struct SpriteEvolveIngredient {
    SpriteDefines::SpriteType m_type = SpriteDefines::SpriteType::None;
    int m_level = 0; // at least; of a consumable its rank
    void Set(SpriteDefines::SpriteType type, int level) { *this = {type, level}; }
    SpriteDefines::SpriteType RequiredType() const { return m_type; }
    int RequiredLevel() const { return m_level; }
};
RECORD(SpriteEvolveIngredient, m_type, m_level)

class DurableSprite : public Sprite {
    TYPE(DurableSprite)
public:
    enum class Level {
        Level1,
        Level2,
        Level3,
        Level4,
        Level5,
        Level6,
        Level7,
        Level8,
        Level9,
        Level10,
        Level11,
        Level12,
        Level13,
        Level14,
        Level15,
        LevelMax, // how many there are; nobody has it
        LevelTeenStart = Level6,
        LevelAdultStart = Level11
    };
    static constexpr int EvolveToTeenLevel = 4, EvolveToAdultLevel = 9;
    static constexpr int TeenLevelStart = int(Level::LevelTeenStart), AdultLevelStart = int(Level::LevelAdultStart);

    Asset<Picture> DisplayImage(int level) const
    {
        return OfPhase(level, m_displayImageChild, m_displayImageTeen, m_displayImageAdult);
    }
    Asset<Picture> ButtonImage(int level) const
    {
        return OfPhase(level, m_buttonImageChild, m_buttonImageTeen, m_buttonImageAdult);
    }
    int FirstEvolveAwardedXP() const { return m_firstEvolveAwardedXP; }
    int SecondEvolveAwardedXP() const { return m_secondEvolveAwardedXP; }
    int MaxLevelAwardedXP() const { return m_maxLevelAwardedXP; }
    using Recipe = std::vector<SpriteEvolveIngredient>;
    const Recipe& GetTeenEvolveRecipe() const { return m_teenEvolveRecipe; }
    const Recipe& GetAdultEvolveRecipe() const { return m_adultEvolveRecipe; }

private:
    static Asset<Picture> OfPhase(int level, const Asset<Picture>& child, const Asset<Picture>& teen,
                                  const Asset<Picture>& adult)
    {
        return level > EvolveToAdultLevel ? adult : level > EvolveToTeenLevel ? teen : child;
    }
    Asset<Picture> m_displayImageChild, m_displayImageTeen, m_displayImageAdult;
    Asset<Picture> m_buttonImageChild, m_buttonImageTeen, m_buttonImageAdult;
    int m_firstEvolveAwardedXP = 0, m_secondEvolveAwardedXP = 0, m_maxLevelAwardedXP = 0;
    Recipe m_teenEvolveRecipe = {{SpriteDefines::SpriteType::None, 0}, {SpriteDefines::SpriteType::Durable, 1}};
    Recipe m_adultEvolveRecipe = {{SpriteDefines::SpriteType::Consumable, 0},
                                  {SpriteDefines::SpriteType::Durable, 1},
                                  {SpriteDefines::SpriteType::Durable, 5}};
};

// What selling a companion brings, in gold rings. On a companion its own prices, on the database those of all others.
class SpriteSellPrices : public Component {
    TYPE(SpriteSellPrices)
public:
    int GetDurableSellPrice(int level) const { return At(m_durableSellPrices, level); }
    int GetConsumableSellPrice(int rank) const { return At(m_consumableSellPrices, rank); }

private:
    static int At(const std::vector<int>& prices, int index) // the first one beyond the end
    {
        if (prices.empty()) return 0;
        return index >= 0 && index < int(prices.size()) ? prices[size_t(index)] : prices.front();
    }
    std::vector<int> m_durableSellPrices, m_consumableSellPrices;
};

// What stands for {0} in a companion's ability text: a number, and the text that says it, as in "20 %" or "2 s".
class SpriteUIData : public Component {
    TYPE(SpriteUIData)
public:
    std::string GetDurableEffectString(int level) const
    {
        return level >= 0 && level < int(m_durableEffectStrings.size()) ? m_durableEffectStrings[size_t(level)] : "";
    }
    const std::string& GetConsumableEffectString() const { return m_consumableEffectString; }
    Localisation::LanguageStringIdentifier EffectText() const { return m_effectText; } // None: the number alone

private:
    Localisation::LanguageStringIdentifier m_effectText{};
    std::vector<std::string> m_durableEffectStrings = std::vector<std::string>(17);
    std::string m_consumableEffectString;
};

} // namespace Krell
