#include "game/store/ads/ad_format_provider.h"

namespace Krell {

DESCRIBE(BannerProviderGameData, GameData) {}

AdFormatProvider::AdFormatProvider(Krell::AdFormatType format, AdSettings& adSettings,
                                   const AdProviderConfiguration& configuration,
                                   const PlatformAdProviderConfiguration& platformConfiguration, AdCallback& adCallback,
                                   const GameDataProvider& gameDataProvider)
    : AdFormatType(format), m_adSettings(adSettings), m_configuration(configuration),
      m_platformConfiguration(platformConfiguration), m_adCallback(adCallback), m_gameDataProvider(gameDataProvider)
{}
std::string AdFormatProvider::LogPrefix() const
{
    return Format("{0} [{1}]", m_configuration.LogPrefix(), NameOf(AdFormatType));
}

void AdFormatProvider::Enable()
{
    if (IsGameDataMissing()) return;
    m_isEnabled = true;
    InternalEnable();
}
void AdFormatProvider::Disable()
{
    InternalDisable();
    m_isEnabled = false;
}

// --- told by the native side -----------------------------------------------------------------------------------------

void AdFormatProvider::Shown(Type type)
{
    if (!IsHeard(type)) return;
    m_adCallback.FireOnShown(m_configuration.AdProviderType, AdFormatType, type);
    InternalOnShown();
}
void AdFormatProvider::Hidden(Type type)
{
    if (!IsHeard(type)) return;
    m_adCallback.FireOnHidden(m_configuration.AdProviderType, AdFormatType, type);
    InternalOnHidden();
}
void AdFormatProvider::Loaded(Text adNetwork, Type type)
{
    if (!IsHeard(type)) return;
    AdFormatProviderInfo info{m_configuration.AdProviderType, AdFormatType, adNetwork,
                              type.value_or(InterstitialType::Standard)};
    m_adCallback.FireOnLoaded(info);
    InternalOnLoaded(info);
}
void AdFormatProvider::LoadFailed(Text errorCode, Text errorMessage, Type type)
{
    if (!IsHeard(type)) return;
    m_adCallback.FireOnLoadFailed(m_configuration.AdProviderType, AdFormatType, type, errorCode, errorMessage);
    InternalOnLoadFailed(errorCode, errorMessage);
}
void AdFormatProvider::Clicked(Type type)
{
    if (!IsHeard(type)) return;
    m_adCallback.FireOnClicked(m_configuration.AdProviderType, AdFormatType, type);
    InternalOnClicked();
}
void AdFormatProvider::Error(Text errorCode, Text errorMessage, Type type)
{
    if (!IsHeard(type)) return;
    m_adCallback.FireOnError(m_configuration.AdProviderType, AdFormatType, type, errorCode, errorMessage);
    InternalOnError(errorCode, errorMessage);
}
void AdFormatProvider::Revenue(double revenue, Text revenuePrecision, Text networkName, Type type)
{
    if (IsHeard(type))
        m_adCallback.FireOnRevenue(m_configuration.AdProviderType, AdFormatType, type, revenue, revenuePrecision,
                                   networkName);
}

// --- interstitials ---------------------------------------------------------------------------------------------------

bool InterstitialProvider::IsHeard(Type type) const
{
    return IsEnabled() && (!type || IsInterstitialTypeEnabled(*type));
}
void InterstitialProvider::InternalEnable()
{
    m_typeEnableUpdated =
        m_adSettings.OnInterstitialTypeEnableUpdated.Add([this](InterstitialType type) { OnTypeEnableUpdated(type); });
    for (auto type : InterstitialTypes()) OnTypeEnableUpdated(type);
}
void InterstitialProvider::InternalDisable() { m_typeEnableUpdated = {}; }
void InterstitialProvider::InternalDeinitialise()
{
    for (auto type : InterstitialTypes()) SetTypeEnabled(type, false);
}
void InterstitialProvider::OnTypeEnableUpdated(InterstitialType type)
{
    bool enable = m_adSettings.IsInterstitialEnabled(type);
    if (std::ranges::count(InterstitialTypes(), type) && enable != IsInterstitialTypeEnabled(type))
        SetTypeEnabled(type, enable);
}
void InterstitialProvider::SetTypeEnabled(InterstitialType type, bool isEnabled)
{
    if (isEnabled) {
        m_enabledTypes.insert(type);
        InternalInterstitialTypeEnable(type);
    } else {
        m_enabledTypes.erase(type);
        InternalInterstitialTypeDisable(type);
    }
}

std::optional<InterstitialType> InterstitialProvider::InterstitialTypeFromName(std::string_view name) const
{
    auto type = ValueOf<InterstitialType>(name);
    return type && std::ranges::count(InterstitialTypes(), *type) ? type : std::nullopt;
}
void InterstitialProvider::Load(InterstitialType type)
{
    if (IsHeard(type) && !IsLoaded(type)) InternalLoad(type);
}
void InterstitialProvider::Show(InterstitialType type)
{
    if (IsLoaded(type)) InternalShow(type);
}
bool InterstitialProvider::IsLoaded(InterstitialType type) const { return IsHeard(type) && InternalIsLoaded(type); }

// --- rewarded videos -------------------------------------------------------------------------------------------------

void RewardedVideoProvider::Show(const std::optional<std::string>& identifier)
{
    if (!IsAvailable()) return;
    m_isRewardReceived = m_isSuccess = false;
    InternalShow(identifier);
}
void RewardedVideoProvider::ReceivedReward(bool isSuccess)
{
    if (!IsEnabled()) return;
    m_isRewardReceived = true;
    m_isSuccess = isSuccess;
    if (!m_isShown) ReportReward();
    InternalReceivedReward(isSuccess);
}
void RewardedVideoProvider::InternalOnHidden()
{
    m_isShown = false;
    if (m_isRewardReceived) ReportReward();
}
void RewardedVideoProvider::ReportReward()
{
    m_adCallback.FireOnReceivedReward(m_configuration.AdProviderType, m_isSuccess);
}

// --- banners ---------------------------------------------------------------------------------------------------------

void BannerProvider::Show(BannerType type)
{
    if (IsEnabled() && !IsShown(type)) InternalShow(type);
}
void BannerProvider::Hide(BannerType type)
{
    if (IsShown(type)) InternalHide(type);
}
void BannerProvider::InternalDisable()
{
    for (auto type : BannerTypes())
        if (InternalIsShown(type)) InternalHide(type);
}

} // namespace Krell
