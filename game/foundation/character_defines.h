// CharacterDefines: the playable characters and the names that follow from theirs.
#pragma once
#include "game/foundation/long_enumerations.h"

namespace engine {
class Picture;
}
namespace Velox::Player::Components {
class TeamSwapCharacterInformation;
}

namespace Krell {

struct CharacterDefines {
    // The members' names are used in products, scenes, statistics, server messages and the profile.
    enum class Type : int32_t { None, Jorrin, Korvo, Brund, Lira, Wrenna, Ossik, Graff };

    static constexpr int MaxLoadedCharacters = 3;                         // brought into a run at once
    static constexpr std::string_view CharacterRootTag = "CharacterRoot"; // on the root object of a character's scene

    // Position in lists and bit masks; None has none.
    static constexpr int GetCharacterID(Type type) { return int(type) - 1; }
    static constexpr Type GetCharacterTypeFromID(int id) { return Type(id + 1); }

    // The product that unlocks the character, and its asset bundle. Empty for None.
    static std::string GetProductName(Type type);
    static std::string GetBundleName(Type type) { return GetProductName(type); }
    static std::string GetSceneName(Type type);
    static Type GetCharacterTypeFromString(std::string_view name); // None for an unknown name

    // What his record says; none while there is no record. Defined beside the records, in
    // game/profile/characters/character_information.cpp.
    using Text = Ostrel::Localisation::LanguageStringIdentifier;
    static Ref<Velox::Player::Components::TeamSwapCharacterInformation> GetCharacterInfo(Type type);
    static Text GetLocalisedName(Type type);
    static Text GetLocalisedSignatureAbility(Type type, bool shortDesc, bool longDesc);
    static Text GetLocalisedUpgradeAbility(Type type);
    static Text GetLocalisedScoreBonusDescription(Type type, bool shortDesc, bool longDesc);
    static Text GetLocalisedScoreMultiplierType(Type type);
    static Asset<Picture> GetIcon(Type type);
};
ENUM(CharacterDefines::Type, None, Jorrin, Korvo, Brund, Lira, Wrenna, Ossik, Graff)

} // namespace Krell
