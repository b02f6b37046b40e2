#include "game/runner/autopilot.h"
#include "engine/app/random.h"
#include "engine/input/input.h"
#include "game/foundation/time_scaler.h"
#include "game/profile/state/player_state_writer.h"
#include "game/run/game_flow.h"
#include "game/run/lungeing.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/character_loader.h"
#include "game/runner/team/team.h"
#include "game/track/track_object.h"
#include "game/track/tracks_manager.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Krell {

DESCRIBE(Autopilot, Component) { MEMBERS(m_startsGame, m_isInvincible) }

void Autopilot::OnCreate()
{
    if (m_startsGame) Scenes::KeepAcrossLoads(Owner());
}
void Autopilot::OnStart()
{
    if (m_startsGame) StartRoutine(StartGame());
}

Routine Autopilot::StartGame()
{
    Scenes::Load("s_boot");
    auto isLanded = [] {
        auto page = MenuSystem::Instance().CurrentPage();
        return page && page->Identifier() == "landing" && page->IsShowing();
    };
    co_await Until(isLanded);
    if (CharacterLoader::Instance()->PendingTeamSize() < 3) // or there would be no tunnels
        WithPlayerStateWriter("Autopilot", [](PlayerStateWriter& writer) {
            using enum CharacterDefines::Type;
            const CharacterDefines::Type team[] = {Korvo, Jorrin, Brund};
            writer.PlayerState().SetCharacterSlots(team);
        });
    GameFlow::Instance()->StartFreeRun();
}

void Autopilot::OnFrame()
{
    auto team = Team::Instance();
    auto runner = team ? team->CurrentCharacter() : nullptr;
    if (!runner || !TracksManager::Instance()->IsRunning()) return;
    Velox::Player::CharacterDefaultParameters::Instance()->m_characterParameters.m_debugInvincible = m_isInvincible;
    if (m_choosesRunner && team->TeamSwapState() == Team::SwapState::Selecting &&
        team->SelectedSlot() == Team::UnselectedIndex) {
        Team::SwitchCharacter(Random::Int(0, Team::NumSlots));
        team->FreezeGame();
    }
    if (!runner->EnableInput() || !runner->TrackRunner()) return;
    Learn();
    Steer(*runner);
    Dodge(*runner);
}

// Does what the hints of a tutorial ask for; time stands still until then.
void Autopilot::Learn()
{
    using enum OverlayPageIdentifier;
    auto& overlays = OverlaySystem::Instance();
    if (overlays.IsOpen(ftue_text_box) && Lungeing::Instance()) Lungeing::Instance()->RequestLunge();
    if (TimeScaler::Game() > 0) return;
    constexpr std::pair<OverlayPageIdentifier, Key> hints[] = {
        {gesture_left, Key::Left}, {gesture_right, Key::Right}, {gesture_up, Key::Up}, {gesture_down, Key::Down}};
    for (auto& [hint, key] : hints) {
        if (!overlays.IsOpen(hint)) continue;
        Input::Feed(key, true);
        Input::Feed(key, false);
    }
}

// --- lanes -----------------------------------------------------------------------------------------------------------

void Autopilot::Steer(Character& runner) const
{
    if (runner.IsChangingLanes() || !runner.CurrentSegment() || runner.isOnGrapnel()) return;
    auto lane = runner.TrackRunner()->GetCurrentLane(), wanted = WantedLane(runner);
    if (wanted != lane && wanted != Lane::Any)
        runner.m_MainTrackMovementController->UpdateInputSwitchLanes(wanted<lane, wanted> lane);
}

TrackPiece::Lane Autopilot::WantedLane(const Character& runner)
{
    auto track = runner.CurrentTrack();
    auto segment = runner.CurrentSegment();
    auto lane = runner.TrackRunner()->GetCurrentLane();
    for (auto& ahead : {segment, track->GetNextSegment(segment)}) {
        if (!ahead || track->m_trackType != Track::Type::Main) continue;
        if (ahead->IsFork()) return ahead->SegmentNumber % 2 ? Lane::Left : Lane::Right; // into a tunnel, or past it
        for (auto type : {Track::Type::Rails, Track::Type::Grapnel})
            if (auto entrance = ahead->FindEntranceTo(type))
                if (entrance->Owner().IsActive() && entrance->Owner().Position().z > runner.BodyPosition().z)
                    return entrance->m_lane;
    }
    static Session<std::vector<Ref<TrackObstacle>>> s_near;
    track->GetObstaclesNear(segment, runner.BodyPosition(), 16, Lane::Any, true, false, *s_near);
    auto isFree = [&](Lane wanted) {
        return std::ranges::none_of(*s_near, [&](auto& obstacle) {
            return TrackObstacle::WayPastKind(obstacle->m_type) == TrackObstacle::WayPast::Around &&
                   obstacle->Owner().IsActive() && obstacle->BlocksLane(wanted);
        });
    };
    for (auto wanted : {lane, Lane::Middle, Lane::Left, Lane::Right})
        if (runner.TrackRunner()->IsLaneValid(wanted) && isFree(wanted)) return wanted;
    return lane;
}

// --- over and under --------------------------------------------------------------------------------------------------

void Autopilot::Dodge(Character& runner) const
{
    auto& movement = *runner.m_MainTrackMovementController;
    auto lies = [&](TrackObstacle::WayPast wayPast) {
        float distance;
        return runner.CurrentTrack() &&
               runner.CurrentTrack()->GetNearestObstacle(runner.CurrentSegment(), runner.BodyPosition(), 6,
                                                         runner.TrackRunner()->GetCurrentLane(),
                                                         TrackObstacle::KindsPassed(wayPast), distance);
    };
    if (runner.isInAir() || runner.IsJumpingToGrapnel() || movement.IsRolling) return;
    if (runner.TrackRunner()->IsGap() || lies(TrackObstacle::WayPast::Over))
        movement.ForceJump();
    else if (lies(TrackObstacle::WayPast::Under))
        movement.ForceRoll();
}

} // namespace Krell
