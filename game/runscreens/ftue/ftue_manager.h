// FTUEManager: the tutorial of the first runs, as a set of phases.
//
// So far: the phases, what a new profile starts with, and what others ask. No phase begins or ends by itself yet.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"
#include "game/views/tutorial_view.h"

namespace Krell {

class FTUEManager : public SceneSingleton<FTUEManager>, public TutorialView {
    TYPE(FTUEManager)
public:
    bool IsPhaseActive(Phase phase) const override;
    bool IsPhaseComplete(Phase phase) const override;
    void PostTelemetryEvents(PlayerStateWriter& writer) override;
    void LogFTUETelemetryEvent(std::string name) { m_pendingTelemetryEvents.push_back(std::move(name)); }

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    int m_initialGarnetRings = 5, m_initialRings = 0, m_initialPhases = 1;
    std::vector<std::string> m_pendingTelemetryEvents;
};

} // namespace Krell
