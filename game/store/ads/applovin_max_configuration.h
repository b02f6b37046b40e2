// What an AppLovin MAX provider would have to know. This platform has none: a configuration that names it makes the
// advert system say so.
#pragma once
#include "game/store/ads/ad_configuration.h"

namespace Krell {

using InterstitialAdUnitID = TypeAdUnitID<InterstitialType>;
using BannerAdUnitID = TypeAdUnitID<BannerType>;
RECORD(InterstitialAdUnitID, Type, AdUnitID)
RECORD(BannerAdUnitID, Type, AdUnitID)

struct AppLovinMaxMediatedNetworkConfiguration : MediatedAdNetworkConfiguration {
    AppLovinMaxMediatedNetworkConfiguration() : MediatedAdNetworkConfiguration(AdProviderType::AppLovinMax) {}
    Version m_adapterVersion;
};
// m_mediatedAdNetworkType comes from the base; it is what GetNetworkConfiguration compares.
RECORD(AppLovinMaxMediatedNetworkConfiguration, m_mediatedAdNetworkType, m_adapterVersion)

struct AppLovinMaxPlatformConfiguration : PlatformAdMediatorConfigurationOf<AppLovinMaxMediatedNetworkConfiguration> {
    explicit AppLovinMaxPlatformConfiguration(RuntimePlatform platform)
        : PlatformAdMediatorConfigurationOf(Krell::AdProviderType::AppLovinMax, platform)
    {}
    // Empty when no unit shows that.
    std::string GetInterstitialAdUnitID(InterstitialType type, bool consented) const;
    // Consent picks the list, and there is no falling back to the other one when the type is
    // missing there.
    std::string GetBannerAdUnitID(BannerType type, bool consented) const;
    // Unlike the two getters above, this one logs nothing when the ID is empty.
    std::string GetRewardedVideoAdUnitID(bool consented) const
    {
        return consented ? m_rewardedVideoAdUnitID : m_rewardedVideoRestrictedAdUnitID;
    }
    // Types from the normal and the restricted list together, each once. Banner units {Standard}
    // and restricted units {MediumRectangle, Standard} give {Standard, MediumRectangle} from
    // GetBannerTypes.
    const std::vector<InterstitialType>& GetInterstitialTypes() const;
    const std::vector<BannerType>& GetBannerTypes() const;
    const AppLovinMaxMediatedNetworkConfiguration* GetNetworkConfiguration(MediatedAdNetworkType type) const;
    void Validate() override; // logs what an author should mend

    // Validate complains while this is blank or still equals Version::DefaultString.
    Version m_appLovinMaxVersion;
    // For players who have agreed to personal adverts, and for the others.
    std::vector<InterstitialAdUnitID> m_interstitialAdUnitIDs, m_interstitialRestrictedAdUnitIDs;
    // At most one unit for each type belongs in each list; Validate reports repeats, and the
    // lookup uses the first.
    std::vector<BannerAdUnitID> m_bannerAdUnitIDs, m_bannerRestrictedAdUnitIDs;
    std::string m_rewardedVideoAdUnitID, m_rewardedVideoRestrictedAdUnitID;
    // Needed only when GoogleAdMob is among the mediated networks; Validate logs an error if it is
    // empty then.
    std::string m_googleAdMobUnitAdID;

private:
    // Worked out from the unit lists by GetInterstitialTypes, and so absent from the RECORD lists
    // below. The getter returns a reference, so the result has to live in the object.
    KeptTable<std::vector<InterstitialType>> m_interstitialTypes;
    KeptTable<std::vector<BannerType>> m_bannerTypes;
};

struct AppLovinMaxAndroidConfiguration : AppLovinMaxPlatformConfiguration {
    AppLovinMaxAndroidConfiguration() : AppLovinMaxPlatformConfiguration(RuntimePlatform::Android) {}
    bool m_optimiseAdMobLoading = false;
};
// Names the inherited fields as well as its own, so a field added to the shared base has to be
// entered here and in the iOS list separately.
RECORD(AppLovinMaxAndroidConfiguration, m_appLovinMaxVersion, m_interstitialAdUnitIDs,
       m_interstitialRestrictedAdUnitIDs, m_bannerAdUnitIDs, m_bannerRestrictedAdUnitIDs, m_rewardedVideoAdUnitID,
       m_rewardedVideoRestrictedAdUnitID, m_googleAdMobUnitAdID, m_mediatedAdNetworkConfigurations,
       m_optimiseAdMobLoading)

struct AppLovinMaxIOSConfiguration : AppLovinMaxPlatformConfiguration {
    AppLovinMaxIOSConfiguration() : AppLovinMaxPlatformConfiguration(RuntimePlatform::IOS) {}
};
RECORD(AppLovinMaxIOSConfiguration, m_appLovinMaxVersion, m_interstitialAdUnitIDs, m_interstitialRestrictedAdUnitIDs,
       m_bannerAdUnitIDs, m_bannerRestrictedAdUnitIDs, m_rewardedVideoAdUnitID, m_rewardedVideoRestrictedAdUnitID,
       m_googleAdMobUnitAdID, m_mediatedAdNetworkConfigurations)

class AppLovinMaxConfiguration : public AdProviderConfiguration {
    TYPE(AppLovinMaxConfiguration)
public:
    AppLovinMaxConfiguration() : AdProviderConfiguration(Krell::AdProviderType::AppLovinMax) {}
    // Consent chooses the key as it chooses the units, so a caller should pass the same value to
    // both.
    std::string GetSDKKey(bool consented) const { return consented ? m_sdkKey : m_restrictedSDKKey; }
    static bool EnableMediationDebugger() { return false; } // whatever the asset says
    Platforms PlatformAdProviderConfigurations() const override
    {
        // Points at this object's own members, Android first: the pointers are not to be deleted
        // and end with the configuration.
        return {&m_androidAdProviderConfiguration, &m_iOSAdProviderConfiguration};
    }

    std::string m_sdkKey, m_restrictedSDKKey;
    // Described along with the other members, but EnableMediationDebugger returns false without
    // reading it.
    bool m_enableMediationDebugger = false;
    AppLovinMaxAndroidConfiguration m_androidAdProviderConfiguration;
    AppLovinMaxIOSConfiguration m_iOSAdProviderConfiguration;
};

class AppLovinMaxGameData : public GameData {
    TYPE(AppLovinMaxGameData)
public:
    // Has no default, so a game that uses this data must derive a class and answer for its player.
    virtual bool IsRestrictedAge() const = 0;
};

enum class EngineVendorAdsPrivacyMode { None, Mixed, App };
ENUM(EngineVendorAdsPrivacyMode, None, Mixed, App)
class AppLovinMaxMediatedEngineVendorAdsGameData : public GameData {
    TYPE(AppLovinMaxMediatedEngineVendorAdsGameData)
public:
    // Mixed applies until an asset sets something else, not the enum's first value, None.
    EngineVendorAdsPrivacyMode m_privacyMode = EngineVendorAdsPrivacyMode::Mixed;
};

} // namespace Krell
