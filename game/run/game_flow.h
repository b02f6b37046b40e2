// GameFlow: carries a run from the wish to play to the page of results.
//
// Asked for: the swipe-in covers the menu, the track is built for the event or the normal zones, characters and
// companions are loaded, "StartRunning". Whoever ends the run raises "EndRunning" with a writer and a reason; the results
// follow a moment later, after all dialogs. WaitingFor tells at any time what is being waited for.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/events/event.h"
#include "game/profile/state/player_state_writer.h"
#include "game/views/flow_view.h"

namespace Krell {

class GameFlow : public SceneSingleton<GameFlow>, public FlowView {
    TYPE(GameFlow)
public:
    bool RunIniting() const { return m_runIniting; }       // asked for; still true while "StartRunning" is raised
    bool RunInProgress() const { return m_runInProgress; } // still true for early listeners of "EndRunning"
    bool HasQuitFromRun() const { return m_hasQuitFromRun; } // the last run was ended on the pause page
    const RunState* CurrentRunState() const { return m_currentRunState ? &*m_currentRunState : nullptr; }
    const std::shared_ptr<Event>& CurrentEvent() const { return m_currentEvent; } // of the run in progress

    // The event is none outside event runs. Does nothing while a run is under way.
    void GameStartSelected(RunType type, std::shared_ptr<Event> currentEvent = nullptr);
    void OnGameSwipeComplete() { m_waitingForSwipeIn = false; } // the menu is covered
    void OnGameSwipeRemoved() {}
    void SendAppsflyerEvent(const std::string& endState) const; // what the run was like, for install attribution
    void CheckForNoInternet(); // an event's result has to reach the server: asks the player to try again, or to skip
    std::string WaitingFor() const; // one wait a line; empty when nothing is waited for

    void StartFreeRun(); // with the player's own team

    bool IsRunIniting() const override { return m_runIniting; }
    bool IsRunInProgress() const override { return m_runInProgress; }
    const RunState* GetCurrentRunState() const override { return CurrentRunState(); }
    int64_t GetCurrentScore() const override;
    int GetLongestCombo() const override;
    int GetHeldRings() const override;
    VJVazTypes::PlayerSnapshot GetStartingTeam() const override;

    void OnCreate() override;
    void OnFrame() override;

private:
    class Request;
    Routine RequestRun(RunType type, std::shared_ptr<Event> currentEvent);
    Routine CoverMenu();
    Routine CloseWhatStillOpened();
    Routine PrepareEvent(std::shared_ptr<Event> currentEvent);
    Routine LoadBoss(bool withTemplates);
    Routine Load(RunType type, std::shared_ptr<Event> currentEvent);
    Routine ShowResults(float delay);
    Routine AskToReconnect();
    void AskToTryAgain();
    void Event_EndRunning(PlayerStateWriter* writer, const std::string& reason);

    bool m_runIniting = false, m_runInProgress = false, m_hasQuitFromRun = false;
    bool m_waitingForSwipeIn = false, m_noInternetDetected = false;
    bool m_useStandardTemplates = true;  // of the track, in the run that is being prepared
    std::vector<std::string> m_zones;    // and where it leads
    std::optional<RunState> m_currentRunState;
    std::shared_ptr<Event> m_currentEvent;
    RoutineHandle m_results;
    float m_longestSwipeIn = 3; // seconds after which a run is loaded even if the swipe-in never covered the menu
};

// Whether a screen may leave the current menu page on its own.
struct CanForceMenuChange {
    static bool ShouldChangeMenu();
};

} // namespace Krell
