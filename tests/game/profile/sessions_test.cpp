// What is counted over days: sessions, and achievements. Editions without a server or a platform's service have none.
#include "game/foundation/event_dispatch.h"
#include "game/foundation/game_clock.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/profile/progression/achievement.h"
#include "game/profile/progression/end_run.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/progression/session_tracker.h"
#include "game/run/game_flow.h"
#include "game/vaz/server_dispatch_events.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

auto Edition(const char* name)
{
    return [name](EngineOptions& options) { options.settings["edition"] = name; };
}

TEST(SessionsTest, ASessionGoesOnOverAShortPause)
{
    GameStart game({}, Edition("kids"));
    game.UntilMenu("landing");
    auto& tracker = SessionTracker::Instance();
    tracker.ApplicationPause(false);
    EXPECT_EQ(tracker.SessionID, 0) << "nobody has logged in";

    // The device knows of more sessions than the profile, and its file is damaged elsewhere.
    QXPropertyList saved;
    saved.AddProperty(SessionTracker::BackupSessionID, 7);
    saved.AddProperty(SessionTracker::SessionStartedTimestamp, std::numeric_limits<int64_t>::min());
    saved.AddProperty(SessionTracker::SessionSuspendedTimestamp, std::numeric_limits<int64_t>::max());
    tracker.GetType().FindMethod("Event_OnPropertyStoreLoad")->Call(tracker, std::vector<Value>{Value(&saved)});
    QXEventDispatch::GenerateEvent("VJNETLoginComplete", true);
    EXPECT_EQ(tracker.SessionID, 7);
    EXPECT_EQ(PlayerStats::Instance()->GetStat(PlayerStat::NumSessions_TotalProfile), 7);

    constexpr int64_t kMinute = 60'000, kYear = 365 * 24 * 60 * kMinute;
    std::pair<int64_t, int> pauses[] = {
        {kMinute, 7}, {30 * kMinute, 7}, {30 * kMinute + 1, 8}, {-kYear, 8}, {kYear, 9}};
    for (auto& [milliseconds, session] : pauses) {
        tracker.ApplicationPause(true);
        QXTime::UpdateTimeFromTrustedSource(QXTime::GetUnixTimestampMilliseconds() + milliseconds, true);
        tracker.ApplicationPause(false);
        EXPECT_EQ(tracker.SessionID, session) << milliseconds;
    }
}

// What a session allows would otherwise be all that there is for as long as the game stays in the phone's memory.
TEST(SessionsTest, WithoutAServerANewOneBeginsToo)
{
    SimulatedClock* clock = nullptr;
    GameStart game({}, [&](EngineOptions& options) {
        options.settings["edition"] = "kids";
        options.clock.reset(clock = new SimulatedClock(DateTime(2026, 12, 28, 12, 0, 0, DateTime::Kind::Utc)));
    });
    game.UntilMenu("landing");
    auto comesBackAfter = [&](double minutes) {
        game.loop.engine->Post({HostEvent::Pause});
        game.loop.Frames(1);
        clock->Advance(minutes * 60);
        game.loop.engine->Post({HostEvent::Resume});
        game.loop.Frames(1);
        return PlayerStats::Instance()->GetStat(PlayerStat::GRNCollected_Session);
    };
    PlayerStats::Instance()->IncreaseStatBy(GenericPlayerStat::GRNCollected, 5);
    EXPECT_EQ(comesBackAfter(29), 5);
    EXPECT_EQ(comesBackAfter(31), 0);
    GameFlow::Instance()->StartFreeRun();
    game.Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
    PlayerStats::Instance()->IncreaseStatBy(GenericPlayerStat::GRNCollected, 2);
    EXPECT_EQ(comesBackAfter(31), 2) << "the run belongs to the old one";
    EndRun("Run", "Died");
    EXPECT_EQ(comesBackAfter(0), 0);
}

TEST(AchievementsTest, GrowWithWhatThePlayerDoes)
{
    GameStart game({}, Edition("store"));
    game.UntilMenu("landing");
    auto& manager = *AchievementsManager::Instance();
    auto progress = [&](Achievement::AchievementType type, int target) {
        for (int i = 0; i < manager.GetNumAchievements(); ++i) {
            auto one = manager.GetAchievement(i);
            if (one->AType() == type && one->Target() == target) return one->Progress();
        }
        return -1.f;
    };
    using enum Achievement::AchievementType;
    for (auto stat : {GenericPlayerStat::DailyEventPlayed, GenericPlayerStat::RankingEventPlayed,
                      GenericPlayerStat::SwappedCharacters})
        PlayerStats::Instance()->IncreaseStatBy(stat, 3);
    for (auto* event : {"OnEventCompleted", "EndTeamSwap", "OnEvolveSprite"}) QXEventDispatch::GenerateEvent(event);
    EXPECT_EQ(progress(PlayEvent, 1), 0) << "recorded at the end of the frame";
    game.loop.Frames(1);
    EXPECT_EQ(progress(PlayEvent, 1), 100);
    EXPECT_EQ(progress(PlayEvent, 4), 50) << "two kinds of four";
    EXPECT_EQ(progress(SwapCharacter, 50), 6);
    EXPECT_EQ(manager.CalcNumAchievementsUnlocked(), 1);
    for (int rank : {5, 7}) { // two leagues ended while he was away
        ServerDispatchEvents::Instance()->OnKeepAlive("", rank);
        game.loop.Frames(2);
    }
    EXPECT_EQ(progress(ReachRankingLevel, 6), 100);
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        CharacterUnLocks::UnLock(CharacterDefines::Type::Korvo, AnalyticsReason::Debug, &writer);
    });
    EXPECT_EQ(progress(UnlockCharacter, 1), 100) << "saved with the runner: nobody unlocks him again after a kill";
}

TEST(AchievementsTest, AreNotInTheKidsEdition)
{
    GameStart game({}, Edition("kids"));
    game.UntilMenu("landing");
    EXPECT_EQ(AchievementsManager::Instance()->GetNumAchievements(), 0);
    EXPECT_EQ(AchievementsManager::Instance()->GetAchievement(0), nullptr);
}

} // namespace
} // namespace Krell
