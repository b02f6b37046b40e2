// A free run of the whole game, for tests of what happens on the way.
#pragma once
#include "game/foundation/event_dispatch.h"
#include "game/profile/state/player_state_writer.h"
#include "game/run/game_flow.h"
#include "game/runner/autopilot.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/character_loader.h"
#include "game/runner/team/team.h"
#include "game/track/tracks_manager.h"
#include "tests/game/game_start.h"

namespace Krell {

using LineUp = CharacterLoader::LineUp;

inline void SaveTeam(const LineUp& team)
{
    WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) { writer.PlayerState().SetCharacterSlots(team); });
}

inline namespace ForTests { // analytics knows another RunStart

struct RunStart : GameStart {
    explicit RunStart(const LineUp& team = {CharacterDefines::Type::None, CharacterDefines::Type::Jorrin},
                      std::function<void(EngineOptions&)> change = nullptr)
        : GameStart({}, std::move(change))
    {
        UntilMenu("landing");
        SaveTeam(team);
        StartFreeRun();
    }
    void StartFreeRun()
    {
        GameFlow::Instance()->StartFreeRun();
        Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
        // The scene at the start is over, and he runs.
        loop.Frames(2);
        Until([] { return Movement().CurrentState() != Intro; });
    }
    static constexpr auto Intro = Velox::Player::MainTrackMovementController::State::PerformingIntro;

    // From now on the runner takes every way that opens.
    void SteerByItself(bool isInvincible = true)
    {
        SceneObject::Create("Autopilot").Add<Autopilot>().m_isInvincible = isInvincible;
    }

    static Velox::Player::Team& Team() { return *Velox::Player::Team::Instance(); }
    static Character& Runner() { return *Team().CurrentCharacter(); }
    static Velox::Player::MainTrackMovementController& Movement() { return *Runner().m_MainTrackMovementController; }
};

} // namespace ForTests

} // namespace Krell
