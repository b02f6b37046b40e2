#include "game/store/ads/ad_listeners.h"

namespace Krell {

DESCRIBE(AdProviderListener, Component) { MEMBERS(OnInitialisationFinished, OnImpressionSuccess) }
DESCRIBE(AdFormatProviderListener, Component)
{
    MEMBERS(OnShown, OnHidden, OnClicked, OnLoaded, OnLoadFailed, OnError, OnRevenue)
}
DESCRIBE(RewardedVideoProviderListener, AdFormatProviderListener) { MEMBERS(OnReceivedReward) }
DESCRIBE(InterstitialProviderListener, Component)
{
    MEMBERS(OnShown, OnHidden, OnClicked, OnLoaded, OnInterstitialLoadFailed, OnInterstitialError,
            OnInterstitialRevenue)
}

void AdProviderListener::OnImpressionSuccess(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 3);
    if (values.empty()) return;
    if (auto revenue = Parse<double>(values[0])) controller->ImpressionSuccess(values[1], *revenue, values[2]);
}

// --- any format ------------------------------------------------------------------------------------------------------

void AdFormatProviderListener::OnLoaded(const std::string& network)
{
    controller->Loaded(IsBlank(network) ? "" : network);
}
void AdFormatProviderListener::OnLoadFailed(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 2);
    if (!values.empty()) controller->LoadFailed(values[0], values[1]);
}
void AdFormatProviderListener::OnError(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 2);
    if (!values.empty()) controller->Error(values[0], values[1]);
}
void AdFormatProviderListener::OnRevenue(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 3);
    if (values.empty()) return;
    if (auto revenue = Parse<double>(values[0])) controller->Revenue(*revenue, values[1], values[2]);
}

void RewardedVideoProviderListener::OnReceivedReward(const std::string& isSuccess)
{
    if (auto success = Parse<bool>(isSuccess)) return controller.As<RewardedVideoProvider>()->ReceivedReward(*success);
    Utility::LogError(controller->LogPrefix(), "The isSuccessString " + isSuccess + " can't be parsed into a boolean.");
}

// --- interstitials ---------------------------------------------------------------------------------------------------

static std::optional<InterstitialType> TypeFromName(const std::string& name)
{
    auto type = ValueOf<InterstitialType>(name);
    if (!type)
        QXOutput::LogError("Interstitial type not found for name " + name +
                           ". Make sure the native callback returns an interstitial type.");
    return type;
}

void InterstitialProviderListener::OnShown(const std::string& type)
{
    if (auto known = TypeFromName(type)) controller->Shown(known);
}
void InterstitialProviderListener::OnHidden(const std::string& type)
{
    if (auto known = TypeFromName(type)) controller->Hidden(known);
}
void InterstitialProviderListener::OnClicked(const std::string& type)
{
    if (auto known = TypeFromName(type)) controller->Clicked(known);
}
void InterstitialProviderListener::OnLoaded(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 2);
    if (values.empty()) return;
    if (auto type = TypeFromName(values[0])) controller->Loaded(values[1], type);
}
void InterstitialProviderListener::OnInterstitialLoadFailed(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 3);
    if (values.empty()) return;
    if (auto type = TypeFromName(values[0])) controller->LoadFailed(values[1], values[2], type);
}
void InterstitialProviderListener::OnInterstitialError(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 3);
    if (values.empty()) return;
    if (auto type = TypeFromName(values[0])) controller->Error(values[1], values[2], type);
}
void InterstitialProviderListener::OnInterstitialRevenue(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 4);
    auto revenue = values.empty() ? std::nullopt : Parse<double>(values[1]);
    if (!revenue) return;
    if (auto type = TypeFromName(values[0])) controller->Revenue(*revenue, values[2], values[3], type);
}

} // namespace Krell
