/*
 * Works out which interstitial and banner types the IronSource applications can show, from the
 * flags kept for the normal and the restricted key. A type counts when either has it, whatever the
 * player's consent.
 */
#include "game/store/ads/ironsource_configuration.h"

namespace Krell {

DESCRIBE(IronSourceAdConfiguration, AdProviderConfiguration)
{
    MEMBERS(m_version, m_useAdQuality, m_androidAdProviderConfiguration, m_iOSAdProviderConfiguration)
}

const std::vector<InterstitialType>& IronSourcePlatformAdConfiguration::GetInterstitialTypes() const
{
    return m_interstitialTypes.Get([this] {
        bool hasStandard = m_adUnitIds.m_interstitial || m_restrictedAdUnitIds.m_interstitial;
        return hasStandard ? std::vector{InterstitialType::Standard} : std::vector<InterstitialType>();
    });
}

const std::vector<BannerType>& IronSourcePlatformAdConfiguration::GetBannerTypes() const
{
    return m_bannerTypes.Get([this] {
        // Takes a pointer to one of the flags and reads it in both sets: m_bannerRectangle set
        // only for the restricted key still yields MediumRectangle.
        auto either = [this](bool AdUnits::*unit) { return m_adUnitIds.*unit || m_restrictedAdUnitIds.*unit; };
        std::vector<BannerType> types;
        if (either(&AdUnits::m_bannerStandard)) types.push_back(BannerType::Standard);
        if (either(&AdUnits::m_bannerRectangle)) types.push_back(BannerType::MediumRectangle);
        return types;
    });
}

} // namespace Krell
