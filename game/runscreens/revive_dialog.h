// ReviveDialog: the runner lies on the track. He may go on, for nothing or for a price, or the run ends; and the player
// sees what he was about to win.
#pragma once
#include "engine/ui/image.h"
#include "game/foundation/language.h"
#include "game/profile/progression/mission.h"
#include "game/ui/gui_group.h"

namespace Krell {

class Event;

class ReviveDialog : public DialogPage {
    TYPE(ReviveDialog)
public:
    int ReviveCostIndex() const; // which of the rising prices is next
    std::string ReviveCostProduct() const;
    bool IsVipReviveAvailable() const;
    bool NoInternetConnection() const;
    std::string CurrentGRN() const;
    std::string CurrentRings() const;
    bool HasPrizeImage() const { return bool(m_prizeImage); } // events may promise what has none

    void Show(const Value& parameters = {}) override;
    void Hide() override;
    void OnFrame() override;
    void OnBack() override { DontRevive(); }
    std::string_view CameraTagForCanvas() const override { return "Dialog Camera"; }

    void ReviveDialogButtonSetup(); // each time the page is shown
    void Revive(bool advert);
    void DontRevive();
    void ShowVipDialog();

    static Ref<Mission> ChooseMission(float low, float high); // which of the two is worth more; thresholds in percent

private:
    using TextId = Localisation::LanguageStringIdentifier;
    void ShowIfThere(std::string_view reference, bool shown) const;
    void ToggleAdvertRevive();
    Routine WaitForAdvert();
    void UpdateDisplayProperties();
    void ShowStake(Event& event);
    void ShowRival(Event& event);
    void ShowStake(Mission* mission);
    void SetPrize(std::string_view productId);
    TextId ProgressMessage(float percent) const;
    void UpdateBannerGradients() const;

    float m_missionPriorityThresholdHigh = 85, m_missionPriorityThresholdLow = 50; // percent
    Ref<Image> m_portrait;                                                         // of who lies there

    std::string m_heading, m_title, m_goal, m_score, m_progressPercentString, m_prizeName;
    float m_progressFactor = 0;
    Asset<Picture> m_prizeImage;
    bool m_showPrizeImage = true;
    bool m_isWaitingForAd = false;  // for scenes to set and to bind
    bool m_reviveRequested = false; // one choice for each showing
    bool m_showsVipRevive = false;
    RoutineHandle m_waitForAdvert;
};

} // namespace Krell
