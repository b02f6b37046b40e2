#include "game/profile/progression/achievement.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/platform.h"
#include "game/foundation/text_of.h"
#include "game/platform/social/social_plugin.h"
#include "game/profile/progression/counting.h"
#include "game/profile/progression/mission.h"
#include "game/profile/progression/player_stats.h"
#include "game/vaz/server_dispatch_events.h"

namespace Krell {

DESCRIBE(Achievement, Component)
{
    MEMBERS(m_titleStringId, m_infoStringId, m_Type, m_AchievementID, m_AchievementID_Google, m_NumericalTarget,
            m_Partial, m_Maximum, m_Image)
    PRIVATE_MEMBERS(Event_OnUnlockCharacter, Event_OnUpgradeCharacter, Event_OnUnlockSprite, Event_OnEvolveSprite,
                    Event_OnEventCompleted, Event_EventPlayerRankChanged, Event_OnIncreaseXPLevel,
                    Event_OnMissionCompleted, Event_EndTeamSwap)
}
DESCRIBE(AchievementsManager, SingletonComponent) { PRIVATE_MEMBERS(Event_PlayerStateLoadComplete) }

std::string Achievement::Title() const { return TextOf(m_titleStringId); }
std::string Achievement::Info() const { return TextOf(m_infoStringId); }

float Achievement::Progress() const
{
    auto profile = PlayerState::Instance();
    if (!profile) return 0;
    auto found = (*profile)->AchievementProgress.find(Owner().Name());
    return found == (*profile)->AchievementProgress.end() ? 0 : found->second;
}

void Achievement::AwardAchievement(float percent)
{
    m_pendingCompletion = std::clamp(percent, 0.f, 100.f);
    if (auto manager = AchievementsManager::Instance()) manager->SetDirty();
}
std::optional<float> Achievement::TakePending() { return std::exchange(m_pendingCompletion, std::nullopt); }

// --- what counts -----------------------------------------------------------------------------------------------------

void Achievement::OnStart()
{
    if (!Platform::AreAchievementsEnabled()) return;
    for (auto* event : {"OnUnlockCharacter", "OnUpgradeCharacter", "OnUnlockSprite", "OnEvolveSprite", "OnEventCompleted",
                        "EventPlayerRankChanged", "OnIncreaseXPLevel", "OnMissionCompleted", "EndTeamSwap"})
        QXEventDispatch::RegisterInterest(event, this);
}

void Achievement::AwardShare(AchievementType type, int64_t count)
{
    if (Concerns(type)) AwardAchievement(m_NumericalTarget == 0 ? 100 : float(count) * 100 / float(m_NumericalTarget));
}

void Achievement::Event_OnUnlockCharacter(PlayerStateWriter*)
{
    AwardShare(AchievementType::UnlockCharacter, Counted(PlayerStat::CharactersUnlocked_TotalProfile));
}
void Achievement::Event_OnUpgradeCharacter()
{
    AwardShare(AchievementType::UpgradeCharacter, Counted(PlayerStat::CharactersFullyUpgraded_TotalProfile));
}
void Achievement::Event_OnUnlockSprite()
{
    AwardShare(AchievementType::UnlockSprite, Counted(PlayerStat::SpritesUnlocked_TotalProfile));
}
void Achievement::Event_OnEvolveSprite()
{
    if (!m_Partial)
        AwardShare(AchievementType::EvolveSprite, Counted(PlayerStat::SpritesFullyEvolved_TotalProfile));
    else if (Concerns(AchievementType::EvolveSprite) && Counted(PlayerStat::SpritesEvolved_TotalProfile) > 0)
        AwardAchievement(100);
}
void Achievement::Event_OnMissionCompleted(Mission*)
{
    AwardShare(AchievementType::CompleteMission, Counted(PlayerStat::MissionsCompleted_TotalProfile));
}
void Achievement::Event_EndTeamSwap()
{
    if (m_NumericalTarget != 0)
        AwardShare(AchievementType::SwapCharacter, Counted(PlayerStat::SwappedCharacters_TotalProfile));
}
void Achievement::Event_OnIncreaseXPLevel()
{
    auto profile = PlayerState::Instance();
    if (profile && m_NumericalTarget > 0) AwardShare(AchievementType::ReachXPLevel, profile->GetXPLevel() + 1);
}

void Achievement::Helper_CountCompletedEventTypes(int& current, int& total)
{
    using enum PlayerStat;
    total = 4;
    current = 0;
    for (auto stat : {DailyEventPlayed_TotalProfile, ProgressEventPlayed_TotalProfile, GlobalEventPlayed_TotalProfile,
                      RankingEventPlayed_TotalProfile})
        current += Counted(stat) > 0;
}
void Achievement::Event_OnEventCompleted()
{
    if (!Concerns(AchievementType::PlayEvent)) return;
    int current, total;
    Helper_CountCompletedEventTypes(current, total);
    int target = m_Maximum ? total : m_NumericalTarget;
    AwardAchievement(target == 0 ? 100 : float(current) * 100 / float(target));
}

void Achievement::Event_EventPlayerRankChanged()
{
    auto server = ServerDispatchEvents::Instance();
    int rank = server ? server->PlayerRank() : 0;
    bool reached = Concerns(AchievementType::IncreaseRanking) && rank != 0;
    reached |= Concerns(AchievementType::ReachRankingLevel) && m_NumericalTarget > 0 && rank >= m_NumericalTarget;
    if (reached) AwardAchievement(100);
}

// --- the manager -----------------------------------------------------------------------------------------------------

void AchievementsManager::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Platform::AreAchievementsEnabled()) m_achievements = Owner().GetAllBelow<Achievement>(true);
}
void AchievementsManager::OnStart()
{
    if (Platform::AreAchievementsEnabled()) QXEventDispatch::RegisterInterest("PlayerStateLoadComplete", this);
}

Ref<Achievement> AchievementsManager::GetAchievement(int index) const
{
    return index >= 0 && index < GetNumAchievements() ? m_achievements[size_t(index)] : nullptr;
}
int AchievementsManager::CalcNumAchievementsUnlocked() const
{
    return int(std::ranges::count_if(m_achievements, [](auto& one) { return one && one->Unlocked(); }));
}

void AchievementsManager::OnAfterFrame()
{
    if (!m_isAllReported && WQPluginSocial::IsActive() && PlayerState::Instance()) ReportAllProgress();
    if (m_dirtyAchievement && !PlayerStateWriter::TransationActive() && PlayerState::Instance())
        WithPlayerStateWriter("Achievement progress", [](PlayerStateWriter&) {}); // records them as it closes
}
void AchievementsManager::Record(PlayerStateWriter& writer)
{
    if (!std::exchange(m_dirtyAchievement, false)) return;
    for (auto& achievement : m_achievements)
        if (auto percent = achievement ? achievement->TakePending() : std::nullopt) {
            writer.PlayerState().SetAchievementProgress(achievement->Owner().Name(), *percent);
            WQPluginSocial::ReportAchievement(achievement->AchievementID(), *percent);
        }
}
void AchievementsManager::ReportAllProgress()
{
    m_isAllReported = WQPluginSocial::IsActive();
    for (auto& achievement : m_achievements)
        if (achievement && achievement->Progress() > 0)
            WQPluginSocial::ReportAchievement(achievement->AchievementID(), achievement->Progress());
}

} // namespace Krell
