#include "game/runner/team.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/time_scaler.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state.h"
#include "game/track/tracks_manager.h"

namespace Velox::Player {

DESCRIBE(Team, SingletonComponent)
{
    MEMBERS(m_freezeFrameMinimumDuration)
    PRIVATE_MEMBERS(Event_StartTeamSwap, Event_EndRunning)
}

using QXEventDispatch::GenerateEvent;

void Team::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() != this) return;
    RunView::SetCurrent(this);
    PlayerStats::SetRunningCharacter([] {
        auto team = Instance();
        return team ? team->GetCharacterInSlot(1) : CharacterDefines::Type::None;
    });
    QXEventDispatch::RegisterInterest("StartTeamSwap", this);
    QXEventDispatch::RegisterInterest("EndRunning", this);
}

void Team::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

CharacterDefines::Type Team::GetCharacterInSlot(int slot) const
{
    auto profile = PlayerState::Instance();
    return profile ? profile->GetCharacterSlot(slot) : CharacterDefines::Type::None;
}

void Team::Event_StartTeamSwap()
{
    if (m_swapState == SwapState::None) StartRoutine(SwapTeam());
}

Routine Team::SwapTeam()
{
    auto runsStraight = [] {
        auto runner = RunnerView::Current();
        return !runner || !runner->IsChangingLanes();
    };
    co_await Until(runsStraight);
    if (m_swapState != SwapState::None) co_return; // asked for twice
    m_swapState = SwapState::Starting; // the others come running beside him
    co_await Seconds(2);
    m_swapState = SwapState::Selecting;
    co_await Seconds(0.1);
    m_runnerPaused = true;

    // Time stands still while the next zone is loaded.
    TimeScaler::Instance()->FreezeGame();
    GenerateEvent("ChangeZone");
    co_await RealSeconds(m_freezeFrameMinimumDuration);
    auto isLoaded = [] { return !TracksManager::Instance()->IsLoading(); };
    co_await Until(isLoaded);
    TimeScaler::Instance()->UnfreezeGame();

    auto runner = RunnerView::Current();
    TracksManager::Instance()->GenerateTunnelExit(runner ? runner->GetCurrentSegment() : nullptr,
                                                  CharacterDefines::Type::None);
    m_swapState = SwapState::Ending;
    co_await NextFrame();
    m_runnerPaused = false;
    co_await NextFrame();
    GenerateEvent("TeamSwapCharacterSelected");
    co_await Seconds(1);
    m_swapState = SwapState::None;
    GenerateEvent("EndTeamSwap");
}

void Team::Event_EndRunning(const Value&, const Value&)
{
    StopRoutines();
    m_runnerPaused = false;
    // Or nothing would ever move again in the next run.
    if (m_swapState != SwapState::None) TimeScaler::Instance()->UnfreezeGame();
    m_swapState = SwapState::None;
}

} // namespace Velox::Player
