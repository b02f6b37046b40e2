// MissionBox: a chain's mission, with its progress, the price of skipping it, and the prize once it is complete.
//
// On the missions' page it goes through the end of a mission. The scene's clips lead:
//
//     ScreenActive → m_onCompletedMission plays m_flipAnimationName → SwapAnimationReady: the chain goes on behind the
//     prize → ClaimInboxPrize → m_onFinished turns the box once more → SwapAnimationComplete
//
// Elsewhere it only shows how far the mission is.
#pragma once
#include "game/foundation/cached_text.h"
#include "game/foundation/text_of.h"
#include "game/menus/inbox/prize_reveal.h"
#include "game/profile/progression/mission.h"
#include "game/ui/property_reference.h"

namespace Velox::UI::Content {

class MissionBox : public PrizeReveal {
    TYPE(MissionBox)
public:
    void Refresh(bool bForce); // shows the progress; forced, all at once
    void ScreenActive();       // its turn on the missions' page
    void ClaimInboxPrize();    // once for each completed mission
    void OnSkipMission();

    // For clips.
    void AwardAnimationComplete();
    void SwapAnimationReady();
    void SwapAnimationComplete();

    Ref<Mission> GetMission() const { return m_mission; }
    bool IsCompleted() const { return m_mission && m_mission->IsComplete(); }
    std::string ProductID() const;                // buys the mission off,
    int CostIndex() const { return m_costIndex; } // at this price
    bool Ignore() const { return m_ignore; }      // the missions' page passes it over
    bool IsChainA() const { return m_IsChainA; }
    const std::string& MergedString() const { return m_mergedString; }
    Asset<Picture> PrizeImage() const { return m_prizeImage; } // of the mission that is complete

    bool Started = false, Finished = false; // its part on the missions' page

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    int Chain() const;
    void GetMissionFromManager();
    void ShowProgress();
    void UpdateSkipButton();
    void UpdateSkipCostIndex();
    void UpdateMissionText(bool bIgnoreNextMission);
    void ResetAnimation();
    void PlayAnimation(const std::string& state);
    void KeepPrizes();
    void BuyOff(Mission& mission);
    void ShowSkipped();
    Routine DoCompleteMission();
    Ref<SceneObject> SkipButton() const { return Owner().FindChild("Button_Skip"); }

    std::string m_flipAnimationName = "mission_prize_swap", m_awardAnimationName = "mission_prize_complete",
                m_resetAnimationName = "mission_reset_box"; // states of the box's own animator
    float m_preFlipAnimationDelay = 2;                      // seconds
    CallbackList m_onReset, m_onCompletedMission;
    PropertyReference m_progressBar, m_progressPercent, m_completed; // take a share, a text and a flag
    float m_progressSpeed = 1;
    float m_countUpTime = 0; // seconds in which the bar fills after the box appeared
    bool m_IsChainA = true, m_refreshInUpdate = false, m_ignore = false, m_ReferenceNextMission = false;

    Ref<Mission> m_mission;
    bool m_isBuying = false, m_bWasSkipped = false, m_isCountingUp = false;
    float m_progress = 0;
    double m_myTime = 0;     // real time when it was switched on
    float m_myDeltaTime = 0; // grows while the box is shown, so that the bar gathers speed
    int m_costIndex = 0;
    // Kept from before the chain goes on, when the box already shows the next mission.
    std::vector<InboxItem> m_inboxPrizeItems;
    std::string m_mergedString;
    Asset<Picture> m_prizeImage;
    Krell::CachedStringFormatInt m_progressPercentFormatted{Krell::PercentText("{0}")};
};

} // namespace Velox::UI::Content
