// Achievement: a long-term goal that the platform's own service shows, too. Each is recomputed from the profile
// whenever something of its kind happens. AchievementsManager records and reports what has changed when the next writer
// of the profile closes, at the latest at the end of the frame.
//
// The kids' edition has none.
#pragma once
#include "engine/render/picture.h"
#include "game/core/scene_singleton.h"
#include "game/foundation/language.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class Mission;

class Achievement : public Component {
    TYPE(Achievement)
public:
    enum class AchievementType {
        UnlockCharacter,
        UpgradeCharacter,
        UnlockSprite,
        EvolveSprite,
        PlayEvent,
        IncreaseRanking,
        ReachRankingLevel,
        ReachXPLevel,
        CompleteMission,
        SwapCharacter
    };

    AchievementType AType() const { return m_Type; }
    const std::string& AchievementID() const { return m_AchievementID_Google; }
    int Target() const { return m_NumericalTarget; }
    bool Partial() const { return m_Partial; }
    bool Maximum() const { return m_Maximum; }
    Asset<Picture> Image() const { return m_Image; }
    std::string Title() const;
    std::string Info() const;
    void SetTitleStringId(LanguageStringIdentifier id) { m_titleStringId = id; }
    void SetInfoStringId(LanguageStringIdentifier id) { m_infoStringId = id; }

    float Progress() const; // as recorded, 0 to 100
    bool Unlocked() const { return Progress() >= 100; }
    void AwardAchievement(float percent); // stays pending until the manager records it
    static void Helper_CountCompletedEventTypes(int& current, int& total);
    std::optional<float> TakePending(); // what has to be recorded

    void OnStart() override;

private:
    bool Concerns(AchievementType type) const { return m_Type == type && Owner().IsActive(); }
    void AwardShare(AchievementType type, int64_t count); // of the target
    void Event_OnUnlockCharacter(PlayerStateWriter* writer);
    void Event_OnUpgradeCharacter();
    void Event_OnUnlockSprite();
    void Event_OnEvolveSprite();
    void Event_OnEventCompleted();
    void Event_EventPlayerRankChanged();
    void Event_OnIncreaseXPLevel();
    void Event_OnMissionCompleted(Mission* mission);
    void Event_EndTeamSwap();

    LanguageStringIdentifier m_titleStringId{}, m_infoStringId{};
    AchievementType m_Type{};
    std::string m_AchievementID, m_AchievementID_Google; // at the platforms' services
    int m_NumericalTarget = 1;
    bool m_Partial = false; // any evolution will do
    bool m_Maximum = false; // one event of each kind
    Asset<Picture> m_Image;
    std::optional<float> m_pendingCompletion;
};
ENUM(Achievement::AchievementType, UnlockCharacter, UpgradeCharacter, UnlockSprite, EvolveSprite, PlayEvent,
     IncreaseRanking, ReachRankingLevel, ReachXPLevel, CompleteMission, SwapCharacter)

class AchievementsManager : public SceneSingleton<AchievementsManager> {
    TYPE(AchievementsManager)
public:
    int GetNumAchievements() const { return int(m_achievements.size()); }
    Ref<Achievement> GetAchievement(int index) const;
    int CalcNumAchievementsUnlocked() const;
    void SetDirty() { m_dirtyAchievement = true; }
    void Record(PlayerStateWriter& writer); // with what earned them: a game that is killed keeps both or neither
    void ReportAllProgress();               // to the platform's service, once there is one that may be told

    void OnCreate() override;
    void OnStart() override;
    void OnAfterFrame() override;

private:
    void Event_PlayerStateLoadComplete(PlayerState*) { ReportAllProgress(); }
    std::vector<Ref<Achievement>> m_achievements;
    bool m_dirtyAchievement = false, m_isAllReported = false;
};

} // namespace Krell
