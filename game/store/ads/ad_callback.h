// AdCallback: where every advert event reaches the game. Providers fire, the game listens: it sees IAdCallback alone.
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

struct IAdCallback {
    using Text = const std::string&;
    using AdFormatProviderCallbackEvent = Signal<AdProviderType, AdFormatType>;
    using AdFormatProviderInfoCallbackEvent = Signal<const AdFormatProviderInfo&>;
    using AdFormatProviderCallbackErrorEvent = Signal<AdProviderType, AdFormatType, Text, Text>; // code, message
    // Revenue, its precision, network.
    using AdFormatProviderRevenueCallbackEvent = Signal<AdProviderType, AdFormatType, double, Text, Text>;
    using AdFormatProviderImpressionSuccessCallbackEvent = Signal<Text, double, Text>; // network, revenue, currency
    using RewardedVideoProviderCallbackEvent = Signal<AdProviderType, bool>;           // whether it was earned
    // The same, with what kind of interstitial it was.
    using InterstitialProviderCallbackEvent = Signal<AdProviderType, AdFormatType, InterstitialType>;
    using InterstitialProviderCallbackErrorEvent = Signal<AdProviderType, AdFormatType, InterstitialType, Text, Text>;
    using InterstitialProviderRevenueCallbackEvent =
        Signal<AdProviderType, AdFormatType, InterstitialType, double, Text, Text>;

    AdFormatProviderCallbackEvent OnShown, OnHidden, OnLoaded, OnClicked;
    AdFormatProviderInfoCallbackEvent OnLoadedWithInfo;
    AdFormatProviderCallbackErrorEvent OnLoadFailed, OnError;
    AdFormatProviderRevenueCallbackEvent OnRevenue;
    AdFormatProviderImpressionSuccessCallbackEvent OnImpressionSuccess;
    RewardedVideoProviderCallbackEvent OnReceivedReward;
    InterstitialProviderCallbackEvent OnInterstitialTypeShown, OnInterstitialTypeHidden, OnInterstitialTypeLoaded,
        OnInterstitialTypeClicked;
    InterstitialProviderCallbackErrorEvent OnInterstitialTypeLoadFailed, OnInterstitialTypeError;
    InterstitialProviderRevenueCallbackEvent OnInterstitialTypeRevenue;
};

class AdCallback : public IAdCallback {
public:
    using Type = std::optional<InterstitialType>;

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
    void FireOnReceivedReward(AdProviderType provider, bool isSuccess) { OnReceivedReward.Fire(provider, isSuccess); }
    void FireOnImpressionSuccess(Text monetizationNetwork, double eventRevenue, Text revenueCurrency)
    {
        OnImpressionSuccess.Fire(monetizationNetwork, eventRevenue, revenueCurrency);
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
