// The phone's advert plug-in, played by a test. To be called before the first frame: the advert system looks once.
#pragma once
#include "engine/bridge/bridge.h"
#include "game/store/ads/advertisement.h"

namespace Krell {

inline void PlayAdvertPlugin()
{
    const std::string plugin = "com.ostrel.qxadvertisement.", mediator = plugin + "ironsource.IronSource";
    const std::pair<std::string, std::vector<const char*>> classes[] = {
        {plugin + "QXAdvertisement", {"RegisterAdProviderActivity", "UnregisterAdProviderActivity"}},
        {mediator + "AdMediator", {"Host_SetListenerName", "Host_SetConsent"}},
        {mediator + "AdQuality", {"Host_InitialiseAdQuality"}},
        {mediator + "BannerProvider", {"Host_CreateBannerAd", "Host_Show", "Host_Hide"}},
        {mediator + "InterstitialProvider", {"Host_SetListenerName", "Host_Load", "Host_Show"}},
        {mediator + "RewardedVideoProvider", {"Host_SetListenerName", "Host_Show", "Host_Clear"}},
        {"com.ironsource.mediationsdk.IronSource", {"setMetaData"}}};
    for (auto& [name, methods] : classes)
        for (auto* method : methods) Bridge::Reply(name, method, nullptr);
    Bridge::Script(mediator + "AdMediator", "Host_Initialise", [](auto&) {
        Bridge::Post("IronSourceListener", "OnInitialisationFinished");
        return nullptr;
    });
    Bridge::Reply(mediator + "BannerProvider", "Host_IsShown", false);
    Bridge::Reply(mediator + "InterstitialProvider", "Host_IsAvailable", true);
    Bridge::Reply(mediator + "RewardedVideoProvider", "Host_IsAvailable", true);
}

} // namespace Krell
