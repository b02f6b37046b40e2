#include "engine/ui/widget.h"
#include "game/profile/state/player_state_writer.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

// The plus signs beside the currencies lead here.
TEST(RingStoreTest, SellsWhatTheEditionCanSell)
{
    struct Case {
        const char* edition;
        size_t banners;
        bool tabs;
    } cases[] = {{"kids", 4, false}, {"store", 5, true}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.edition);
        GameStart start({}, [&](EngineOptions& options) { options.settings["edition"] = c.edition; });
        start.UntilMenu("landing");
        WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) { writer.PlayerState().AddFreeGarnetRings(25); });
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::ringstore);
        start.UntilMenu("ringstore");
        start.loop.Frames(2);
        auto& page = MenuSystem::Instance().CurrentPage()->Owner();
        auto buttons = [&] {
            std::vector<Ref<Button>> found;
            for (auto& button : page.GetAllBelow<Button>())
                if (button->Owner().Name() == "Button_buy") found.push_back(button);
            return found;
        };
        EXPECT_EQ(buttons().size(), c.banners);
        auto tabs = page.FindChild("Content/Tabs");
        ASSERT_TRUE(tabs);
        EXPECT_EQ(tabs->IsActive(), c.tabs);
        if (c.tabs) {
            tabs->FindChild("Gold")->Get<Button>()->Press();
            start.loop.Frames(2);
            EXPECT_EQ(buttons().size(), 4u);
        }
        int gold = (*PlayerState::Instance())->Rings, garnets = PlayerState::Instance()->GetGarnetRings();
        buttons().front()->Press();
        start.loop.Frames(3);
        EXPECT_EQ((*PlayerState::Instance())->Rings, gold + 1000);
        EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), garnets - 5);
    }
}

} // namespace
} // namespace Krell
