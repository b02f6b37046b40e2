#include "game/store/ads/ironsource_formats.h"
#include "engine/app/time.h"
#include "engine/bridge/bridge.h"
#include "game/store/ads/ad_listeners.h"
#include "game/store/ads/ironsource.h"

namespace Krell {

static constexpr const char* kBanner = "com.ostrel.qxadvertisement.ironsource.IronSourceBannerProvider";
static constexpr const char* kInterstitial = "com.ostrel.qxadvertisement.ironsource.IronSourceInterstitialProvider";
static constexpr const char* kVideo = "com.ostrel.qxadvertisement.ironsource.IronSourceRewardedVideoProvider";
static constexpr std::nullptr_t kNoPlacement = nullptr;

// --- banners ---------------------------------------------------------------------------------------------------------

IronSourceAndroidBannerProvider::IronSourceAndroidBannerProvider(IronSourceAndroid& provider)
    : BannerProvider(provider), m_gameData(provider.Advertisement().GetGameData<BannerProviderGameData>())
{
    for (auto type : provider.Platform().GetBannerTypes()) m_enabledTypeList[type] = false;
}

static int NativeType(BannerType type) { return type == BannerType::MediumRectangle ? 1 : 0; }

std::vector<BannerType> IronSourceAndroidBannerProvider::BannerTypes() const
{
    std::vector<BannerType> types;
    for (auto& [type, isEnabled] : m_enabledTypeList) types.push_back(type);
    return types;
}

void IronSourceAndroidBannerProvider::InternalEnable()
{
    m_listener = Listen<AdFormatProviderListener>("IronSourceBannerProviderListener", *m_provider.Listener(), *this);
    for (auto& [type, isEnabled] : m_enabledTypeList) {
        auto size = Utility::TryGetBannerSize(LogPrefix(), type);
        if (!size) continue;
        isEnabled = true;
        Bridge::Class(kBanner).Call("Host_CreateBannerAd", NativeType(type), m_gameData->IsPlacedAtTheBottom(type),
                                    size->width, size->height, m_listener->Name());
    }
}
void IronSourceAndroidBannerProvider::InternalDisable()
{
    BannerProvider::InternalDisable();
    Destroy(std::exchange(m_listener, nullptr));
    for (auto& [type, isEnabled] : m_enabledTypeList) isEnabled = false;
}

bool IronSourceAndroidBannerProvider::IsTypeEnabled(BannerType type) const
{
    auto known = m_enabledTypeList.find(type);
    if (known != m_enabledTypeList.end()) return known->second;
    Utility::LogError(LogPrefix(), "Can't find native banner provider of " + std::string(NameOf(type)) + " type.");
    return false;
}
bool IronSourceAndroidBannerProvider::InternalIsShown(BannerType type) const
{
    return IsTypeEnabled(type) && Bridge::Class(kBanner).Call<bool>("Host_IsShown", NativeType(type));
}
void IronSourceAndroidBannerProvider::InternalShow(BannerType type)
{
    if (IsTypeEnabled(type)) Bridge::Class(kBanner).Call("Host_Show", NativeType(type), kNoPlacement);
}
void IronSourceAndroidBannerProvider::InternalHide(BannerType type)
{
    if (IsTypeEnabled(type)) Bridge::Class(kBanner).Call("Host_Hide", NativeType(type));
}

// --- interstitials ---------------------------------------------------------------------------------------------------

IronSourceAndroidInterstitialProvider::IronSourceAndroidInterstitialProvider(IronSourceAndroid& provider)
    : InterstitialProvider(provider)
{}

std::vector<InterstitialType> IronSourceAndroidInterstitialProvider::InterstitialTypes() const
{
    return static_cast<IronSourceAndroid&>(m_provider).Platform().GetInterstitialTypes();
}

void IronSourceAndroidInterstitialProvider::InternalEnable()
{
    m_listener =
        Listen<InterstitialProviderListener>("IronSourceInterstitialProviderListener", *m_provider.Listener(), *this);
    Bridge::Class(kInterstitial).Call("Host_SetListenerName", m_listener->Name());
    InterstitialProvider::InternalEnable();
    m_load = m_reloadTimer.Load.Add([this] { InternalLoad(InterstitialType::Standard); });
    m_reloadTimer.Enable();
}
void IronSourceAndroidInterstitialProvider::InternalDisable()
{
    m_load = {};
    m_reloadTimer.Disable();
    InterstitialProvider::InternalDisable();
    Destroy(std::exchange(m_listener, nullptr));
}

void IronSourceAndroidInterstitialProvider::InternalLoad(InterstitialType type)
{
    if (IsInterstitialTypeEnabled(type)) Bridge::Class(kInterstitial).Call("Host_Load");
}
void IronSourceAndroidInterstitialProvider::InternalShow(InterstitialType)
{
    Bridge::Class(kInterstitial).Call("Host_Show", kNoPlacement);
}
bool IronSourceAndroidInterstitialProvider::InternalIsLoaded(InterstitialType) const
{
    return Bridge::Class(kInterstitial).Call<bool>("Host_IsAvailable", kNoPlacement);
}

// --- rewarded videos -------------------------------------------------------------------------------------------------

IronSourceAndroidRewardedVideoProvider::IronSourceAndroidRewardedVideoProvider(IronSourceAndroid& provider)
    : RewardedVideoProvider(provider)
{}

void IronSourceAndroidRewardedVideoProvider::InternalEnable()
{
    m_listener =
        Listen<RewardedVideoProviderListener>("IronSourceRewardedVideoProviderListener", *m_provider.Listener(), *this);
    Bridge::Class(kVideo).Call("Host_SetListenerName", m_listener->Name());
}
void IronSourceAndroidRewardedVideoProvider::InternalDisable()
{
    Destroy(std::exchange(m_listener, nullptr));
    Bridge::Class(kVideo).Call("Host_Clear");
}
bool IronSourceAndroidRewardedVideoProvider::InternalIsAvailable() const
{
    return Bridge::Class(kVideo).Call<bool>("Host_IsAvailable", kNoPlacement);
}
void IronSourceAndroidRewardedVideoProvider::InternalShow(const std::optional<std::string>& identifier)
{
    Routines::Stop(m_waitForFailingReceivedReward); // it would speak of the earlier video
    Routines::Stop(m_waitUntilShown);
    m_waitUntilShown = StartRoutine(WaitUntilShown());
    Bridge::Class(kVideo).Call("Host_Show", identifier);
}
Routine IronSourceAndroidRewardedVideoProvider::WaitUntilShown()
{
    for (float waited = 0; waited < 10; waited += Time::UnscaledDelta()) // not while a video hides the game
        co_await NextFrame();
    ReceivedReward(false);
}
void IronSourceAndroidRewardedVideoProvider::InternalOnShown()
{
    Routines::Stop(m_waitUntilShown);
    RewardedVideoProvider::InternalOnShown();
}
void IronSourceAndroidRewardedVideoProvider::InternalOnError(Text, Text)
{
    if (m_waitUntilShown) ReceivedReward(false);
}

void IronSourceAndroidRewardedVideoProvider::InternalOnHidden()
{
    RewardedVideoProvider::InternalOnHidden();
    if (!IsRewardReceived()) m_waitForFailingReceivedReward = StartRoutine(WaitForFailingReceivedReward());
}
Routine IronSourceAndroidRewardedVideoProvider::WaitForFailingReceivedReward()
{
    co_await Seconds(2);
    ReceivedReward(false);
}
void IronSourceAndroidRewardedVideoProvider::InternalReceivedReward(bool)
{
    Routines::Stop(m_waitUntilShown);
    Routines::Stop(m_waitForFailingReceivedReward);
}

} // namespace Krell
