#include "game/run/scoring.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/characters/character_ability_levels.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/progression/counting.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/turbo_charger.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/current_runner.h"
#include "game/runner/team/team.h"
#include "game/store/vendor.h"
#include "game/track/runner_view.h"
#include "game/track/track_segment.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/views/flow_view.h"
#include "game/views/run_view.h"

namespace Krell {

DESCRIBE(Scoring, SingletonComponent)
{
    MEMBERS(m_baseScoreValues, m_maxRingsBankingMultiplier)
    PRIVATE_MEMBERS(Event_PlayerStateCreated, Event_StartRunning, Event_EndRunning, Event_StartTeamSwap,
                    Event_EndTeamSwap, Event_StartBankRings, Event_ExitTunnel)
    READONLY(Score, GetTotalScore)
    READONLY(HeldRings, CurrentHeldRings)
    READONLY(BestScore, BestScore)
    READONLY(NewBestScore, NewBestScore)
}

using enum ScoreCriteria;
using Stat = PlayerStats::Stat;
using GenericStat = PlayerStats::GenericStat;

static CharacterDefines::Type WhoRuns() { return RunView::Current().GetCharacterInSlot(1); }

void Scoring::OnEnable()
{
    using enum QXEventDispatch::Priority;
    for (auto* event : {"StartRunning", "StartTeamSwap", "EndTeamSwap", "StartBankRings"})
        QXEventDispatch::RegisterInterest(event, this);
    QXEventDispatch::RegisterInterest("EndRunning", this, Highest); // the results count for everybody else
    QXEventDispatch::RegisterInterest("ExitTunnel", this, High);
}
void Scoring::OnStart()
{
    QXEventDispatch::RegisterInterest("PlayerStateCreated", this, QXEventDispatch::Priority::Highest);
}
void Scoring::OnDisable() { QXEventDispatch::UnregisterAllInterests(this); }

void Scoring::Event_PlayerStateCreated(PlayerStateWriter* writer) { writer->PlayerState().SetGlobalMultiplier(1); }

// --- what a character earned -----------------------------------------------------------------------------------------

int64_t Scoring::CharacterScore::GetScoringEventsAmount(ScoreCriteria criteria) const
{
    return int64_t(std::nearbyint(m_scoringEventsAmount[size_t(criteria)]));
}
int64_t Scoring::CharacterScore::GetScore(ScoreCriteria criteria) const
{
    return int64_t(std::floor(m_scoringEventsValues[size_t(criteria)]));
}
int64_t Scoring::CharacterScore::GetTotalScore() const
{
    int64_t sum = 0;
    for (size_t i = 0; i < ScoreCriteriaCount; ++i) sum += GetScore(ScoreCriteria(i));
    return sum;
}

const Scoring::CharacterScore* Scoring::FindCharacterScore(CharacterDefines::Type character) const
{
    auto found = m_characterScores.find(character);
    return found == m_characterScores.end() ? nullptr : &found->second;
}
int64_t Scoring::GetCharacterScore(CharacterDefines::Type character) const
{
    auto* score = FindCharacterScore(character);
    return score ? score->GetTotalScore() : 0;
}
int64_t Scoring::GetCharacterScoreComponent(CharacterDefines::Type character, ScoreCriteria criteria) const
{
    auto* score = FindCharacterScore(character);
    return score ? score->GetScore(criteria) : 0;
}
int64_t Scoring::GetTotalScoreFromCriteria(ScoreCriteria criteria) const
{
    int64_t sum = 0;
    for (auto& [character, score] : m_characterScores) sum += score.GetScore(criteria);
    return sum;
}

int64_t Scoring::BestScore() const
{
    auto profile = PlayerState::Instance();
    return profile ? profile->Values().BestScore : 0;
}

// --- booking ---------------------------------------------------------------------------------------------------------

Scoring::CharacterScore& Scoring::ScoreOfRunner() { return m_characterScores[WhoRuns()]; }

// All that applies to any booking of this moment; `lineUp` is what the team's characters add for the criterion.
float Scoring::Multipliers(ScoreCriteria criteria, float& lineUp) const
{
    lineUp = 1;
    if (auto abilities = CharacterAbilityLevels::Instance())
        for (int slot = 0; slot < 3; ++slot)
            lineUp += abilities->GetUpgradableMultiplier(RunView::Current().GetCharacterInSlot(slot), criteria) - 1;

    Ref<SpriteInstance> companion;
    auto ability = SpriteInventory::GetEquippedBehaviour<GlobalMultiplierBehaviour>(companion);
    float extra = ability ? ability->GetExtraMultiplier(*companion) : 0;
    auto profile = PlayerState::Instance();
    auto runner = CurrentRunner();
    float doubler = runner && runner->IsInScoreDoublerMode() ? 2 : 1;
    return doubler * ((extra + (profile ? profile->Values().GlobalMultiplier : 1)) + m_turboBoostScore);
}

void Scoring::AddScore(ScoreCriteria criteria, float quantity)
{
    if (!m_running) return; // what comes late would change a score that is recorded already
    if (criteria == OrbsCollected) Count(GenericStat::OrbsCollected, int64_t(quantity));
    if (criteria == RingsCollected) {
        Ref<SpriteInstance> companion;
        auto ability = SpriteInventory::GetEquippedBehaviour<RingMultiplierBehaviour>(companion);
        if (ability) quantity *= ability->GetMultiplier(*companion);
        m_currentHeldRings += int32_t(quantity);
        Count(GenericStat::RingsCollected, int64_t(quantity));
    }
    auto& score = ScoreOfRunner();
    auto kept = size_t(criteria == Smash || criteria == Mine ? ObstacleDestroyed : criteria);
    float base = kept < m_baseScoreValues.size() ? m_baseScoreValues[kept] : 1;
    float lineUp;
    float multiplier = Multipliers(ScoreCriteria(kept), lineUp);
    score.m_scoringEventsAmount[kept] += quantity;
    score.m_scoringEventsValues[kept] += multiplier * (lineUp * (base * quantity));
    Refresh(criteria, quantity);
}

int32_t Scoring::AddSpecificScoreBeforeMultipliers(ScoreCriteria criteria, float quantity, float scorePerUnit)
{
    if (!m_running) return 0;
    auto& score = ScoreOfRunner();
    float lineUp;
    float multiplier = Multipliers(criteria, lineUp);
    score.m_scoringEventsAmount[size_t(criteria)] += quantity;
    float& value = score.m_scoringEventsValues[size_t(criteria)];
    value = multiplier * (quantity * scorePerUnit * lineUp) + value;
    return Refresh(criteria, quantity);
}

int32_t Scoring::Refresh(ScoreCriteria criteria, float quantity)
{
    int64_t before = std::exchange(m_currentScore, 0);
    for (auto& [character, score] : m_characterScores) m_currentScore += score.GetTotalScore();
    auto delta = int32_t(m_currentScore - before);
    OnScoreAdded.Fire(criteria, quantity, delta);
    return delta;
}

// --- time and distance -----------------------------------------------------------------------------------------------

void Scoring::OnFrame()
{
    if (!m_running || m_swapping) return;
    auto runner = RunnerView::Current();
    auto segment = runner ? runner->CurrentSegment() : nullptr;
    if (!segment || segment->m_suppressScoring) return;
    CountTime();
    Count(GenericStat::FramesDrawnRunning, 1);
    CountDistance();
}

void Scoring::CountTime()
{
    m_pendingTime += Time::Delta();
    if (m_pendingTime <= 0.001f) return;
    float milliseconds = std::floor(m_pendingTime * 1000);
    Count(GenericStat::TimeRun, int64_t(milliseconds));
    m_pendingTime -= milliseconds / 1000;
}

void Scoring::CountDistance()
{
    auto runner = RunnerView::Current();
    m_pendingDistance += runner->CurrentBaseSpeed() * runner->GetMovementSpeedMultiplier() * Time::Delta();
    if (m_pendingDistance <= 1) return;
    float covered = std::floor(m_pendingDistance);
    AddScore(DistanceCovered, covered);
    auto way = int64_t(covered);
    auto character = CurrentRunner();
    if (runner->isOnGrapnel()) // whatever he has left on the ground
        Count(GenericStat::GrapnelDistance, way);
    else if (character && character->isOnRails()) {
        Count(GenericStat::RailGrindDistance, way);
        Count(character->isOnHighRails() ? GenericStat::RailGrindDistanceRails : GenericStat::RailGrindDistanceGround,
              way);
    }
    Count(GenericStat::DistanceRun, way);
    if (RunView::Current().IsLungeing())
        Count(GenericStat::LungeDistance, way);
    else if (character && character->m_MainTrackMovementController->IsRolling)
        Count(GenericStat::RollDistance, way);
    Count(GenericStat::DamageAvoidedDistance, way);
    m_pendingDistance -= covered;
}

// --- rings -----------------------------------------------------------------------------------------------------------

void Scoring::BankRingsAmount(int amount)
{
    Count(GenericStat::RingsBanked, amount);
    m_currentHeldRings = 0;
}

void Scoring::Event_StartBankRings()
{
    if (m_currentHeldRings != 0) {
        int held = m_currentHeldRings;
        m_currentHeldRings *= std::min(m_maxRingsBankingMultiplier, int(Counted(Stat::Stages_Run)));
        if (auto runner = CurrentRunner()) runner->m_animationController.BankRings(float(std::min(held, 30)));
        OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::ingame_ringsbanked);
    }
    BankRings();
}

// --- the run ---------------------------------------------------------------------------------------------------------

void Scoring::Event_StartRunning()
{
    m_running = true;
    m_swapping = false; // the last run may have ended within a swap
    m_currentScore = 0;
    m_currentHeldRings = 0;
    m_pendingTime = m_pendingDistance = 0;
    m_characterScores.clear();
    m_previousBestScore = BestScore();
    m_newBestScore = false;
    auto* run = FlowView::Current().GetCurrentRunState(); // an event has a table of its own
    m_canBeBestScore = !run || run->RunType != RunType::Event;
    ScoreOfRunner();
    OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::ingame_floating_score);
    m_startingTeamSnapshot = {};
    m_startingTeamSnapshot.SnapshotCurrentTeam();
    auto turbo = TurboCharger::Instance();
    m_turboBoostScore = turbo ? turbo->GetCurrentTurboChargeAdditionalMultiplier() : 0;
}

void Scoring::Event_EndTeamSwap()
{
    m_swapping = false;
    if (m_running) ScoreOfRunner();
}
void Scoring::Event_ExitTunnel() { Count(GenericStat::Stages, 1); }

void Scoring::Event_EndRunning(PlayerStateWriter* writer, const std::string&)
{
    if (!m_running) return; // a second end would pay again
    BankRings();
    m_running = false;
    if (!writer) return;
    RewardContext rings("GoldRing", int(Counted(Stat::RingsBanked_Run)), AnalyticsReason::CollectedInRun);
    if (auto vendor = Vendor::Instance()) vendor->RewardContent(rings, *writer);
    if (!m_canBeBestScore) return;
    auto team = m_startingTeamSnapshot.toServerSnapshot();
    writer->AttachHiScoreData({m_currentScore, team});
    m_newBestScore = BestScore() < m_currentScore;
    if (!m_newBestScore) return;
    m_previousBestScore = BestScore();
    writer->PlayerState().SetBestScore(m_currentScore, team);
}

} // namespace Krell
