// TutorialView: all that lower floors ask and tell the tutorial. The tutorial's manager provides it.
#pragma once
#include "engine/app/session.h"
#include "game/namespaces.h"

namespace Krell {

class FTUEActionTelemetryEvent;
class NonCriticalPlayerStateWriter;
class PlayerStateWriter;

class TutorialView {
public:
    enum class Phase : uint32_t { // one bit each; kept in the profile
        FTUE_Start = 1,
        FTUE_Inbox_First_Prize = 2,
        FTUE_Character_Purchase = 4,
        FTUE_Run_With_Second_Character = 8,
        FTUE_Sprite_Get_First_Drop = 16,
        FTUE_Sprite_Equip_First_sprite = 32,
        FTUE_Run_With_Sprite = 64,
        FTUE_Sprite_Get_Second_Drop = 128,
        FTUE_Events = 256,
        FTUE_TurboCharger = 512,
        Tutorial_Gameplay = 0x100000,
        Tutorial_Brund = 0x200000,
        Tutorial_Junction = 0x400000,
        Tutorial_Grapnel = 0x800000,
        Tutorial_Ossik = 0x1000000,
        Tutorial_Boss = 0x2000000,
        Tutorial_Graff = 0x4000000
    };

    static TutorialView& Current();                     // one without any tutorial while there is no other
    static void SetCurrent(Ref<TutorialView> tutorial); // of a class derived from Object

    // --- phases
    virtual bool IsPhaseActive(Phase) const { return false; }
    virtual bool IsPhaseComplete(Phase) const { return false; }
    virtual bool IsAnyPhaseActive(Phase) const { return false; } // of several
    virtual bool IsAnyPhaseComplete(Phase) const { return false; }
    bool IsFTUEActive() const { return !IsPhaseComplete(Phase::FTUE_Run_With_Sprite); }
    virtual bool ActivatePhase(PlayerStateWriter&, Phase) { return false; } // false: it was active or complete already
    virtual bool ActivatePhase(NonCriticalPlayerStateWriter&, Phase) { return false; }
    virtual void CompletePhase(Phase, bool /*force*/) {} // an active one, or any; within a run at its end
    virtual void CompletePhaseImmediately(Phase, PlayerStateWriter&) {}

    // --- tutorials of the run
    virtual bool GameplayTutorialInProgress() const { return false; }
    virtual bool IsReplayingTutorial() const { return false; } // because the player asked for it
    bool ShowBossTutorial() const { return Shows(Phase::Tutorial_Boss); }
    bool ShowBrundTutorial() const { return Shows(Phase::Tutorial_Brund); }
    bool ShowGraffTutorial() const { return Shows(Phase::Tutorial_Graff); }
    bool ShowGrapnelTutorial() const { return Shows(Phase::Tutorial_Grapnel); }
    bool ShowJunctionTutorial() const { return Shows(Phase::Tutorial_Junction); }
    bool PractisesJunctions() const // until the mission to swap runners at one is done, too
    {
        return ShowJunctionTutorial() || Shows(Phase::FTUE_Run_With_Second_Character);
    }
    bool ShowOssikTutorial() const { return Shows(Phase::Tutorial_Ossik); }
    void CompleteBossTutorial() { CompletePhase(Phase::Tutorial_Boss, false); }
    void CompleteBrundTutorial() { CompletePhase(Phase::Tutorial_Brund, false); }
    void CompleteGraffTutorial() { CompletePhase(Phase::Tutorial_Graff, false); }
    void CompleteGrapnelTutorial() { CompletePhase(Phase::Tutorial_Grapnel, false); }
    void CompleteOssikTutorial() { CompletePhase(Phase::Tutorial_Ossik, false); }
    virtual void TutorialCompletedThisRun() {}
    virtual float GetLungeMultiplier() const { return 1; } // how much faster the lunge charges in the gameplay tutorial
    bool LeftDisabled = false, RightDisabled = false, JumpDisabled = false, RollDisabled = false; // locked gestures

    virtual bool LevelUpShownSinceLastRun() const { return false; } // one surprise at a time is enough

    // --- telemetry
    virtual void SendStep(FTUEActionTelemetryEvent&) {}     // the player has come to it
    virtual void FirstRunTelemetry() {}                     // the runner died
    virtual void PostTelemetryEvents(PlayerStateWriter&) {} // steps reported since the last writer closed go into it

protected:
    ~TutorialView() = default;

private:
    bool Shows(Phase phase) const { return IsPhaseActive(phase) && !IsPhaseComplete(phase); }
};
ENUM(TutorialView::Phase, FTUE_Start, FTUE_Inbox_First_Prize, FTUE_Character_Purchase, FTUE_Run_With_Second_Character,
     FTUE_Sprite_Get_First_Drop, FTUE_Sprite_Equip_First_sprite, FTUE_Run_With_Sprite, FTUE_Sprite_Get_Second_Drop,
     FTUE_Events, FTUE_TurboCharger, Tutorial_Gameplay, Tutorial_Brund, Tutorial_Junction, Tutorial_Grapnel,
     Tutorial_Ossik, Tutorial_Boss, Tutorial_Graff)

} // namespace Krell
