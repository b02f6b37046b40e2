// What the makers are told when a run has ended.
#include "engine/base/format.h"
#include "engine/base/text.h"
#include "game/platform/analytics/tracking_event.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/combo.h"
#include "game/run/game_flow.h"
#include "game/views/run_view.h"

namespace Krell {

using Report = std::map<std::string, std::string>;

static void AddTeam(Report& report)
{
    auto profile = PlayerState::Instance();
    for (int slot = 0; slot < 3; ++slot) {
        auto type = RunView::Current().GetCharacterInSlot(slot);
        bool isThere = type != CharacterDefines::Type::None;
        auto key = slot == 0 ? "character" : "character" + std::to_string(slot + 1);
        report[key + "ID"] = isThere ? ToLower(NameOf(type)) : "";
        bool hasLevel = profile && (isThere || slot == 0); // the first one has always had one
        report[key + "Level"] = hasLevel ? std::to_string(profile->GetCharacterState(type).UpgradableLevel + 1) : "";
    }
}

static void AddCompanions(Report& report)
{
    auto inventory = SpriteInventory::Instance();
    for (int slot = 0; slot < 3; ++slot) {
        auto companion = inventory ? inventory->GetSpriteInSlot(slot) : nullptr;
        auto key = slot == 0 ? "spritesUsedSprite" : "spritesUsedSprite" + std::to_string(slot + 1);
        report[key + "ID"] = companion ? ToLower(companion->Definition().Name.value_or("")) : "";
        report[key + "Level"] = companion ? std::to_string(companion->GetAbstractLevel() + 1) : "";
    }
}

static void AddStatistics(Report& report)
{
    using enum PlayerStat;
    auto stats = PlayerStats::Instance();
    auto count = [&](auto... kinds) { return stats ? (stats->GetStat(kinds) + ...) : 0; };
    const std::pair<const char*, int64_t> counts[] = {
        {"enemyKillCount", count(EnemiesDestroyed_Run)},
        {"runStatsDistance", count(DistanceRun_Run)},
        {"goldRingsCollected", count(RingsCollected_Run)},
        {"goldRingsBanked", count(RingsBanked_Run)},
        {"garnetRingsCollected", count(GRNCollected_Run)},
        {"pickupsCollected", count(CollectedPowerup_Run)},
        {"revivesFree", count(FreeCharacterAbilityRevive_Run, FreeSpriteRevive_Run, FreeVIPRevive_Run, FreeVideoRevive_Run)},
        {"revivesPaidCount", count(PaidRevive_Run)},
        {"revivesGarnetRingsSpent", count(GRNSpentReviving_Run)}};
    for (auto& [key, value] : counts) report[key] = std::to_string(value);
    report["runStatsDuration"] = Format("{0}", double(count(TimeRun_Run)) / 1000); // seconds
}

void GameFlow::SendAppsflyerEvent(const std::string& endState) const
{
    Report report;
    AddTeam(report);
    AddCompanions(report);
    AddStatistics(report);
    auto profile = PlayerState::Instance();
    auto combo = Combo::Instance();
    report["endState"] = ToLower(endState);
    report["bestScore"] = std::to_string(profile ? profile->Values().BestScore : 0);
    report["highestMultiplier"] = std::to_string(combo ? combo->MaxComboAmountThisRun() : 0);
    report["eventID"] = m_currentEvent ? std::to_string(m_currentEvent->EventId()) : "";
    report["eventRewardsRewardID"] = m_currentEvent ? ToLower(m_currentEvent->m_latestReward) : "";
    TrackingEvent::Send("tq_pve_runend", report);
}

} // namespace Krell
