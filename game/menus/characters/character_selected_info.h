// CharacterSelectedInfo: what the dialog about one character shows.
//
// So far only who it is.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/character_defines.h"

namespace Krell {

class CharacterSelectedInfo {
public:
    static CharacterDefines::Type Type() { return *s_character; }
    static void SelectedCharacter(CharacterDefines::Type character) { s_character = character; }

private:
    static inline Session<CharacterDefines::Type> s_character{[] { return CharacterDefines::Type::Jorrin; }};
};

} // namespace Krell
