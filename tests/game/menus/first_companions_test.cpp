#include "engine/input/input.h"
#include "engine/ui/widget.h"
#include "game/menus/companions/sprite_grid_item.h"
#include "game/menus/companions/sprite_select_page.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/progression/feature_unlock_manager.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

using enum TutorialView::Phase;

// From the level that opens companions to the second one of his own.
TEST(FirstCompanionsTest, EachLessonEndsWithWhatThePlayerDoes)
{
    GameStart game;
    game.UntilMenu("landing");
    auto& tutorial = TutorialView::Current();
    auto companions = [] { return SpriteInventory::Instance()->GetNumSprites(); };

    WithPlayerStateWriter("test", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetCompletedFTUEPhases(int(FTUE_Start) | int(FTUE_Inbox_First_Prize) |
                                                    int(FTUE_Character_Purchase) | int(FTUE_Run_With_Second_Character));
        writer.PlayerState().SetActiveFTUEPhases(0);
        FeatureUnlockManager::Instance()->TriggerUnlockForLevel(writer, 2);
    });
    ASSERT_TRUE(tutorial.IsPhaseActive(FTUE_Sprite_Get_First_Drop));
    int before = companions();
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::sprite_select);
    game.UntilMenu("sprite_select");
    auto pressEnter = [&] {
        game.loop.Frames(60);
        Input::Feed(Key::Enter, true);
        Input::Feed(Key::Enter, false);
        game.loop.Frames(3);
    };
    pressEnter();
    game.UntilMenu("sprite_drop");
    pressEnter();
    EXPECT_EQ(companions(), before + 1);
    EXPECT_TRUE(tutorial.IsPhaseComplete(FTUE_Sprite_Get_First_Drop));
    EXPECT_TRUE(tutorial.IsPhaseActive(FTUE_Sprite_Equip_First_sprite));
    pressEnter();
    game.UntilMenu("sprite_select");
    pressEnter(); // the next free companion has still to come
    EXPECT_EQ(MenuSystem::Instance().CurrentPage()->Identifier(), "sprite_select");
    MenuSystem::Instance().CurrentPage()->Owner().GetAllBelow<SpriteGridItem>().front()->OnEquip();
    EXPECT_TRUE(tutorial.IsPhaseComplete(FTUE_Sprite_Equip_First_sprite));
    EXPECT_TRUE(tutorial.IsPhaseActive(FTUE_Run_With_Sprite));

    auto page = MenuSystem::Instance().CurrentPage()->Get<SpriteSelectPage>();
    int slot = page->SelectedSlot();
    page->SlotChanged(slot); // touches him where he sits now
    MenuSystem::Instance().MoveToPreviousPage();
    game.UntilMenu("landing");
    EXPECT_TRUE(SpriteInventory::Instance()->GetSpriteInSlot(slot));
}

} // namespace
} // namespace Krell
