// What the IronSource provider has to know: the application's keys, the advert units behind them, the networks that it
// mediates.
#pragma once
#include "game/store/ads/ad_configuration.h"

namespace Krell {

namespace IronSourceConstants {
inline constexpr std::string_view AndroidMediationPackage = "com.ironsource.sdk:mediationsdk"; // for a phone's build
}

struct IronSourceMediatedAdNetworkConfiguration : MediatedAdNetworkConfiguration {
    IronSourceMediatedAdNetworkConfiguration() : MediatedAdNetworkConfiguration(AdProviderType::IronSource) {}
    Version m_sdkVersion, m_adapterVersion;
};
RECORD(IronSourceMediatedAdNetworkConfiguration, m_mediatedAdNetworkType, m_sdkVersion, m_adapterVersion)

struct IronSourcePlatformAdConfiguration : PlatformAdMediatorConfigurationOf<IronSourceMediatedAdNetworkConfiguration> {
    // Flags rather than IDs: the getters below need to know only whether a unit exists. All start
    // as false, so a new configuration offers no types.
    struct AdUnits { // those that the application behind a key has
        bool m_bannerStandard = false, m_bannerRectangle = false, m_interstitial = false, m_rewardedVideo = false;
    };

    explicit IronSourcePlatformAdConfiguration(RuntimePlatform platform)
        : PlatformAdMediatorConfigurationOf(Krell::AdProviderType::IronSource, platform)
    {}
    // Those that either application has.
    const std::vector<InterstitialType>& GetInterstitialTypes() const;
    // Standard comes before MediumRectangle, in a fixed order that doesn't depend on the
    // configuration. Empty when neither set has a banner.
    const std::vector<BannerType>& GetBannerTypes() const;

    // IronSourceAndroid reads one of these at its start, by consent, and uses the same one for the
    // mediator and the quality watcher.
    std::string m_appKey, m_restrictedAppKey; // for players who have agreed to personal adverts, and for the others
    // Named for IDs, but each holds the flags of one key: the first for m_appKey, the second for
    // m_restrictedAppKey.
    AdUnits m_adUnitIds, m_restrictedAdUnitIds;
    std::string m_googleAdMobUnitAdID;
    Version m_ironSourceVersion, m_adQualityVersion;

private:
    // Derived from the two sets of flags, so it isn't in the RECORD lists. It has to live in the
    // object because the getters return references.
    KeptTable<std::vector<InterstitialType>> m_interstitialTypes;
    KeptTable<std::vector<BannerType>> m_bannerTypes;
};
RECORD(IronSourcePlatformAdConfiguration::AdUnits, m_bannerStandard, m_bannerRectangle, m_interstitial, m_rewardedVideo)

struct IronSourceAndroidAdConfiguration : IronSourcePlatformAdConfiguration {
    IronSourceAndroidAdConfiguration() : IronSourcePlatformAdConfiguration(RuntimePlatform::Android) {}
    std::vector<std::string> m_additionalAndroidDependencies, m_additionalAndroidRepositories;
};
// Repeats the fields of the shared base before its own; a field added there needs an entry in both
// platforms' lists.
RECORD(IronSourceAndroidAdConfiguration, m_appKey, m_restrictedAppKey, m_adUnitIds, m_restrictedAdUnitIds,
       m_googleAdMobUnitAdID, m_ironSourceVersion, m_adQualityVersion, m_mediatedAdNetworkConfigurations,
       m_additionalAndroidDependencies, m_additionalAndroidRepositories)

struct IronSourceIOSAdConfiguration : IronSourcePlatformAdConfiguration {
    IronSourceIOSAdConfiguration() : IronSourcePlatformAdConfiguration(RuntimePlatform::IOS) {}
    bool m_useIronSourcePostbacks = false;
};
RECORD(IronSourceIOSAdConfiguration, m_appKey, m_restrictedAppKey, m_adUnitIds, m_restrictedAdUnitIds,
       m_googleAdMobUnitAdID, m_ironSourceVersion, m_adQualityVersion, m_mediatedAdNetworkConfigurations,
       m_useIronSourcePostbacks)

class IronSourceAdConfiguration : public AdProviderConfiguration {
    TYPE(IronSourceAdConfiguration)
public:
    IronSourceAdConfiguration() : AdProviderConfiguration(Krell::AdProviderType::IronSource) {}
    Platforms PlatformAdProviderConfigurations() const override
    {
        // Hands out pointers to its own members, Android first; they stay valid as long as this
        // configuration does.
        return {&m_androidAdProviderConfiguration, &m_iOSAdProviderConfiguration};
    }

    // Plain text for the whole configuration; the platforms keep their own m_ironSourceVersion as
    // a Version.
    std::string m_version;
    // Has to be true for the quality watcher to start at all. Options given at the start can still
    // switch it off, but can't switch it on against this.
    bool m_useAdQuality = false; // watches what is shown
    IronSourceAndroidAdConfiguration m_androidAdProviderConfiguration;
    IronSourceIOSAdConfiguration m_iOSAdProviderConfiguration;
};

} // namespace Krell
