/*
 * Shows IronSource banners, interstitials and rewarded videos on Android by calling one Java class
 * per format. Calls go out through the bridge; answers come back to a listener, whose object name
 * the native class is given when the format is enabled, so enabling has to come before loading or
 * showing. Interstitials follow a reload timer that is told of each closing, load and failure.
 * Rewarded videos add two waits that turn silence into a refusal, so that whoever asked for a
 * video gets an answer.
 */
#include "game/store/ads/ironsource_formats.h"
#include "engine/app/time.h"
#include "engine/bridge/bridge.h"
#include "game/store/ads/ironsource.h"

namespace Krell {

DESCRIBE(IronSourceBannerProviderListener, AdFormatProviderListener) {}
DESCRIBE(IronSourceInterstitialProviderListener, InterstitialProviderListener) {}
DESCRIBE(IronSourceRewardedVideoProviderListener, RewardedVideoProviderListener) {}

static constexpr const char* kBanner = "com.ostrel.qxadvertisement.ironsource.IronSourceBannerProvider";
static constexpr const char* kInterstitial = "com.ostrel.qxadvertisement.ironsource.IronSourceInterstitialProvider";
static constexpr const char* kVideo = "com.ostrel.qxadvertisement.ironsource.IronSourceRewardedVideoProvider";
static constexpr std::nullptr_t kNoPlacement = nullptr;

template<class L> static Ref<L> Listen(auto& provider)
{
    // The listener is handed a plain pointer to the provider, so each format pairs this call in
    // its enabling with EndListening for the same L in its disabling.
    auto listener = Utility::CreateAdFormatProviderListener<IronSourceListener, L>();
    listener->Setup(&provider);
    return listener;
}
template<class L> static void EndListening() { Utility::DestroyAdFormatProviderListener<IronSourceListener, L>(); }
static const IronSourceAndroidAdConfiguration& Platform(const PlatformAdProviderConfiguration& configuration)
{
    // Throws std::bad_cast if the provider was given another platform's configuration. For banners
    // that already happens during construction, since ConfiguredTypes fills a member.
    return dynamic_cast<const IronSourceAndroidAdConfiguration&>(configuration);
}

// --- banners ---------------------------------------------------------------------------------------------------------

std::map<BannerType, bool> IronSourceAndroidBannerProvider::ConfiguredTypes() const
{
    // Runs as the initialiser of m_enabledTypeList, so it may use the base class but not
    // m_gameData, which is declared later and doesn't exist yet.
    std::map<BannerType, bool> types;
    for (auto type : Platform(m_platformConfiguration).GetBannerTypes()) types[type] = false;
    return types;
}

static int NativeType(BannerType type)
{
    enum NativeBannerType { Unknown = 0, Banner = 0, MREC = 1 };
    // MediumRectangle goes out as 1 and whatever else as 0, so two other types would address the
    // same native banner.
    return type == BannerType::MediumRectangle ? MREC : Banner;
}

std::vector<BannerType> IronSourceAndroidBannerProvider::BannerTypes() const
{
    std::vector<BannerType> types;
    for (auto& [type, isEnabled] : m_enabledTypeList) types.push_back(type);
    return types;
}

void IronSourceAndroidBannerProvider::InternalEnable()
{
    auto listener = Listen<IronSourceBannerProviderListener>(*this);
    for (auto& [type, isEnabled] : m_enabledTypeList) {
        auto size = Utility::TryGetBannerSize(LogPrefix(), type);
        // A type without a size or a name keeps its false flag. Showing, hiding and asking about
        // it then never reach the native side, which has no such banner.
        if (!size || !TryGetBannerTypeName(type)) continue;
        isEnabled = true;
        Bridge::Class(kBanner).Call("Host_CreateBannerAd", NativeType(type), m_gameData->IsPlacedAtTheBottom(type),
                                    size->width, size->height, listener->Owner().Name());
    }
}
void IronSourceAndroidBannerProvider::InternalDisable()
{
    BannerProvider::InternalDisable();
    EndListening<IronSourceBannerProviderListener>();
    // The flags go last: InternalHide does nothing for a type whose flag is off, so any hiding
    // that must reach the native side has to happen before this loop.
    for (auto& [type, isEnabled] : m_enabledTypeList) isEnabled = false;
}

bool IronSourceAndroidBannerProvider::IsTypeEnabled(BannerType type) const
{
    auto known = m_enabledTypeList.find(type);
    // A configured type that is off answers false quietly; one that was never configured is logged
    // as well.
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

void IronSourceInterstitialProvider::InternalEnable()
{
    // The platform sets its listener first, so that the answer to the first load the timer asks
    // for has somewhere to go.
    InternalInterstitialEnable();
    InterstitialProvider::InternalEnable();
    m_load = m_reloadTimer.Load.Add([this] { LoadStandardInterstitial(); });
    m_reloadTimer.Enable();
}
void IronSourceInterstitialProvider::InternalDisable()
{
    // Cut before the timer is stopped, so that no further load can start from it while the format
    // shuts down.
    m_load = {};
    m_reloadTimer.Disable();
    InterstitialProvider::InternalDisable();
}

std::vector<InterstitialType> IronSourceAndroidInterstitialProvider::InterstitialTypes() const
{
    return Platform(m_platformConfiguration).GetInterstitialTypes();
}

void IronSourceAndroidInterstitialProvider::InternalInterstitialEnable()
{
    auto listener = Listen<IronSourceInterstitialProviderListener>(*this);
    Bridge::Class(kInterstitial).Call("Host_SetListenerName", listener->Owner().Name());
}
void IronSourceAndroidInterstitialProvider::InternalDisable()
{
    // The timer stops before the listener goes, the reverse of enabling; otherwise a load could be
    // started that nobody hears the end of.
    IronSourceInterstitialProvider::InternalDisable();
    EndListening<IronSourceInterstitialProviderListener>();
}

void IronSourceAndroidInterstitialProvider::InternalLoad(InterstitialType type)
{
    // The type only decides whether to load at all. The native calls carry none, so there is a
    // single interstitial, whichever type is asked for.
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

void IronSourceRewardedVideoProvider::InternalShow(const std::optional<std::string>&)
{
    Routines::Stop(m_waitForFailingReceivedRewardCoroutine); // it would speak of the earlier video
    Routines::Stop(m_waitUntilShown);
    // With the older wait stopped, the ten seconds count from the latest request and only one
    // refusal can come of it.
    m_waitUntilShown = StartRoutine(WaitUntilShown());
}
Routine IronSourceRewardedVideoProvider::WaitUntilShown()
{
    // Adds up frame times instead of using one long delay, so the count advances only while the
    // game itself gets frames: at 0.02 seconds a frame it takes about 500 of them.
    for (float waited = 0; waited < WaitUntilShownSeconds; waited += Time::UnscaledDelta())
        co_await NextFrame(); // there is none while a video hides the game
    ReceivedReward(false);
}
void IronSourceRewardedVideoProvider::InternalOnShown()
{
    Routines::Stop(m_waitUntilShown);
    RewardedVideoProvider::InternalOnShown();
}
void IronSourceRewardedVideoProvider::InternalOnError(Text, Text)
{
    // An error is an answer only while a requested video has yet to appear. At other times, say
    // when a load in the background fails, nobody is to be refused.
    if (m_waitUntilShown) ReceivedReward(false);
}

void IronSourceRewardedVideoProvider::InternalOnHidden()
{
    RewardedVideoProvider::InternalOnHidden();
    // The closing may be reported before the reward, so a missing reward isn't refused at once but
    // given WaitForFailingReceivedRewardSeconds to arrive.
    if (!IsRewardReceived()) m_waitForFailingReceivedRewardCoroutine = StartRoutine(WaitForFailingReceivedReward());
}
Routine IronSourceRewardedVideoProvider::WaitForFailingReceivedReward()
{
    co_await Seconds(WaitForFailingReceivedRewardSeconds);
    ReceivedReward(false);
}
void IronSourceRewardedVideoProvider::InternalReceivedReward(bool)
{
    // Any answer, yes or no, ends both waits, so that neither adds a late refusal to it.
    Routines::Stop(m_waitUntilShown);
    Routines::Stop(m_waitForFailingReceivedRewardCoroutine);
}

void IronSourceAndroidRewardedVideoProvider::InternalEnable()
{
    auto listener = Listen<IronSourceRewardedVideoProviderListener>(*this);
    Bridge::Class(kVideo).Call("Host_SetListenerName", listener->Owner().Name());
}
void IronSourceAndroidRewardedVideoProvider::InternalDisable()
{
    EndListening<IronSourceRewardedVideoProviderListener>();
    Bridge::Class(kVideo).Call("Host_Clear");
}
bool IronSourceAndroidRewardedVideoProvider::InternalIsAvailable() const
{
    return Bridge::Class(kVideo).Call<bool>("Host_IsAvailable", kNoPlacement);
}
void IronSourceAndroidRewardedVideoProvider::InternalShow(const std::optional<std::string>& identifier)
{
    // The wait has to run before the native call: InternalOnError ignores errors without it, and a
    // failure reported at once would be lost.
    IronSourceRewardedVideoProvider::InternalShow(identifier);
    Bridge::Class(kVideo).Call("Host_Show", identifier);
}

} // namespace Krell
