#include "game/runner/character/character_base.h"
#include "game/run/pause_system.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/character_swap_controller.h"

namespace Velox::Player {

DESCRIBE(CharacterBase, Component) { MEMBERS(m_animationController, m_characterDefineType) }

CharacterBase::CharacterBase() : m_MainTrackMovementController(std::make_unique<MainTrackMovementController>()) {}
CharacterBase::~CharacterBase() = default;

bool CharacterBase::EnableInput() const
{
    auto pause = PauseSystem::Instance();
    return m_characterInputEnabled && !(pause && pause->IsPaused());
}

void CharacterBase::SetActive(bool active)
{
    SetEnableInput(active);
    Hibernate = !active;
}

void CharacterBase::StartTeamSwap(TrackPiece::Lane)
{
    SetEnableInput(false);
    Hibernate = false;
    if (m_characterSwapController) m_characterSwapController->StartSwap();
}

} // namespace Velox::Player
