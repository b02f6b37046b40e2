// Small parts of a mission's box: what it says, pays and looks like. All of them show a chain's current mission.
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/foundation/localised_text.h"
#include "game/profile/progression/mission.h"

namespace Velox::UI::Content {

// One thing about the mission, in the text or image beside it.
class MissionText : public Component {
    TYPE(MissionText)
public:
    enum class MissionTextType {
        kPrizeValue,
        kDescription,
        kRingIcon, // the three are images that are shown for prizes of their kind
        kGarnetRingIcon,
        kSpriteIcon,
        kXpValue,
        kImage,
        kPrizeLabel, // the prize's name
        kPrizeImage
    };

    void Setup();
    void SetVisibility(bool visible);
    bool ShowsNextMission() const { return m_NextMission; }
    bool ChainA() const { return m_IsChainA; }
    void SetChainA(bool chainA);

    void OnCreate() override;
    void OnEnable() override { Setup(); }
    void OnFrame() override;

private:
    MissionTextType m_Type = MissionTextType::kDescription;
    bool m_IsChainA = true, m_Refresh = false, m_NextMission = false;
    int m_reward = 0;          // which of the mission's prizes
    Ref<SceneObject> m_boxTag; // shows how many boxes there are, beyond one
    Ref<Text> m_text;
    Ref<Image> m_image;
    Ref<QXLocalisedString> m_str;
};
ENUM(MissionText::MissionTextType, kPrizeValue, kDescription, kRingIcon, kGarnetRingIcon, kSpriteIcon, kXpValue, kImage,
     kPrizeLabel, kPrizeImage)

// How far the mission is, without more.
class SimpleMissionBox : public Component {
    TYPE(SimpleMissionBox)
public:
    void Refresh(bool fullRefresh); // also what it is
    void OnEnable() override { Refresh(true); }
    void OnFrame() override;

private:
    int m_progress = -1; // as shown
    Ref<Image> m_progressBar;
    Ref<Text> m_progressPercent, m_description;
    bool m_IsChainA = true, m_refreshInUpdate = false;
    Ref<Mission> m_mission;
};

} // namespace Velox::UI::Content

namespace Krell {

// The picture of what the mission pays, for a binding.
class MissionRewardIcon : public Component {
    TYPE(MissionRewardIcon)
public:
    void Setup();
    Asset<Picture> PrizeImage() const { return m_prizeImage ? m_prizeImage : m_defaultPrizeImage; }
    bool ChainA() const { return m_IsChainA; }
    void SetChainA(bool chainA);
    void OnEnable() override { Setup(); }

private:
    bool m_IsChainA = true, m_NextMission = false;
    int m_reward = 0; // which of the mission's prizes
    Asset<Picture> m_defaultPrizeImage, m_prizeImage;
    Ref<SceneObject> m_boxTag;
};

} // namespace Krell
