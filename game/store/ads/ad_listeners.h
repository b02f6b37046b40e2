// What the native advert plug-in sends its messages to: scene objects below "Advertisement", each named after its
// listener's class. That of a provider is the parent of those of its formats and networks. Fields are separated by "|";
// a message with others than expected is dropped.
//
//     auto listener = Utility::CreateAdFormatProviderListener<IronSourceListener, IronSourceBannerProviderListener>();
//     listener->Setup(this);      // whom it passes the messages on to
#pragma once
#include "game/core/process_manager.h"
#include "game/store/ads/ad_format_provider.h"

namespace Krell {

template<class T> class AdListener : public Component {
public:
    Ref<T> AdController;

    void Setup(Ref<T> adController)
    {
        if (AdController)
            Utility::LogError(AdController->LogPrefix(), "The ad listener is already set.", this);
        else if (!adController)
            Utility::LogError(Format("The ad listener {0} can't be set with no ad controller.", GetType().Name()));
        else
            AdController = adController;
    }
    bool IsSetup() const
    {
        if (!AdController)
            Utility::LogError(Format("The ad listener {0} doesn't have an ad controller set.", GetType().Name()));
        return bool(AdController);
    }
};

class AdProviderListener : public AdListener<AdProvider> {
    TYPE(AdProviderListener)
private:
    void OnInitialisationFinished();
    void OnImpressionSuccess(const std::string& message); // revenue, network, currency
};

class AdFormatProviderListener : public AdListener<AdFormatProvider> {
    TYPE(AdFormatProviderListener)
private:
    void OnShown() { AdController->Shown(); }
    void OnHidden() { AdController->Hidden(); }
    void OnClicked() { AdController->Clicked(); }
    void OnLoaded(const std::string& network);
    void OnLoadFailed(const std::string& message); // code, text
    void OnError(const std::string& message);      // code, text
    void OnRevenue(const std::string& message);    // revenue, precision, network
};

class RewardedVideoProviderListener : public AdFormatProviderListener {
    TYPE(RewardedVideoProviderListener)
private:
    void OnReceivedReward(const std::string& isSuccess);
};

// Its own messages begin with the name of an InterstitialType.
class InterstitialProviderListener : public AdFormatProviderListener {
    TYPE(InterstitialProviderListener)
private:
    void OnShown(const std::string& type);
    void OnHidden(const std::string& type);
    void OnClicked(const std::string& type);
    void OnLoaded(const std::string& message);                 // type, network
    void OnInterstitialLoadFailed(const std::string& message); // type, code, text
    void OnInterstitialError(const std::string& message);      // type, code, text
    void OnInterstitialRevenue(const std::string& message);    // type, revenue, precision, network
    std::optional<InterstitialType> TypeFromName(const std::string& name) const;
};

// --- their scene objects ---------------------------------------------------------------------------------------------

// None where there is no advert system. A child needs exactly one parent.
namespace Advertisement::Utility {

template<class L> Ref<L> OnlyListener(Ref<SceneObject> root)
{
    auto all = root ? root->GetAllBelow<L>(true) : std::vector<Ref<L>>();
    return all.size() == 1 ? all.front() : nullptr;
}
template<class L> Ref<L> CreateListener(Ref<SceneObject> parent)
{
    return parent ? &SceneObject::Create(std::string(ClassName<L>()), parent.Get()).template Add<L>() : nullptr;
}
template<class L> void DestroyListener(Ref<L> listener) // another of its name may follow in the same frame
{
    if (listener) DestroyNow(listener->Owner());
}
inline Ref<SceneObject> ListenerRoot()
{
    auto adverts = ProcessManager::GetSystemSafe<QXAdvertisement>();
    return adverts ? &adverts->AdvertisementTransform() : nullptr;
}

template<class P> Ref<P> CreateParentListener() { return CreateListener<P>(ListenerRoot()); }
template<class P> Ref<P> GetParentListener() { return OnlyListener<P>(ListenerRoot()); }
template<class P> void DestroyParentListener() { DestroyListener(GetParentListener<P>()); }
template<class P, class C> Ref<C> CreateChildListener()
{
    auto parent = GetParentListener<P>();
    return parent ? CreateListener<C>(&parent->Owner()) : nullptr;
}
template<class P, class C> void DestroyChildListener()
{
    if (auto parent = GetParentListener<P>()) DestroyListener(OnlyListener<C>(&parent->Owner()));
}

template<class P> Ref<P> CreateAdProviderListener() { return CreateParentListener<P>(); }
template<class P> void DestroyAdProviderListener() { DestroyParentListener<P>(); }
template<class P, class C> Ref<C> CreateAdFormatProviderListener() { return CreateChildListener<P, C>(); }
template<class P, class C> void DestroyAdFormatProviderListener() { DestroyChildListener<P, C>(); }
template<class P> Ref<P> CreateMediatedAdNetworkListener() { return CreateParentListener<P>(); }
template<class P> void DestroyMediatedAdNetworkListener() { DestroyParentListener<P>(); }
template<class P, class C> Ref<C> CreateMediatedAdNetworkListener() { return CreateChildListener<P, C>(); }
template<class P, class C> void DestroyMediatedAdNetworkListener() { DestroyChildListener<P, C>(); }

} // namespace Advertisement::Utility

} // namespace Krell
