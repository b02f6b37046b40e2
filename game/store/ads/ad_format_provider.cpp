#include "game/store/ads/ad_format_provider.h"

namespace Krell {

DESCRIBE(BannerProviderGameData, GameData) {}

std::string AdFormatProvider::LogPrefix() const
{
    return m_provider.LogPrefix() + " [" + std::string(NameOf(m_format)) + "]";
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
    Callback().FireOnShown(m_provider.Type(), m_format, type);
    InternalOnShown();
}
void AdFormatProvider::Hidden(Type type)
{
    if (!IsHeard(type)) return;
    Callback().FireOnHidden(m_provider.Type(), m_format, type);
    InternalOnHidden();
}
void AdFormatProvider::Loaded(Text adNetwork, Type type)
{
    if (!IsHeard(type)) return;
    AdFormatProviderInfo info{m_provider.Type(), m_format, adNetwork, type.value_or(InterstitialType::Standard)};
    Callback().FireOnLoaded(info);
    InternalOnLoaded(info);
}
void AdFormatProvider::LoadFailed(Text errorCode, Text errorMessage, Type type)
{
    if (!IsHeard(type)) return;
    Callback().FireOnLoadFailed(m_provider.Type(), m_format, type, errorCode, errorMessage);
    InternalOnLoadFailed(errorCode, errorMessage);
}
void AdFormatProvider::Clicked(Type type)
{
    if (!IsHeard(type)) return;
    Callback().FireOnClicked(m_provider.Type(), m_format, type);
    InternalOnClicked();
}
void AdFormatProvider::Error(Text errorCode, Text errorMessage, Type type)
{
    if (!IsHeard(type)) return;
    Callback().FireOnError(m_provider.Type(), m_format, type, errorCode, errorMessage);
    InternalOnError(errorCode, errorMessage);
}
void AdFormatProvider::Revenue(double revenue, Text revenuePrecision, Text networkName, Type type)
{
    if (IsHeard(type))
        Callback().FireOnRevenue(m_provider.Type(), m_format, type, revenue, revenuePrecision, networkName);
}

// --- interstitials ---------------------------------------------------------------------------------------------------

bool InterstitialProvider::IsHeard(Type type) const
{
    return IsEnabled() && (!type || IsInterstitialTypeEnabled(*type));
}
void InterstitialProvider::InternalEnable()
{
    m_typeEnableUpdated = m_provider.Advertisement().AdSettings().OnInterstitialTypeEnableUpdated.Add(
        [this](InterstitialType type) { OnTypeEnableUpdated(type); });
    for (auto type : InterstitialTypes()) OnTypeEnableUpdated(type);
}
void InterstitialProvider::InternalDisable() { m_typeEnableUpdated = {}; }
void InterstitialProvider::Deinitialise()
{
    for (auto type : InterstitialTypes()) DisableType(type);
}
void InterstitialProvider::OnTypeEnableUpdated(InterstitialType type)
{
    if (!std::ranges::count(InterstitialTypes(), type)) return;
    if (m_provider.Advertisement().AdSettings().IsInterstitialEnabled(type))
        m_enabledTypes.insert(type);
    else
        DisableType(type);
}
void InterstitialProvider::DisableType(InterstitialType type)
{
    if (m_enabledTypes.erase(type)) InternalInterstitialTypeDisable(type);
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
void RewardedVideoProvider::ReportReward() { Callback().OnReceivedReward.Fire(m_provider.Type(), m_isSuccess); }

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
