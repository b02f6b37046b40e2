// QXPluginController: starts the platform's systems in the first scene and ends them at quit. The phone's plug-ins send
// their messages to its object, which must be called "Plugins"; they become events. What the advert system tells
// becomes events for analytics and install attribution.
//
// Everybody may ask it; it knows everybody. So its source stands on the highest floor: game/boot/plugin_controller.cpp.
#pragma once
#include "engine/app/session.h"
#include "engine/base/signal.h"
#include "game/platform/advert_types.h"
#include <memory>

namespace Krell {

class AdConfiguration;
class KrellEmailRegistrationPlugin;
class OfferwallConfiguration;
struct AdFullscreenImpression;

class QXPluginController : public Component {
    TYPE(QXPluginController)
public:
    enum class State { InitialisedBoot = 1, InitialisedGame = 2 };

    using QXPluginControllerEvent = Signal<>;
    static constexpr const char *RewardedVideoString = "RewardedVideo", *InterstitialString = "Interstitial";

    static QXPluginControllerEvent& OnGameApplicationQuit() { return *s_quit; }
    static inline Session<std::shared_ptr<KrellEmailRegistrationPlugin>> EmailRegistrationPlugin; // the newsletter

    // --- said by whoever is about to show an advert; reported with its revenue
    static inline Session<Krell::AdBannerPlacement> AdBannerPlacement;
    static inline Session<Krell::AdFullscreenPlacement> AdFullscreenPlacement;
    static inline Session<std::string> AdFullscreenReward; // the product that watching it pays for
    static void SetReviveAdRequested(bool reviveAdvertRequested);

    // --- told by the advert system
    void OnShown(AdProviderType provider, AdFormatType format);
    void OnHidden(AdProviderType provider, AdFormatType format);
    void OnReceivedReward(AdProviderType provider, bool isSuccess);
    void OnRevenue(AdProviderType provider, AdFormatType format, double revenue, const std::string& revenuePrecision,
                   const std::string& networkName);
    void OnInterstitialRevenue(AdProviderType provider, AdFormatType format, InterstitialType interstitialType,
                               double revenue, const std::string& revenuePrecision, const std::string& networkName);
    void OnImpressionSuccess(const std::string& monetizationNetwork, double eventRevenue,
                             const std::string& revenueCurrency);
    static bool IsRewardReceived(); // the outcome of a rewarded advert that no impression has been told yet
    static void SetReward(AdFullscreenImpression& impression);

    static std::string GetExceptionLogFileAsWholeString();

    void OnStart() override;
    void OnFrame() override;
    void OnPause(bool paused) override;
    void OnQuit() override;

private:
    void InitialiseOnBoot();
    void InitialiseOnGame();
    void InitialiseProcessManagerSystems();
    Routine WaitForAgeGateBeforeInitialisingSystem();
    void StartAdverts();
    void Event_InitialGameLoadComplete() { InitialiseOnGame(); }
    void TrackReward(std::string_view provider, bool isSuccess);

    // --- messages of the phone's plug-ins; several fields stand on lines of their own
    void ProductStateChanged(const std::string& appStoreId);
    void PurchasesUpdated();
    void ProvideContent(const std::string& message);
    void FileIAPPurchase(const std::string& message);
    void StoreTransactionFailed(const std::string& message);
    void StoreRestoreComplete(const std::string& message);
    void StoreRestorePurchaseComplete() {}
    void ReceivedRemoteNotification() {}
    void ReceivedLocalNotification() {}
    void ReceivedMemoryWarning();
    void UserRegisteredNotificationSettings(const std::string& allowed);
    void OfferDisplayed(const std::string& slot);
    void OfferNoContent(const std::string& slot);
    void RewardedVideoEnded(const std::string& isSuccess);

    static inline Session<QXPluginControllerEvent> s_quit;
    Asset<AdConfiguration> m_adConfiguration;
    Asset<OfferwallConfiguration> m_offerwallConfiguration;
    Ref<Component> m_appsFlyerTrackerCallbacks; // gets the answers of install attribution
    int m_state = 0;                            // of State
};

} // namespace Krell
