#include "game/profile/inventory/distance_prize_manager.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/progression/player_stats.h"

namespace Krell {

DESCRIBE(DistancePrizeManager, SingletonComponent)
{
    MEMBERS(m_distanceThresholds, m_distancePrizes)
    PRIVATE_MEMBERS(Event_PlayerStateLoadComplete, Event_EndRunning)
}

using Type = CharacterDefines::Type;
void DistancePrizeManager::OnStart()
{
    // Both after the statistics have been read, or counted.
    for (auto* event : {"PlayerStateLoadComplete", "EndRunning"})
        QXEventDispatch::RegisterInterest(event, this, QXEventDispatch::Priority::Low);
}

// --- granting --------------------------------------------------------------------------------------------------------

static void ForEachRunner(const std::function<void(const std::string& counter, int kilometres)>& visit)
{
    auto stats = PlayerStats::Instance();
    for (auto& member : EnumOf<Type>().Members())
        if (auto type = Type(member.value); stats && type != Type::None)
            visit("DistancePrizes" + std::string(member.name),
                  Saturate<int>(stats->GetStatForCharacter(PlayerStat::DistanceRun_TotalProfile, type) / 1000));
}

// A profile that was never counted begins here: its runners had their prizes in another way.
void DistancePrizeManager::Event_PlayerStateLoadComplete(PlayerState*)
{
    NonCriticalPlayerStateWriter writer;
    ForEachRunner([&](auto& counter, int kilometres) {
        auto& profile = writer.PlayerState();
        if (!profile.Instance()->Inventory.contains(counter)) profile.AddToInventory(counter, kilometres);
    });
}

void DistancePrizeManager::Event_EndRunning(PlayerStateWriter* writer, const std::string&)
{
    auto inbox = InboxManager::Instance();
    if (!writer || !inbox) return;
    ForEachRunner([&](auto& counter, int kilometres) {
        auto& profile = writer->PlayerState();
        int granted = profile.Instance().GetInventoryCount(counter);
        if (kilometres <= granted) return;
        for (int i = 0; i < Count(); ++i) {
            auto& prize = m_distancePrizes[size_t(i)];
            int distance = m_distanceThresholds[size_t(i)];
            if (!prize || distance <= granted || distance > kilometres) continue;
            inbox->AddItem(InboxManager::TextId::INBOX_DEFAULT_TITLE, InboxManager::TextId::INBOX_DISTANCE_PRIZE,
                           prize->ProductID(), prize->RewardInteger(), *writer, AnalyticsReason::DistancePrizeBox,
                           {distance});
        }
        profile.AddToInventory(counter, kilometres - granted);
    });
}

// --- what comes next -------------------------------------------------------------------------------------------------

Ref<Reward> DistancePrizeManager::GetDistancePrize(int index) const
{
    return index >= 0 && index < Count() ? m_distancePrizes[size_t(index)] : nullptr;
}

int DistancePrizeManager::CalcNextDistancePrizeLevel(int currentDistance) const
{
    for (int i = 0; i < Count(); ++i)
        if (m_distanceThresholds[size_t(i)] > currentDistance) return m_distanceThresholds[size_t(i)];
    return 0;
}

int DistancePrizeManager::CalcNextDistancePrizeLevelStart(int currentDistance) const
{
    for (int i = 0, last = 0; i < Count(); ++i) {
        if (m_distanceThresholds[size_t(i)] > currentDistance) return last;
        last = m_distanceThresholds[size_t(i)];
    }
    return 0;
}

Ref<Reward> DistancePrizeManager::GetDistancePrizeForTarget(int target) const
{
    auto prizes = GetPrizesForTotalDistance(target, target);
    return prizes.empty() ? nullptr : prizes.front();
}

std::vector<Ref<Reward>> DistancePrizeManager::GetPrizesForTotalDistance(int from, int to) const
{
    std::vector<Ref<Reward>> prizes;
    for (int i = 0; i < Count(); ++i)
        if (m_distanceThresholds[size_t(i)] >= from && m_distanceThresholds[size_t(i)] <= to)
            prizes.push_back(m_distancePrizes[size_t(i)]);
    return prizes;
}

} // namespace Krell
