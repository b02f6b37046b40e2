/*
 * Keeps the mission lists sorted, picks the current mission of each chain, and carries finished
 * missions from a run into the profile. Two sets of positions are at work: the profile's, which
 * Book moves on at once, and the manager's copies, which UpdateIndicies refreshes later.
 * GetCurrentMission and GetNextMission follow the copies, while GetNextMissionIndex starts from
 * the profile. Completed and Skipped queue a mission in m_CompletedMissions, and
 * StoreCompletedMissionProgress empties that queue and pays. The table of criteria is searched by
 * key with a binary search, which needs it sorted.
 */
#include "game/profile/progression/mission_manager.h"
#include "engine/base/text.h"
#include "game/foundation/event_dispatch.h"
#include "game/platform/analytics/tracking_event.h"
#include "game/profile/progression/player_stats.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/views/flow_view.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(MissionManager, SingletonComponent)
{
    MEMBERS(m_criteria, Event_PlayerStateCreated, Event_PlayerStateLoadComplete, Event_CutsceneFinished)
}

void MissionManager::OnCreate()
{
    SceneSingleton::OnCreate();
    SortCriteria();
}
void MissionManager::OnStart()
{
    for (auto* event : {"PlayerStateCreated", "PlayerStateLoadComplete", "CutsceneFinished"})
        QXEventDispatch::RegisterInterest(event, this);
}

// --- the lists -------------------------------------------------------------------------------------------------------

void MissionManager::Add(Mission& mission)
{
    (mission.IsFTUEMission() ? m_FTUEMissions : mission.IsChainA() ? m_missionsA : m_missionsB).push_back(&mission);
    mission.Owner().SetActive(false);
    Sort();
}
void MissionManager::Sort()
{
    // Empty references go first, because the sort reads ID() through each one that is left.
    // Missions with equal IDs keep the order in which they were added.
    for (auto* list : {&m_missionsA, &m_missionsB, &m_FTUEMissions}) {
        std::erase_if(*list, [](auto& mission) { return !mission; });
        std::ranges::stable_sort(*list, {}, [](auto& mission) { return mission->ID(); });
    }
}

static Ref<Mission> At(const std::vector<Ref<Mission>>& list, int index)
{
    return index >= 0 && size_t(index) < list.size() ? list[size_t(index)] : nullptr;
}
// After the last one comes the first. So it does after a position that isn't there.
static int After(const std::vector<Ref<Mission>>& list, int index)
{
    // With three missions, 0 gives 1, while 2, -1 and 7 give 0. An empty list gives 0 too, where
    // At then finds nothing.
    return index >= 0 && size_t(index) + 1 < list.size() ? index + 1 : 0;
}

// With three tutorial missions the positions 0 to 2 count as active. Neither 3, past the end, nor
// -1 finds a mission, and the two chains take over.
bool MissionManager::IsFTUEActive() const { return bool(At(m_FTUEMissions, m_FTUEMission)); }
Ref<Mission> MissionManager::GetCurrentMission(bool chainA) const
{
    if (IsFTUEActive()) return chainA ? At(m_FTUEMissions, m_FTUEMission) : nullptr;
    return chainA ? At(m_missionsA, m_ChainAMission) : At(m_missionsB, m_ChainBMission);
}
Ref<Mission> MissionManager::GetNextMission(bool chainA) const
{
    // The tutorial's list doesn't wrap: after its last mission there is none, and chain B has none
    // as long as the tutorial lasts.
    if (IsFTUEActive()) return chainA ? At(m_FTUEMissions, m_FTUEMission + 1) : nullptr;
    return chainA ? At(m_missionsA, After(m_missionsA, m_ChainAMission))
                  : At(m_missionsB, After(m_missionsB, m_ChainBMission));
}
int MissionManager::GetNextMissionIndex(bool chainA) const
{
    auto profile = PlayerState::Instance();
    if (!profile) return 0;
    // The sum is formed in 64 bits and then held within int, so a stored position at the upper
    // limit can't overflow.
    if (IsFTUEActive()) return chainA ? Saturate<int>(int64_t((*profile)->FTUEMission) + 1) : 0;
    return chainA ? After(m_missionsA, (*profile)->ChainAMission) : After(m_missionsB, (*profile)->ChainBMission);
}
Ref<Mission> MissionManager::GetFTUEMission(int index) const { return At(m_FTUEMissions, index); }

void MissionManager::SetFTUEMission(int index, PlayerStateWriter& writer)
{
    // This moves the position in the profile; the manager's own copy follows with the next
    // UpdateIndicies.
    writer.PlayerState().SetFTUEMission(index);
    if (index == 0) ResetMissions();
}
void MissionManager::ResetMissions()
{
    for (auto* list : {&m_missionsA, &m_missionsB, &m_FTUEMissions})
        for (auto& mission : *list)
            if (mission) mission->Reset();
}
// The argument is a set of bits: ChainA (1) leaves chain B's copy where it was, BothChains (3)
// refreshes both. The tutorial's copy is refreshed in either case. Without a profile the old
// copies stay.
void MissionManager::UpdateIndicies(int chains)
{
    auto profile = PlayerState::Instance();
    if (!profile) return;
    m_FTUEMission = (*profile)->FTUEMission;
    if (chains & ChainA) m_ChainAMission = (*profile)->ChainAMission;
    if (chains & ChainB) m_ChainBMission = (*profile)->ChainBMission;
}

// True also while nothing has been completed yet.
bool MissionManager::LastCompleteChainA() const { return !m_lastComplete || m_lastComplete->IsChainA(); }
void MissionManager::GetOverallMissionProgress(int& completed, int& total) const
{
    completed = total = 0;
    for (auto* list : {&m_missionsA, &m_missionsB, &m_FTUEMissions}) {
        total += int(list->size());
        completed += int(std::ranges::count_if(*list, [](auto& mission) { return mission && mission->IsComplete(); }));
    }
}

// --- a run -----------------------------------------------------------------------------------------------------------

void MissionManager::StartMissions()
{
    ProcessEndRun(BothChains); // the player may have gone on without the pages that do it
    m_CompletedMissions.clear();
    // This has to follow ProcessEndRun, which clears the flag. The missions are likewise looked up
    // only after it has refreshed the positions.
    m_active = true;
    for (bool chainA : {true, false})
        if (auto mission = GetCurrentMission(chainA)) mission->StartMission();
}

void MissionManager::EndMissions(PlayerStateWriter& writer)
{
    // The run's last rings were banked a moment ago.
    for (bool chainA : {true, false})
        if (auto mission = GetCurrentMission(chainA); mission && mission->Owner().IsActive())
            mission->CheckCompletion(false);
    // Completed missions are booked first, since Book switches them off. StoreAllProgress then
    // passes them over and stores only what is still unfinished.
    StoreCompletedMissionProgress(&writer);
    StoreAllProgress(&writer);
}

void MissionManager::Completed(Mission& mission)
{
    m_lastComplete = &mission;
    m_CompletedMissions.push_back(&mission);
    StartRoutine(DelayShowMissionCompleted(&mission));
}

// Nobody reads in the first seconds of a run, during the lessons, or while choosing the next runner.
Routine MissionManager::DelayShowMissionCompleted(Ref<Mission> mission)
{
    constexpr int kQuiet = 4000; // ms
    auto stats = PlayerStats::Instance();
    int64_t running = stats ? stats->GetStat(PlayerStat::TimeRun_Run) : kQuiet;
    // A mission completed 1500 ms into the run waits 2.5 s here. Without statistics the time
    // counts as kQuiet already, so only an open switch page can cause a wait.
    if (running < kQuiet)
        co_await Seconds(float(kQuiet - running) / 1000);
    else if (OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::ingame_switch))
        co_await Seconds(kQuiet / 1000);
    // Once no run is in progress, the tutorial no longer holds the notice back.
    auto isFree = [] {
        return !TutorialView::Current().GameplayTutorialInProgress() || !FlowView::Current().IsRunInProgress();
    };
    co_await Until(isFree);
    // The mission may be gone by the end of the waits, so the reference is tested before it is
    // sent.
    if (mission) QXEventDispatch::GenerateEvent("ShowMissionCompleted", mission);
}

void MissionManager::Event_CutsceneFinished()
{
    if (m_active) OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::ingame_mission);
}

// --- after it --------------------------------------------------------------------------------------------------------

void MissionManager::StoreCompletedMissionProgress(PlayerStateWriter* writer)
{
    // Leaving here keeps a call with nothing to book from opening a writer of its own.
    if (m_CompletedMissions.empty()) return;
    if (writer)
        BookCompleted(*writer);
    else
        WithPlayerStateWriter("StoreCompletedMissionProgress", [this](auto& own) { BookCompleted(own); });
}
void MissionManager::BookCompleted(PlayerStateWriter& writer)
{
    // The exchange empties the queue before the first booking. A further call therefore can't pay
    // the same entries again, and whatever is queued during the loop waits for the next call.
    for (auto& mission : std::exchange(m_CompletedMissions, {}))
        if (mission) Book(*mission, writer);
}

static void Report(const Mission& mission)
{
    auto reward = mission.Owner().Get<Reward>();
    auto stats = PlayerStats::Instance();
    int64_t completed = stats ? stats->GetStat(PlayerStat::MissionsCompleted_TotalProfile) : 0;
    TrackingEvent::Send("af_achievement_unlocked",
                        {{"af_content_type", mission.IsInOneRun() ? "temporary" : "persistent"},
                         {"af_content_id", ToLower(mission.Owner().Name())},
                         {"rewards", reward ? ToLower(reward->ProductID()) : ""},
                         {"totalMissionsCompleted", ToText(completed)}});
}

// Pays the mission, then moves the chain on in the profile, while the manager's copy still points
// at the mission just booked. GetNextMission below therefore finds its successor: after position 2
// of three, the profile gets 0 and the mission at 0 is reset for another round.
void MissionManager::Book(Mission& mission, PlayerStateWriter& writer)
{
    auto& profile = writer.PlayerState();
    mission.Award(writer);
    mission.Owner().SetActive(false);
    if (mission.IsFTUEMission()) {
        profile.SetFTUEMission(Saturate<int>(int64_t(profile.Instance()->FTUEMission) + 1));
        // The tutorial kept its progress in chain A's place: nothing of it may count for the next mission.
        profile.SetChainAMission(profile.Instance()->ChainAMission);
        for (bool chainA : {true, false})
            if (auto next = GetNextMission(chainA)) next->Reset();
    } else if (mission.IsChainA())
        profile.SetChainAMission(GetNextMissionIndex(true));
    else
        profile.SetChainBMission(GetNextMissionIndex(false));
    Report(mission);
    if (auto next = GetNextMission(mission.IsChainA())) next->Reset();
}

void MissionManager::StoreAllProgress(PlayerStateWriter* writer)
{
    for (bool chainA : {true, false}) {
        // Without a writer no mission is picked, so the whole call does nothing.
        auto mission = writer ? GetCurrentMission(chainA) : nullptr;
        if (!mission || !mission->Owner().IsActive()) continue;
        mission->StoreProgress(*writer);
        // The mission takes its progress back from the profile once it is stored there. Being
        // switched off afterwards, it is passed over if this is called again.
        mission->GetProgressFromPlayerState();
        mission->Owner().SetActive(false);
    }
}

// A newer version may ask for less than he has done already. He is paid then, not asked to buy the mission off.
void MissionManager::CompleteWhatIsDone()
{
    for (bool chainA : {true, false}) {
        auto mission = GetCurrentMission(chainA);
        // An active mission is left alone, because a run is still measuring it.
        if (mission && !mission->Owner().IsActive()) mission->CheckCompletion(false);
    }
    StoreCompletedMissionProgress(nullptr);
}

void MissionManager::ProcessEndRun(int chains)
{
    // The copies are refreshed first, so that EndRun reaches the missions that are current from
    // now on instead of those just completed. EndRun goes to both chains and m_active is cleared
    // even if the argument names only one chain.
    UpdateIndicies(chains);
    for (bool chainA : {true, false})
        if (auto mission = GetCurrentMission(chainA)) mission->EndRun();
    m_active = false;
}

// Relies on the copies still pointing at the missions of the run, where a completed one can be
// found. After true nothing has been ended yet and ProcessEndRun is still due; after false it has
// been done here.
bool MissionManager::PrepareForResults()
{
    for (bool chainA : {true, false})
        if (auto mission = GetCurrentMission(chainA); mission && mission->IsComplete()) return true;
    ProcessEndRun(BothChains);
    return false;
}

void MissionManager::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    auto& profile = writer->PlayerState();
    profile.SetFTUEMission(0);
    profile.SetChainAMission(0);
    profile.SetChainBMission(0);
    ResetMissions();
    // Comes last, because it copies the positions that were set above.
    UpdateIndicies(BothChains);
}

// It may be another profile, and come in mid-run: what it doesn't name is measured and paid no longer.
void MissionManager::Event_PlayerStateLoadComplete(PlayerState*)
{
    // The copies must be fresh before isOver is used, since it compares with the current missions.
    UpdateIndicies(BothChains);
    auto isOver = [this](const Ref<Mission>& mission) {
        return mission && mission != GetCurrentMission(true) && mission != GetCurrentMission(false);
    };
    std::erase_if(m_CompletedMissions, isOver);
    for (auto* list : {&m_missionsA, &m_missionsB, &m_FTUEMissions})
        for (auto& mission : *list) {
            // A mission that isn't current is switched off and then reset below. A current one in
            // the middle of its measurement is left as it is, and a current one at rest is reset
            // and takes its progress from the loaded profile.
            if (isOver(mission)) mission->Owner().SetActive(false);
            if (!mission || mission->Owner().IsActive()) continue;
            mission->Reset(); // what was done here, that profile may still have before it
            if (!isOver(mission)) mission->GetProgressFromPlayerState();
        }
}

// --- criteria --------------------------------------------------------------------------------------------------------

const MissionCriteria* MissionManager::FindMissionCriteriaByType(MissionCriteria::CriteriaType kind) const
{
    // Goes through the table one by one, as it is ordered by key and not by type; the first match
    // wins. The pointer leads into m_criteria, so it must not be kept across a change of the
    // table.
    auto found = std::ranges::find(m_criteria, kind, &MissionCriteria::m_type);
    return found == m_criteria.end() ? nullptr : &*found;
}
std::vector<MissionCriteria>::const_iterator MissionManager::Find(std::string_view key) const
{
    // Needs m_criteria sorted by m_key. The search stops at the first key not less than the one
    // sought: with "a" and "c" in the table, "b" lands on "c", and the comparison below turns that
    // into end().
    auto found = std::ranges::lower_bound(m_criteria, key, {}, [](auto& one) { return std::string_view(one.m_key); });
    return found != m_criteria.end() && found->m_key == key ? found : m_criteria.end();
}
const MissionCriteria* MissionManager::FindMissionCriteria(std::string_view key) const
{
    auto found = Find(key);
    return found == m_criteria.end() ? nullptr : &*found;
}
const MissionCriteria* MissionManager::GetCriteriaByIndex(int index) const
{
    return index >= 0 && index < NumCriteria() ? &m_criteria[size_t(index)] : nullptr;
}
std::optional<std::string> MissionManager::GetCriteriaKey(int index) const
{
    auto* criterion = GetCriteriaByIndex(index);
    return criterion ? std::optional(criterion->m_key) : std::nullopt;
}
void MissionManager::SortCriteria() { std::ranges::stable_sort(m_criteria, {}, &MissionCriteria::m_key); }

void MissionManager::AddCriteria(MissionCriteria criterion)
{
    auto found = Find(criterion.m_key);
    if (found == m_criteria.end())
        m_criteria.push_back(std::move(criterion));
    else
        m_criteria[size_t(found - m_criteria.begin())] = std::move(criterion);
}
// The key alone decides what is removed; the other fields aren't compared. Erasing leaves the rest
// in order.
bool MissionManager::RemoveCriteria(const MissionCriteria& criterion)
{
    auto found = Find(criterion.m_key);
    if (found == m_criteria.end()) return false;
    m_criteria.erase(found);
    return true;
}
void MissionManager::AddNewCriteria()
{
    MissionCriteria criterion;
    criterion.m_key = "criteria_" + ToText(NumCriteria());
    m_criteria.push_back(std::move(criterion));
}

} // namespace Krell
