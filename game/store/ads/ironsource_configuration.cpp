#include "game/store/ads/ironsource_configuration.h"

namespace Krell {

DESCRIBE(IronSourceAdConfiguration, AdProviderConfiguration)
{
    MEMBERS(m_version, m_useAdQuality, m_androidAdProviderConfiguration, m_iOSAdProviderConfiguration)
}

std::vector<const MediatedAdNetworkConfiguration*>
IronSourcePlatformAdConfiguration::MediatedAdNetworkConfigurations() const
{
    return Utility::GetConvertedReadOnlyMediatedAdNetworkConfigurations(m_mediatedAdNetworkConfigurations);
}

std::vector<InterstitialType> IronSourcePlatformAdConfiguration::GetInterstitialTypes() const
{
    bool hasStandard = m_adUnitIds.m_interstitial || m_restrictedAdUnitIds.m_interstitial;
    return hasStandard ? std::vector{InterstitialType::Standard} : std::vector<InterstitialType>();
}

std::vector<BannerType> IronSourcePlatformAdConfiguration::GetBannerTypes() const
{
    std::vector<BannerType> types;
    if (m_adUnitIds.m_bannerStandard || m_restrictedAdUnitIds.m_bannerStandard) types.push_back(BannerType::Standard);
    if (m_adUnitIds.m_bannerRectangle || m_restrictedAdUnitIds.m_bannerRectangle)
        types.push_back(BannerType::MediumRectangle);
    return types;
}

} // namespace Krell
