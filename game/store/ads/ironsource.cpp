#include "game/store/ads/ironsource.h"
#include "engine/bridge/bridge.h"
#include "game/store/ads/ad_listeners.h"
#include "game/store/ads/ironsource_formats.h"

namespace Krell {

static constexpr const char* kPlugin = "com.ostrel.qxadvertisement.QXAdvertisement";
static constexpr const char* kMediator = "com.ostrel.qxadvertisement.ironsource.IronSourceAdMediator";
static constexpr const char* kQuality = "com.ostrel.qxadvertisement.ironsource.IronSourceAdQuality";
static constexpr const char* kSdk = "com.ironsource.mediationsdk.IronSource";
static constexpr const char* kAudienceNetwork = "com.facebook.ads.AdSettings";
static constexpr const char* kActivity = "com.ostrel.qxadvertisement.ironsource.IronSourceAdMediatorActivity";

static void SetMetaData(const char* key, const char* value) { Bridge::Class(kSdk).Call("setMetaData", key, value); }
static void SetMetaData(const char* key, bool value) { SetMetaData(key, value ? "true" : "false"); }

// --- the networks ----------------------------------------------------------------------------------------------------

namespace {
// What each network calls it that the player gets no personal adverts.
const std::map<MediatedAdNetworkType, std::vector<const char*>> kRestrictedKeys = {
    {MediatedAdNetworkType::GoogleAdMob, {"AdMob_TFCD", "AdMob_TFUA"}},
    {MediatedAdNetworkType::AppLovin, {"AppLovin_AgeRestrictedUser"}},
    {MediatedAdNetworkType::Fyber, {"DT_IsChild", "DT_COPPA"}},
    {MediatedAdNetworkType::FacebookAudienceNetwork, {}}, // has a setting of its own
    {MediatedAdNetworkType::EngineVendorAds, {"EngineVendorAds_coppa"}},
    {MediatedAdNetworkType::BidMachine, {"BidMachine_COPPA"}},
    {MediatedAdNetworkType::InMobi, {"InMobi_AgeRestricted"}},
    {MediatedAdNetworkType::Mintegral, {"Mintegral_COPPA"}},
};

class IronSourceAndroidMediatedNetwork : public MediatedAdNetwork {
public:
    using MediatedAdNetwork::MediatedAdNetwork;
    Routine PreAdMediatorInitialisation() override
    {
        bool isRestricted = !m_settings.IsConsented();
        for (auto* key : kRestrictedKeys.at(m_type)) SetMetaData(key, isRestricted);
        if (m_type == MediatedAdNetworkType::GoogleAdMob && isRestricted)
            SetMetaData("AdMob_MaxContentRating", "MAX_AD_CONTENT_RATING_G");
        if (m_type == MediatedAdNetworkType::FacebookAudienceNetwork) SetLimitedDataUse(isRestricted);
        co_return;
    }

private:
    static void SetLimitedDataUse(bool isLimited)
    {
        constexpr int UnitedStates = 1, California = 1000;
        auto network = Bridge::Class(kAudienceNetwork);
        if (isLimited)
            network.Call("setDataProcessingOptions", NativeValue::List{NativeValue("LDU")}, UnitedStates, California);
        else
            network.Call("setDataProcessingOptions", NativeValue::List());
    }
};
} // namespace

// --- the provider ----------------------------------------------------------------------------------------------------

bool IronSourceAndroid::IsPluginThere() { return Bridge::HasClass(kPlugin); }

const IronSourceAndroidAdConfiguration& IronSourceAndroid::Platform() const
{
    return dynamic_cast<const IronSourceAdConfiguration&>(*Configuration()).m_androidAdProviderConfiguration;
}

std::unique_ptr<AdFormatProvider> IronSourceAndroid::MakeAdFormatProvider(AdFormatType format)
{
    switch (format) {
    case AdFormatType::RewardedVideo: return std::make_unique<IronSourceAndroidRewardedVideoProvider>(*this);
    case AdFormatType::Banner: return std::make_unique<IronSourceAndroidBannerProvider>(*this);
    case AdFormatType::Interstitial: return std::make_unique<IronSourceAndroidInterstitialProvider>(*this);
    }
    return nullptr;
}
std::unique_ptr<MediatedAdNetwork> IronSourceAndroid::MakeMediatedAdNetwork(MediatedAdNetworkType type)
{
    return kRestrictedKeys.contains(type) ? std::make_unique<IronSourceAndroidMediatedNetwork>(*this, type) : nullptr;
}

Routine IronSourceAndroid::InternalAdMediatorInitialise(PreConfig preConfig)
{
    Bridge::Class(kPlugin).Call("RegisterAdProviderActivity", kActivity);
    m_listener = Listen<AdProviderListener>("IronSourceListener", Advertisement().AdvertisementTransform(), *this);

    bool isConsented = Advertisement().AdSettings().IsConsented();
    auto mediator = Bridge::Class(kMediator);
    mediator.Call("Host_SetListenerName", m_listener->Name());
    mediator.Call("Host_SetConsent", isConsented);
    for (auto* key : {"is_child_directed", "do_not_sell", "is_deviceid_optout"}) SetMetaData(key, !isConsented);

    auto appKey = isConsented ? Platform().m_appKey : Platform().m_restrictedAppKey;
    auto serves = [&](AdFormatType format) {
        return Advertisement().AdConfiguration().IsAdFormatTypeSupportedByAdProviderType(format, Type());
    };
    mediator.Call("Host_Initialise", appKey, serves(AdFormatType::RewardedVideo), serves(AdFormatType::Interstitial),
                  serves(AdFormatType::Banner));
    while (!IsInitialised()) co_await NextFrame();

    auto* wish = dynamic_cast<const IronSourcePreConfig*>(preConfig);
    if ((wish && !wish->InitialiseAdQuality) ||
        !dynamic_cast<const IronSourceAdConfiguration&>(*Configuration()).m_useAdQuality)
        co_return;
    try {
        Bridge::Class(kQuality).Call("Host_InitialiseAdQuality", appKey);
    } catch (const BridgeError&) {
        QXOutput::LogError("IronSourceAdQuality class not found. Make sure its integrated correctly.");
    }
}

void IronSourceAndroid::InternalAdMediatorDeinitialise() { Destroy(std::exchange(m_listener, nullptr)); }
void IronSourceAndroid::InternalAdMediatorShutdown()
{
    InternalAdMediatorDeinitialise();
    Bridge::Class(kPlugin).Call("UnregisterAdProviderActivity", kActivity);
}

} // namespace Krell
