// The platform's leaderboards and the local player, over the stub, a scripted native side and native messages.
#include "engine/bridge/bridge.h"
#include "game/gameservices/access_point.h"
#include "game/gameservices/leaderboard_listeners.h"
#include "game/gameservices/local_player_listeners.h"
#include "game/gameservices/saved_games.h"
#include "tests/engine/game_loop.h"

namespace Ostrel::GameServices {
namespace {

using Texts = std::vector<std::string>;

// Answers when the test says so.
class ScriptedLeaderboards : public IDebugGameCenterLeaderboard {
public:
    std::shared_ptr<IGameCenterLeaderboardListenerCallbackHandler> answers;
    std::vector<int32_t> requests;

    void SetGameCenterLeaderboardReferencesHolder(Ref<IGameCenterLeaderboardReferencesHolder>) override {}
    void SetGameCenterLocalPlayerReferencesHolder(Ref<IGameCenterLocalPlayerReferencesHolder>) override {}
    void SetGameCenterLeaderboardListenerCallbackHandler(
        std::shared_ptr<IGameCenterLeaderboardListenerCallbackHandler> handler) override
    {
        answers = handler;
    }
    bool IsLegacyAPI() override { return false; }
    bool IsAvailable() override { return true; }
    void Initialise(std::string_view, std::string_view) override {}
    void Deinitialise() override {}
    void LoadLeaderboards(int32_t hash, const Texts&) override { requests.push_back(hash); }
    void SubmitScore(int32_t hash, int64_t, uint64_t, const std::string&, const Texts&) override
    {
        requests.push_back(hash);
    }
    void LoadPreviousOccurrence(int32_t hash, const std::string&) override { requests.push_back(hash); }
    void SubmitScore(int32_t hash, int64_t, uint64_t, const std::string&, const std::string&) override
    {
        requests.push_back(hash);
    }
    void LoadImage(int32_t hash, const std::string&) override { requests.push_back(hash); }
    int GetLastImageLoadedHeight() override { return 12; }
    int GetLastImageLoadedWidth() override { return 24; }
    void LoadEntriesForPlayerScope(int32_t hash, LeaderboardPlayerScope, LeaderboardTimeScope, uint64_t, uint64_t,
                                   const std::string&) override
    {
        requests.push_back(hash);
    }
    int64_t GetLastLoadEntriesForPlayerScopeTotalPlayerCount() override { return 77; }
    void LoadEntriesForPlayers(int32_t hash, const Texts&, LeaderboardTimeScope, const std::string&) override
    {
        requests.push_back(hash);
    }
};

LeaderboardInitialisationData Sample()
{
    DateTime start(2024, 5, 1, 10, 0, 0, DateTime::Kind::Utc);
    return {"lb", "T", LeaderboardType::Recurring, "g", start, start.AddDays(1), 86400};
}

struct PlatformLeaderboardsTest : testing::Test {
    GameLoop loop;
    GameCenterLocalPlayer player{true};
};

TEST_F(PlatformLeaderboardsTest, TheStubAnswersWithinTheCall)
{
    GameCenterLeaderboard service(&player, nullptr, true);
    bool signedIn = false;
    auto heard = player.OnAuthenticateHandler.Add([&](bool authenticated) { signedIn = authenticated; });
    ProcessManager::ProcessSystemAction(SystemAction::AppInitialise);
    Player local;
    bool underage = true;
    EXPECT_TRUE(signedIn && player.TryGetLocalPlayer(local) && player.TryGetUnderage(underage));
    EXPECT_EQ(local.DisplayName, "Stub Local Player");
    EXPECT_FALSE(underage);
    std::string changes;
    Connection changed[] = {player.OnLocalPlayerDidChange.Add([&] { changes += "he, "; }),
                            player.OnPlayerDidChange.Add([&](std::string) { changes += "somebody, "; })};
    for (auto& id : {local.GamePlayerID, std::string("x")}) player.GetListener()->OnPlayerDidChange.Fire(id);
    player.GetListener()->OnAuthenticateHandler.Fire(false);
    EXPECT_EQ(changes, "he, somebody, somebody, ");
    EXPECT_FALSE(signedIn);
    player.RegisterAuthenticateHandler();

    auto boards = std::make_shared<std::vector<Leaderboard>>();
    int calls = 0;
    service.StartRoutine(service.LoadLeaderboards({"a", "b"}, boards, [&](bool success) { calls += success; }));
    ASSERT_EQ(calls, 1);
    ASSERT_EQ(boards->size(), 2u);
    EXPECT_EQ((*boards)[0].Title, "LeaderboardTitle_a");
    EXPECT_EQ((*boards)[1].Title, "LeaderboardTitle_b");
    EXPECT_EQ((*boards)[1].Duration, 6000);

    std::optional<Leaderboard> previous;
    auto keep = [&](bool success, std::optional<Leaderboard> found) { calls += success, previous = found; };
    service.StartRoutine((*boards)[0].LoadPreviousOccurrence(keep));
    ASSERT_TRUE(previous);
    EXPECT_EQ((*boards)[0].StartDate - previous->StartDate, TimeSpan::FromDays(1));
    EXPECT_EQ(previous->Duration, 86400);
    Leaderboard first = *previous, unknown(Sample(), &service);
    for (auto& board : {first, unknown}) {
        previous = first;
        service.StartRoutine(board.LoadPreviousOccurrence(keep));
        EXPECT_FALSE(previous);
    }
    EXPECT_EQ(calls, 4);

    auto entries = std::make_shared<std::vector<LeaderboardEntry>>();
    std::string shown;
    auto show = [&](bool, std::optional<LeaderboardEntry> own, int64_t total) {
        shown = Format("{0} {1}", own->Player.DisplayName, total);
        for (auto& entry : *entries) shown += Format(", {0}: {1}", entry.Rank, entry.Score);
    };
    service.StartRoutine((*boards)[0].LoadEntriesForPlayerScope(LeaderboardPlayerScope::Global,
                                                                LeaderboardTimeScope::AllTime, 5, 3, entries, show));
    EXPECT_EQ(shown, "Stub Local Player 3, 5: 10000, 2: 9999, 3: 9998");
    service.StartRoutine((*boards)[0].LoadEntriesForPlayers(
        {"x", "y"}, LeaderboardTimeScope::Week, entries,
        [&](bool, std::optional<LeaderboardEntry> own) { show(true, own, own->Rank); }));
    EXPECT_EQ(shown, "Stub Local Player 1, 2: 9999, 3: 9998");
}

TEST_F(PlatformLeaderboardsTest, TextsCrossTheBorderUnchanged)
{
    GameCenterLeaderboard service(&player, nullptr, true);
    Leaderboard sample(Sample(), &service), read;
    const std::string text = "lb|T|1|g|2024-05-01T10:00:00.0000000Z|2024-05-02T10:00:00.0000000Z|86400";
    EXPECT_EQ(sample.PropertiesJoin(), text);
    EXPECT_EQ(sample.UniqueID, -1400160747);
    ASSERT_TRUE(Leaderboard::TryParseProperties(text, &service, read));
    EXPECT_EQ(read, sample);
    EXPECT_EQ(read.EndDate, read.NextStartDate);
    EXPECT_EQ(read.UniqueID, sample.UniqueID);

    ASSERT_TRUE(Leaderboard::TryParseProperties("id||?|g|soon|never|1e300", &service, read));
    EXPECT_EQ(read.StartDate, DateTime::Min());
    EXPECT_EQ(read.Type, LeaderboardType::Classic);
    for (auto* bad : {"", "a|b|0|g|d|d", "a|b|c|0|g|d|d|1"})
        EXPECT_FALSE(Leaderboard::TryParseProperties(bad, &service, read)) << bad;
    EXPECT_FALSE(Leaderboard::TryParseProperties(text, nullptr, read));

    LeaderboardEntry entry;
    const std::string own = "0|2024-05-01T10:00:00.0000000Z|10,000|3|10000|";
    ASSERT_TRUE(LeaderboardEntry::TryParseProperties(own + "False", &player, entry));
    EXPECT_EQ(entry.Player.DisplayName, "Stub Player");
    EXPECT_TRUE(entry.Player.MatchIdentifier(own + "False"));
    EXPECT_EQ(LeaderboardEntry(entry, false).PropertiesJoin(), own + "False");
    for (auto& bad : {own + "maybe", "x" + own + "True", own + "True|"})
        EXPECT_FALSE(LeaderboardEntry::TryParseProperties(bad, &player, entry)) << bad;
    EXPECT_FALSE(LeaderboardEntry::TryParseProperties(own + "True", nullptr, entry));
}

TEST_F(PlatformLeaderboardsTest, APendingRequestMayBeStopped)
{
    auto native = std::make_shared<ScriptedLeaderboards>();
    GameCenterLeaderboard service(&player, native, true);
    auto boards = std::make_shared<std::vector<Leaderboard>>();
    int stoppedCalls = 0, calls = 0;
    auto stopped = service.StartRoutine(service.LoadLeaderboards({"a"}, boards, [&](bool) { ++stoppedCalls; }));
    service.StartRoutine(service.LoadLeaderboards({"b"}, boards, [&](bool success) { calls += success; }));
    ASSERT_EQ(native->requests.size(), 2u);
    loop.Frames(3);
    Routines::Stop(stopped);
    std::weak_ptr<void> list = boards;
    boards.reset(); // the request that is left holds it

    for (int32_t hash : native->requests) {
        native->answers->TriggerLoadLeaderboardEvent(hash, Leaderboard(Sample(), &service));
        if (hash == native->requests[0]) native->answers->TriggerLoadLeaderboardsCompletedEvent(hash, true);
    }
    loop.Frames(2);
    EXPECT_EQ(calls, 0); // the answer to the other one is none to this
    EXPECT_EQ(std::static_pointer_cast<std::vector<Leaderboard>>(list.lock())->size(), 1u);
    native->answers->TriggerLoadLeaderboardsCompletedEvent(native->requests[1], true);
    loop.Frames(1);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(stoppedCalls, 0);
    EXPECT_TRUE(list.expired());
}

TEST_F(PlatformLeaderboardsTest, WithoutANativeSideEverythingFailsAtOnce)
{
    GameCenterLocalPlayer nobody(false);
    GameCenterLeaderboard leaderboards(&nobody, nullptr, false);
    GameCenterSaveGame saves(false);
    EXPECT_EQ(loop.errors.size(), 6u);
    loop.errors.clear();
    ProcessManager::ProcessSystemAction(SystemAction::AppInitialise);

    std::string answers;
    auto note = [&](bool success, auto&&...) { answers += success ? '+' : '-'; };
    Leaderboard board(Sample(), &leaderboards);
    Player somebody("id", "name", "x", &nobody);
    auto start = [&](Routine routine) { leaderboards.StartRoutine(std::move(routine)); };
    start(leaderboards.LoadLeaderboards({"a"}, nullptr, note));
    start(leaderboards.SubmitScore(1, 0, "", {"a"}, note));
    start(board.LoadPreviousOccurrence(note));
    start(board.LoadImage(note));
    start(board.SubmitScore(1, 0, "", note));
    start(board.LoadEntriesForPlayerScope({}, {}, 0, 1, nullptr, note));
    start(board.LoadEntriesForPlayers({}, {}, nullptr, note));
    start(somebody.LoadPhotoForSize({}, note));
    start(saves.FetchSavedGames(note));
    start(saves.SaveGameData("", "", note));
    start(saves.LoadGameData({}, note));
    start(saves.DeleteSavedGame("", note));
    start(saves.ResolveConflictingSavedGames("", note));
    start(Leaderboard().LoadImage(nullptr));
    EXPECT_EQ(answers, std::string(13, '-'));

    bool underage = false;
    EXPECT_FALSE(nobody.TryGetUnderage(underage));
    EXPECT_TRUE(underage);

    GameCenterAccessPoint::HideAccessPoint(); // makes the plug-in, which says so, too
    EXPECT_EQ(GameCenterAccessPoint::GetAccessPointOriginX(), -1);
    EXPECT_EQ(loop.errors, Texts(3, "GameCenter access point is not supported in platform Android."));
    loop.errors.clear();
}

TEST_F(PlatformLeaderboardsTest, NativeMessagesBecomeEvents)
{
    auto native = std::make_shared<ScriptedLeaderboards>();
    GameCenterLeaderboard service(&player, native, true);
    auto inScene = MakeSceneListener<GameCenterLeaderboardListener>("Boards");
    GameCenterLeaderboardListenerMacOS onMac;
    const std::string board = Leaderboard(Sample(), &service).PropertiesJoin();
    const std::pair<std::string, std::string> messages[] = {{"LoadLeaderboard", "one|two"},
                                                            {"SetHashCode", "42"},
                                                            {"LoadLeaderboardsStarted", ""},
                                                            {"LoadLeaderboard", board},
                                                            {"LoadLeaderboard", ""},
                                                            {"LoadImage", "too short"},
                                                            {"LoadImage", std::string(32, 'x')},
                                                            {"LoadLeaderboardsCompleted", "yes"},
                                                            {"SetHashCode", "abc"},
                                                            {"LoadLeaderboardsCompleted", " true "}};
    for (LeaderboardMessages* listener :
         {static_cast<LeaderboardMessages*>(inScene.get()), static_cast<LeaderboardMessages*>(&onMac)}) {
        std::string heard;
        Connection connections[] = {
            listener->OnLoadLeaderboardsStarted.Add([&](int32_t hash) { heard += Format("started {0}, ", hash); }),
            listener->OnLoadLeaderboard.Add(
                [&](int32_t hash, Leaderboard b) { heard += Format("{0} {1}, ", b.Title, hash); }),
            listener->OnLoadImage.Add(
                [&](int32_t, Asset<Picture> image) { heard += Format("{0} wide, ", image->Width()); }),
            listener->OnLoadLeaderboardsCompleted.Add(
                [&](int32_t hash, bool) { heard += Format("completed {0}", hash); })};
        listener->SetGameCenterLeaderboardReferencesHolder(&service);
        for (auto& [method, text] : messages)
            if (listener == &onMac)
                GameCenterLeaderboardListenerMacOS::Callback(method.c_str(), text.empty() ? nullptr : text.c_str());
            else
                Bridge::Post(listener->Name(), method, text);
        loop.Frames(1);
        EXPECT_EQ(heard, "started 42, T 42, 24 wide, completed 0");
    }
    EXPECT_EQ(loop.errors,
              Texts{"[GameCenterLeaderboard] GameCenterLeaderboardCallback - No method with name 'LoadLeaderboard'."});
    loop.errors.clear();
}

} // namespace
} // namespace Ostrel::GameServices
