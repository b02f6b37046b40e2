// TapjoyOfferwallManager: garnet rings for tasks of advertisers. What the player earns stands at the service; on the
// landing page it becomes an item of the inbox, and claiming that spends it there.
//
// Screens ask the static functions: they answer for an edition without an offerwall, too.
#pragma once
#include "engine/base/signal.h"
#include "game/store/ads/offerwall_configuration.h"
#include "game/store/ads/offerwall_manager.h"
#include <map>
#include <set>

namespace Krell {

class PlayerState;
class TapjoyListener;

class TapjoyOfferwallManager : public OfferwallManager {
    TYPE(TapjoyOfferwallManager)
public:
    using Location = OfferwallPlacementLocation;
    using TapjoyClaimRewardCallback = std::function<void(bool success)>;

    static bool OfferwallContentReadyToDisplay(Location location);
    static void DisplayPlacement(Location location);
    // Answers after 10 s at the latest. Until the service has spoken a further claim fails at once.
    static void ClaimReward(int garnetRings, TapjoyClaimRewardCallback callback);
    static Signal<bool, Location>& PlacementReadyChange(); // whether there is something to show there

    explicit TapjoyOfferwallManager(Asset<OfferwallConfiguration> configuration);
    void InitialiseFromGameData(); // takes over what the server has switched
    bool IsDisabled() const override;

private:
    friend TapjoyListener;
    struct OfferwallGamePlacement {
        bool SoftKillSwitch = false;
        std::string BackendPlacement;
    };
    struct Claim {
        int amount = 0;
        TapjoyClaimRewardCallback callback; // none: nobody waits any more
    };

    void Initialise();
    void OnEachFrame();
    void Shutdown();
    void Event_PlayerStatePreLoadCompleteCheck(PlayerState* profile);
    void Event_LegalAccessGranted();

    void HandleConnectionRefresh();
    void AttemptOfferwallConnection() override;
    void OfferwallConnectionSucceeded() override;
    void InitialiseLegalParameters() override;
    void CreatePlacements() override;
    void ClearPlacements();
    const std::string* GetTapjoyPlacementForLocation(Location location) const;
    void TellPlacementReady(bool ready, const std::string& backendPlacement);

    void CheckForPendingReward() override;
    void RewardPlayerIfRewardDue();
    void AwardPlayerReward(int amount) override;
    void Spend(int amount, TapjoyClaimRewardCallback callback);
    Routine GiveUpWaiting();

    // --- the service's answers
    void BalanceKnown(int amount);
    void RewardSpent(bool success);

    static constexpr float RefreshTimerFrequency = 5; // seconds

    Asset<Krell::OfferwallConfiguration> m_configuration;
    float m_currentRefreshTimer = RefreshTimerFrequency;
    std::set<std::string> m_tapjoyBackendPlacements;
    std::map<Location, OfferwallGamePlacement> m_gameOfferwallPlacements;
    int m_pendingRewardAmount = 0;
    std::optional<Claim> m_claim; // until the service has answered
    RoutineHandle m_claimTimeout;
    Ref<SceneObject> m_listener;
};

} // namespace Krell
