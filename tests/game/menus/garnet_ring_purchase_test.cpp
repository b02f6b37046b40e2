#include "engine/ui/widget.h"
#include "game/profile/state/player_state_writer.h"
#include "game/run/lungeing.h"
#include "game/run/pause_system.h"
#include "game/views/flow_view.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

bool Press(PageStackSystem& pages, std::string_view name)
{
    for (auto& button : pages.CurrentPage()->Owner().GetAllBelow<Button>())
        if (button->Owner().Name() == name && button->IsInteractable()) {
            button->Press();
            return true;
        }
    return false;
}

TEST(GarnetRingPurchaseTest, AFullLungeMeterIsPaidOnceAndOnlyWhenConfirmed)
{
    GameStart start;
    auto& menus = MenuSystem::Instance();
    auto& dialogs = DialogSystem::Instance();
    start.UntilMenu("landing");
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        auto& profile = writer.PlayerState();
        profile.AddFreeGarnetRings(9 - profile.GetGarnetRingsFree());
    });
    start.loop.Frames(60);
    ASSERT_TRUE(Press(menus, "Play"));
    start.Until([] { return FlowView::Current().IsRunInProgress() && Lungeing::Instance(); }, 30);
    start.loop.Frames(60);
    PauseSystem::Instance()->RequestPause(true);
    start.UntilMenu("pause");
    for (auto [answer, left] : {std::pair{"Button_cancel", 9}, {"Button_okay", 5}}) {
        ASSERT_TRUE(Press(menus, "Lunge"));
        start.Until([&] { return dialogs.IsOpen(); });
        start.loop.Frames(20);
        ASSERT_TRUE(Press(dialogs, answer));
        start.Until([&] { return dialogs.Empty(); });
        EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), left);
    }
    EXPECT_EQ(Lungeing::Instance()->GetChargeProgress(), 1);
    start.loop.Frames(2);
    EXPECT_FALSE(Press(menus, "Lunge")); // there is nothing to fill
}

} // namespace
} // namespace Krell
