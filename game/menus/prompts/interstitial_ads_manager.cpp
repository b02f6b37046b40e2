#include "game/menus/prompts/interstitial_ads_manager.h"
#include "game/foundation/platform.h"
#include "game/menus/prompts/interstitial_trigger_controller.h"
#include "game/profile/inventory/daily_login_bonus_manager.h"
#include "game/services/rate_us.h"
#include "game/store/vip_manager.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(InterstitialAdsManager, SingletonComponent) { MEMBERS(m_earliestRateMePromptStage) }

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
    auto bonus = DailyLoginBonusManager::Instance();
    if (bonus && bonus->TryShowDailyLoginBonusScreen()) return;
    if (TryToTriggerRateMeApp() || InterstitialTriggerController::TryToShowDialog("")) return;
    if (auto upsell = DailyVipUpsellManager::Instance()) upsell->TryShowVipUpsell();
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
