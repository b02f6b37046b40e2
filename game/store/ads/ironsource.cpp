/*
 * Drives the IronSource plug-in through the bridge: it names the classes for formats and networks,
 * and starts and ends the native mediator. The start registers the activity, creates the listener,
 * passes on consent, and only then initialises the SDK with the key that fits. It waits for the
 * result frame by frame before it turns to the optional quality watcher.
 */
#include "game/store/ads/ironsource.h"
#include "engine/bridge/bridge.h"
#include "game/store/ads/ironsource_formats.h"
#include "game/store/ads/ironsource_networks.h"

namespace Krell {

DESCRIBE(IronSourceListener, AdProviderListener) {}

static constexpr const char* kMediator = "com.ostrel.qxadvertisement.ironsource.IronSourceAdMediator";
static constexpr const char* kQuality = "com.ostrel.qxadvertisement.ironsource.IronSourceAdQuality";
static constexpr const char* NativeActivityClassName =
    "com.ostrel.qxadvertisement.ironsource.IronSourceAdMediatorActivity";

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
    // One class serves every network, so a network is supported by having an entry in
    // RestrictedKeys.
    for (auto& [type, keys] : IronSourceAndroidMediatedNetwork::RestrictedKeys)
        classes[type] = &Make<IronSourceAndroidMediatedNetwork>;
    return classes;
}

Routine IronSourceAndroid::InternalAdMediatorInitialise(PreConfig preConfig)
{
    AndroidUtility::RegisterAdProviderActivity(NativeActivityClassName);
    auto listener = Utility::CreateAdProviderListener<IronSourceListener>();
    listener->Setup(this);

    bool isConsented = m_adSettings.IsConsented();
    auto mediator = Bridge::Class(kMediator);
    // The plug-in learns the name of the listener's object before Host_Initialise, so that it
    // knows it by the time it has something to report.
    mediator.Call("Host_SetListenerName", listener->Owner().Name());
    mediator.Call("Host_SetConsent", isConsented);
    // These flags say the opposite of consent: a player who hasn't agreed gets true for all three.
    for (auto* key : {"is_child_directed", "do_not_sell", "is_deviceid_optout"})
        IronSourceAndroidMediatedNetwork::SetMetaData(key, !isConsented);

    // A cast to a reference throws std::bad_cast if the platform's configuration is of another
    // kind, rather than giving null.
    auto& platform = dynamic_cast<const IronSourceAndroidAdConfiguration&>(*m_platformConfiguration);
    auto appKey = isConsented ? platform.m_appKey : platform.m_restrictedAppKey;
    auto serves = [&](AdFormatType format) {
        return m_adConfiguration.IsAdFormatTypeSupportedByAdProviderType(format, AdProviderType);
    };
    // Tells the SDK which formats this provider serves. The loop below then looks once a frame, so
    // the quality step never runs before IsInitialised holds.
    mediator.Call("Host_Initialise", appKey, serves(AdFormatType::RewardedVideo), serves(AdFormatType::Interstitial),
                  serves(AdFormatType::Banner));
    while (!IsInitialised()) co_await NextFrame();

    // Null when no options came or they are of another type, and then quality counts as wanted.
    // Options that leave InitialiseAdQuality at its default of false switch it off, so passing
    // default options differs from passing none.
    auto* wish = dynamic_cast<const IronSourcePreConfig*>(preConfig);
    bool isQualityWanted = wish ? wish->InitialiseAdQuality : EnableAdQualityWithoutPreConfig;
    if (!isQualityWanted || !dynamic_cast<const IronSourceAdConfiguration&>(*m_configuration).m_useAdQuality) co_return;
    try {
        Bridge::Class(kQuality).Call("Host_InitialiseAdQuality", appKey);
    } catch (const BridgeError&) {
        // Adverts go on without the quality watcher, since the mediator is already initialised
        // here.
        QXOutput::LogError("IronSourceAdQuality class not found. Make sure its integrated correctly.");
    }
}

void IronSourceAndroid::InternalAdMediatorDeinitialise() { Utility::DestroyAdProviderListener<IronSourceListener>(); }
void IronSourceAndroid::InternalAdMediatorShutdown()
{
    // Removes the listener here too; the activity's registration outlasts
    // InternalAdMediatorDeinitialise and is dropped only at shutdown.
    InternalAdMediatorDeinitialise();
    AndroidUtility::UnregisterAdProviderActivity(NativeActivityClassName);
}

} // namespace Krell
