// Two saved games: what the player sees of both, and that the one he chooses goes on.
#include "engine/ui/widget.h"
#include "game/menus/dialogs/server_dialogs.h"
#include "game/profile/state/player_state_manager.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

TEST(ServerDialogsTest, ThePlayerChoosesBetweenTwoSavedGames)
{
    GameStart game;
    game.UntilMenu("landing");
    auto profiles = PlayerStateManager::Instance();
    auto cloud = profiles->CurrentDictionary();
    cloud.Edit()["Rings"] = "700";
    cloud.Edit()["XP"] = "5000";
    cloud.Edit()["GarnetRingsFree"] = "no number";
    cloud.Edit()["GarnetRingsPurchased"] = "";
    profiles->OnConflict(cloud, 7);

    DialogSystem::Instance().ShowPage(DialogPageIdentifier::cloud_conflict);
    game.loop.Frames(40);
    auto page = DialogSystem::Instance().CurrentPage();
    auto shown = page->Get<PlayerStateUIQuery>();
    EXPECT_EQ(shown->CloudGoldRings(), 700);
    EXPECT_EQ(shown->CloudGarnetRings(), 0);
    EXPECT_GT(shown->CloudXPLevel(), 5);
    EXPECT_EQ(shown->DeviceGoldRings(), 0);
    EXPECT_EQ(shown->DeviceGarnetRings(), 5);
    EXPECT_EQ(shown->DeviceXPLevel(), 1);

    page->Owner().FindChild("Content/Panel/Games/Cloud/Keep")->Get<Button>()->Press();
    game.loop.Frames(40);
    EXPECT_TRUE(DialogSystem::Instance().Empty());
    EXPECT_EQ((*PlayerState::Instance())->Rings, 700);
    EXPECT_FALSE(profiles->IsInConflict());
    game.loop.ExpectError("2 values that don't fit");
}

} // namespace
} // namespace Krell
