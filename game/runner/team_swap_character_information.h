// How a character presents itself in menus: one record for each, by its type.
//
// So far a record holds what lists and bindings ask for, and the controller finds the records below itself.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/character_defines.h"

namespace Velox::Player {
REFLECTED_NAMESPACE("Velox.Player")

class TeamSwapCharacterInformation : public Component {
    TYPE(TeamSwapCharacterInformation)
public:
    CharacterDefines::Type m_character{};
    int m_unlocksAtLevel = 0; // of the player
};

class CharacterInformationController : public SceneSingleton<CharacterInformationController> {
    TYPE(CharacterInformationController)
public:
    Ref<TeamSwapCharacterInformation> GetTeamSwapCharacterInformation(CharacterDefines::Type type) const;
};

} // namespace Velox::Player
