// What the native advert plug-in sends its messages to: scene objects below "Advertisement", one for the SDK and one
// for each format. Fields are separated by "|"; a message with others than expected is dropped.
#pragma once
#include "game/store/ads/ad_format_provider.h"

namespace Krell {

class AdProviderListener : public Component {
    TYPE(AdProviderListener)
public:
    Ref<AdProvider> controller;

private:
    void OnInitialisationFinished() { controller->InitialisationFinished(); }
    void OnImpressionSuccess(const std::string& message); // revenue, network, currency
};

class AdFormatProviderListener : public Component {
    TYPE(AdFormatProviderListener)
public:
    Ref<AdFormatProvider> controller;

protected:
    void OnShown() { controller->Shown(); }
    void OnHidden() { controller->Hidden(); }
    void OnClicked() { controller->Clicked(); }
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

// Its messages begin with the name of an InterstitialType.
class InterstitialProviderListener : public Component {
    TYPE(InterstitialProviderListener)
public:
    Ref<AdFormatProvider> controller;

private:
    void OnShown(const std::string& type);
    void OnHidden(const std::string& type);
    void OnClicked(const std::string& type);
    void OnLoaded(const std::string& message);                 // type, network
    void OnInterstitialLoadFailed(const std::string& message); // type, code, text
    void OnInterstitialError(const std::string& message);      // type, code, text
    void OnInterstitialRevenue(const std::string& message);    // type, revenue, precision, network
};

// The object's name is what the native side is told.
template<class L> Ref<SceneObject> Listen(const char* name, SceneObject& parent, auto& controller)
{
    auto& object = SceneObject::Create(name, &parent);
    object.Add<L>().controller = &controller;
    return &object;
}

} // namespace Krell
