/*
 * Answers what an AppLovin MAX configuration holds for a platform: the unit for a type and a state
 * of consent, the types that have units, and the settings of a mediated network. The unit getters
 * choose the normal or the restricted list by consent and leave the search to UnitOf. Validate
 * goes through the same lists and logs mistakes without changing or rejecting anything.
 */
#include "game/store/ads/applovin_max_configuration.h"

namespace Krell {

DESCRIBE(AppLovinMaxConfiguration, AdProviderConfiguration)
{
    MEMBERS(m_sdkKey, m_restrictedSDKKey, m_enableMediationDebugger, m_androidAdProviderConfiguration,
            m_iOSAdProviderConfiguration)
}
DESCRIBE(AppLovinMaxGameData, GameData) {}
DESCRIBE(AppLovinMaxMediatedEngineVendorAdsGameData, GameData) { MEMBERS(m_privacyMode) }

using Configuration = AppLovinMaxPlatformConfiguration;

// The first unit of the type wins, so a later duplicate is never returned. With no match it logs
// an error and returns an empty string, which callers have to expect.
template<class T>
static std::string UnitOf(T type, const std::vector<TypeAdUnitID<T>>& units, const Configuration& configuration)
{
    for (auto& unit : units)
        if (unit.Type == type) return unit.AdUnitID;
    Utility::LogError(configuration.LogPrefix(), "No ad unit ID set for " + std::string(NameOf(type)) + " type.");
    return {};
}
std::string Configuration::GetInterstitialAdUnitID(InterstitialType type, bool consented) const
{
    return UnitOf(type, consented ? m_interstitialAdUnitIDs : m_interstitialRestrictedAdUnitIDs, *this);
}
std::string Configuration::GetBannerAdUnitID(BannerType type, bool consented) const
{
    return UnitOf(type, consented ? m_bannerAdUnitIDs : m_bannerRestrictedAdUnitIDs, *this);
}

// Joins both lists, whatever the player's consent. A type found here may therefore have a unit in
// one list only, and asking for it with the other consent gives an empty string.
const std::vector<InterstitialType>& Configuration::GetInterstitialTypes() const
{
    return m_interstitialTypes.Get(
        [this] { return Utility::GetAdTypes(m_interstitialAdUnitIDs, m_interstitialRestrictedAdUnitIDs); });
}
const std::vector<BannerType>& Configuration::GetBannerTypes() const
{
    return m_bannerTypes.Get([this] { return Utility::GetAdTypes(m_bannerAdUnitIDs, m_bannerRestrictedAdUnitIDs); });
}

// Null when the network isn't configured. The pointer leads into the vector, so it holds only
// while that list stays unchanged.
const AppLovinMaxMediatedNetworkConfiguration* Configuration::GetNetworkConfiguration(MediatedAdNetworkType type) const
{
    for (auto& network : m_mediatedAdNetworkConfigurations)
        if (network.m_mediatedAdNetworkType == type) return &network;
    return nullptr;
}

void Configuration::Validate()
{
    auto log = [&](std::string_view message) { Utility::LogError(LogPrefix(), message); };
    // Compares each unit with those before it, so the first of a type passes and each repeat is
    // logged: three units of one type give two messages.
    auto checkUnits = [&](auto& units) {
        for (auto unit = units.begin(); unit != units.end(); ++unit)
            if (std::any_of(units.begin(), unit, [&](auto& other) { return other.Type == unit->Type; }))
                log("You have more than one ad unit ID set for " + std::string(NameOf(unit->Type)) + " type.");
    };
    checkUnits(m_interstitialAdUnitIDs);
    checkUnits(m_interstitialRestrictedAdUnitIDs);
    checkUnits(m_bannerAdUnitIDs);
    checkUnits(m_bannerRestrictedAdUnitIDs);
    auto& version = m_appLovinMaxVersion.ToString();
    if (IsBlank(version) || version == Version::DefaultString) log("You need to set a version of the ad mediator sdk.");
    if (m_googleAdMobUnitAdID.empty() && GetNetworkConfiguration(MediatedAdNetworkType::GoogleAdMob))
        log("The Google AdMob unit ad ID needs to be set if you're using GoogleAdMob as mediated ad network.");
}

} // namespace Krell
