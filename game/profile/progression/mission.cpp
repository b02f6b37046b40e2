#include "game/profile/progression/mission.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/progression/counting.h"
#include "game/profile/progression/end_run.h"
#include "game/profile/progression/mission_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/views/flow_view.h"
#include "game/views/run_view.h"

namespace Krell {

DESCRIBE(Mission, Component)
{
    MEMBERS(m_RequiredCharacter, m_NumericalTarget, m_ID, m_IsChainA, m_IsFTUEMission, m_PowerUpType, m_AnyType,
            m_InOneRun, m_endRunOnCompletion, m_completeFTUEPhaseOnCompletion, m_OnComplete, m_OnAward,
            m_primaryCriteria, m_secondaryCriteria, m_secondaryFunction, m_secondaryTarget, m_descriptionId, m_image,
            m_skipProductID, m_skipCostIndex)
    PRIVATE_MEMBERS(Event_TeamSwapCharacterSelected)
}

using enum Mission::SecondaryCriteriaFunction;

// --- measuring -------------------------------------------------------------------------------------------------------

void Mission::Measure::Start(CriteriaType kind)
{
    auto manager = MissionManager::Instance();
    auto* found = manager ? manager->FindMissionCriteriaByType(kind) : nullptr;
    criterion = found ? std::optional(*found) : std::nullopt;
    lastSeen = found ? found->GetStartingProgress() : 0;
}
void Mission::Measure::Follow()
{
    if (criterion) lastSeen = criterion->GetProgress();
}
int64_t Mission::Measure::Update()
{
    int64_t now = criterion->GetProgress();
    if (criterion->IsPeakCriteria())
        banked = std::max(banked, now);
    else
        banked += now - std::exchange(lastSeen, now);
    return banked;
}

bool Mission::MeetsCondition()
{
    if (m_secondaryFunction == NoSecondaryCriteria || !m_secondary.criterion) return true;
    int64_t value = m_secondary.Update();
    if (m_secondaryFunction == MustBeAtLeastSecondaryCriteria) {
        if (value >= m_secondaryTarget) return true;
        m_primary.Follow();
    } else {
        if (value == m_secondaryTarget) return true;
        for (auto* measure : {&m_primary, &m_secondary}) {
            measure->banked = 0;
            measure->Follow();
        }
    }
    return false;
}

bool Mission::HasValidCharacter() const
{
    return m_RequiredCharacter == CharacterDefines::Type::None || m_RequiredCharacter == m_currentCharacterType;
}

int64_t Mission::CalculateProgress()
{
    if (m_Complete || m_Skipped) return m_NumericalTarget;
    if (Owner().IsActive() && HasValidCharacter() && m_primary.criterion && MeetsCondition()) m_primary.Update();
    return std::max<int64_t>(m_primary.banked, 0);
}
float Mission::CalculateProgressFactor()
{
    if (m_NumericalTarget <= 0) return 0;
    int64_t progress = CalculateProgress();
    bool banksRings = m_primaryCriteria == CriteriaType::CriteriaBankRings && !m_Complete && !m_Skipped;
    if (banksRings && Owner().IsActive() && HasValidCharacter() && MeetsCondition())
        progress += FlowView::Current().GetHeldRings();
    return float(progress) / float(m_NumericalTarget);
}

void Mission::PowerUpConsumed(PowerUpType kind)
{
    if (Owner().IsActive() && HasValidCharacter() && (m_AnyType || kind == m_PowerUpType)) ++m_primary.banked;
}

void Mission::Event_TeamSwapCharacterSelected()
{
    if (!Owner().IsActive()) return;
    CalculateProgress(); // what the one before has reached
    m_currentCharacterType = RunView::Current().GetCurrentCharacter();
    m_primary.Follow();
    m_secondary.Follow();
}

// --- a run -----------------------------------------------------------------------------------------------------------

void Mission::StartMission()
{
    Owner().SetActive(true);
    m_rewards = Owner().GetAll<Reward>();
    GetProgressFromPlayerState();
    m_primary.Start(m_primaryCriteria);
    m_secondary.banked = 0; // each run has to meet the condition
    if (m_secondaryFunction != NoSecondaryCriteria) m_secondary.Start(m_secondaryCriteria);
    m_Complete = false;
    if (m_RequiredCharacter != CharacterDefines::Type::None)
        QXEventDispatch::RegisterInterest("TeamSwapCharacterSelected", this);
    m_currentCharacterType = RunView::Current().GetCurrentCharacter();
}

void Mission::GetProgressFromPlayerState()
{
    auto profile = PlayerState::Instance();
    m_primary.banked = 0;
    if (!m_InOneRun && profile)
        m_primary.banked = m_IsChainA ? (*profile)->ChainAMissionProgress : (*profile)->ChainBMissionProgress;
}

void Mission::OnFrame() { CheckCompletion(true); }

void Mission::CheckCompletion(bool mayEndRun)
{
    if (m_Complete || CalculateProgress() < m_NumericalTarget) return;
    m_Complete = true;
    if (auto stats = PlayerStats::Instance()) m_runStageIdx = int(stats->GetStat(PlayerStat::Stages_Run));
    if (auto manager = MissionManager::Instance()) manager->Completed(*this);
    Count(GenericPlayerStat::MissionsCompleted);
    QXEventDispatch::GenerateEvent("OnMissionCompleted", this);
    if (m_OnComplete) m_OnComplete->TriggerFTUEActionTelemetryEvent();
    if (m_endRunOnCompletion && mayEndRun) Krell::EndRun("Mission Run End", "EndedByMission");
}

void Mission::StoreProgress(PlayerStateWriter& writer)
{
    auto& profile = writer.PlayerState();
    int progress = Saturate<int>(CalculateProgress());
    if (m_IsChainA) {
        profile.SetChainAMissionProgress(progress);
        profile.IncChainAMissionRuns();
    } else {
        profile.SetChainBMissionProgress(progress);
        profile.IncChainBMissionRuns();
    }
}

void Mission::EndRun()
{
    if (m_InOneRun)
        m_primary.banked = m_secondary.banked = 0;
    else
        m_primary.banked = CalculateProgress();
    m_currentCharacterType = CharacterDefines::Type::None;
    Owner().SetActive(false);
}

// --- the end of a mission --------------------------------------------------------------------------------------------

void Mission::SetComplete(bool skipped)
{
    m_Complete = true;
    m_Skipped = skipped;
    if (m_OnComplete) m_OnComplete->TriggerFTUEActionTelemetryEvent();
    if (skipped) Count(GenericPlayerStat::MissionSkipped);
}

void Mission::Award(PlayerStateWriter& writer)
{
    AwardReward(writer);
    if (m_OnAward) m_OnAward->TriggerFTUEActionTelemetryEvent();
    if (m_IsFTUEMission && !m_Skipped)
        TutorialView::Current().CompletePhaseImmediately(m_completeFTUEPhaseOnCompletion, writer);
}

void Mission::AwardReward(PlayerStateWriter& writer)
{
    auto inbox = InboxManager::Instance();
    if (!inbox) return;
    auto& items = writer.PlayerState().Instance()->LocalInboxItems;
    InboxItemsRewarded.clear();
    for (auto& reward : Owner().GetAll<Reward>()) {
        size_t before = items.size();
        inbox->AddItem(LanguageStringIdentifier::INBOX_DEFAULT_TITLE, m_descriptionId, reward->ProductID(),
                       reward->RewardInteger(), writer, AnalyticsReason::MissionPrizeBox,
                       {m_NumericalTarget, m_secondaryTarget});
        // In a crowded inbox the prize may share the last entry with an older one.
        auto first = items.begin() + ptrdiff_t(std::min(before, items.size() - 1));
        InboxItemsRewarded.insert(InboxItemsRewarded.end(), first, items.end());
    }
}

void Mission::Reset()
{
    m_Complete = m_Skipped = false;
    m_primary.banked = m_secondary.banked = m_primary.lastSeen = m_secondary.lastSeen = 0;
}

// --- what it shows ---------------------------------------------------------------------------------------------------

Asset<Picture> Mission::Image() const
{
    if (m_image) return m_image;
    auto manager = MissionManager::Instance();
    auto* criterion = manager ? manager->FindMissionCriteriaByType(m_primaryCriteria) : nullptr;
    return criterion ? criterion->m_image : nullptr;
}

void Mission::OnCreate()
{
    if (m_descriptionId != LanguageStringIdentifier{})
        m_description = TextOf(m_descriptionId, NumberText(m_NumericalTarget), NumberText(m_secondaryTarget));
}
void Mission::OnStart()
{
    if (auto manager = MissionManager::Instance()) manager->Add(*this);
}

} // namespace Krell
