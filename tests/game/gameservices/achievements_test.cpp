// Achievements and users over a scripted account.
#include "engine/base/format.h"
#include "game/gameservices/achievements.h"
#include "tests/engine/game_loop.h"

namespace Ostrel::GameServices {
namespace {

struct ScriptedAccount : ISocialPlatform {
    bool signedIn = true;
    std::vector<std::string> reports;
    std::vector<std::function<void(bool)>> reported;
    std::function<void(std::vector<std::string>)> described;
    std::function<void(std::vector<AchievementState>)> loaded;

    bool IsAuthenticated() const override { return signedIn; }
    void LoadAchievementDescriptions(std::function<void(std::vector<std::string>)> callback) override
    {
        described = callback;
    }
    void LoadAchievements(std::function<void(std::vector<AchievementState>)> callback) override { loaded = callback; }
    void ReportProgress(const std::string& id, double percent, std::function<void(bool)> callback) override
    {
        reports.push_back(Format("{0} {1}", id, percent));
        reported.push_back(callback);
    }
    void LoadUsers(const std::vector<std::string>& ids, std::function<void(UserProfiles)> callback) override
    {
        UserProfiles users;
        for (auto& id : ids) users.push_back(id == "7" ? std::optional<UserProfile>({id, "Ada"}) : std::nullopt);
        callback(users);
    }
};

struct PlatformAchievementsTest : testing::Test {
    PlatformAchievementsTest() { SocialPlatform::Use(account); }
    void Answer(bool success) { std::exchange(account->reported, {}).at(0)(success); }

    GameLoop loop;
    std::shared_ptr<ScriptedAccount> account = std::make_shared<ScriptedAccount>();
    Signal<> runEnded;
    int rings = 5;
    Achievement::Tracker countRings = [this] { return rings; };
};

TEST_F(PlatformAchievementsTest, ProgressIsReportedOnceAtATime)
{
    using Reports = std::vector<std::string>;
    bool left = false;
    Achievement achievement("rings", -10, 3, runEnded, countRings, [&] { left = true; });
    rings = 2; // below what has to be reached first
    runEnded.Fire();
    EXPECT_EQ(account->reports, Reports{});
    rings = 5;
    for (int i = 0; i < 4; ++i) runEnded.Fire();
    EXPECT_EQ(account->reports, Reports{"rings 50"});
    rings = 15;
    runEnded.Fire();
    EXPECT_TRUE(left && runEnded.IsEmpty());
    Answer(false);
    EXPECT_EQ(std::exchange(loop.errors, {}).size(), 1u);
    EXPECT_EQ(account->reports, (Reports{"rings 50", "rings 100"}));
    EXPECT_FALSE(achievement.ReportedComplete());
    Answer(true);
    EXPECT_TRUE(achievement.ReportedComplete());
    EXPECT_TRUE(account->reported.empty());

    account->signedIn = false;
    Achievement alone("alone", 0, 0, runEnded, nullptr, nullptr);
    runEnded.Fire();
    EXPECT_TRUE(alone.ReportedComplete());
    EXPECT_EQ(account->reports.size(), 2u);
}

TEST_F(PlatformAchievementsTest, AnswersAfterShutdownAreDropped)
{
    AchievementsManager manager;
    int synced = 0;
    auto heard = manager.OnPlatformSyncComplete.Add([&] { ++synced; });
    ProcessManager::ProcessSystemAction(SystemAction::Initialise);
    account->described({"rings", "done"});
    account->loaded({{"done", 100, true}, {"unheard of", 5, false}});
    EXPECT_EQ(synced, 1);
    manager.AddBehaviour("rings", 10, runEnded, countRings, 0);
    manager.AddBehaviour("done", 10, runEnded, countRings, 0);
    manager.AddBehaviour("nothing", 10, runEnded, countRings, 0);
    EXPECT_EQ(std::exchange(loop.errors, {}).size(), 1u);
    runEnded.Fire();
    EXPECT_EQ(account->reports, std::vector<std::string>{"rings 50"});

    ProcessManager::ProcessSystemAction(SystemAction::Shutdown);
    EXPECT_TRUE(runEnded.IsEmpty());
    Answer(false);
    account->described({"rings"});
    account->loaded({{"rings", 100, true}});
    EXPECT_TRUE(manager.Achievements().empty());
    EXPECT_EQ(synced, 1);
}

TEST_F(PlatformAchievementsTest, UsersHaveNamesOrNone)
{
    std::string names;
    SocialUtils::GetUsername("8", [&](auto name) { names += name.value_or("nobody"); });
    SocialUtils::GetUsernames({"7", "9"}, [&](auto found) {
        for (auto& name : found) names += " " + name.value_or("nobody");
    });
    EXPECT_EQ(names, "nobody Ada nobody");
}

} // namespace
} // namespace Ostrel::GameServices
