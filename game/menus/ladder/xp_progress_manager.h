// XPProgressManager: the experience that the player is shown. It runs after what he has, fills one level at a time and
// stops at its end until the ladder has celebrated the level. Whoever brings experience with a show of his own holds it
// meanwhile with "OnPauseXP".
//
// When a menu page closes on the way home and a level waits, it takes the player to the ladder first.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"
#include "game/ui/gui_group.h"

namespace Krell {

class XPProgressManager : public SceneSingleton<XPProgressManager> {
    TYPE(XPProgressManager)
public:
    bool LevelUpPending() const { return m_levelUpPending; }
    static inline engine::Session<bool> LevelUpShownSinceLastRun; // other prompts stay away after it

    bool IsFilling() const { return m_timeIncreasingXP > 0; }
    float ProgressBarValue() const; // 0 to 1
    float ProgressBarCurrentExperience() const { return m_currentExperience; }
    int ProgressBarLevel() const; // from 0; the one that is full as long as the next one waits

    static int LevelMultiplierAsPercentageInt(float multiplier);
    static std::string LevelMultiplierAsPercentageString(float multiplier);
    static std::string LevelMultiplierAsMultiplierString(float multiplier);
    static std::string GlobalMultiplierAsPercentageString();
    static std::string GlobalMultiplierAsMultiplierString(); // with the turbo charger's

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void FillTowards(int target);
    void ShowWhatWasSeen();
    void Event_OnPauseXP(bool pause);
    void Event_OnPauseCounterReset();
    void Event_PlayerStatePreLoadCompleteCheck(PlayerState* profile);
    void Event_PlayerStateCreated(PlayerStateWriter*) { m_bPaused = false; }
    void Event_PlayerStateLoadComplete(PlayerState*) { ShowWhatWasSeen(); }
    void Event_DebugXPValueTweaked() { ShowWhatWasSeen(); }
    void Event_MenuSystemPageClosed(GuiPage* closed);
    void Event_StartRunning() { *LevelUpShownSinceLastRun = false; }

    float m_initialProgressSpeed = 50; // experience a second
    float m_progressAcceleration = 50; // what each frame adds to it, for each second of filling
    float m_currentProgressSpeed = 1, m_currentExperience = 0, m_timeIncreasingXP = 0;
    bool m_levelUpPending = false, m_bPaused = false;
    int m_pauseRequestCounter = 0;
};

} // namespace Krell
