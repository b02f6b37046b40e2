/*
 * Derives product, scene and type from the enumerators' names, so renaming a member changes them
 * all.
 */
#include "game/foundation/character_defines.h"

namespace Krell {

std::string CharacterDefines::GetProductName(Type type)
{
    return type == Type::None ? "" : "Character" + std::string(NameOf(type));
}

std::string CharacterDefines::GetSceneName(Type type)
{
    if (type == Type::None) return "";
    std::string name(NameOf(type));
    // Setting this bit (32) lowers ASCII letters, J (74) to j (106); an underscore would become
    // 127.
    for (char& c : name) c |= 'a' - 'A';
    return "s_character_" + name;
}

CharacterDefines::Type CharacterDefines::GetCharacterTypeFromString(std::string_view name)
{
    return ValueOf<Type>(name).value_or(Type::None);
}

} // namespace Krell
