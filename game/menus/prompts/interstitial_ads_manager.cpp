#include "game/menus/prompts/interstitial_ads_manager.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/platform.h"
#include "game/menus/prompts/interstitial_trigger_controller.h"
#include "game/platform/compliance/age_limit_manager.h"
#include "game/platform/notification_manager.h"
#include "game/profile/inventory/daily_login_bonus_manager.h"
#include "game/profile/progression/player_stat_table.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state_writer.h"
#include "game/services/rate_us.h"
#include "game/store/vip_manager.h"
#include "game/ui/general_information_helper.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(InterstitialAdsManager, SingletonComponent)
{
    MEMBERS(m_earliestNotificationPromptStage, m_earliestRateMePromptStage)
}

void InterstitialAdsManager::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() == this) AdvertsView::SetCurrent(this);
}

void InterstitialAdsManager::RegisterForAds(const std::string& dialogId, const std::string& pageId)
{
    bool isTaken = pageId != "None" && std::ranges::any_of(m_dialogsWithAds, [&](auto& other) {
                       return other.m_menuPage == pageId && other.m_dialogID != dialogId;
                   });
    if (!isTaken) m_dialogsWithAds.push_back({dialogId, pageId});
}

void InterstitialAdsManager::TryShowDialogs()
{
    if (TryToTriggerStorePricesMigrationDialog()) return;
    auto bonus = DailyLoginBonusManager::Instance();
    if (bonus && bonus->TryShowDailyLoginBonusScreen()) return;
    if (TryToTriggerNotificationPrompt() || TryToTriggerRateMeApp()) return;
    if (InterstitialTriggerController::TryToShowDialog("")) return;
    if (auto upsell = DailyVipUpsellManager::Instance()) upsell->TryShowVipUpsell();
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
    news.m_negativeButtonEnabled = news.m_closeButtonEnabled = false;
    news.m_confirmationCallback = [] {
        WithPlayerStateWriter("ShowStorePricesMigrationDialog", [](PlayerStateWriter& writer) {
            writer.PlayerState().SetShowStorePricesMigrationDialog(false);
        });
    };
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(news), false);
    return true;
}

// After a run: he knows by then what he would be reminded of.
bool InterstitialAdsManager::TryToTriggerNotificationPrompt() const
{
    auto& tutorial = TutorialView::Current();
    return Platform::AreNotificationsEnabled() && tutorial.IsPhaseComplete(m_earliestNotificationPromptStage) &&
           !tutorial.LevelUpShownSinceLastRun() &&
           !AgeLimitManager::IsFeatureBlocked(FeatureAgeRangeGated::Notifications) &&
           PlayerStats::Instance()->GetStat(PlayerStat::NumberOfRuns_Session) > 0 &&
           NotificationManager::TryEnableNotificationScheduling();
}

bool InterstitialAdsManager::TryToTriggerRateMeApp() const
{
    auto& tutorial = TutorialView::Current();
    if (Platform::IsVuzuzeVadirivi() || !tutorial.IsPhaseComplete(m_earliestRateMePromptStage) ||
        tutorial.LevelUpShownSinceLastRun())
        return false;
    auto question = RateUs::Instance();
    return question && question->TryShowRateUsDialog();
}

} // namespace Krell
