// CurrentRunner: who runs in the middle; nobody while there is no team.
#pragma once
#include "game/runner/character/character.h"
#include "game/runner/team/team.h"

namespace Krell {

inline Ref<Velox::Player::Character> CurrentRunner()
{
    auto team = Velox::Player::Team::Instance();
    return team ? team->CurrentCharacter() : nullptr;
}

} // namespace Krell
