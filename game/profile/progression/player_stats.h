// PlayerStats: the counters of the game. One count of a kind goes to every statistic that records it for some period,
// and to the variants of the character who runs.
//
// Device totals are kept in the saved state, profile totals in the profile, all others in memory.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/property_list.h"
#include "game/profile/progression/player_stat_table.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class PlayerStats : public SceneSingleton<PlayerStats> {
    TYPE(PlayerStats)
public:
    using Stat = PlayerStat;
    using GenericStat = GenericPlayerStat;

    void IncreaseStatBy(GenericStat kind, int64_t amount);
    int64_t GetStat(Stat stat) const;
    // Throws when that statistic is not kept for characters.
    int64_t GetStatForCharacter(Stat stat, CharacterDefines::Type character) const;
    void ResetStat(Stat stat) { m_trackedStats[size_t(stat)] = 0; }
    void ResetStatsPerRun() { Reset(StatPeriod::Run); }
    void ResetStatsPerStage() { Reset(StatPeriod::Stage); }
    void ResetStatsBetweenRevives() { Reset(StatPeriod::BetweenRevives); }
    void ResetStatsPerSession() { Reset(StatPeriod::Session); }
    void OnUsedRevive(); // for every revive that is granted, paid or free

    void WriteValuesToPlayerState(PlayerStateWriter& writer);
    void GetValuesFromPlayerState();

    // Who runs now; None outside a run. Set by the runner's side.
    static void SetRunningCharacter(CharacterDefines::Type (*character)());

    void OnStart() override;
    void OnFrame() override;

private:
    void Reset(StatPeriod period);
    void FollowProfile();
    void Event_StartRunning();
    void Event_ResetRunning();
    void Event_ExitTunnel() { ResetStatsPerStage(); }
    void Event_SessionStarted() { ResetStatsPerSession(); }
    void Event_OnPropertyStoreSave(QXPropertyList* list);
    void Event_OnPropertyStoreLoad(QXPropertyList* list);
    void Event_PlayerStateLoadComplete(PlayerState*) { GetValuesFromPlayerState(); }
    void Event_PlayerStateCreated(PlayerStateWriter*) { GetValuesFromPlayerState(); }

    std::array<int64_t, PlayerStatTable::Count> m_trackedStats{};
    uint64_t m_profile = 0; // whose totals the counters hold
    float m_pendingTime = 0;
};

} // namespace Krell
