// FTUEManager: the tutorial of the first runs, as a set of phases.
//
// So far: the phases, what a new profile starts with, and what others ask. No phase begins or ends by itself yet.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class FTUEManager : public SceneSingleton<FTUEManager> {
    TYPE(FTUEManager)
public:
    enum class Phase {
        FTUE_Character_Purchase = 4,
        FTUE_Run_With_Second_Character = 8,
        FTUE_Run_With_Sprite = 64,
        FTUE_Sprite_Get_Second_Drop = 128,
        FTUE_Events = 256,
        FTUE_TurboCharger = 512
    };

    static bool IsPhaseActive(Phase phase);
    static bool IsPhaseComplete(Phase phase);
    static bool IsFTUEActive() { return !IsPhaseComplete(Phase::FTUE_Run_With_Sprite); }
    // Tutorials of the run. None is ever in progress yet.
    static bool GameplayTutorialInProgress() { return false; }
    static bool ShowJunctionTutorial() { return false; }
    static bool ShowBossTutorial() { return false; }
    static bool ShowBrundTutorial() { return false; }
    static bool ShowOssikTutorial() { return false; }
    static bool ShowGraffTutorial() { return false; }
    static bool ShowGrapnelTutorial() { return false; }
    // Steps reported since the last writer closed go into the profile with this one.
    static void PostTelemetryEvents(PlayerStateWriter& writer);
    static void AddTelemetryEvent(std::string name);

    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    int m_initialGarnetRings = 5, m_initialRings = 0, m_initialPhases = 1;
};

} // namespace Krell
