// QXAdvertisement: shows adverts. In the store edition the controller of the plug-ins makes one and starts it once the
// player has agreed; in the kids' edition there is none, ever.
//
//     if (auto adverts = ProcessManager::GetSystemSafe<QXAdvertisement>())
//         if (auto video = adverts->GetEnabledRewardedVideoProvider()) video->Show();
//     ... adverts->AdCallback().OnReceivedReward tells how it ended
//
// Providers, one for each advert SDK, own a format provider for each format that the configuration gives them. The
// stand-in is StubAdMediator: what runs in the desktop's window.
#pragma once
#include "game/core/process_manager.h"
#include "game/store/ads/ad_callback.h"
#include "game/store/ads/ad_configuration.h"
#include "game/store/ads/ad_settings.h"

namespace Krell {

class AdFormatProvider;
class AdProvider;
class BannerProvider;
class InterstitialProvider;
class RewardedVideoProvider;

class QXAdvertisement : public Object, public ISystem {
    TYPE(QXAdvertisement)
public:
    struct IPreConfig { // options for the start of one provider
        explicit IPreConfig(Krell::AdProviderType type) : AdProviderType(type) {}
        virtual ~IPreConfig() = default;
        const Krell::AdProviderType AdProviderType;
    };
    using PreConfigs = std::vector<std::shared_ptr<const IPreConfig>>;

    QXAdvertisement(std::unique_ptr<Krell::AdSettings> adSettings, Asset<Krell::AdConfiguration> adConfiguration);
    ~QXAdvertisement() override;
    void Initialise(PreConfigs configs = {}); // the first one of a provider counts, to the end
    bool IsInitialised() const { return m_isInitialised && !m_isInitialising; }

    // None while the system isn't initialised, and while the format is switched off.
    Ref<InterstitialProvider> GetEnabledInterstitialProvider(InterstitialType type) const;
    Ref<BannerProvider> GetEnabledBannerProvider() const;
    Ref<RewardedVideoProvider> GetEnabledRewardedVideoProvider() const;
    static bool IsRewardedVideoAvailable(); // false without an advert system, too

    IAdCallback& AdCallback() { return m_adCallback; }
    const Krell::AdSettings& AdSettings() const { return *m_adSettings; }
    Krell::AdSettings& AdSettings() { return *m_adSettings; }
    const Krell::AdConfiguration& AdConfiguration() const { return *m_adConfiguration; }
    SceneObject& AdvertisementTransform(); // what hears the native side stands below it

    // How the advert networks learn of an installation, and what it was worth.
    static void RegisterAppForAdNetworkAttribution() { NativeBridge::RegisterAppForAdNetworkAttribution(); }
    static void UpdateConversionValue(int conversionValue) { NativeBridge::UpdateConversionValue(conversionValue); }

private:
    void CreateProviders();
    Ref<AdProvider> FindProvider(AdProviderType type) const;
    Routine InitialiseProviders(PreConfigs configs);
    void Deinitialise();
    void Reset();
    void OnAppInitialise();
    void OnAppShutdown();
    Ref<AdFormatProvider> GetEnabledAdFormatProviderHandler(AdFormatType format) const;

    std::unique_ptr<Krell::AdSettings> m_adSettings;
    Asset<Krell::AdConfiguration> m_adConfiguration;
    GameDataProvider m_gameDataProvider;
    Krell::AdCallback m_adCallback;
    std::vector<std::unique_ptr<AdProvider>> m_providers;
    PreConfigs m_preConfigs;
    bool m_isInitialised = false, m_isInitialising = false;
    RoutineHandle m_initialisation;
    Connection m_consentUpdated;
    Ref<SceneObject> m_root;
};

} // namespace Krell
