// Mission: one goal. Each stands on an object of its own, with the `Reward`s it pays; the object is active only while
// the mission is measured in a run.
//
// Progress is the criterion's growth since the run began, or since the required character came to the front, on top of
// what is banked. A mission over several runs keeps its progress in the profile.
#pragma once
#include "game/profile/inventory/reward.h"
#include "game/profile/progression/mission_criteria.h"
#include "game/views/ftue_action_telemetry_event.h"
#include "game/views/power_up_type.h"

namespace Krell {

class Mission : public Component {
    TYPE(Mission)
public:
    using CriteriaType = MissionCriteria::CriteriaType;
    enum class SecondaryCriteriaFunction {
        NoSecondaryCriteria,
        MustBeEqualToSecondaryCriteria, // leaving the target throws the progress away
        MustBeAtLeastSecondaryCriteria  // until it is reached the progress stands still
    };

    // --- what it is
    bool IsChainA() const { return m_IsChainA; }
    bool IsFTUEMission() const { return m_IsFTUEMission; }
    bool IsInOneRun() const { return m_InOneRun; }
    int ID() const { return m_ID; } // its order within the chain
    int NumericalTarget() const { return m_NumericalTarget; }
    CharacterDefines::Type RequiredCharacter() const { return m_RequiredCharacter; }
    CriteriaType PrimaryCriteria() const { return m_primaryCriteria; }
    CriteriaType SecondaryCriteria() const { return m_secondaryCriteria; }
    SecondaryCriteriaFunction SecondaryFunction() const { return m_secondaryFunction; }
    int SecondaryTarget() const { return m_secondaryTarget; }
    LanguageStringIdentifier DescriptionId() const { return m_descriptionId; }
    const std::string& Description() const { return m_description; }
    Asset<Picture> Image() const;
    const std::vector<Ref<Reward>>& Rewards() const { return m_rewards; } // once it was started

    // --- how it stands
    bool IsComplete() const { return m_Complete; }
    bool IsSkipped() const { return m_Skipped; }
    int GetRunStageIdx() const { return m_runStageIdx; }  // in which stage of the run it was completed
    int64_t Progress() const { return m_primary.banked; } // when it was last calculated
    int64_t CalculateProgress();                          // up to this moment
    float CalculateProgressFactor(); // of the target, with rings that the run's end will bank; may pass 1
    bool HasValidCharacter() const;
    void PowerUpConsumed(PowerUpType kind);

    // --- for the manager and the missions' page
    void StartMission();
    void GetProgressFromPlayerState();
    void CheckCompletion(bool mayEndRun); // what happens each frame
    void StoreProgress(PlayerStateWriter& writer);
    void EndRun();
    void SetComplete(bool skipped);
    void Award(PlayerStateWriter& writer);
    void AwardReward(PlayerStateWriter& writer);
    void Reset();

    std::string m_skipProductID; // buys the mission off,
    int m_skipCostIndex = 0;     // at this price
    // What it put into the inbox when it was last awarded, for the page that claims it at once.
    std::vector<InboxItem> InboxItemsRewarded;

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    // A criterion under measurement: what it has grown by, or its best value.
    struct Measure {
        std::optional<MissionCriteria> criterion;
        int64_t banked = 0, lastSeen = 0;
        void Start(CriteriaType kind);
        void Follow(); // what comes now doesn't count
        int64_t Update();
    };
    bool MeetsCondition();
    void Event_TeamSwapCharacterSelected();

    CharacterDefines::Type m_RequiredCharacter{}; // only what he does counts
    int m_NumericalTarget = 0, m_ID = 0;
    bool m_IsChainA = true, m_IsFTUEMission = false;
    PowerUpType m_PowerUpType{}; // counted by PowerUpConsumed
    bool m_AnyType = false;
    bool m_InOneRun = true;
    bool m_endRunOnCompletion = false;
    TutorialView::Phase m_completeFTUEPhaseOnCompletion = TutorialView::Phase::FTUE_Start;
    Ref<FTUEActionTelemetryEvent> m_OnComplete, m_OnAward;
    CriteriaType m_primaryCriteria{}, m_secondaryCriteria{};
    SecondaryCriteriaFunction m_secondaryFunction{};
    int m_secondaryTarget = 0;
    LanguageStringIdentifier m_descriptionId{}; // {0} is the target, {1} that of the condition
    Asset<Picture> m_image;                     // else the criterion's

    bool m_Complete = false, m_Skipped = false;
    std::vector<Ref<Reward>> m_rewards;
    int m_runStageIdx = 0;
    Measure m_primary, m_secondary;
    std::string m_description;
    CharacterDefines::Type m_currentCharacterType{}; // who runs; None outside a run
};
ENUM(Mission::SecondaryCriteriaFunction, NoSecondaryCriteria, MustBeEqualToSecondaryCriteria,
     MustBeAtLeastSecondaryCriteria)

} // namespace Krell
