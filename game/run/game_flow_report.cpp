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

// The makers' service gets the keys in the order in which they are added.
struct Report : TrackingEvent::Data {
    std::string& operator[](std::string key) { return emplace_back(std::move(key), "").second; }
};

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
        auto companion = inventory ? inventory->GetRunningSpriteInSlot(slot) : nullptr;
        auto key = slot == 0 ? "spritesUsedSprite" : "spritesUsedSprite" + std::to_string(slot + 1);
        report[key + "ID"] = companion ? ToLower(companion->Definition().Name.value_or("")) : "";
        report[key + "Level"] = companion ? std::to_string(companion->GetAbstractLevel() + 1) : "";
    }
}

static std::string Count(std::initializer_list<PlayerStat> kinds)
{
    int64_t count = 0;
    if (auto stats = PlayerStats::Instance())
        for (auto kind : kinds) count += stats->GetStat(kind);
    return std::to_string(count);
}

void GameFlow::SendAppsflyerEvent(const std::string& endState) const
{
    using enum PlayerStat;
    Report report;
    AddTeam(report);
    auto profile = PlayerState::Instance();
    auto stats = PlayerStats::Instance();
    auto combo = Combo::Instance();
    report["endState"] = ToLower(endState);
    report["bestScore"] = std::to_string(profile ? profile->Values().BestScore : 0);
    report["enemyKillCount"] = Count({EnemiesDestroyed_Run});
    report["runStatsDistance"] = Count({DistanceRun_Run});
    report["runStatsDuration"] = Format("{0}", double(stats ? stats->GetStat(TimeRun_Run) : 0) / 1000); // seconds
    report["goldRingsCollected"] = Count({RingsCollected_Run});
    report["goldRingsBanked"] = Count({RingsBanked_Run});
    report["garnetRingsCollected"] = Count({GRNCollected_Run});
    report["pickupsCollected"] = Count({CollectedPowerup_Run});
    report["highestMultiplier"] = std::to_string(combo ? combo->MaxComboAmountThisRun() : 0);
    report["revivesFree"] =
        Count({FreeCharacterAbilityRevive_Run, FreeSpriteRevive_Run, FreeVIPRevive_Run, FreeVideoRevive_Run});
    report["revivesPaidCount"] = Count({PaidRevive_Run});
    report["revivesGarnetRingsSpent"] = Count({GRNSpentReviving_Run});
    report["eventID"] = m_currentEvent ? std::to_string(m_currentEvent->EventId()) : "";
    report["eventRewardsRewardID"] = m_currentEvent ? ToLower(m_currentEvent->m_latestReward) : "";
    AddCompanions(report);
    TrackingEvent::Send("tq_pve_runend", report);
}

} // namespace Krell
