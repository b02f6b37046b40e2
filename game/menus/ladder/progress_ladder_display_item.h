// ProgressLadderDisplayItem: one row of the ladder: its number, what it brings, and the bar that leads to the next one.
// The ladder makes the rows; they come alive only when they scroll into view.
#pragma once
#include "engine/objects/template.h"
#include "game/menus/ladder/ladder_colours.h"

namespace Krell {

class ProgressLadderDisplayRewardSlot : public Component {
    TYPE(ProgressLadderDisplayRewardSlot)
public:
    ProgressLadderRewardType m_rewardType{};
    std::string m_name = "Slot_0";
    Ref<Image> m_image;
    Ref<Text> m_text;
};

class ProgressLadderDisplayItem : public Component {
    TYPE(ProgressLadderDisplayItem)
public:
    using ElementState = ProgressLadderState;
    static constexpr int MaxRewards = 2; // that a row has room for

    void Setup(int level, const ProgressLadderItem& entry, int xp, float slotSize);
    void UpdateContent(int level, int xp);                      // the level in which the experience lies, from 0
    void UpdateProgressSlider(float xp);                        // the bar only
    float DisplaySlotSize() const { return m_displaySlotSize; } // how long the bar takes to fill, beside others
    bool Holds(int xp) const { return xp >= m_levelXpMin && xp <= m_levelXpMax; } // both ends included

    // --- for the markers of players. Positions are in the row's own space.
    void AddFriendsListContainer();
    void AddFriendsListContainerLast(); // of a row without a bar
    Ref<SceneObject> GetFriendsContainer() const { return m_friendsContainer; }
    Vector3 GetPositionOnDisplayItemForXP(int xp) const;

private:
    using Reward = ProgressLadderReward;
    ElementState StateFor(int xp) const;
    float Share(float xp) const; // of the way to the next level
    std::vector<const Reward*> ShownRewards() const;
    void MakeSlots();
    void UpdateAssets(int level);
    void UpdateColours();
    void UpdateImages();

    std::vector<Asset<Template>> m_rewardSlot_templates;             // one for each type of reward
    std::vector<Ref<ProgressLadderDisplayRewardSlot>> m_rewardSlots; // none where a type has no template
    Ref<SceneObject> m_rewardContainer;
    std::vector<Ref<SceneObject>> m_LevelAchievedAssets, m_LevelNotAchievedAssets;
    std::vector<Ref<SceneObject>> m_nextLevelAssets; // shown on the one row that comes next
    Ref<Image> m_experienceSlider, m_keyImage_Character, m_keyImage_Feature;
    Ref<Text> m_levelNumberText, m_xpRequiredText;
    Asset<Template>
        m_friendsContainerTemplate; // its first child stands at the bar's upper end, the second one at the lower
    int levelToDisplayOffset = 1;

    std::vector<Ref<ProgressLadderTextStyle>> m_textList;
    std::vector<Ref<RewardColours>> m_rewardsListColours;
    Ref<ProgressLadderColours> m_itemColours;
    Ref<SceneObject> m_friendsContainer, m_friendsContainerTop, m_friendsContainerBottom;
    float m_displaySlotSize = 1;
    ElementState m_displayState = ElementState::NotStarted;
    int m_level = 0, m_levelXpMin = 0, m_levelXpMax = 0;
};

} // namespace Krell
