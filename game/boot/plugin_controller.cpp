#include "game/platform/plugin_controller.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "engine/files/files.h"
#include "engine/log/guard.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/platform.h"
#include "game/newsletter/email_registration_plugin.h"
#include "game/platform/analytics/analytics_settings.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/platform/analytics/project_enums.h"
#include "game/platform/analytics/tracking_event.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/crash_report.h"
#include "game/platform/native/message_lines.h"
#include "game/platform/notification_manager.h"
#include "game/profile/progression/end_run.h"
#include "game/profile/progression/session_tracker.h"
#include "game/services/analytics_events.h"
#include "game/store/ads/krell_ad_settings.h"
#include "game/store/ads/offerwall.h"
#include "game/store/app_store.h"
#include "game/store/store_answers.h"
#include "game/ui/page_systems.h"
#include "game/vaz/request/login.h"
#include "game/vaz/server_dispatch.h"
#include "game/views/flow_view.h"

namespace Krell {

DESCRIBE(QXPluginController, Component)
{
    MEMBERS(m_adConfiguration, m_offerwallConfiguration, m_appsFlyerTrackerCallbacks)
    PRIVATE_MEMBERS(Event_InitialGameLoadComplete, ProductStateChanged, PurchasesUpdated, ProvideContent,
                    FileIAPPurchase, StoreTransactionFailed, StoreRestoreComplete, StoreRestorePurchaseComplete,
                    ReceivedRemoteNotification, ReceivedLocalNotification, ReceivedMemoryWarning,
                    UserRegisteredNotificationSettings, OfferDisplayed, OfferNoContent, RewardedVideoEnded)
}

namespace {
Session<int> s_interstitialViewCount, s_incentivisedViewCount;
Session<bool> s_isAdFullscreenImpressionRewardReceived, s_adFullscreenImpressionRewardSuccess, s_reviveAdvertRequested;
Session<std::unique_ptr<QXAdvertisement>> s_advertisement; // none in the kids' edition, as the offerwall
Session<std::unique_ptr<TapjoyOfferwallManager>> s_offerwall;
Session<std::vector<Connection>> s_advertEvents;
} // namespace

// --- start and end ---------------------------------------------------------------------------------------------------

void QXPluginController::OnStart()
{
    Scenes::KeepAcrossLoads(Owner());
    InitialiseOnBoot();
    QXEventDispatch::RegisterInterest("InitialGameLoadComplete", this);
}

void QXPluginController::InitialiseOnBoot()
{
    if (m_state & int(State::InitialisedBoot)) return;
    m_state |= int(State::InitialisedBoot);
    StoreAnswers::Listen();
    EmailRegistrationPlugin = std::make_shared<KrellEmailRegistrationPlugin>();
    if (Platform::IsStoreEnabled()) Store::Initalise();
    QXEventDispatch::GenerateEvent("OstrelPlugIns_InitialisedOnBoot");
    InitialiseProcessManagerSystems();
    StartRoutine(WaitForAgeGateBeforeInitialisingSystem());
}

void QXPluginController::InitialiseProcessManagerSystems()
{
    SessionTracker::Instance();
    ProcessManager::GetSystem<QXCrashReport>()->Configure(nullptr);
    if (!Platform::IsVuzuzeVadirivi()) {
        s_advertisement = std::make_unique<QXAdvertisement>(std::make_unique<KrellAdSettings>(), m_adConfiguration);
        ProcessManager::RegisterSystem(Ref<ISystem>(s_advertisement->get()));
        s_offerwall = std::make_unique<TapjoyOfferwallManager>(m_offerwallConfiguration);
        ProcessManager::RegisterSystem(Ref<ISystem>(s_offerwall->get()));
        VJVazLogin::OnResponse->Add(&OfferwallConfiguration::OnLogin).Keep();
        if (AnalyticsSettings::IsReceiverSet()) Analytics::Initialise(std::make_unique<AnalyticsSettings>());
    }
    ProcessManager::ProcessSystemAction(SystemAction::AppInitialise);
    ProcessManager::ProcessSystemAction(SystemAction::Initialise);
}

Routine QXPluginController::WaitForAgeGateBeforeInitialisingSystem()
{
    if (Platform::IsVuzuzeVadirivi()) co_return;
    while (!LungeLegalPlugin::AccessGranted()) co_await NextFrame();
    TrackingEvent::Initialise(m_appsFlyerTrackerCallbacks);
    StartAdverts();
}

void QXPluginController::StartAdverts()
{
    auto& adverts = **s_advertisement;
    if (adverts.IsInitialised()) return;
    auto listen = [this](auto& event, auto handler) {
        s_advertEvents->push_back(event.Add([=, this](auto&&... what) { (this->*handler)(what...); }));
    };
    listen(adverts.AdCallback().OnRevenue, &QXPluginController::OnRevenue);
    listen(adverts.AdCallback().OnInterstitialTypeRevenue, &QXPluginController::OnInterstitialRevenue);
    listen(adverts.AdCallback().OnReceivedReward, &QXPluginController::OnReceivedReward);
    listen(adverts.AdCallback().OnShown, &QXPluginController::OnShown);
    listen(adverts.AdCallback().OnHidden, &QXPluginController::OnHidden);
    listen(adverts.AdCallback().OnImpressionSuccess, &QXPluginController::OnImpressionSuccess);
    adverts.Initialise();
}

void QXPluginController::InitialiseOnGame()
{
    if (m_state & int(State::InitialisedGame)) return;
    m_state |= int(State::InitialisedGame);
    Store::Start();
    QXEventDispatch::GenerateEvent("OstrelPlugIns_InitialisedOnGame");
}

void QXPluginController::OnFrame()
{
    ProcessManager::ProcessSystemAction(SystemAction::Update);
    Store::Update();
}

void QXPluginController::OnPause(bool paused)
{
    Analytics::ApplicationPause(paused);
    SessionTracker::Instance().ApplicationPause(paused);
    if (!paused) ServerDispatch::ForceKeepAlive();
}

void QXPluginController::OnQuit()
{
    if (FlowView::Current().IsRunInProgress()) // the player keeps what he has collected
        Guard("the end of the run", [] { EndRun("Quit Run", "Cancelled"); });
    SessionTracker::Instance().ApplicationQuit();
    s_quit->Fire();
    ProcessManager::ProcessSystemAction(SystemAction::Shutdown);
    ProcessManager::ProcessSystemAction(SystemAction::AppShutdown);
    if (Platform::IsVuzuzeVadirivi()) return;
    s_advertEvents->clear();
    ProcessManager::UnregisterSystem<QXAdvertisement>();
    ProcessManager::UnregisterSystem<TapjoyOfferwallManager>();
    Analytics::Shutdown();
    ProcessManager::UnregisterSystem<SessionTracker>();
}

std::string QXPluginController::GetExceptionLogFileAsWholeString()
{
    auto text = Files::ReadText(Files::Persistent() / "exception_log.txt");
    if (!text) throw std::runtime_error("There is no exception_log.txt");
    return *text;
}

// --- messages of the plug-ins ----------------------------------------------------------------------------------------

namespace {
// A message with something else than a number where one belongs ends here: the bridge tells the log.
class Fields {
public:
    Fields(const std::string& message, size_t count) : m_lines(MessageLines(message, count)) {}
    const std::string& Text(size_t line) const { return m_lines[line]; }
    template<class T> T Number(size_t line) const
    {
        auto number = Parse<T>(m_lines[line]);
        if (!number) throw std::invalid_argument("Line " + ToText(line + 1) + " is no such number: " + Text(line));
        return *number;
    }

private:
    std::vector<std::string> m_lines;
};
} // namespace

void QXPluginController::ProvideContent(const std::string& message)
{
    Fields fields(message, 10);
    std::vector<Value> content{fields.Text(0), fields.Number<int>(1), ProvideContentSource(fields.Number<int>(2)),
                               fields.Text(3), fields.Text(4),        fields.Text(5),
                               fields.Text(6), fields.Text(7),        fields.Number<int64_t>(8),
                               fields.Text(9)};
    QXEventDispatch::GenerateEvent(StoreEvents::ProvideContent, content);
}
void QXPluginController::StoreTransactionFailed(const std::string& message)
{
    Fields fields(message, 2);
    QXEventDispatch::GenerateEvent(StoreEvents::PaymentFailed, fields.Text(0), PaymentErrorCode(fields.Number<int>(1)));
}
void QXPluginController::StoreRestoreComplete(const std::string& message)
{
    Fields fields(message, 2);
    int result = fields.Number<int>(0), count = fields.Number<int>(1);
    if (result == 1)
        QXEventDispatch::GenerateEvent(StoreEvents::RestorePurchasesComplete, count);
    else
        QXEventDispatch::GenerateEvent(StoreEvents::RestorePurchasesFailed);
}
void QXPluginController::FileIAPPurchase(const std::string& message)
{
    Fields fields(message, 5);
    std::vector<Value> texts;
    for (size_t line = 0; line < 5; ++line) texts.emplace_back(fields.Text(line));
    QXEventDispatch::GenerateEvent("OnFileIAPPurchase", texts);
}
void QXPluginController::ProductStateChanged(const std::string& appStoreId)
{
    QXEventDispatch::GenerateEvent(StoreEvents::ProductStateChanged, appStoreId);
}
void QXPluginController::PurchasesUpdated() { QXEventDispatch::GenerateEvent(StoreEvents::PurchasesUpdated); }
void QXPluginController::OfferDisplayed(const std::string& slot)
{
    QXEventDispatch::GenerateEvent("OfferDisplayed", slot);
}
void QXPluginController::OfferNoContent(const std::string& slot)
{
    QXEventDispatch::GenerateEvent("OfferNoContent", slot);
}
void QXPluginController::ReceivedMemoryWarning() { TellLowMemory(); }
void QXPluginController::UserRegisteredNotificationSettings(const std::string& allowed)
{
    NotificationManager::UserRegisteredNotificationSettings(Fields(allowed, 1).Number<int>(0) > 0);
}
void QXPluginController::RewardedVideoEnded(const std::string& isSuccess)
{
    TrackReward("AppLovin", Parse<bool>(isSuccess).value_or(false));
}

// --- adverts ---------------------------------------------------------------------------------------------------------

static std::string CurrentPage()
{
    int32_t page = MenuSystem::Instance().CurrentPageID();
    auto name = NameOf(MenuPageIdentifier(page));
    return name.empty() ? ToText(page) : ToLower(name);
}
static void SendView(std::string_view provider, const char* type, const std::string& location, int count,
                     const char* outcome, bool isSuccess)
{
    TrackingEvent::Send("af_content_view", {{"adProvider", ToLower(provider)},
                                            {"adType", type},
                                            {"adLocation", location},
                                            {"sessionViewCount", ToText(count)},
                                            {outcome, isSuccess ? "true" : "false"}});
}
static std::string RewardedLocation() { return *s_reviveAdvertRequested ? "revive" : CurrentPage(); }

void QXPluginController::SetReviveAdRequested(bool reviveAdvertRequested)
{
    s_reviveAdvertRequested = reviveAdvertRequested;
}

void QXPluginController::OnShown(AdProviderType provider, AdFormatType format)
{
    if (format == AdFormatType::Interstitial)
        SendView(NameOf(provider), "interstitial", CurrentPage(), *s_interstitialViewCount, "adInitialize", true);
    if (format == AdFormatType::RewardedVideo)
        SendView(NameOf(provider), "incent", RewardedLocation(), *s_incentivisedViewCount, "adInitialize", true);
}

void QXPluginController::OnHidden(AdProviderType provider, AdFormatType format)
{
    if (format == AdFormatType::Interstitial)
        SendView(NameOf(provider), "interstitial", CurrentPage(), ++*s_interstitialViewCount, "af_success", true);
}

void QXPluginController::OnReceivedReward(AdProviderType provider, bool isSuccess)
{
    s_isAdFullscreenImpressionRewardReceived = true;
    s_adFullscreenImpressionRewardSuccess = isSuccess;
    TrackReward(NameOf(provider), isSuccess);
}

void QXPluginController::TrackReward(std::string_view provider, bool isSuccess)
{
    SendView(provider, "incent", RewardedLocation(), ++*s_incentivisedViewCount, "af_success", isSuccess);
    s_reviveAdvertRequested = false;
}

bool QXPluginController::IsRewardReceived() { return *s_isAdFullscreenImpressionRewardReceived; }
void QXPluginController::SetReward(AdFullscreenImpression& impression)
{
    impression.AdReward = *s_adFullscreenImpressionRewardSuccess ? *AdFullscreenReward : "";
    s_isAdFullscreenImpressionRewardReceived = false;
}

using Texts = OstrelProject::OstrelEnumExtensions;

void QXPluginController::OnRevenue(AdProviderType, AdFormatType format, double revenue,
                                   const std::string& revenuePrecision, const std::string& networkName)
{
    switch (format) {
    case AdFormatType::Interstitial: return; // told by OnInterstitialRevenue
    case AdFormatType::RewardedVideo:
        return GameAnalyticsCollector::AdFullscreenImpressionEvent(
            RewardedVideoString, revenue, revenuePrecision, networkName, Texts::GetString(*AdFullscreenPlacement),
            false, &IsRewardReceived, &SetReward);
    case AdFormatType::Banner:
        return GameAnalyticsCollector::AdBannerImpressionEvent(revenue, revenuePrecision, networkName,
                                                               Texts::GetString(*AdBannerPlacement));
    }
    QXOutput::LogError("QXPluginController.OnRevenue - Ad format type '" + ToText(int(format)) + "' is not supported.");
}

void QXPluginController::OnInterstitialRevenue(AdProviderType, AdFormatType format, InterstitialType interstitialType,
                                               double revenue, const std::string& revenuePrecision,
                                               const std::string& networkName)
{
    switch (format) {
    case AdFormatType::Interstitial:
        return GameAnalyticsCollector::AdFullscreenImpressionEvent(
            InterstitialString, revenue, revenuePrecision, networkName, Texts::GetString(*AdFullscreenPlacement),
            interstitialType == InterstitialType::CrossPromotion);
    case AdFormatType::Banner:
    case AdFormatType::RewardedVideo: return;
    }
    QXOutput::LogError("QXPluginController.OnInterstitialRevenue - Ad format type '" + ToText(int(format)) +
                       "' is not supported.");
}

void QXPluginController::OnImpressionSuccess(const std::string& monetizationNetwork, double eventRevenue,
                                             const std::string& revenueCurrency)
{
    TrackingEvent::LogAdRevenue(monetizationNetwork, eventRevenue, revenueCurrency);
}

} // namespace Krell
