// ProgressLadderManager: the levels that experience leads to, and what each brings.
//
// A level's rewards are given when the ladder's page, on its way from the experience that the player has seen to what
// he has, enters it: ProgressLevelAchieved once for each level, UpdateLastProgressSeen at the end.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/progression/feature_unlock_manager.h"
#include "game/profile/progression/level_up_info.h"
#include "game/profile/progression/progress_ladder_colours.h"

namespace Krell {

enum class ProgressLadderRewardType { None, MultiplierUpgrade, PrizeBox, Feature, CharacterAvailability };

struct ProgressLadderReward {
    std::string m_name = "RewardItem";
    ProgressLadderRewardType m_rewardType{};
    std::string m_rewardIdentifier; // a box's product, a character's or feature's name
    float m_rewardQuantity = 1;     // how many boxes, or the new global multiplier
    Asset<Picture> m_rewardImage;
    std::string m_text; // on the ladder

    // Found when a profile is loaded.
    Ref<Velox::Player::Components::TeamSwapCharacterInformation> m_characterInfo;
    std::optional<UnlockableFeature> m_featureInfo;
    bool m_disabledByMigration = false; // the player had passed the level before there was a ladder
};
ENUM(ProgressLadderRewardType, None, MultiplierUpgrade, PrizeBox, Feature, CharacterAvailability)
RECORD(ProgressLadderReward, m_name, m_rewardType, m_rewardIdentifier, m_rewardQuantity, m_rewardImage, m_text)

struct ProgressLadderItem { // one level
    int m_xpThreshold = 0;  // what it takes beyond the level before; 0 for the first one
    std::vector<ProgressLadderReward> m_levelRewardList;

    // Computed: the level holds [min, max); the last one is empty.
    int m_levelXpMin = 0, m_levelXpMax = 0;
    float m_levelMultiplier = 1;

    bool Has(ProgressLadderRewardType type) const;
    ProgressLadderRewardType GetHighestPriorityReward(int level) const; // never a multiplier
};
RECORD(ProgressLadderItem, m_xpThreshold, m_levelRewardList)

class ProgressLadderManager : public SceneSingleton<ProgressLadderManager> {
    TYPE(ProgressLadderManager)
public:
    using RewardType = ProgressLadderRewardType;

    // --- levels, from 0. Without a ladder there is one, without an end.
    static int GetLevelForXp(int xp);
    static int GetXpForLevel(int level); // with which it is finished
    static int GetMaxXP();               // no profile holds more
    static int GetMaxXpLevel();
    static bool HasMaxXP(); // the player: more would be lost
    static float GetGlobalMultiplierForLevel(int level);
    int CharacterFirstEvolveXP() const { return m_characterFirstEvolveXP; }
    int CharacterSecondEvolveXP() const { return m_characterSecondEvolveXP; }
    int CharacterFinalEvolveXP() const { return m_characterFinalEvolveXP; }
    const std::vector<ProgressLadderItem>& ProgressLadderItemList() const { return m_progressLadderItemList; }
    Ref<ProgressLadderMasterColours> GetMasterColours() const { return m_masterColours; }

    // --- for the ladder's page
    void ProgressLevelAchieved(int xpShown, int previousLevel, int newLevel);
    void GiveReachedLevels(); // all that it didn't come to
    void UpdateLastProgressSeen(int xpShown);
    void UpdatePrizeBoxImages();

    // --- the dialogs that follow
    std::optional<IntersititialRewardDisplayInfo> DeQueueInterstitialInfo(); // boxes and multipliers first
    bool HasInterstitialInfo() const { return !interstitialList.empty(); }
    void ShowRewardInterstitials();
    void AddInterstitialListDebug(IntersititialRewardDisplayInfo info) { interstitialList.push_back(std::move(info)); }
    static std::string MultiplierText(float multiplier); // "×1.5"

    void OnCreate() override;
    void OnStart() override;

private:
    void ComputeLevels();
    // Preparing the rewards for a profile
    void PrepareMultipliers(const PlayerState& profile);
    void PreparePrizeBoxes(const PlayerState& profile);
    void PrepareCharacters(int level);
    void PrepareFeatures(int level);
    // Giving them
    void GiveLevel(int xpShown, int newLevel);
    void Give(const ProgressLadderReward& reward, int level, PlayerStateWriter& writer);
    void GiveMultiplier(const ProgressLadderReward& reward, int level);
    void GivePrizeBox(const ProgressLadderReward& reward, int level, PlayerStateWriter& writer);
    void GiveFeature(const ProgressLadderReward& reward, int level, PlayerStateWriter& writer);
    void GiveCharacter(const ProgressLadderReward& reward, int level);
    std::optional<IntersititialRewardDisplayInfo> TakeQueued(InterstitialRewardType type, int level);
    void Event_PlayerStateLoadComplete(PlayerState* profile);
    void Event_PlayerStateMigrated(PlayerStateWriter* writer, PlayerState* profile, int version);

    int m_xpTotal = 0;
    int m_characterFirstEvolveXP = 1000, m_characterSecondEvolveXP = 2000, m_characterFinalEvolveXP = 4000;
    std::vector<ProgressLadderItem> m_progressLadderItemList;
    InterstitialListInfo interstitialList;
    Ref<ProgressLadderMasterColours> m_masterColours;
};

} // namespace Krell
