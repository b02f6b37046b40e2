// FTUEManager: the tutorial, as phases that are active, then complete. It begins in the first run and ends weeks later.
//
// A phase ends where the player does what it teaches: in code (a purchase, a run), with a mission, or with an authored
// `FTUESequence`. The next ones follow from `m_phaseSequences`. During a run nothing is stored: what was completed
// there goes into the run's own transaction, so a game that is killed begins the lesson again, and gives nothing twice.
//
// `"lessons": "off"` in the settings leaves out the lessons on the track for new profiles: tests and developers run.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/property_list.h"
#include "game/profile/state/player_state_writer.h"
#include "game/views/ftue_action_telemetry_event.h"

namespace Krell {

class FTUEManager : public SceneSingleton<FTUEManager>, public TutorialView {
    TYPE(FTUEManager)
public:
    static constexpr std::string_view OnPhaseStart = "OnPhaseStart", OnPhaseComplete = "OnPhaseComplete";
    static constexpr int LowestCharacterCost = 30; // premium rings

    struct PhaseSequenceStep {
        Phase m_completedPhase = Phase::FTUE_Start, m_phasesToActivate{};
    };

    // --- questions. Several phases at once: all of them, or any.
    int ActivePhases() const;
    bool IsPhaseActive(Phase phase) const override { return HasAll(ActivePhases(), phase); }
    bool IsAnyPhaseActive(Phase phases) const override { return ActivePhases() & int(phases); }
    bool IsPhaseComplete(Phase phase) const override;
    bool IsAnyPhaseComplete(Phase phases) const override;
    bool IsEventFTUEComplete() const { return IsPhaseComplete(Phase::FTUE_Events); }
    bool GameplayTutorialInProgress() const override;
    bool IsReplayingTutorial() const override { return m_replayingTutorial; }
    float GetLungeMultiplier() const override { return m_lungeMultiplier; }
    bool LevelUpShownSinceLastRun() const override;
    bool HasTelemetryEventBeenSent(const std::string& stepId) const;

    // --- phases
    void CompletePhase(Phase phase, bool force) override;
    void CompletePhaseImmediately(Phase phase, PlayerStateWriter& writer) override; // active or not
    bool ActivatePhase(PlayerStateWriter& writer, Phase phase) override
    {
        return Activate(writer.PlayerState(), phase);
    }
    bool ActivatePhase(NonCriticalPlayerStateWriter& writer, Phase phase) override
    {
        return Activate(writer.PlayerState(), phase);
    }
    void ActivatePhases(int mask, PlayerStateWriter& writer); // even complete ones
    void TutorialCompletedThisRun() override;
    void ReplayTutorial(); // in the next run
    void StartTurboChargerFTUE();
    // While the tutorial wants a character to be bought, the player can pay for the cheapest one.
    // The lesson that asks for a second runner gives what he costs, once: when it begins.
    void FTUEHackSafetyVaz(PlayerStateWriter& writer, int begunPhases);

    // --- for developers
    void ResetFTUETutorials();
    void SkipFTUETutorials();
    void DebugResetPhases(int phases);

    // --- telemetry: steps that were sent wait here for the next writer, which notes them in the profile
    void SendStep(FTUEActionTelemetryEvent& step) override;
    void FirstRunTelemetry() override;
    void LogFTUETelemetryEvent(const std::string& stepId);
    void PostTelemetryEvents(PlayerStateWriter& writer) override;
    void ClearPendingTelemetryEvents() { m_pendingTelemetryEvents.clear(); }

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    static bool HasAll(int mask, Phase phases) { return (mask & int(phases)) == int(phases); }
    int InitialPhases() const;
    void SetControlLocks(bool locked);
    void Announce(bool hasStarted) const;
    bool Activate(EditablePlayerState& profile, Phase phase);
    void EndPurchaseIfOwned(PlayerStateWriter& writer);
    void CheckInbox();

    // --- profiles (ftue_profiles.cpp)
    void StartNewPhases(const PlayerState& profile);
    void UnlockEvents(const PlayerState& profile);
    void PassOverSprites(const PlayerState& profile);
    void MigrateFromFlags(PlayerStateWriter& writer, const PlayerState& profile);
    void ReplayProgress(PlayerStateWriter& writer, const PlayerState& profile);
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    void Event_PlayerStateLoadComplete(PlayerState* profile);
    void Event_PlayerStateMigrated(PlayerStateWriter* writer, PlayerState* profile, int version);

    void Event_StartRunning();
    void Event_EndRunning(PlayerStateWriter* writer, const std::string& reason);
    void Event_TeamSwapCharacterSelected() { CompletePhase(Phase::Tutorial_Junction, false); }
    void Event_OnUnlockCharacter(PlayerStateWriter* writer);
    void Event_OnPropertyStoreSave(QXPropertyList* list);
    void Event_OnPropertyStoreLoad(QXPropertyList* list);

    std::vector<PhaseSequenceStep> m_phaseSequences;
    Phase m_intialActiveFTUEPhases = Phase::FTUE_Start;
    Phase m_phasesThatRequireServer{}; // are never active while nobody is logged in
    float m_lungeMultiplier = 10;
    Ref<FTUEActionTelemetryEvent> m_firstRunDeathTelemetry, m_purchase3rdCharacterTelemetry;
    int m_intialGarnetRingBalance = 5, m_initialGoldRingBalance = 0;

    int m_pendingCompletedPhases = 0; // in this run
    bool m_replayingTutorial = false, m_replayAfterThisRun = false;
    std::vector<std::string> m_pendingTelemetryEvents;
};
RECORD(FTUEManager::PhaseSequenceStep, m_completedPhase, m_phasesToActivate)

// What buttons call.
class FTUEHelper : public Component {
    TYPE(FTUEHelper)
public:
    void StartGame();
    void ResetFTUETutorials();
    void SkipFTUE();
};

class FTUEDebugButtonManager : public Component {
    TYPE(FTUEDebugButtonManager)
public:
    void Click();
    TutorialView::Phase m_phaseToReset{};
};

} // namespace Krell
