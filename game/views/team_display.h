// ShowInTeam tells the screens who stands in a slot of the team. The front end puts itself there for the whole process.
#pragma once
#include "game/foundation/character_defines.h"

namespace Krell {

inline void (*ShowInTeam)(int slot, CharacterDefines::Type character) = [](int, CharacterDefines::Type) {};

} // namespace Krell
