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
class QXPropertyList;
class TapjoyListener;
class TapjoyRewardListener;

class TapjoyOfferwallManager : public OfferwallManager {
    TYPE(TapjoyOfferwallManager)
public:
    using Location = OfferwallPlacementLocation;
    using TapjoyClaimRewardCallback = std::function<void(bool success)>;

    static bool OfferwallContentReadyToDisplay(Location location);
    static void DisplayPlacement(Location location);
    // Spends them at the service and grants them, however late it agrees. The callback hears of it after 10 s at the
    // latest. Until the service has spoken a further claim fails at once.
    static void ClaimReward(int garnetRings, TapjoyClaimRewardCallback callback);

    explicit TapjoyOfferwallManager(Asset<OfferwallConfiguration> configuration);
    void InitialiseFromGameData(); // takes over what the server has switched
    bool IsDisabled() const override;
    // Told whether there is something to show there, until the connection ends.
    Connection AddPlacementReadyChangeCallback(std::function<void(bool ready, Location)> callback)
    {
        return m_placementReadyChangeCallbacks.Add(std::move(callback));
    }

private:
    friend TapjoyListener;
    friend TapjoyRewardListener;
    struct OfferwallGamePlacement {
        bool SoftKillSwitch = false;
        std::string BackendPlacement;
    };
    struct TapjoyClaimRewardHandler { // from the request to its answer
        int amount = 0;
        TapjoyClaimRewardCallback m_callback; // none: nobody waits any more
    };

    void Initialise() override;
    void OnEachFrame();
    void Shutdown() override;
    SceneObject& Listener();
    void BindOfferwallCallbacks() override;
    void UnbindOfferwallCallbacks() override;
    void BindOfferwallRewardCallbacks() override;
    void UnbindOfferwallRewardCallbacks() override;
    void Event_PlayerStatePreLoadCompleteCheck(PlayerState* profile);
    void Event_LegalAccessGranted();
    void Event_OnPropertyStoreSave(QXPropertyList* list);
    void Event_OnPropertyStoreLoad(QXPropertyList* list);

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
    void AwardPlayerReward(const std::string& storeRewardType, int amount) override;
    void Spend(int amount, TapjoyClaimRewardCallback callback);
    Routine GiveUpWaiting();

    // --- the service's answers
    void BalanceKnown(std::optional<int> amount); // none: it couldn't tell
    void RewardSpent(bool success);
    void GrantSpent(int amount);

    static constexpr float RefreshTimerFrequency = 5; // seconds

    Asset<Krell::OfferwallConfiguration> m_configuration;
    float m_currentRefreshTimer = RefreshTimerFrequency;
    std::set<std::string> m_tapjoyBackendPlacements;
    std::map<Location, OfferwallGamePlacement> m_gameOfferwallPlacements;
    int m_pendingRewardAmount = 0;
    std::optional<TapjoyClaimRewardHandler> m_claim;
    RoutineHandle m_claimTimeout;
    std::optional<int> m_interruptedClaim; // under way when the game ended the last time; none before the first load
    Signal<bool, Location> m_placementReadyChangeCallbacks;
    Ref<SceneObject> m_listener;
};

} // namespace Krell
