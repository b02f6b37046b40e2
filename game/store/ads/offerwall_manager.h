// OfferwallManager: what any offerwall needs: a connection, a reward on its way, and the law's permission. It offers
// nothing until the player is known to be old enough. TapjoyOfferwallManager derives from it.
#pragma once
#include "game/core/process_manager.h"

namespace Krell {

class OfferwallManager : public Object, public ISystem {
    TYPE(OfferwallManager)
public:
    enum class OfferwallConnectionState { NotConnected, Connecting, Connected, FailedToConnect };
    enum class OfferwallRewardState { NoRewardDue, CheckingReward, RewardPending, RewardAwarding };

    virtual void Initialise()
    {
        BindOfferwallCallbacks();
        BindOfferwallRewardCallbacks();
    }
    virtual void Shutdown()
    {
        UnbindOfferwallCallbacks();
        UnbindOfferwallRewardCallbacks();
    }
    virtual bool IsDisabled() const { return m_systemKillswitch; }
    bool OfferwallConnected() const { return m_offerwallConnectionState == OfferwallConnectionState::Connected; }
    bool OfferwallConnecting() const { return m_offerwallConnectionState == OfferwallConnectionState::Connecting; }
    bool OfferwallNotConnected() const { return !OfferwallConnected() && !OfferwallConnecting(); }
    OfferwallRewardState RewardState() const { return m_rewardState; }
    bool LegalFlowComplete() const { return m_legalFlowComplete; }
    bool UserUnderage() const { return m_userUnderage; }

protected:
    // --- for the one service
    virtual void BindOfferwallCallbacks() = 0; // its answers on connection, placements and spending
    virtual void UnbindOfferwallCallbacks() = 0;
    virtual void BindOfferwallRewardCallbacks() = 0; // on what the player has earned
    virtual void UnbindOfferwallRewardCallbacks() = 0;
    virtual void InitialiseLegalParameters() = 0; // tells it of the player's age and consent
    virtual void CreatePlacements() = 0;
    virtual void AttemptOfferwallConnection() = 0;
    virtual void CheckForPendingReward() = 0;
    virtual void AwardPlayerReward(const std::string& storeRewardType, int amount) = 0; // the type may be empty

    virtual void OfferwallConnectionSucceeded() { m_offerwallConnectionState = OfferwallConnectionState::Connected; }
    virtual void OfferwallConnectionFailed() { m_offerwallConnectionState = OfferwallConnectionState::FailedToConnect; }
    virtual void InitialiseFromCompletedLegalFlow()
    {
        InitialiseLegalParameters();
        m_legalFlowComplete = true;
    }
    void SetStateConnecting() { m_offerwallConnectionState = OfferwallConnectionState::Connecting; }
    void SetRewardState(OfferwallRewardState state) { m_rewardState = state; }
    void SetUserUnderage(bool underage) { m_userUnderage = underage; }
    void SetSystemKillswitch(bool off) { m_systemKillswitch = off; }

private:
    OfferwallConnectionState m_offerwallConnectionState{};
    OfferwallRewardState m_rewardState{};
    bool m_legalFlowComplete = false, m_userUnderage = true, m_systemKillswitch = true;
};

} // namespace Krell
