#include "engine/ui/widget.h"
#include "game/menus/dialogs/revive_dialog.h"
#include "game/profile/progression/player_stats.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

// Nobody steers: he falls over whatever comes first.
TEST(ReviveDialogTest, EachRevivePaysItsPriceOnceAndTheLastFallEndsTheRun)
{
    RunStart run;
    WithPlayerStateWriter("test", [](PlayerStateWriter& writer) { writer.PlayerState().AddFreeGarnetRings(95); });
    int balance = PlayerState::Instance()->GetGarnetRings();
    auto dialog = [&]() -> SceneObject* {
        auto isThere = [] {
            auto page = DialogSystem::Instance().CurrentPage();
            return page && page->Identifier() == "revive" && page->IsShowing();
        };
        return run.Until(isThere, 60) ? &DialogSystem::Instance().CurrentPage()->Owner() : nullptr;
    };
    auto press = [&](const char* name) {
        for (auto& button : DialogSystem::Instance().CurrentPage()->Owner().GetAllBelow<Button>())
            if (button->Owner().Name() == name) return button->Press();
        ADD_FAILURE() << "There is no button " << name;
    };
    for (int price : {1, 2}) {
        ASSERT_TRUE(dialog());
        auto page = dialog()->Get<ReviveDialog>();
        press("Button_ringrevive");
        page->Revive(false); // the finger was quick
        page->DontRevive();
        run.loop.Frames(10);
        EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), balance -= price);
        EXPECT_TRUE(run.Until([] { return !RunStart::Runner().IsDead(); }, 5));
    }
    ASSERT_TRUE(dialog());
    press("Button_negative");
    EXPECT_TRUE(run.UntilMenu("results"));
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), balance);
    EXPECT_EQ(PlayerStats::Instance()->GetStat(PlayerStat::PaidRevive_Run), 2);
}

} // namespace
} // namespace Krell
