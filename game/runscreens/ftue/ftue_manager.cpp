#include "game/runscreens/ftue/ftue_manager.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/platform.h"

namespace Krell {

DESCRIBE(FTUEManager, SingletonComponent)
{
    MEMBERS(m_initialGarnetRings, m_initialRings, m_initialPhases, Event_PlayerStateCreated)
}

bool FTUEManager::IsPhaseActive(Phase phase) const
{
    auto profile = PlayerState::Instance();
    return profile && (profile->Values().ActiveFTUEPhases & int(phase)) == int(phase);
}
bool FTUEManager::IsPhaseComplete(Phase phase) const
{
    auto profile = PlayerState::Instance();
    return profile && (profile->Values().CompletedFTUEPhases & int(phase)) == int(phase);
}

void FTUEManager::PostTelemetryEvents(PlayerStateWriter& writer)
{
    for (auto& name : m_pendingTelemetryEvents) writer.PlayerState().LogFTUEActionTriggered(name);
    m_pendingTelemetryEvents.clear();
}

void FTUEManager::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() == this) TutorialView::SetCurrent(this);
}
void FTUEManager::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateCreated", this); }
void FTUEManager::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

void FTUEManager::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    auto& profile = writer->PlayerState();
    profile.SetActiveFTUEPhases(m_initialPhases);
    profile.AddFreeGarnetRings(m_initialGarnetRings);
    profile.AddRings(m_initialRings);
    // Events and the turbo charger need the server and the store, which the kids' edition has not.
    profile.SetCompletedFTUEPhases(
        Platform::IsVuzuzeVadirivi() ? int(Phase::FTUE_Events) | int(Phase::FTUE_TurboCharger) : 0);
}

} // namespace Krell
