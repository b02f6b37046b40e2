#include "game/menus/missions/mission_box.h"
#include "engine/animation/animator.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/menus/missions/mission_text.h"
#include "game/menus/product_price_helper.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/progression/mission_manager.h"
#include "game/run/pause_system.h"
#include "game/store/vendor.h"
#include "game/ui/general_information_helper.h"

namespace Velox::UI::Content {

DESCRIBE(MissionBox, PrizeReveal)
{
    MEMBERS(m_flipAnimationName, m_awardAnimationName, m_resetAnimationName, m_preFlipAnimationDelay, m_onReset,
            m_onCompletedMission, m_progressBar, m_progressPercent, m_completed, m_progressSpeed, m_countUpTime,
            m_IsChainA, m_refreshInUpdate, m_ignore, m_ReferenceNextMission, Started, Finished)
    MEMBERS(ClaimInboxPrize, OnSkipMission, AwardAnimationComplete, SwapAnimationReady, SwapAnimationComplete)
    READONLY(ProductID, ProductID)
    READONLY(CostIndex, CostIndex)
    READONLY(MergedString, MergedString)
    READONLY(IsCompleted, IsCompleted)
    READONLY(Ignore, Ignore)
    READONLY(PrizeImage, PrizeImage)
}

// --- the mission -----------------------------------------------------------------------------------------------------

int MissionBox::Chain() const { return m_IsChainA ? MissionManager::ChainA : MissionManager::ChainB; }

void MissionBox::GetMissionFromManager()
{
    auto manager = MissionManager::Instance();
    if (!manager)
        m_mission = nullptr;
    else
        m_mission =
            m_ReferenceNextMission ? manager->GetNextMission(m_IsChainA) : manager->GetCurrentMission(m_IsChainA);
}

static void EndMission(int chain)
{
    if (auto manager = MissionManager::Instance()) manager->ProcessEndRun(chain);
}

void MissionBox::OnEnable()
{
    m_bWasSkipped = false;
    m_myTime = Time::Real();
    m_isCountingUp = true;
    GetMissionFromManager();
    if (m_mission && !m_mission->Owner().IsActive()) m_mission->GetProgressFromPlayerState();
    UpdateSkipButton();
    UpdateMissionText(false);
    ResetAnimation();
}

void MissionBox::OnDisable()
{
    PrizeReveal::OnDisable();
    if (m_mission && m_mission->IsComplete() && m_mission->IsSkipped() && !m_ReferenceNextMission) EndMission(Chain());
}

// --- progress --------------------------------------------------------------------------------------------------------

void MissionBox::Refresh(bool bForce)
{
    GetMissionFromManager();
    Owner().SetActive(bool(m_mission));
    if (!m_mission) return;
    if (bForce) UpdateSkipButton();
    float target = m_ReferenceNextMission ? 0 : m_mission->CalculateProgressFactor();
    m_progress = bForce ? target : std::min(target, m_progress + m_progressSpeed * m_myDeltaTime);
    ShowProgress();
}

void MissionBox::ShowProgress()
{
    float seconds = float(Time::Real() - m_myTime);
    float shown = m_progress * (seconds < m_countUpTime ? seconds / m_countUpTime : 1);
    if (m_progressBar.IsValid()) m_progressBar.Set(shown);
    int percent = shown < 1 ? std::min(99, int(std::floor(shown * 100 + 0.5f))) : 100;
    if (m_progressPercent.IsValid()) m_progressPercent.Set(m_progressPercentFormatted.GetString(percent));
    if (m_completed.IsValid()) m_completed.Set(shown >= 1);
}

void MissionBox::OnFrame()
{
    double seconds = Time::Real() - m_myTime;
    m_myDeltaTime = float(0.01 * seconds);
    if (m_refreshInUpdate)
        Refresh(false);
    else if (std::exchange(m_isCountingUp, seconds < m_countUpTime)) // and once more at the end
        ShowProgress();
}

// What stands in a box shows the box's chain.
void MissionBox::UpdateMissionText(bool bIgnoreNextMission)
{
    for (auto& text : Owner().GetAllBelow<MissionText>(true)) {
        text->SetChainA(m_IsChainA);
        if (!bIgnoreNextMission || !text->ShowsNextMission()) text->Setup();
    }
    for (auto& icon : Owner().GetAllBelow<MissionRewardIcon>(true)) {
        icon->SetChainA(m_IsChainA);
        icon->Setup();
    }
    for (auto& price : Owner().GetAllBelow<ProductPriceHelper>(true)) price->RefreshFields();
}

// --- skipping --------------------------------------------------------------------------------------------------------

std::string MissionBox::ProductID() const
{
    return m_mission ? m_mission->m_skipProductID : Vendor::ProductNames::SkipMission;
}

void MissionBox::UpdateSkipButton()
{
    auto button = SkipButton();
    if (!button || !m_mission) return;
    UpdateSkipCostIndex();
    auto pause = PauseSystem::Instance();
    auto manager = MissionManager::Instance();
    bool isTutorial = manager && manager->IsFTUEActive();
    button->SetActive(!(pause && pause->IsPaused()) && !isTutorial && !m_mission->IsComplete());
}

void MissionBox::UpdateSkipCostIndex()
{
    auto vendor = Vendor::Instance();
    auto product = vendor ? vendor->GetProduct(m_mission->m_skipProductID) : nullptr;
    float factor = m_mission->CalculateProgressFactor();
    if (product && factor < 1) m_costIndex = int(factor * float(product->GetCostIndexCount()));
}

static void CompleteMissionSkip(Mission& mission, PlayerStateWriter& writer, const VendorContext& context)
{
    if (auto* purchase = dynamic_cast<const PurchaseContext*>(&context))
        mission.m_skipCostIndex = purchase->PurchaseIndex;
    mission.SetComplete(true);
    if (auto manager = MissionManager::Instance()) {
        manager->Skipped(mission);
        manager->StoreCompletedMissionProgress(&writer);
    }
}

void MissionBox::OnSkipMission()
{
    auto manager = MissionManager::Instance();
    auto mission = manager ? manager->GetCurrentMission(m_IsChainA) : nullptr;
    auto product = mission && Vendor::NotNull() ? Vendor::Instance()->GetProduct(mission->m_skipProductID) : nullptr;
    if (!product || mission->IsComplete() || m_isBuying || !DialogSystem::Instance().Empty()) return;
    using enum LanguageStringIdentifier;
    GeneralInformationProperties question;
    question.m_titleID = ACTION_SKIP;
    question.m_information =
        TextOf(LABEL_PURCHASE_QUESTION, NumberText(product->CalculateCost(m_costIndex).amount));
    question.m_negativeButtonLabelID = ACTION_NO;
    question.m_positiveButtonLabelID = ACTION_SKIP;
    question.m_confirmationCallback = [box = Ref<MissionBox>(this), mission] {
        if (box && mission && !box->m_isBuying) box->BuyOff(*mission);
    };
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(question), false);
}

void MissionBox::BuyOff(Mission& current)
{
    Ref<Mission> mission(&current);
    m_isBuying = true;
    // The mission is paid for, whether its box is still there or not.
    auto answer = [box = Ref<MissionBox>(this), mission](bool success, PlayerStateWriter* writer,
                                                         VendorContext& context) {
        if (success && mission && writer) CompleteMissionSkip(*mission, *writer, context);
        if (box) {
            box->m_isBuying = false;
            if (success) box->ShowSkipped();
        }
        return true;
    };
    PurchaseContext purchase(mission->m_skipProductID);
    purchase.PurchaseIndex = m_costIndex;
    purchase.Renew = [mission, chainA = m_IsChainA](PurchaseContext&) {
        auto missions = MissionManager::Instance();
        return mission && missions && missions->GetCurrentMission(chainA) == mission && !mission->IsComplete();
    };
    Vendor::Instance()->AttemptPurchase(purchase, answer);
}

void MissionBox::ShowSkipped()
{
    if (auto button = SkipButton()) button->SetActive(false);
    Refresh(true);
    KeepPrizes();
    m_bWasSkipped = true;
    ResetAnimation();
    PlayAnimation(m_awardAnimationName);
}

// --- the end of a mission --------------------------------------------------------------------------------------------

void MissionBox::PlayAnimation(const std::string& state)
{
    auto animator = Owner().Get<Animator>();
    if (animator && !state.empty()) animator->Play(state, 0);
}
void MissionBox::ResetAnimation()
{
    m_onReset.Fire();
    PlayAnimation(m_resetAnimationName);
}

void MissionBox::ScreenActive()
{
    Finished = false;
    Started = true;
    ResetAnimation();
    GetMissionFromManager();
    if (IsCompleted()) {
        KeepPrizes();
        StartRoutine(DoCompleteMission());
    } else {
        EndMission(Chain());
        Finished = true;
    }
}

Routine MissionBox::DoCompleteMission()
{
    co_await SecondsOrTap(m_preFlipAnimationDelay);
    if (m_inboxPrizeItems.empty()) { // it pays nothing, or the inbox was quicker
        SwapAnimationReady();
        SwapAnimationComplete();
        co_return;
    }
    m_onCompletedMission.Fire();
    UpdateSkipButton();
}

void MissionBox::AwardAnimationComplete()
{
    if (std::exchange(m_bWasSkipped, false)) return PlayAnimation(m_flipAnimationName);
    EndMission(Chain());
    Finished = true;
}

void MissionBox::SwapAnimationReady()
{
    EndMission(Chain());
    GetMissionFromManager();
    UpdateSkipButton();
    UpdateMissionText(true);
    Refresh(true);
}

void MissionBox::SwapAnimationComplete()
{
    UpdateMissionText(false);
    Finished = true;
}

// --- the prize -------------------------------------------------------------------------------------------------------

static bool IsInInbox(const InboxItem& item)
{
    auto profile = PlayerState::Instance();
    return profile && std::ranges::find((*profile)->LocalInboxItems, item.MessageID, &InboxItem::MessageID) !=
                          (*profile)->LocalInboxItems.end();
}

// The box that comes with the mission stands for all that it pays.
void MissionBox::KeepPrizes()
{
    m_inboxPrizeItems = m_mission ? m_mission->InboxItemsRewarded : std::vector<InboxItem>();
    std::erase_if(m_inboxPrizeItems, [](auto& item) { return !IsInInbox(item); });
    m_claimed = false;
    m_prizeImage = nullptr;
    m_mergedString.clear();
    if (m_inboxPrizeItems.empty()) return;
    auto& best = m_inboxPrizeItems.back();
    m_prizeImage = PrizeManager::ProductIdToPrizeImage(best.ProductId.value_or(""));
    m_mergedString = best.GetTitleString() + " - " + best.GetDescriptionString();
}

void MissionBox::ClaimInboxPrize()
{
    auto inbox = InboxManager::Instance();
    auto prizes = PrizeManager::Instance();
    if (m_claimed || m_inboxPrizeItems.empty() || !inbox || !prizes) return;
    bool wasVip = IsVip();
    m_claimed = true;
    m_onClaimed.Fire();
    PrizeLog log;
    for (auto& item : std::exchange(m_inboxPrizeItems, {})) {
        prizes->ResetPrizeLog(); // nothing comes when it was claimed in the inbox meanwhile
        inbox->ClaimPrize(item);
        log.insert(log.end(), prizes->PrizeLog().begin(), prizes->PrizeLog().end());
    }
    ListPrizes(log, wasVip);
    StartRoutine(ShowPrizes());
}

} // namespace Velox::UI::Content
