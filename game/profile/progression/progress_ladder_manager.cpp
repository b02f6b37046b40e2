/*
 * Turns the list of thresholds into ranges of experience and answers questions about levels from
 * them. OnCreate computes the ranges once; the static lookups read them through Levels, which
 * yields an empty list when there is no manager. When a profile has loaded, the rewards in that
 * same list are marked, given texts and joined by those for characters and features. They stay in
 * the list between loads, so preparing them again must not add them twice.
 */
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/text_of.h"
#include "game/profile/characters/character_information.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/inventory/prize_manager.h"

namespace Krell {

DESCRIBE(ProgressLadderMasterColours, Component) { PRIVATE_MEMBERS(m_defaultPanelColours, m_defaultRewardColours, m_defaultTextColours) }
DESCRIBE(ProgressLadderManager, SingletonComponent)
{
    MEMBERS(m_characterFirstEvolveXP, m_characterSecondEvolveXP, m_characterFinalEvolveXP, m_progressLadderItemList,
            m_masterColours)
    PRIVATE_MEMBERS(Event_PlayerStateLoadComplete, Event_PlayerStateMigrated)
}

using enum ProgressLadderRewardType;

bool ProgressLadderItem::Has(ProgressLadderRewardType type) const
{
    // Rewards disabled by migration count as well, since the type alone is compared.
    return std::ranges::find(m_levelRewardList, type, &ProgressLadderReward::m_rewardType) != m_levelRewardList.end();
}
ProgressLadderRewardType ProgressLadderItem::GetHighestPriorityReward(int) const
{
    // The order of this list is the priority. A level that brings just a multiplier yields None.
    for (auto type : {Feature, CharacterAvailability, PrizeBox})
        if (Has(type)) return type;
    return None;
}

void ProgressLadderManager::OnCreate()
{
    // The ranges have to exist before anyone asks for a level; until then each minimum and maximum
    // is 0.
    SceneSingleton::OnCreate();
    ComputeLevels();
}
void ProgressLadderManager::OnStart()
{
    // High priority, so that listeners of normal priority find the rewards already prepared.
    QXEventDispatch::RegisterInterest("PlayerStateLoadComplete", this, QXEventDispatch::Priority::High);
    QXEventDispatch::RegisterInterest("PlayerStateMigrated", this);
}

// --- levels ----------------------------------------------------------------------------------------------------------

void ProgressLadderManager::ComputeLevels()
{
    // Thresholds add up, and each level ends where the next begins. Thresholds 0, 100, 200 give
    // [0, 100), [100, 300) and the empty [300, 300), with a total of 300.
    m_xpTotal = 0;
    float multiplier = 1;
    ProgressLadderItem* previous = nullptr;
    for (auto& level : m_progressLadderItemList) {
        m_xpTotal += level.m_xpThreshold;
        level.m_levelXpMin = level.m_levelXpMax = m_xpTotal;
        if (previous) previous->m_levelXpMax = m_xpTotal;
        // A multiplier holds for later levels until another replaces it. The last one found wins,
        // even if it is smaller, so the data should list them in rising order.
        for (auto& reward : level.m_levelRewardList)
            if (reward.m_rewardType == MultiplierUpgrade) multiplier = reward.m_rewardQuantity;
        level.m_levelMultiplier = multiplier;
        previous = &level;
    }
}

static const std::vector<ProgressLadderItem>& Levels()
{
    // Static, because callers keep a reference to what is returned.
    static const std::vector<ProgressLadderItem> none;
    auto ladder = ProgressLadderManager::Instance();
    return ladder ? ladder->ProgressLadderItemList() : none;
}

int ProgressLadderManager::GetLevelForXp(int xp)
{
    auto& levels = Levels();
    auto found =
        std::ranges::find_if(levels, [=](auto& level) { return xp >= level.m_levelXpMin && xp < level.m_levelXpMax; });
    // Experience at or beyond the total lies in no range and gets the last level. With thresholds
    // 0, 100, 200, 99 gives level 0, 100 gives level 1 and 300 gives level 2.
    return found == levels.end() ? GetMaxXpLevel() : int(found - levels.begin());
}
int ProgressLadderManager::GetXpForLevel(int level)
{
    auto& levels = Levels();
    // Levels outside the ladder are clamped. With thresholds 0, 100, 200, level 0 is finished at
    // 100, and level 2, being empty, at its own start of 300.
    return levels.empty() ? INT_MAX : levels[size_t(std::clamp(level, 0, GetMaxXpLevel()))].m_levelXpMax;
}
// A list that isn't empty came from the manager, so Instance() can be used here without a test.
int ProgressLadderManager::GetMaxXP() { return Levels().empty() ? INT_MAX : Instance()->m_xpTotal; }
bool ProgressLadderManager::HasMaxXP()
{
    auto profile = PlayerState::Instance();
    return profile && (*profile)->XP >= GetMaxXP();
}
int ProgressLadderManager::GetMaxXpLevel() { return std::max(int(Levels().size()) - 1, 0); }
float ProgressLadderManager::GetGlobalMultiplierForLevel(int level)
{
    auto& levels = Levels();
    // Level 0 gives 1 even if its own rewards name a multiplier.
    return level > 0 && size_t(level) < levels.size() ? levels[size_t(level)].m_levelMultiplier : 1;
}

std::string ProgressLadderManager::MultiplierText(float multiplier) { return TimesText(multiplier); }

// --- preparing the rewards for a profile -----------------------------------------------------------------------------

void ProgressLadderManager::Event_PlayerStateMigrated(PlayerStateWriter* writer, PlayerState* profile, int version)
{
    // Both marks start at the experience already earned, so old levels are neither rewarded nor
    // shown again. With 250 and levels starting at 100 and 300, the box of the first is disabled
    // and that of the second still to come.
    if (version != 4 || (*profile)->ProfileAPIVersion != 3) return;
    writer->PlayerState().SetProgressLadderFirstXPAmount((*profile)->XP);
    writer->PlayerState().SetProgressLadderAnimatedXPAmount((*profile)->XP);
}

void ProgressLadderManager::Event_PlayerStateLoadComplete(PlayerState* profile)
{
    // Characters and features are both inserted at the front, so when one pass adds both to a
    // level, the feature, added last, stands first.
    PrepareMultipliers(*profile);
    PreparePrizeBoxes(*profile);
    PrepareCharacters(profile->GetXPLevel());
    PrepareFeatures(profile->GetXPLevel());
}

void ProgressLadderManager::PrepareMultipliers(const PlayerState& profile)
{
    for (auto& level : m_progressLadderItemList)
        for (auto& reward : level.m_levelRewardList) {
            if (reward.m_rewardType != MultiplierUpgrade) continue;
            // Worked out anew at each load, since another profile may have come. Both comparisons
            // are strict: a player with 1.5 loses the upgrade to 1.25 but keeps the one to 1.5.
            reward.m_disabledByMigration = reward.m_rewardQuantity < profile->GlobalMultiplier ||
                                           level.m_levelXpMin < profile->ProgressLadderFirstXPAmount;
            reward.m_text = MultiplierText(reward.m_rewardQuantity);
            reward.m_rewardImage = nullptr;
        }
}
void ProgressLadderManager::PreparePrizeBoxes(const PlayerState& profile)
{
    for (auto& level : m_progressLadderItemList)
        for (auto& reward : level.m_levelRewardList) {
            if (reward.m_rewardType != PrizeBox) continue;
            // The image is not set here but by UpdatePrizeBoxImages, which must have run before a
            // dialog can show it.
            reward.m_disabledByMigration = level.m_levelXpMin < profile->ProgressLadderFirstXPAmount;
            reward.m_text = PrizeManager::ProductIdToPrizeText(reward.m_rewardIdentifier);
        }
}

void ProgressLadderManager::PrepareCharacters(int playerLevel)
{
    for (auto& member : EnumOf<CharacterDefines::Type>().Members()) {
        auto type = CharacterDefines::Type(member.value);
        auto record = type == CharacterDefines::Type::None ? nullptr : CharacterDefines::GetCharacterInfo(type);
        int opens = record ? record->m_unlocksAtLevel : 0;
        // Also skips None, characters without a record and those that open at level 0.
        if (opens <= 0 || size_t(opens) >= m_progressLadderItemList.size()) continue;
        auto& level = m_progressLadderItemList[size_t(opens)];
        // A character owned ahead of his level is no reward for reaching it. Once the player is at
        // that level or beyond, the entry is added, so that the ladder can show it.
        bool boughtBefore = CharacterUnLocks::GetIsUnlocked(type) && playerLevel < opens;
        // The second test keeps a repeated load from adding him again. It also means one character
        // for a level: the first in the order of the enum.
        if (boughtBefore || level.Has(CharacterAvailability)) continue;
        ProgressLadderReward reward;
        reward.m_rewardType = CharacterAvailability;
        reward.m_rewardIdentifier = NameOf(type);
        reward.m_text = TextOf(CharacterDefines::GetLocalisedName(type));
        reward.m_characterInfo = record;
        reward.m_rewardImage = record->m_junctionImage;
        level.m_levelRewardList.insert(level.m_levelRewardList.begin(), std::move(reward));
    }
}

void ProgressLadderManager::PrepareFeatures(int playerLevel)
{
    auto features = FeatureUnlockManager::Instance();
    if (!features) return;
    auto strings = QXLanguage::Strings();
    for (int i = 0; i < int(m_progressLadderItemList.size()); ++i) {
        auto& level = m_progressLadderItemList[size_t(i)];
        auto* feature = features->GetFeatureUnlockForLevel(i);
        if (!feature || level.Has(Feature)) continue;
        // As with characters: a feature already unlocked below its level is left out.
        if (playerLevel < i && FeatureUnlockManager::CheckFeatureUnlockStatus(*feature)) continue;
        ProgressLadderReward reward;
        reward.m_rewardType = Feature;
        reward.m_rewardIdentifier = feature->m_name;
        reward.m_rewardImage = feature->m_image;
        reward.m_text = strings ? strings->GetString(feature->m_localisationId).value_or("") : "";
        // GiveFeature needs this copy for its dialog and shows none without it.
        reward.m_featureInfo = *feature;
        level.m_levelRewardList.insert(level.m_levelRewardList.begin(), std::move(reward));
    }
}

void ProgressLadderManager::UpdatePrizeBoxImages()
{
    for (auto& level : m_progressLadderItemList)
        for (auto& reward : level.m_levelRewardList)
            if (reward.m_rewardType == PrizeBox)
                reward.m_rewardImage = PrizeManager::ProductIdToPrizeImage(reward.m_rewardIdentifier);
}

} // namespace Krell
