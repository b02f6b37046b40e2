// Combo: what scores in quick succession counts as one combo, which earns more with every level.
//
// A booking extends the combo while its window is open; the window stands still in tunnels and after a protected death.
#pragma once
#include "engine/base/signal.h"
#include "game/core/scene_singleton.h"
#include "game/views/score_criteria.h"

namespace Krell {

class Combo : public SceneSingleton<Combo> {
    TYPE(Combo)
public:
    Signal<ScoreCriteria, int> OnComboStart, OnComboIncrease; // what was done, and its combo score
    Signal<int> OnComboLevelIncrease;                         // the new level
    Signal<> OnComboEnd;

    float ComboTimer() const { return m_currentComboTime; } // what is left of the window, seconds
    float MaxComboTimer() const { return m_maxComboTime; }
    int ComboCount() const { return m_totalComboCount; }
    int ComboLevel() const { return m_currentLevel; }
    int MaxComboAmountThisRun() const { return m_maxComboAmountThisRun; }

    void BreakCombo();
    void PauseTimer();      // the runner died, and his combo is protected
    void ResumeTimer(float); // he is back: the window opens again in full and runs on a while later

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void ScoreAdded(ScoreCriteria criteria, float quantity);
    void Resume(float seconds, bool refill);
    Routine ResumeAfter(float seconds);
    void StopListening();
    void Event_ResetRunning();
    void Event_StartBankRings() { PauseTimer(); }
    void Event_EndTeamSwap() { Resume(m_tunnelResumeTimer, false); }

    float m_comboLostBaseTime = 1; // seconds
    int m_baseComboScore = 20, m_additionalComboScore = 5, m_numCombosPerLevel = 5;
    std::array<bool, ScoreCriteriaCount> m_isComboCriteria{}; // what feeds a combo
    float m_protectionReviveTimer = 4, m_tunnelResumeTimer = 3;

    int m_totalComboCount = 0, m_currentLevelComboCount = 0, m_currentLevel = 0, m_maxComboAmountThisRun = 0;
    float m_currentComboTime = 0, m_maxComboTime = 0;
    bool m_timerIsPaused = false, m_pendingComboStart = false;
    ScoreCriteria m_pendingCriteria = ScoreCriteria::Combo;
    float m_pendingScore = 0;
    Connection m_scoreAdded, m_quit;
};

} // namespace Krell
