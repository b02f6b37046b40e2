/*
 * Decides what the game puts before the player by itself in the menus, and shows interstitial
 * adverts on request. TryShowDialogs goes through the prompts in a fixed order and stops at the
 * first one that is shown. For adverts, the StartRunning event loads them once the advertisement
 * system is ready, RequestAd later shows one that is loaded, and a callback checks that the
 * showing was asked for there. The two halves are independent: where the platform has no adverts,
 * the prompts still work.
 */
#include "game/menus/prompts/interstitial_ads_manager.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/platform.h"
#include "game/foundation/property_store.h"
#include "game/menus/prompts/interstitial_trigger_controller.h"
#include "game/menus/prompts/rate_us.h"
#include "game/platform/compliance/age_limit_manager.h"
#include "game/platform/notification_manager.h"
#include "game/platform/plugin_controller.h"
#include "game/profile/inventory/daily_login_bonus_manager.h"
#include "game/profile/progression/player_stat_table.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state_writer.h"
#include "game/run/turbo_charger.h"
#include "game/runscreens/ftue/ftue_manager.h"
#include "game/store/ads/ad_format_provider.h"
#include "game/store/vip_manager.h"
#include "game/ui/general_information_helper.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(InterstitialAdsManager, SingletonComponent)
{
    MEMBERS(m_earliestNotificationPromptStage, m_earliestRateMePromptStage, Event_StartRunning)
}

void InterstitialAdsManager::OnCreate()
{
    SceneSingleton::OnCreate();
    // A second instance stops here, before it could take the place of the current AdvertsView or
    // register for events.
    if (Instance() != this) return;
    AdvertsView::SetCurrent(this);
    m_quit = QXPluginController::OnGameApplicationQuit().Add([this] { ApplicationQuit(); });
    if (!Platform::AreAdvertsEnabled()) return;
    QXEventDispatch::RegisterInterest("StartRunning", this);
    StartRoutine(WaitForAdvertisement());
}
void InterstitialAdsManager::OnDestroy()
{
    ApplicationQuit();
    SceneSingleton::OnDestroy();
}
void InterstitialAdsManager::ApplicationQuit()
{
    // Reached both from the quit signal and from OnDestroy, so it can run twice and everything in
    // it has to bear repeating.
    QXEventDispatch::UnregisterAllInterests(this);
    // The callback holds a bare this, so the connection must not outlive the object.
    m_interstitialShown = {};
}

// --- adverts ---------------------------------------------------------------------------------------------------------

static constexpr InterstitialType kInterstitialTypes[] = {InterstitialType::Standard, InterstitialType::CrossPromotion};

Routine InterstitialAdsManager::WaitForAdvertisement()
{
    auto adverts = ProcessManager::GetSystemRef<QXAdvertisement>();
    // The callback is attached only after this wait, because it is reached through the
    // advertisement system itself.
    co_await adverts->WaitOnSystem();
    m_interstitialShown = adverts->Get()->AdCallback().OnInterstitialTypeShown.Add(
        [this](AdProviderType, AdFormatType, InterstitialType type) { OnInterstitialTypeShown(type); });
}

void InterstitialAdsManager::Event_StartRunning()
{
    // Ends a wait that is left from an earlier run; otherwise several runs started before the
    // system is ready would each leave a routine, and all of them would load.
    Routines::Stop(m_waitForAdvertisementInitialisation);
    m_waitForAdvertisementInitialisation = StartRoutine(WaitForAdvertisementInitialisation());
}
Routine InterstitialAdsManager::WaitForAdvertisementInitialisation()
{
    while (!ProcessManager::GetSystem<QXAdvertisement>()->IsInitialised()) co_await NextFrame();
    LoadInterstitialsIfRequired(*ProcessManager::GetSystem<QXAdvertisement>());
}
void InterstitialAdsManager::LoadInterstitialsIfRequired(const QXAdvertisement& adverts)
{
    for (auto type : kInterstitialTypes)
        if (auto provider = adverts.GetEnabledInterstitialProvider(type)) provider->Load(type);
}

// The type must be switched on in the settings, have an enabled provider and be loaded there.
// Having no advertisement system gives the same empty answer as having no advert, so callers need
// only one test.
Ref<InterstitialProvider> InterstitialAdsManager::CanShowInterstitial(InterstitialType type)
{
    auto adverts = ProcessManager::GetSystemSafe<QXAdvertisement>();
    if (!adverts || !adverts->AdSettings().IsInterstitialEnabled(type)) return nullptr;
    auto provider = adverts->GetEnabledInterstitialProvider(type);
    return provider && provider->IsLoaded(type) ? provider : nullptr;
}
void InterstitialAdsManager::RequestAd()
{
    if (!Platform::AreAdvertsEnabled()) return;
    // Standard comes before CrossPromotion, and the return in the loop ends the search, so one
    // request shows one advert at most.
    for (auto type : kInterstitialTypes)
        if (auto provider = CanShowInterstitial(type)) {
            // Set before Show, so that the mark is already there should the callback come while
            // Show is still running.
            m_InterstitialAdsManagerCalled = true;
            QXPluginController::AdFullscreenPlacement = AdFullscreenPlacement::BeforeResultsMenu;
            return provider->Show(type);
        }
}

void InterstitialAdsManager::OnInterstitialTypeShown(InterstitialType type)
{
    // The exchange uses the mark up: one RequestAd accounts for one showing, and a second showing
    // without a new request is logged.
    if (std::exchange(m_InterstitialAdsManagerCalled, false)) return;
    QXOutput::LogError(std::string(type == InterstitialType::Standard ? "An Interstitial" : "A Cross Promotion") +
                       " was shown without using the InterstitialAdsManager. Please use RequestAd().");
}

// --- prompts ---------------------------------------------------------------------------------------------------------

void InterstitialAdsManager::RegisterForAds(const std::string& dialogId, const std::string& pageId)
{
    // Page "None" can be shared by many dialogs. On a real page the first dialog keeps its place:
    // with A on page P, B is turned away there, while A itself may register again.
    bool isTaken = pageId != "None" && std::ranges::any_of(m_dialogsWithAds, [&](auto& other) {
                       return other.m_menuPage == pageId && other.m_dialogID != dialogId;
                   });
    if (!isTaken) m_dialogsWithAds.push_back({dialogId, pageId});
}

void InterstitialAdsManager::TryShowDialogs()
{
    // The order is the priority. A test that returns true has used up this call, and || leaves the
    // later ones unasked, which matters because asking them is what shows their dialogs.
    if (TryToTellThatNothingIsKept() || TryToTriggerTurboChargePopup() || TryToTriggerStorePricesMigrationDialog())
        return;
    auto bonus = DailyLoginBonusManager::Instance();
    if (bonus && bonus->TryShowDailyLoginBonusScreen()) return;
    if (TryToTriggerNotificationPrompt() || TryToTriggerRateMeApp()) return;
    // The empty id asks the rules of all dialogs in turn instead of those of one.
    if (InterstitialTriggerController::TryToShowDialog("")) return;
    if (auto upsell = DailyVipUpsellManager::Instance()) upsell->TryShowVipUpsell();
}

// Once: what he plays now would be gone at the next start.
bool InterstitialAdsManager::TryToTellThatNothingIsKept()
{
    // The failed save has to be tested first: the exchange runs only after a failure, so calls
    // made while saving works don't use up the one message.
    if (!QXPropertyStore::LastSaveFailed() || std::exchange(m_hasToldOfSaving, true)) return false;
    using enum LanguageStringIdentifier;
    DialogGeneralInformationHelper::DisplayOkDialog(LABEL_CURRENT_SAVE, NO_INTERNET_LOST_PROGRESS, false);
    return true;
}

// Teaches what watching an advert before a run is good for, once one is ready.
bool InterstitialAdsManager::TryToTriggerTurboChargePopup()
{
    using Phase = TutorialView::Phase;
    auto& tutorial = TutorialView::Current();
    auto charger = TurboCharger::Instance();
    auto lessons = FTUEManager::Instance();
    // The lesson needs the events phase to be complete and its own phase to be still open, so it
    // isn't offered again once that phase is complete.
    if (!charger || !lessons || !charger->IsTurboChargeAdReadyForThisUser() ||
        !tutorial.IsPhaseComplete(Phase::FTUE_Events) || tutorial.IsPhaseComplete(Phase::FTUE_TurboCharger))
        return false;
    lessons->StartTurboChargerFTUE();
    return true;
}

// To players of a version with other prices, whose rings were converted.
bool InterstitialAdsManager::TryToTriggerStorePricesMigrationDialog()
{
    auto profile = PlayerState::Instance();
    if (!Platform::IsStoreEnabled() || !profile || !(*profile)->ShowStorePricesMigrationDialog) return false;
    DialogGeneralInformationHelper::DisplayProperties news;
    news.m_titleID = LanguageStringIdentifier::DIALOG_STORE_UPDATE_TITLE;
    news.m_informationLabelID = LanguageStringIdentifier::DIALOG_STORE_UPDATE_BODY;
    news.m_positiveButtonLabelID = LanguageStringIdentifier::ACTION_OK;
    // Without these two buttons the dialog offers just OK, whose callback clears the flag that
    // brings it up.
    news.m_negativeButtonEnabled = news.m_closeButtonEnabled = false;
    news.m_confirmationCallback = OnStorePricesMigrationDialogClosed;
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(news), false);
    return true;
}

void InterstitialAdsManager::OnStorePricesMigrationDialogClosed()
{
    // Until this is written the flag stays true, and TryShowDialogs would bring the same dialog
    // again.
    WithPlayerStateWriter("ShowStorePricesMigrationDialog", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetShowStorePricesMigrationDialog(false);
    });
}

// After a run: he knows by then what he would be reminded of.
bool InterstitialAdsManager::TryToTriggerNotificationPrompt() const
{
    auto& tutorial = TutorialView::Current();
    // TryEnableNotificationScheduling has to stay last: it is the step that may act, and &&
    // reaches it only when all the conditions hold. One of them is at least one run in this
    // session. Its result also tells TryShowDialogs whether the turn is used up.
    return Platform::AreNotificationsEnabled() && QXNotifications::HasService() &&
           tutorial.IsPhaseComplete(m_earliestNotificationPromptStage) && !tutorial.LevelUpShownSinceLastRun() &&
           !AgeLimitManager::IsFeatureBlocked(FeatureAgeRangeGated::Notifications) &&
           PlayerStats::Instance()->GetStat(PlayerStat::NumberOfRuns_Session) > 0 &&
           NotificationManager::TryEnableNotificationScheduling();
}

bool InterstitialAdsManager::TryToTriggerRateMeApp() const
{
    auto& tutorial = TutorialView::Current();
    // A level-up shown since the last run holds the question back, as it does for the notification
    // prompt; RateUs has the final say.
    if (Platform::IsVuzuzeVadirivi() || !tutorial.IsPhaseComplete(m_earliestRateMePromptStage) ||
        tutorial.LevelUpShownSinceLastRun())
        return false;
    auto question = RateUs::Instance();
    return question && question->TryShowRateUsDialog();
}

} // namespace Krell
