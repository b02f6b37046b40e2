#include "game/runscreens/revive_dialog.h"
#include "engine/base/format.h"
#include "engine/device/device.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/platform.h"
#include "game/foundation/text_of.h"
#include "game/menus/characters/character_widgets.h"
#include "game/menus/leaderboards/ranking_event_entry.h"
#include "game/platform/plugin_controller.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/inventory/prize_manager.h"
#include "game/profile/progression/mission_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/pause_system.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/team.h"
#include "game/store/ads/krell_ad_settings.h"
#include "game/store/vendor.h"
#include "game/store/vip_manager.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/ui/parts.h"
#include "game/vaz/server_dispatch.h"
#include "game/views/flow_view.h"

namespace Krell {

DESCRIBE(ReviveDialog, DialogPage)
{
    MEMBERS(m_missionPriorityThresholdHigh, m_missionPriorityThresholdLow, m_portrait, ReviveDialogButtonSetup, Revive,
            DontRevive, ShowVipDialog)
    READONLY(ReviveCostIndex, ReviveCostIndex)
    READONLY(ReviveCostProduct, ReviveCostProduct)
    READONLY(IsVipReviveAvailable, IsVipReviveAvailable)
    READONLY(CurrentGRN, CurrentGRN)
    READONLY(CurrentRings, CurrentRings)
    MEMBER_AS(Heading, m_heading)
    MEMBER_AS(Title, m_title)
    MEMBER_AS(Goal, m_goal)
    MEMBER_AS(Score, m_score)
    MEMBER_AS(ProgressPercentString, m_progressPercentString)
    MEMBER_AS(ProgressFactor, m_progressFactor)
    MEMBER_AS(PrizeImage, m_prizeImage)
    READONLY(HasPrizeImage, HasPrizeImage)
    MEMBER_AS(PrizeName, m_prizeName)
    MEMBER_AS(ShowPrizeImage, m_showPrizeImage)
    READONLY(NoInternetConnection, NoInternetConnection)
    MEMBER_AS(IsWaitingForAd, m_isWaitingForAd)
}

// --- what is offered -------------------------------------------------------------------------------------------------

bool ReviveDialog::NoInternetConnection() const
{
    return ServerDispatch::GetConnectionState() == ServerDispatch::ConnectionState::NoInternet;
}

int ReviveDialog::ReviveCostIndex() const
{
    auto stats = PlayerStats::Instance();
    if (!stats) return 0;
    bool countsVideos = Team::Instance() && !Team::Instance()->VideoReviveAlwaysAppears();
    return int(stats->GetStat(PlayerStat::PaidRevive_Run) +
               (countsVideos ? stats->GetStat(PlayerStat::FreeVideoRevive_Run) : 0));
}
std::string ReviveDialog::ReviveCostProduct() const { return Vendor::ProductNames::ReviveProductName; }
bool ReviveDialog::IsVipReviveAvailable() const
{
    return VipManager::NotNull() && Team::NotNull() && Team::Instance()->CanVipRevive();
}
std::string ReviveDialog::CurrentGRN() const
{
    auto profile = PlayerState::Instance();
    return ToText(profile ? profile->GetGarnetRings() : 0);
}
std::string ReviveDialog::CurrentRings() const
{
    auto profile = PlayerState::Instance();
    return ToText(profile ? (*profile)->Rings : 0);
}

void ReviveDialog::Show(const Value& parameters)
{
    m_reviveRequested = false;
    DialogPage::Show(parameters);
    AdvertUtility::ShowBannerAdvert(BannerType::MediumRectangle, AdBannerPlacement::ReviveDialog);
}
void ReviveDialog::Hide()
{
    DialogPage::Hide();
    Routines::Stop(m_waitForAdvert);
    AdvertUtility::HideBannerAdvert(BannerType::MediumRectangle);
}

// On a phone the back key is a swipe that slips easily, and would end the run.
void ReviveDialog::OnFrame()
{
    if (Device().hasKeyboard) CheckBackUpdate();
}

void ReviveDialog::ShowIfThere(std::string_view reference, bool shown) const
{
    SafeSetActive(GetNamedReference(reference), shown);
}

void ReviveDialog::ReviveDialogButtonSetup()
{
    UpdateDisplayProperties();
    UpdateBannerGradients();
    bool isVip = m_showsVipRevive = IsVipReviveAvailable();
    ShowIfThere("VIPRevive", isVip);
    ShowIfThere("StandardRevive", !isVip);
    ShowIfThere("GRNBalance", !isVip);
    if (isVip) return;
    auto vip = VipManager::Instance();
    ShowIfThere("Button_BuyVIP", vip && !vip->IsVip() && Platform::IsKrellBoostEnabled());
    ToggleAdvertRevive();
    ShowIfThere("Button_ringrevive", Team::NotNull() && Team::Instance()->CanRevive(false));
}

void ReviveDialog::ToggleAdvertRevive()
{
    auto team = Team::Instance();
    bool canCome = !Platform::IsVuzuzeVadirivi() && team && team->CanReviveWithRV();
    bool isThere = canCome && team->CanRevive(true), isAwaited = canCome && !isThere;
    ShowIfThere("Button_freerevive", isThere);
    ShowIfThere("Button_nointernet", isAwaited && NoInternetConnection());
    ShowIfThere("Button_waiting", isAwaited);
    Routines::Stop(m_waitForAdvert);
    if (isAwaited) m_waitForAdvert = StartRoutine(WaitForAdvert());
}
Routine ReviveDialog::WaitForAdvert()
{
    co_await Until([] { return Team::NotNull() && Team::Instance()->CanRevive(true); });
    ReviveDialogButtonSetup();
}

// --- what is at stake ------------------------------------------------------------------------------------------------

void ReviveDialog::SetPrize(std::string_view productId)
{
    m_prizeImage = productId.empty() ? nullptr : PrizeManager::ProductIdToPrizeImage(productId);
    m_prizeName = productId.empty() ? "" : PrizeManager::ProductIdToPrizeText(productId);
    m_showPrizeImage = !productId.empty();
}

ReviveDialog::TextId ReviveDialog::ProgressMessage(float percent) const
{
    return percent >= 100                              ? TextId::MESSAGE_REVIVE_MOTIVATION_COMPLETE
           : percent >= m_missionPriorityThresholdHigh ? TextId::MESSAGE_REVIVE_MOTIVATION_1
           : percent >= m_missionPriorityThresholdLow  ? TextId::MESSAGE_REVIVE_MOTIVATION_2
                                                       : TextId::MESSAGE_REVIVE_MOTIVATION_3;
}

void ReviveDialog::UpdateDisplayProperties()
{
    for (auto* container : {"MissionContainer", "ProgressEventContainer", "RankingEventContainer"})
        ShowIfThere(container, false);
    auto events = EventsController::Instance();
    if (auto event = events && events->HasEnrolledEvent() ? *EventsController::m_lastActiveEvent : nullptr)
        ShowStake(*event);
    else if (MissionManager::NotNull())
        ShowStake(ChooseMission(m_missionPriorityThresholdLow, m_missionPriorityThresholdHigh).Get());
}

void ReviveDialog::ShowStake(Mission* mission)
{
    float factor = mission ? std::min(mission->CalculateProgressFactor(), 1.f) : 0;
    m_heading = TextOf(ProgressMessage(100 * factor));
    if (!mission) return SetPrize("");
    m_progressFactor = factor;
    m_progressPercentString = PercentText(int(std::nearbyint(100 * factor)));
    m_goal = mission->Description();
    if (!mission->Rewards().empty()) SetPrize(mission->Rewards().front()->ProductID());
    ShowIfThere("MissionContainer", m_showPrizeImage);
}

void ReviveDialog::ShowStake(Event& event)
{
    float percent = event.PercentageComplete();
    m_progressFactor = percent / 100;
    m_progressPercentString = PercentText(int(std::nearbyint(percent)));
    m_title = event.Title();
    m_goal = event.Info();
    if (!event.HasLeague()) {
        m_heading = TextOf(ProgressMessage(percent));
        auto* last = event.GetProgressReward(event.GetNumProgressRewards() - 1);
        SetPrize(last ? last->GetTopPrize().ProductId : "");
        return ShowIfThere("ProgressEventContainer", m_showPrizeImage);
    }
    m_heading = TextOf(ProgressMessage(0));
    m_score = TextOf(TextId::LABEL_REVIVE_YOUR_SCORE, NumberText(event.Progress()));
    auto* best = event.GetRankingReward(0);
    SetPrize(best ? best->GetTopPrize().ProductId : "");
    ShowRival(event);
    ShowIfThere("RankingEventContainer", m_showPrizeImage);
}

// The last one who gets the next better prize, unless the player is among the first two himself.
void ReviveDialog::ShowRival(Event& event)
{
    int rank = event.LocalPlayerRanking().position, score = event.Progress();
    if (rank <= 0 || event.GetUserScore(rank - 1) < score) rank = event.EstimateRank(score);
    auto* better = event.GetRankingReward(event.CalcRewardIndexFromRank(rank - 1) - 1);
    int rival = better ? better->Threshold() - 1 : 0;
    bool isThere = rank > 2 && rival < event.GetNumEntriesInLeaderboard();
    ShowIfThere("FriendBanner", isThere);
    if (!isThere) return;
    if (better) SetPrize(better->GetTopPrize().ProductId);
    auto banner = GetNamedReference("FriendBanner");
    auto entry = banner ? banner->Get<RankingEventEntry>() : nullptr;
    if (entry) entry->RefreshLayout(&event, nullptr, rival, 0);
}

// The one that is nearer to its end counts more, and one that has to be done in this run.
Ref<Mission> ReviveDialog::ChooseMission(float low, float high)
{
    auto missions = MissionManager::Instance();
    auto a = missions->GetCurrentMission(true), b = missions->GetCurrentMission(false);
    if (a && a->IsComplete() && b && b->IsComplete()) return nullptr;
    if (!b || (a && b->IsComplete())) return a;
    if (!a || a->IsComplete()) return b;
    float factorA = a->CalculateProgressFactor(), factorB = b->CalculateProgressFactor();
    auto priority = [&](const Mission& mission, float factor) {
        return 2 * (100 * factor >= low) + 2 * (100 * factor >= high) + mission.IsInOneRun();
    };
    int priorityA = priority(*a, factorA), priorityB = priority(*b, factorB);
    return priorityA > priorityB || (priorityA == priorityB && factorA > factorB) ? a : b;
}

void ReviveDialog::UpdateBannerGradients() const
{
    auto runner = Team::NotNull() ? Team::Instance()->CurrentCharacter() : nullptr;
    if (!runner) return;
    auto character = Team::Instance()->GetCurrentCharacter();
    for (auto& gradient : Owner().GetAllBelow<Velox::UI::TeamColouriserGradient>(true)) gradient->Colourise(character);
    if (m_portrait) m_portrait->picture = CharacterDefines::GetIcon(character);
}

// --- the choice ------------------------------------------------------------------------------------------------------

static bool IsSomebodyLyingThere()
{
    auto runner = Team::NotNull() ? Team::Instance()->CurrentCharacter() : nullptr;
    return FlowView::Current().IsRunInProgress() && runner && runner->IsDead() &&
           !runner->m_MainTrackMovementController->IsAboutToChangeState(); // he may be getting up already
}

// Who has seen a video that came too late to help him up gets the price of a revive.
static void ReviveForVideo(const PurchaseContext& revive, PlayerStateWriter& writer)
{
    if (IsSomebodyLyingThere()) {
        DialogSystem::Instance().CloseAllPages(); // the offer may be back
        return Team::Instance()->Revive(true);
    }
    int rings = Vendor::Instance()->GetProduct(revive.ProductID)->CalculateCost(revive).amount;
    Vendor::Instance()->RewardContent(
        RewardContext(Vendor::ProductNames::GarnetRingProductName, rings, AnalyticsReason::IncentivisedAd), writer);
}

void ReviveDialog::Revive(bool advert)
{
    if (m_reviveRequested) return;
    bool isVip = IsVipReviveAvailable(), isThere = isVip || Team::Instance()->CanRevive(advert);
    if (isVip != m_showsVipRevive || !isThere) return ReviveDialogButtonSetup(); // the offer has changed meanwhile
    m_reviveRequested = true;
    PurchaseContext revive(Vendor::ProductNames::ReviveProductName);
    revive.PurchaseIndex = ReviveCostIndex();
    revive.Reason = AnalyticsReason::RevivePurchase;
    revive.PayWithIncentivisedAd = advert;
    revive.AdFullscreenPlacement = AdFullscreenPlacement::ReviveDialog;
    DialogSystem::Instance().CloseAllPages();
    if (isVip) return Team::Instance()->Revive(false);
    if (advert) QXPluginController::SetReviveAdRequested(true);
    Vendor::Instance()->AttemptPurchase(
        revive, [advert](bool success, PlayerStateWriter* writer, VendorContext& context) {
            auto& purchase = static_cast<PurchaseContext&>(context);
            if (success && advert) {
                ReviveForVideo(purchase, *writer);
                return true;
            }
            if (!IsSomebodyLyingThere()) return false; // the run is over by now: nobody pays for that
            if (success) {
                auto price = Vendor::Instance()->GetProduct(purchase.ProductID)->CalculateCost(purchase);
                Team::Instance()->Revive(false, price.currency, price.amount);
            } else {
                DialogSystem::Instance().EnqueuePage(DialogPageIdentifier::revive); // the offer comes back
                // A message about the payment may have paused the run.
                if (auto pause = PauseSystem::Instance(); pause && pause->IsPaused()) pause->RequestUnpause();
            }
            return true;
        });
}

void ReviveDialog::DontRevive()
{
    if (!DialogSystem::Instance().IsOpen() || std::exchange(m_reviveRequested, true)) return;
    DialogSystem::Instance().CloseAllPages();
    if (auto runner = Team::Instance()->CurrentCharacter()) runner->KillPlayer();
}

void ReviveDialog::ShowVipDialog()
{
    if (!m_reviveRequested) DialogSystem::Instance().ShowPage(DialogPageIdentifier::vip_main);
}

} // namespace Krell
