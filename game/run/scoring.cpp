#include "game/run/scoring.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/progression/character_ability_levels.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/turbo_charger.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/runner/team/team.h"
#include "game/store/vendor.h"
#include "game/track/track_segment.h"
#include "game/ui/overlay_system.h"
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

static void Count(GenericStat kind, int64_t amount)
{
    if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(kind, amount);
}
static int64_t Counted(Stat stat)
{
    auto stats = PlayerStats::Instance();
    return stats ? stats->GetStat(stat) : 0;
}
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
    auto& score = m_characterScores.at(size_t(character));
    return score ? &*score : nullptr;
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
    for (auto& score : m_characterScores) sum += score ? score->GetScore(criteria) : 0;
    return sum;
}

int64_t Scoring::BestScore() const
{
    auto profile = PlayerState::Instance();
    return profile ? profile->Values().BestScore : 0;
}

// --- booking ---------------------------------------------------------------------------------------------------------

Scoring::CharacterScore& Scoring::ScoreOfRunner()
{
    auto& score = m_characterScores.at(size_t(WhoRuns()));
    return score ? *score : score.emplace();
}

static Ref<Character> Runner()
{
    auto team = Team::Instance();
    return team ? team->CurrentCharacter() : nullptr;
}

// What a companion adds to the profile's own multiplier.
static float ExtraMultiplier()
{
    Ref<SpriteInstance> companion;
    auto ability = SpriteInventory::GetEquippedBehaviour<GlobalMultiplierBehaviour>(companion);
    return ability ? ability->GetExtraMultiplier(*companion) : 0;
}
static float RingMultiplier()
{
    Ref<SpriteInstance> companion;
    auto ability = SpriteInventory::GetEquippedBehaviour<RingMultiplierBehaviour>(companion);
    return ability ? ability->GetMultiplier(*companion) : 1;
}

// All that applies to any booking of this moment but the team.
float Scoring::GlobalFactor() const
{
    auto runner = Runner();
    auto profile = PlayerState::Instance();
    float multiplier = ExtraMultiplier() + (profile ? profile->Values().GlobalMultiplier : 1) + m_turboBoostScore;
    return (runner && runner->IsInScoreDoublerMode() ? 2.f : 1.f) * multiplier;
}

// Everybody in the team helps with what he is good at.
static float LineUpFactor(ScoreCriteria criteria)
{
    auto abilities = CharacterAbilityLevels::Instance();
    float factor = 1;
    for (int slot = 0; abilities && slot < 3; ++slot) {
        auto type = RunView::Current().GetCharacterInSlot(slot);
        if (type != CharacterDefines::Type::None) factor += abilities->GetUpgradableMultiplier(type, criteria) - 1;
    }
    return factor;
}

void Scoring::AddScore(ScoreCriteria criteria, float quantity)
{
    if (!m_running) return; // what comes late would change a score that is recorded already
    if (criteria == OrbsCollected) Count(GenericStat::OrbsCollected, int64_t(quantity));
    if (criteria == RingsCollected) {
        quantity *= RingMultiplier();
        m_currentHeldRings += int32_t(quantity);
        Count(GenericStat::RingsCollected, int64_t(quantity));
    }
    auto& score = ScoreOfRunner();
    auto kept = criteria == Smash || criteria == Mine ? ObstacleDestroyed : criteria;
    float base = size_t(kept) < m_baseScoreValues.size() ? m_baseScoreValues[size_t(kept)] : 1;
    score.m_scoringEventsAmount[size_t(kept)] += quantity;
    score.m_scoringEventsValues[size_t(kept)] += GlobalFactor() * (LineUpFactor(kept) * (base * quantity));
    Refresh(criteria, quantity);
}

int32_t Scoring::AddSpecificScoreBeforeMultipliers(ScoreCriteria criteria, float quantity, float scorePerUnit)
{
    if (!m_running) return 0;
    auto& score = ScoreOfRunner();
    score.m_scoringEventsAmount[size_t(criteria)] += quantity;
    score.m_scoringEventsValues[size_t(criteria)] += GlobalFactor() * (quantity * scorePerUnit * LineUpFactor(criteria));
    return Refresh(criteria, quantity);
}

int32_t Scoring::Refresh(ScoreCriteria criteria, float quantity)
{
    int64_t before = std::exchange(m_currentScore, 0);
    for (auto& score : m_characterScores) m_currentScore += score ? score->GetTotalScore() : 0;
    auto delta = int32_t(m_currentScore - before);
    OnScoreAdded.Fire(criteria, quantity, delta);
    return delta;
}

// --- time and distance -----------------------------------------------------------------------------------------------

void Scoring::OnFrame()
{
    if (!m_running || m_swapping) return;
    auto runner = Runner();
    auto segment = runner ? runner->CurrentSegment() : nullptr;
    if (!segment || segment->m_suppressScoring) return;
    CountTime();
    Count(GenericStat::FramesDrawnRunning, 1);
    CountDistance(*runner);
}

void Scoring::CountTime()
{
    m_pendingTime += Time::Delta();
    if (m_pendingTime <= 0.001f) return;
    float milliseconds = std::floor(m_pendingTime * 1000);
    Count(GenericStat::TimeRun, int64_t(milliseconds));
    m_pendingTime -= milliseconds / 1000;
}

void Scoring::CountDistance(const Character& runner)
{
    m_pendingDistance += runner.CurrentActualSpeed() * Time::Delta();
    if (m_pendingDistance <= 1) return;
    float covered = std::floor(m_pendingDistance);
    AddScore(DistanceCovered, covered);
    auto way = int64_t(covered);
    if (runner.isOnRails()) {
        Count(GenericStat::RailGrindDistance, way);
        Count(runner.isOnHighRails() ? GenericStat::RailGrindDistanceRails : GenericStat::RailGrindDistanceGround, way);
    } else if (runner.isOnGrapnel())
        Count(GenericStat::GrapnelDistance, way);
    Count(GenericStat::DistanceRun, way);
    if (RunView::Current().IsLungeing())
        Count(GenericStat::LungeDistance, way);
    else if (runner.m_MainTrackMovementController->IsRolling)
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
        int shown = std::min(m_currentHeldRings, 30);
        m_currentHeldRings *= std::min(m_maxRingsBankingMultiplier, int(Counted(Stat::Stages_Run)));
        if (auto runner = Runner()) runner->m_animationController.BankRings(float(shown));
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
    for (auto& score : m_characterScores) score.reset();
    m_previousBestScore = BestScore();
    m_newBestScore = false;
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
    auto team = m_startingTeamSnapshot.toServerSnapshot();
    writer->AttachHiScoreData({m_currentScore, team});
    m_newBestScore = BestScore() < m_currentScore;
    if (!m_newBestScore) return;
    m_previousBestScore = BestScore();
    writer->PlayerState().SetBestScore(m_currentScore, team);
}

} // namespace Krell
