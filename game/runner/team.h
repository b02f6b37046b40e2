// Team: the line-up of a run, three members, and the swap in the tunnel behind a junction.
//
// So far: the order of a swap. The members have no characters yet and nobody is chosen; one Rider runs for all of them.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/views/run_view.h"

namespace Velox::Player {
REFLECTED_NAMESPACE("Velox.Player")

class Team : public SceneSingleton<Team>, public RunView {
    TYPE(Team)
public:
    enum class SwapState { None, Starting, Selecting, Ending };

    SwapState TeamSwapState() const { return m_swapState; }
    bool IsRunnerPaused() const { return m_runnerPaused; } // while the next member is chosen

    int GetLoadedTeamSize() const override { return 3; }
    int GetPendingTeamSize() const override { return 3; }
    CharacterDefines::Type GetCharacterInSlot(int slot) const override;

    void OnCreate() override;
    void OnDestroy() override;

private:
    Routine SwapTeam();
    void Event_StartTeamSwap();
    void Event_EndRunning(const Value& writer, const Value& reason);

    SwapState m_swapState = SwapState::None;
    float m_freezeFrameMinimumDuration = 1; // real seconds for which the picture stands still at least
    bool m_runnerPaused = false;
};
ENUM(Team::SwapState, None, Starting, Selecting, Ending)

} // namespace Velox::Player

namespace Krell {
using Velox::Player::Team;
}
