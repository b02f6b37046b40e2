// AdCallback: where every advert event reaches the game. Providers fire, the game listens.
//
// An interstitial names its type: then the general event comes first, the one for interstitials after it.
#pragma once
#include "engine/base/signal.h"
#include "game/platform/advert_types.h"

namespace Krell {

struct AdFormatProviderInfo { // of an advert that was loaded
    AdProviderType Provider{};
    AdFormatType Format{};
    std::string Network; // who filled it; empty when nobody said
    Krell::InterstitialType InterstitialType{};
};

class AdCallback {
public:
    using Text = const std::string&;
    using Type = std::optional<InterstitialType>;

    Signal<AdProviderType, AdFormatType> OnShown, OnHidden, OnLoaded, OnClicked;
    Signal<const AdFormatProviderInfo&> OnLoadedWithInfo;
    Signal<AdProviderType, AdFormatType, Text, Text> OnLoadFailed, OnError; // code, message
    Signal<AdProviderType, AdFormatType, double, Text, Text> OnRevenue;     // revenue, its precision, network
    Signal<Text, double, Text> OnImpressionSuccess;                         // network, revenue, currency
    Signal<AdProviderType, bool> OnReceivedReward;                          // whether it was earned
    Signal<AdProviderType, AdFormatType, InterstitialType> OnInterstitialTypeShown, OnInterstitialTypeHidden,
        OnInterstitialTypeLoaded, OnInterstitialTypeClicked;
    Signal<AdProviderType, AdFormatType, InterstitialType, Text, Text> OnInterstitialTypeLoadFailed,
        OnInterstitialTypeError;
    Signal<AdProviderType, AdFormatType, InterstitialType, double, Text, Text> OnInterstitialTypeRevenue;

    // --- for providers
    void FireOnShown(AdProviderType provider, AdFormatType format, Type type = {})
    {
        Fire(OnShown, OnInterstitialTypeShown, provider, format, type);
    }
    void FireOnHidden(AdProviderType provider, AdFormatType format, Type type = {})
    {
        Fire(OnHidden, OnInterstitialTypeHidden, provider, format, type);
    }
    void FireOnClicked(AdProviderType provider, AdFormatType format, Type type = {})
    {
        Fire(OnClicked, OnInterstitialTypeClicked, provider, format, type);
    }
    void FireOnLoaded(const AdFormatProviderInfo& info)
    {
        OnLoaded.Fire(info.Provider, info.Format);
        OnLoadedWithInfo.Fire(info);
        if (info.Format == AdFormatType::Interstitial)
            OnInterstitialTypeLoaded.Fire(info.Provider, info.Format, info.InterstitialType);
    }
    void FireOnLoadFailed(AdProviderType provider, AdFormatType format, Type type, Text code, Text message)
    {
        Fire(OnLoadFailed, OnInterstitialTypeLoadFailed, provider, format, type, code, message);
    }
    void FireOnError(AdProviderType provider, AdFormatType format, Type type, Text code, Text message)
    {
        Fire(OnError, OnInterstitialTypeError, provider, format, type, code, message);
    }
    void FireOnRevenue(AdProviderType provider, AdFormatType format, Type type, double revenue, Text precision,
                       Text network)
    {
        Fire(OnRevenue, OnInterstitialTypeRevenue, provider, format, type, revenue, precision, network);
    }

private:
    template<class... A>
    static void Fire(auto& general, auto& typed, AdProviderType provider, AdFormatType format, Type type,
                     const A&... arguments)
    {
        general.Fire(provider, format, arguments...);
        if (type) typed.Fire(provider, format, *type, arguments...);
    }
};

} // namespace Krell
