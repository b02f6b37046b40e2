// Saved games on the platform, over the stub and native messages.
#include "engine/bridge/bridge.h"
#include "game/gameservices/saved_games.h"
#include "tests/engine/game_loop.h"

namespace Ostrel::GameServices {
namespace {

TEST(PlatformSavedGamesTest, TheStubKeepsNothingAndSucceeds)
{
    GameLoop loop;
    GameCenterSaveGame service(true);
    std::shared_ptr<const std::vector<SavedGame>> first, second;
    std::string answers;
    auto note = [&](bool success, auto&&...) { answers += success ? '+' : '-'; };
    service.StartRoutine(service.FetchSavedGames([&](bool, auto games) { first = games; }));
    service.StartRoutine(service.FetchSavedGames([&](bool, auto games) { second = games; }));
    EXPECT_TRUE(first && first->empty() && first == second);
    service.StartRoutine(service.SaveGameData("slot", "data", note));
    service.StartRoutine(service.LoadGameData({}, [&](bool success, auto data) { note(success && !data); }));
    service.StartRoutine(service.DeleteSavedGame("slot", note));
    service.StartRoutine(service.ResolveConflictingSavedGames("data", note));
    EXPECT_EQ(answers, "++++");
}

TEST(PlatformSavedGamesTest, WhatThePlatformNoticesIsPassedOnUntilTheEnd)
{
    GameLoop loop;
    GameCenterSaveGame service(true);
    std::string heard;
    auto modified = service.OnDidModifySavedGame.Add([&](SavedGame game) { heard += game.Name; });
    auto conflicting = service.OnHasConflictingSavedGames.Add([&](auto& games) {
        for (auto& game : games) heard += " " + game.Name;
    });
    auto& platform = *service.GetListener();
    auto notice = [&] {
        platform.OnDidModifySavedGame.Fire({"A", "", {}, ""});
        platform.OnHasConflictingSavedGamesStarted.Fire();
        for (auto* name : {"B", "C"}) platform.OnHasConflictingSavedGame.Fire({name, "", {}, ""});
        platform.OnHasConflictingSavedGamesCompleted.Fire();
    };
    notice(); // nobody listens yet
    ProcessManager::ProcessSystemAction(SystemAction::AppInitialise);
    notice();
    notice();
    ProcessManager::ProcessSystemAction(SystemAction::AppShutdown);
    notice();
    EXPECT_EQ(heard, "A B CA B C");
}

TEST(PlatformSavedGamesTest, NativeMessagesBecomeEvents)
{
    GameLoop loop;
    auto listener = MakeSceneListener<GameCenterSaveGameListener>("Saves");
    std::string heard;
    Connection connections[] = {listener->OnFetchSavedGame.Add([&](int32_t hash, SavedGame game) {
                                    heard += Format("{0} {1} {2} {3}, ", hash, game.Name, game.DeviceName,
                                                    game.ModificationDate.Hour());
                                }),
                                listener->OnLoadGameData.Add([&](int32_t hash, std::string data) {
                                    heard += Format("{0} '{1}', ", hash, data);
                                }),
                                listener->OnHasConflictingSavedGame.Add([&](SavedGame game) { heard += game.Name; }),
                                listener->OnHasConflictingSavedGamesCompleted.Add([&] { heard += "!"; })};
    for (auto& [method, text] : std::initializer_list<std::pair<const char*, const char*>>{
             {"SetHashCode", "-7"},
             {"FetchSavedGame", "Slot1|Phone|2024-05-01T10:00:00.0000000Z"},
             {"FetchSavedGame", "Slot1|Phone"},
             {"FetchSavedGame", "Slot1|Phone|once"},
             {"LoadGameData", ""},
             {"HasConflictingSavedGame", "Slot2||2024-05-01"},
             {"HasConflictingSavedGamesCompleted", ""}})
        Bridge::Post("Saves", method, text);
    loop.Frames(1);
    EXPECT_EQ(heard, "-7 Slot1 Phone 10, -7 '', Slot2!");
}

} // namespace
} // namespace Ostrel::GameServices
