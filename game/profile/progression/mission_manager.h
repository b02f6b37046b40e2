// MissionManager: the goals of runs. Two chains go side by side, one mission of each at a time; before them comes the
// tutorial's list, in chain A's place. Chains begin anew after their last mission.
//
// The positions stand in the profile. The manager's own copies stay behind until ProcessEndRun, so that the pages after a
// run still find the missions that it completed.
//
//     StartMissions → each frame the missions look → EndMissions (books and banks) → PrepareForResults → the missions'
//     page, if one is complete → ProcessEndRun
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/progression/mission.h"

namespace Krell {

class MissionManager : public SceneSingleton<MissionManager> {
    TYPE(MissionManager)
public:
    using MissionCriteria = Krell::MissionCriteria;
    enum Chains { ChainA = 1, ChainB = 2, BothChains = 3 };

    // --- missions
    void Add(Mission& mission); // each does it for itself when it starts; it is switched off
    void Sort();
    bool IsActive() const { return m_active; } // a run with missions is under way, or its results are
    bool IsFTUEActive() const;                 // the tutorial's list isn't through yet
    // None at a position that the lists don't have: the profile may come from another version.
    Ref<Mission> GetCurrentMission(bool chainA) const;
    Ref<Mission> GetNextMission(bool chainA) const;
    int GetNextMissionIndex(bool chainA) const;
    Ref<Mission> GetFTUEMission(int index) const;
    void SetFTUEMission(int index, PlayerStateWriter& writer); // 0 begins the tutorial anew, -1 passes it over
    void ResetMissions();
    void UpdateIndicies(int chains);
    Ref<Mission> LastComplete() const { return m_lastComplete; }
    bool LastCompleteChainA() const;
    void GetOverallMissionProgress(int& completed, int& total) const;

    // --- runs
    void StartMissions();
    void EndMissions(PlayerStateWriter& writer);
    void StoreCompletedMissionProgress(PlayerStateWriter* writer); // without one, in one of its own
    void StoreAllProgress(PlayerStateWriter* writer);
    void CompleteWhatIsDone(); // between runs, before somebody is shown what he could skip
    void ProcessEndRun(int chains);
    bool PrepareForResults(); // true: a mission is complete, and the page that pays it comes first
    void Completed(Mission& mission);
    void Skipped(Mission& mission) { m_CompletedMissions.push_back(&mission); }

    // --- criteria, ordered by key
    int NumCriteria() const { return int(m_criteria.size()); }
    const MissionCriteria* FindMissionCriteriaByType(MissionCriteria::CriteriaType kind) const;
    const MissionCriteria* FindMissionCriteria(std::string_view key) const;
    const MissionCriteria* GetCriteriaByIndex(int index) const;
    std::optional<std::string> GetCriteriaKey(int index) const;
    void SortCriteria();
    void AddCriteria(MissionCriteria criterion); // or replaces the one with its key
    bool RemoveCriteria(const MissionCriteria& criterion);
    void AddNewCriteria();

    void OnCreate() override;
    void OnStart() override;

private:
    using List = std::vector<Ref<Mission>>; // by ID
    std::vector<MissionCriteria>::const_iterator Find(std::string_view key) const;
    void BookCompleted(PlayerStateWriter& writer);
    void Book(Mission& mission, PlayerStateWriter& writer);
    Routine DelayShowMissionCompleted(Ref<Mission> mission);
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    void Event_PlayerStateLoadComplete(PlayerState* profile);
    void Event_CutsceneFinished();

    std::vector<MissionCriteria> m_criteria;
    List m_missionsA, m_missionsB, m_FTUEMissions;
    List m_CompletedMissions; // since missions were last started, not booked yet
    int m_FTUEMission = 0, m_ChainAMission = 0, m_ChainBMission = 0;
    Ref<Mission> m_lastComplete;
    bool m_active = false;
};

} // namespace Krell
