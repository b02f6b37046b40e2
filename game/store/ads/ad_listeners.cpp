/*
 * Receives the native plug-in's messages as strings and passes them on to the provider that Setup
 * stored in AdController. A message of several fields is split, its amount is parsed and an
 * interstitial's name is turned into its type, and only then is the provider called. A message
 * that fails one of these steps goes no further.
 */
#include "game/store/ads/ad_listeners.h"

namespace Krell {

DESCRIBE(AdProviderListener, Component) { MEMBERS(OnInitialisationFinished, OnImpressionSuccess) }
DESCRIBE(AdFormatProviderListener, Component)
{
    MEMBERS(OnShown, OnHidden, OnClicked, OnLoaded, OnLoadFailed, OnError, OnRevenue)
}
DESCRIBE(RewardedVideoProviderListener, AdFormatProviderListener) { MEMBERS(OnReceivedReward) }
DESCRIBE(InterstitialProviderListener, AdFormatProviderListener)
{
    // OnShown, OnHidden, OnClicked and OnLoaded hide the base's handlers of the same name, since
    // those aren't virtual. Failures and revenue have names of their own, as their messages carry
    // one field more than the base's.
    MEMBERS(OnShown, OnHidden, OnClicked, OnLoaded, OnInterstitialLoadFailed, OnInterstitialError,
            OnInterstitialRevenue)
}

void AdProviderListener::OnInitialisationFinished()
{
    if (IsSetup()) AdController->InitialisationFinished();
}
void AdProviderListener::OnImpressionSuccess(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 3);
    // An empty result stands for a wrong number of fields, so the three indexes below are valid.
    // The amount comes first in the message but second in the call: "0.01|net|USD" becomes
    // ImpressionSuccess("net", 0.01, "USD").
    if (!IsSetup() || values.empty()) return;
    if (auto revenue = Parse<double>(values[0])) AdController->ImpressionSuccess(values[1], *revenue, values[2]);
}

// --- any format ------------------------------------------------------------------------------------------------------

void AdFormatProviderListener::OnLoaded(const std::string& network)
{
    // A blank network is passed on as an empty one, so the load itself is still reported.
    AdController->Loaded(IsBlank(network) ? "" : network);
}
void AdFormatProviderListener::OnLoadFailed(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 2);
    if (!values.empty()) AdController->LoadFailed(values[0], values[1]);
}
void AdFormatProviderListener::OnError(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 2);
    if (!values.empty()) AdController->Error(values[0], values[1]);
}
void AdFormatProviderListener::OnRevenue(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 3);
    if (values.empty()) return;
    if (auto revenue = Parse<double>(values[0])) AdController->Revenue(*revenue, values[1], values[2]);
}

void RewardedVideoProviderListener::OnReceivedReward(const std::string& isSuccess)
{
    // Text that is no boolean is logged rather than taken for a refusal: ReceivedReward isn't
    // called for it.
    if (auto success = Parse<bool>(isSuccess))
        return AdController.As<RewardedVideoProvider>()->ReceivedReward(*success);
    Utility::LogError(AdController->LogPrefix(),
                      "The isSuccessString " + isSuccess + " can't be parsed into a boolean.", this);
}

// --- interstitials ---------------------------------------------------------------------------------------------------

std::optional<InterstitialType> InterstitialProviderListener::TypeFromName(const std::string& name) const
{
    // The error is logged here, so the handlers below need only drop the message when they get no
    // type.
    auto type = AdController.As<InterstitialProvider>()->InterstitialTypeFromName(name);
    if (!type)
        QXOutput::LogError("Interstitial type not found for name " + name +
                           ". Make sure the native callback returns an interstitial type.");
    return type;
}

void InterstitialProviderListener::OnShown(const std::string& type)
{
    if (auto known = TypeFromName(type)) AdController->Shown(known);
}
void InterstitialProviderListener::OnHidden(const std::string& type)
{
    if (auto known = TypeFromName(type)) AdController->Hidden(known);
}
void InterstitialProviderListener::OnClicked(const std::string& type)
{
    if (auto known = TypeFromName(type)) AdController->Clicked(known);
}
void InterstitialProviderListener::OnLoaded(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 2);
    if (values.empty()) return;
    if (auto type = TypeFromName(values[0])) AdController->Loaded(values[1], type);
}
void InterstitialProviderListener::OnInterstitialLoadFailed(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 3);
    if (values.empty()) return;
    if (auto type = TypeFromName(values[0])) AdController->LoadFailed(values[1], values[2], type);
}
void InterstitialProviderListener::OnInterstitialError(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 3);
    if (values.empty()) return;
    if (auto type = TypeFromName(values[0])) AdController->Error(values[1], values[2], type);
}
void InterstitialProviderListener::OnInterstitialRevenue(const std::string& message)
{
    auto values = Utility::TryGetValues(message, 4);
    // The amount is the second field, after the type: "name|0.02|exact|net" gives Revenue(0.02,
    // "exact", "net", type). It is parsed before the name is looked up, so an unreadable amount
    // ends the matter without an error about the type.
    auto revenue = values.empty() ? std::nullopt : Parse<double>(values[1]);
    if (!revenue) return;
    if (auto type = TypeFromName(values[0])) AdController->Revenue(*revenue, values[2], values[3], type);
}

} // namespace Krell
