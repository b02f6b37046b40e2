/*
 * Turns game events and elapsed time into counts in one array, indexed by statistic.
 * PlayerStatTable decides which slots a count reaches and which slots a period's end sets to zero.
 * Profile totals are read into the array and written back through a PlayerStateWriter, while
 * device totals pass through the property store events. Whatever counts or writes first checks
 * that the array belongs to the current profile.
 */
#include "game/profile/progression/player_stats.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

DESCRIBE(PlayerStats, SingletonComponent)
{
    MEMBERS(Event_StartRunning, Event_ResetRunning, Event_ExitTunnel, Event_SessionStarted, Event_OnPropertyStoreSave,
            Event_OnPropertyStoreLoad, Event_PlayerStateLoadComplete, Event_PlayerStateCreated)
}

// May hold no function; IncreaseStatBy tests for that and then counts with None as the character.
static Session<CharacterDefines::Type (*)()> s_running;
void PlayerStats::SetRunningCharacter(CharacterDefines::Type (*character)()) { s_running = character; }

// This text is the key in the saved state, so a changed prefix or statistic name no longer finds
// the totals stored before.
static std::string SavedName(PlayerStat stat) { return "StatsProperty_" + std::string(NameOf(stat)); }

// Counters may grow for years: a sum that would not fit starts again from the other end instead of being undefined.
static void Add(int64_t& counter, int64_t amount) { counter = int64_t(uint64_t(counter) + uint64_t(amount)); }

void PlayerStats::OnStart()
{
    using QXEventDispatch::Priority;
    // Highest priority, so that the reset at the start of a run comes before other listeners count
    // something for it.
    QXEventDispatch::RegisterInterest("StartRunning", this, Priority::Highest);
    QXEventDispatch::RegisterInterest("OnPropertyStoreSave", this, Priority::High);
    QXEventDispatch::RegisterInterest("OnPropertyStoreLoad", this, Priority::Low); // the profile is there by then
    for (auto* event :
         {"ResetRunning", "ExitTunnel", "SessionStarted", "PlayerStateLoadComplete", "PlayerStateCreated"})
        QXEventDispatch::RegisterInterest(event, this);
}

void PlayerStats::OnFrame()
{
    // Whole milliseconds are counted and the remainder is carried over: a frame of 0.0167 s adds
    // 16 and leaves about 0.0007 s, so short frames lose no time.
    m_pendingTime += Time::UnscaledDelta();
    if (m_pendingTime <= 0.001f) return;
    int milliseconds = int(m_pendingTime * 1000);
    IncreaseStatBy(GenericStat::TimeGameOpen, milliseconds);
    m_pendingTime -= float(milliseconds) / 1000;
}

// --- counting --------------------------------------------------------------------------------------------------------

void PlayerStats::IncreaseStatBy(GenericStat kind, int64_t amount)
{
    // Must come before the adding: a profile read in afterwards would overwrite the count just
    // made in its totals.
    FollowProfile();
    for (Stat stat : PlayerStatTable::Of(kind)) Add(m_trackedStats[size_t(stat)], amount);
    auto character = *s_running ? (*s_running)() : CharacterDefines::Type::None;
    for (Stat stat : PlayerStatTable::Of(kind, character)) Add(m_trackedStats[size_t(stat)], amount);
}

int64_t PlayerStats::GetStat(Stat stat) const { return m_trackedStats[size_t(stat)]; }
int64_t PlayerStats::GetStatForCharacter(Stat stat, CharacterDefines::Type character) const
{
    // A character's variant is found by its name, built as character, underscore, statistic; a
    // renamed enum member breaks this lookup at run time, not at compile time.
    std::string name = std::string(NameOf(character)) + "_" + std::string(NameOf(stat));
    auto own = ValueOf<Stat>(name);
    if (!own) throw std::out_of_range("There is no statistic " + name);
    return GetStat(*own);
}

void PlayerStats::Reset(StatPeriod period)
{
    for (Stat stat : PlayerStatTable::Of(period)) ResetStat(stat);
}
void PlayerStats::OnUsedRevive()
{
    // Reset first, or a statistic between revives that records this kind would lose the revive
    // just counted.
    ResetStatsBetweenRevives();
    IncreaseStatBy(GenericStat::UsedRevive, 1);
}

// --- where totals live -----------------------------------------------------------------------------------------------

// Between the building of a profile and the end of its load events writers are opened and things are counted. The
// counters must not carry the totals of another profile, or of none, into this one.
void PlayerStats::FollowProfile()
{
    auto profile = PlayerState::Instance();
    if (profile && profile->Id() != m_profile) GetValuesFromPlayerState();
}

void PlayerStats::WriteValuesToPlayerState(PlayerStateWriter& writer)
{
    FollowProfile();
    for (Stat stat : PlayerStatTable::Of(StatPeriod::TotalProfile))
        writer.PlayerState().SetStat(NameOf(stat), GetStat(stat));
}

void PlayerStats::GetValuesFromPlayerState()
{
    auto profile = PlayerState::Instance();
    // 0 stands for no profile, so the next profile with another id is noticed by FollowProfile.
    m_profile = profile ? profile->Id() : 0;
    for (Stat stat : PlayerStatTable::Of(StatPeriod::TotalProfile)) {
        // A total that the profile lacks becomes 0 and doesn't keep the value of the profile
        // before.
        int64_t value = 0;
        if (profile) {
            auto& stats = profile->Values().Stats;
            if (auto entry = stats.find(NameOf(stat)); entry != stats.end()) value = entry->second;
        }
        m_trackedStats[size_t(stat)] = value;
    }
}

void PlayerStats::Event_OnPropertyStoreSave(QXPropertyList* list)
{
    for (Stat stat : PlayerStatTable::Of(StatPeriod::TotalDevice)) list->AddProperty(SavedName(stat), GetStat(stat));
}
void PlayerStats::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    // This also clears profile totals, which is why they are read again at the end.
    m_trackedStats.fill(0); // only device totals are ever stored
    for (Stat stat : PlayerStatTable::Of(StatPeriod::TotalDevice))
        m_trackedStats[size_t(stat)] = list->AsLong(SavedName(stat));
    GetValuesFromPlayerState();
}

// --- the run ---------------------------------------------------------------------------------------------------------

void PlayerStats::Event_ResetRunning()
{
    ResetStatsPerStage();
    ResetStatsPerRun();
    ResetStatsBetweenRevives();
}
void PlayerStats::Event_StartRunning()
{
    // Counting after the reset leaves a statistic of the run or stage at 1, not at 0.
    Event_ResetRunning();
    IncreaseStatBy(GenericStat::NumberOfRuns, 1);
    IncreaseStatBy(GenericStat::Stages, 1);
}

} // namespace Krell
