#include "game/store/ads/ironsource.h"
#include "engine/bridge/bridge.h"
#include "game/store/ads/ironsource_formats.h"

namespace Krell {

DESCRIBE(IronSourceListener, AdProviderListener) {}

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
    Routine InternalPreAdMediatorInitialisation() override
    {
        bool isRestricted = !m_adSettings.IsConsented();
        for (auto* key : kRestrictedKeys.at(MediatedAdNetworkType)) SetMetaData(key, isRestricted);
        if (MediatedAdNetworkType == Krell::MediatedAdNetworkType::GoogleAdMob && isRestricted)
            SetMetaData("AdMob_MaxContentRating", "MAX_AD_CONTENT_RATING_G");
        if (MediatedAdNetworkType == Krell::MediatedAdNetworkType::FacebookAudienceNetwork)
            SetLimitedDataUse(isRestricted);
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

bool IronSourceAndroid::IsPluginThere() { return Bridge::HasClass(AndroidUtility::AdvertisementNativeClassName); }

AdProvider::AdFormatClasses IronSourceAndroid::AdFormatClassTypes() const
{
    return {{AdFormatType::RewardedVideo, &Make<IronSourceAndroidRewardedVideoProvider>},
            {AdFormatType::Banner, &Make<IronSourceAndroidBannerProvider>},
            {AdFormatType::Interstitial, &Make<IronSourceAndroidInterstitialProvider>}};
}
AdMediator::MediatedAdNetworkClasses IronSourceAndroid::MediatedAdNetworkClassTypes() const
{
    MediatedAdNetworkClasses classes;
    for (auto& [type, keys] : kRestrictedKeys) classes[type] = &Make<IronSourceAndroidMediatedNetwork>;
    return classes;
}

Routine IronSourceAndroid::InternalAdMediatorInitialise(PreConfig preConfig)
{
    AndroidUtility::RegisterAdProviderActivity(kActivity);
    auto listener = Utility::CreateAdProviderListener<IronSourceListener>();
    listener->Setup(this);

    bool isConsented = m_adSettings.IsConsented();
    auto mediator = Bridge::Class(kMediator);
    mediator.Call("Host_SetListenerName", listener->Owner().Name());
    mediator.Call("Host_SetConsent", isConsented);
    for (auto* key : {"is_child_directed", "do_not_sell", "is_deviceid_optout"}) SetMetaData(key, !isConsented);

    auto& platform = dynamic_cast<const IronSourceAndroidAdConfiguration&>(*m_platformConfiguration);
    auto appKey = isConsented ? platform.m_appKey : platform.m_restrictedAppKey;
    auto serves = [&](AdFormatType format) {
        return m_adConfiguration.IsAdFormatTypeSupportedByAdProviderType(format, AdProviderType);
    };
    mediator.Call("Host_Initialise", appKey, serves(AdFormatType::RewardedVideo), serves(AdFormatType::Interstitial),
                  serves(AdFormatType::Banner));
    while (!IsInitialised()) co_await NextFrame();

    auto* wish = dynamic_cast<const IronSourcePreConfig*>(preConfig);
    if ((wish && !wish->InitialiseAdQuality) ||
        !dynamic_cast<const IronSourceAdConfiguration&>(*m_configuration).m_useAdQuality)
        co_return;
    try {
        Bridge::Class(kQuality).Call("Host_InitialiseAdQuality", appKey);
    } catch (const BridgeError&) {
        QXOutput::LogError("IronSourceAdQuality class not found. Make sure its integrated correctly.");
    }
}

void IronSourceAndroid::InternalAdMediatorDeinitialise() { Utility::DestroyAdProviderListener<IronSourceListener>(); }
void IronSourceAndroid::InternalAdMediatorShutdown()
{
    InternalAdMediatorDeinitialise();
    AndroidUtility::UnregisterAdProviderActivity(kActivity);
}

} // namespace Krell
