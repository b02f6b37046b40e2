// PauseSystem: stops the run, shows the pause page and counts back into play. Pages run on real time and stay alive.
#pragma once
#include "game/core/scene_singleton.h"

namespace Krell {

class PauseSystem : public SceneSingleton<PauseSystem> {
    TYPE(PauseSystem)
public:
    bool IsPaused() const { return m_isPaused; } // until the countdown has ended or the run was quit
    bool IsUnpausing() const { return m_isUnpausing; }
    bool ShowQuitButton() const { return m_showQuitButton; }
    float UnpauseDuration() const { return m_unpauseDuration; } // real seconds

    // All but the countdown do nothing outside runs.
    void RequestPause(bool showQuitOption);
    void RequestUnpause();
    void ForceUnpauseCountdown(); // after a revive: stands still for the length of a countdown, whatever was before
    void RequestQuit();           // ends the run; not during the countdown

    void OnCreate() override;
    void OnFrame() override;
    void OnPause(bool paused) override;
    void OnFocus(bool focused) override;

private:
    Routine CountDown();
    Routine RestoreTime();
    void StartCountdown();
    void StopCountdown();
    void EndPause();
    void PauseForAbsence();
    void Event_StartRunning();
    void Event_EndRunning(const Value& writer, const Value& reason);

    bool m_isPaused = false, m_isUnpausing = false, m_showQuitButton = true;
    bool m_isUnwatched = false; // the window has lost the focus
    float m_unpauseDuration = 1;
    RoutineHandle m_unpausing, m_restoring;
};

} // namespace Krell
