#include "game/menus/ladder/progress_ladder_display_item.h"
#include "engine/objects/objects.h"
#include "game/foundation/text_of.h"

namespace Krell {

DESCRIBE(ProgressLadderDisplayRewardSlot, Component) { MEMBERS(m_rewardType, m_name, m_image, m_text) }
DESCRIBE(ProgressLadderDisplayItem, Component)
{
    MEMBERS(m_rewardSlot_templates, m_rewardContainer, m_LevelAchievedAssets, m_LevelNotAchievedAssets,
            m_nextLevelAssets, m_experienceSlider, m_keyImage_Character, m_keyImage_Feature, m_levelNumberText,
            m_xpRequiredText, m_friendsContainerTemplate, levelToDisplayOffset)
    READONLY(DisplaySlotSize, DisplaySlotSize)
}

// --- making it -------------------------------------------------------------------------------------------------------

void ProgressLadderDisplayItem::Setup(int level, const ProgressLadderItem& entry, int xp, float slotSize)
{
    m_level = level;
    m_levelXpMin = entry.m_levelXpMin;
    m_levelXpMax = entry.m_levelXpMax;
    m_displaySlotSize = slotSize;
    MakeSlots();
    m_textList = Owner().GetAllBelow<ProgressLadderTextStyle>(true);
    m_rewardsListColours = Owner().GetAllBelow<RewardColours>(true);
    m_itemColours = Owner().GetBelow<ProgressLadderColours>(true);
    if (m_levelNumberText) m_levelNumberText->text = ToText(level + levelToDisplayOffset);
    if (m_xpRequiredText) m_xpRequiredText->text = NumberText(m_levelXpMin);
    UpdateContent(ProgressLadderManager::GetLevelForXp(xp), xp);
}

// One that the player doesn't get leaves its place empty: no later one moves up.
std::vector<const ProgressLadderReward*> ProgressLadderDisplayItem::ShownRewards() const
{
    std::vector<const Reward*> shown;
    auto ladder = ProgressLadderManager::Instance();
    if (!ladder || size_t(m_level) >= ladder->ProgressLadderItemList().size()) return shown;
    for (auto& reward :
         ladder->ProgressLadderItemList()[size_t(m_level)].m_levelRewardList | std::views::take(MaxRewards))
        if (!reward.m_disabledByMigration) shown.push_back(&reward);
    return shown;
}

void ProgressLadderDisplayItem::MakeSlots()
{
    for (auto* reward : ShownRewards()) {
        auto made = std::ranges::find_if(m_rewardSlot_templates, [=](auto& one) {
            auto slot = one ? one->template Get<ProgressLadderDisplayRewardSlot>() : nullptr;
            return slot && slot->m_rewardType == reward->m_rewardType;
        });
        auto& slot = m_rewardSlots.emplace_back();
        if (made == m_rewardSlot_templates.end() || !m_rewardContainer) continue;
        slot = Copy(*made, m_rewardContainer.Get()).Get<ProgressLadderDisplayRewardSlot>();
        if (slot->m_text) slot->m_text->text = reward->m_text;
    }
}

// --- showing how far the player is -----------------------------------------------------------------------------------

ProgressLadderState ProgressLadderDisplayItem::StateFor(int xp) const
{
    return xp >= m_levelXpMax   ? ElementState::Complete
           : xp >= m_levelXpMin ? ElementState::Active
                                : ElementState::NotStarted;
}

// The last level is empty: who has reached it is through.
float ProgressLadderDisplayItem::Share(float xp) const
{
    float length = float(m_levelXpMax - m_levelXpMin);
    return length > 0                  ? std::clamp((xp - float(m_levelXpMin)) / length, 0.f, 1.f)
           : xp >= float(m_levelXpMin) ? 1.f
                                       : 0.f;
}

void ProgressLadderDisplayItem::UpdateContent(int level, int xp)
{
    m_displayState = StateFor(xp);
    UpdateProgressSlider(float(xp));
    UpdateAssets(level);
    UpdateColours();
    UpdateImages();
}

void ProgressLadderDisplayItem::UpdateProgressSlider(float xp)
{
    if (m_experienceSlider) m_experienceSlider->fill = Share(xp);
}

void ProgressLadderDisplayItem::UpdateAssets(int level)
{
    auto show = [](auto& objects, bool shown) {
        for (auto& object : objects)
            if (object) object->SetActive(shown);
    };
    bool reached = m_displayState != ElementState::NotStarted;
    show(m_LevelAchievedAssets, reached);
    show(m_LevelNotAchievedAssets, !reached);
    show(m_nextLevelAssets, !reached && m_level == level + 1);
}

void ProgressLadderDisplayItem::UpdateColours()
{
    Ref<Velox::Player::TeamSwapCharacterInformation> character;
    const UnlockableFeature* feature = nullptr;
    using enum ProgressLadderRewardType;
    for (auto* reward : ShownRewards()) {
        if (reward->m_rewardType == CharacterAvailability) character = reward->m_characterInfo;
        if (reward->m_rewardType == Feature && reward->m_featureInfo) feature = &*reward->m_featureInfo;
    }
    if (m_itemColours) {
        if (character)
            m_itemColours->SetColoursFromCharacter(character);
        else if (feature)
            m_itemColours->SetColoursFromFeature(*feature);
        else
            m_itemColours->SetDefaultColours();
        m_itemColours->SetColourMode(m_displayState, m_keyImage_Character, m_keyImage_Feature);
    }
    for (auto& colours : m_rewardsListColours) {
        character ? colours->SetColoursFromCharacter(character) : colours->SetDefaultColours();
        colours->SetColourMode(m_displayState);
    }
    for (auto& style : m_textList) style->UpdateFontSettings(m_displayState);
}

static void ShowKey(const Ref<Image>& image, const Asset<Picture>& picture, bool shown)
{
    if (!image) return;
    if (shown) image->picture = picture;
    image->Owner().SetActive(shown);
}

void ProgressLadderDisplayItem::UpdateImages()
{
    using enum ProgressLadderRewardType;
    auto rewards = ShownRewards();
    for (size_t i = 0; i < rewards.size() && i < m_rewardSlots.size(); ++i) {
        auto& reward = *rewards[i];
        bool isKey = reward.m_rewardType == Feature || reward.m_rewardType == CharacterAvailability;
        if (isKey) {
            ShowKey(m_keyImage_Feature, reward.m_rewardImage, reward.m_rewardType == Feature);
            ShowKey(m_keyImage_Character, reward.m_rewardImage, reward.m_rewardType == CharacterAvailability);
        } else if (m_rewardSlots[i] && m_rewardSlots[i]->m_image)
            m_rewardSlots[i]->m_image->picture = reward.m_rewardImage;
    }
}

// --- markers ---------------------------------------------------------------------------------------------------------

void ProgressLadderDisplayItem::AddFriendsListContainerLast()
{
    if (m_friendsContainer || !m_friendsContainerTemplate) return;
    m_friendsContainer = &Copy(m_friendsContainerTemplate, &Owner());
    m_friendsContainer->SetLocalScale({1, 1, 1});
    if (auto* rect = m_friendsContainer->GetRect()) rect->SetAnchoredPosition({});
}

void ProgressLadderDisplayItem::AddFriendsListContainer()
{
    if (m_friendsContainer) return;
    AddFriendsListContainerLast();
    if (!m_friendsContainer) return;
    m_friendsContainerTop = m_friendsContainer->Child(0);
    m_friendsContainerBottom = m_friendsContainer->Child(1);
}

Vector3 ProgressLadderDisplayItem::GetPositionOnDisplayItemForXP(int xp) const
{
    if (!m_friendsContainerTop || !m_friendsContainerBottom) return {};
    Vector3 bottom = m_friendsContainerBottom->LocalPosition();
    return bottom + (m_friendsContainerTop->LocalPosition() - bottom) * Share(float(xp));
}

} // namespace Krell
