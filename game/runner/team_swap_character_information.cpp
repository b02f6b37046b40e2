#include "game/runner/team_swap_character_information.h"

namespace Velox::Player {

DESCRIBE(TeamSwapCharacterInformation, Component) { MEMBERS(m_character, m_unlocksAtLevel) }
DESCRIBE(CharacterInformationController, SingletonComponent) {}

Ref<TeamSwapCharacterInformation>
CharacterInformationController::GetTeamSwapCharacterInformation(CharacterDefines::Type type) const
{
    Ref<TeamSwapCharacterInformation> found;
    Owner().VisitBelow<TeamSwapCharacterInformation>(true, [&](TeamSwapCharacterInformation& record) {
        if (record.m_character == type) found = &record;
        return !found;
    });
    return found;
}

} // namespace Velox::Player
