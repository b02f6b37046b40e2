// A free run of the whole game, for tests of what happens on the way.
#pragma once
#include "game/foundation/event_dispatch.h"
#include "game/profile/state/player_state_writer.h"
#include "game/run/game_flow.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/character_loader.h"
#include "game/runner/team/team.h"
#include "game/track/track_object.h"
#include "game/track/tracks_manager.h"
#include "tests/game/game_start.h"

namespace Krell {

using LineUp = CharacterLoader::LineUp;

inline void SaveTeam(const LineUp& team)
{
    WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) { writer.PlayerState().SetCharacterSlots(team); });
}

struct RunStart : GameStart {
    explicit RunStart(const LineUp& team = {CharacterDefines::Type::None, CharacterDefines::Type::Jorrin})
    {
        UntilMenu("landing");
        SaveTeam(team);
        StartFreeRun();
    }
    void StartFreeRun()
    {
        GameFlow::Instance()->StartFreeRun();
        Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
    }
    // Nothing hurts the runner, and he takes what comes next: the way into a tunnel, or up to that side track.
    void MakeInvincible()
    {
        Velox::Player::CharacterDefaultParameters::Instance()->m_characterParameters.m_debugInvincible = true;
    }
    void Steer(std::optional<Track::Type> wanted = {})
    {
        auto segment = Runner().CurrentSegment();
        auto* runner = Runner().TrackRunner();
        if (!segment || !runner || runner->ChangingLanes() || runner->TrackType() != Track::Type::Main) return;
        if (segment->IsFork()) runner->ForceMoveToLane(TrackPiece::Lane::Left);
        for (auto& ahead : {segment, Runner().CurrentTrack()->GetNextSegment(segment)}) {
            auto entrance = ahead && wanted ? ahead->FindEntranceTo(*wanted) : nullptr;
            if (entrance && entrance->Owner().Position().z > Runner().BodyPosition().z)
                return runner->ForceMoveToLane(entrance->m_lane);
        }
    }

    static Velox::Player::Team& Team() { return *Velox::Player::Team::Instance(); }
    static Character& Runner() { return *Team().CurrentCharacter(); }
    static auto& Movement() { return *Runner().m_MainTrackMovementController; }
};

} // namespace Krell
