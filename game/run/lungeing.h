// Lungeing: the lunge meter. Orbs fill it, a double tap starts the lunge, which drains it while the runner is fast and
// cannot be hurt. Before sharp turns and tunnels a lunge pauses; it only ends where no gap and no drop follows.
#pragma once
#include "game/core/scene_singleton.h"

namespace Krell {

class Lungeing : public SceneSingleton<Lungeing> {
    TYPE(Lungeing)
public:
    enum class State { Filling, Charged, Lungeing };
    static constexpr float ChargeLimit = 100;

    bool IsLungeing() const { return m_state == State::Lungeing; }
    static bool IsUnderWay() { return NotNull() && Instance()->IsLungeing(); }
    State CurrentState() const { return m_state; }
    float GetChargeProgress() const { return m_lungeCharge / ChargeLimit; } // 0 to 1
    bool CanLunge() const;

    float IncreaseCharge(float amount); // returns the charge; only while it fills
    void FillLungeMeter();              // bought
    void DepleteLungeMeter();           // a full one fills anew

    void RequestLunge() { m_lungeRequested = true; }
    void RequestInstantLunge() { m_instantLungeRequested = true; }
    void RequestFinalLunge() { m_doFinalLunge = true; } // with the next revive
    void RequestHeadStart() { m_doHeadStart = m_instantLungeRequested = true; }
    void Cancel(); // one that is under way, wherever he is
    void ResetState();

    void OnCreate() override;
    void OnFrame() override;

private:
    void SetPaused(bool paused);
    bool IsGivenLunge() const { return m_doFinalLunge || m_doHeadStart; } // companions don't lengthen it
    void Drain();
    void TryToStart();
    void TryToEnd();
    void End();
    bool IsForcedStopNeeded() const;
    bool CanStartLungeingAndClearRequestIfNeeded();
    bool IsSafeToStopLungeing() const;
    void Event_StartRunning();
    void Event_EndRunning(const Value& writer, const Value& reason);
    void Event_ExitTunnel();
    void Event_StartTeamSwap();
    void Event_TeamSwapCharacterSelected();
    void Event_OnRevive();

    float m_gracePeriodTime = 1;                      // how far ahead the end of a lunge has to be safe, seconds
    float m_lowChargeRemainingWarningThreshold = 20;  // from here on the runner shows that it ends soon
    float m_progressOnTurnBeforePausingLunge = 0.15f; // of the segment
    float m_extraChargeAwardedWhenPaused = 15;

    State m_state = State::Filling;
    float m_lungeCharge = 0;
    float m_surplus = 0; // what the last orb brought beyond the limit: the next filling begins with it
    float m_lungePausedAt = 0; // the charge then; 0: it is not paused
    bool m_lungeRequested = false, m_instantLungeRequested = false, m_doFinalLunge = false, m_doHeadStart = false;
    bool m_running = false;
};
ENUM(Lungeing::State, Filling, Charged, Lungeing)

} // namespace Krell
