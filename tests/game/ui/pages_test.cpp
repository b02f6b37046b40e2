// Pages open, close and come back in the order that players expect, in the game as it ships.
#include "engine/input/input.h"
#include "engine/objects/world.h"
#include "engine/routines/scheduler.h"
#include "game/foundation/event_dispatch.h"
#include "game/menus/dialogs/general_information_helper.h"
#include "game/run/game_flow.h"
#include "game/run/pause_system.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_registry.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

struct PagesTest : testing::Test {
    PagesTest() { game.UntilMenu("landing"); }

    static std::string Top(const PageStackSystem& stack)
    {
        auto page = stack.CurrentPage();
        return page && stack.IsOpen() ? page->Identifier() : "";
    }
    void Settle()
    {
        game.Until([] {
            return !DialogSystem::Instance().IsTransitioning() && !MenuSystem::Instance().IsTransitioning();
        });
        game.loop.Frames(2);
    }
    void Press(Key key)
    {
        Input::Feed(key, true);
        Input::Feed(key, false);
        game.loop.Frames(3);
        Settle();
    }
    GameStart game;
    MenuSystem& menus = MenuSystem::Instance();
    DialogSystem& dialogs = DialogSystem::Instance();
};

TEST_F(PagesTest, DialogsWaitForEachOtherAndComeBack)
{
    using enum DialogPageIdentifier;
    using Text = LanguageStringIdentifier;
    auto question = [](Text title) {
        DialogGeneralInformation::DisplayProperties properties;
        properties.m_titleID = title;
        return properties;
    };
    auto top = [&] {
        auto page = dialogs.CurrentPage();
        auto information = page ? page->GetBelow<DialogGeneralInformation>(true) : nullptr;
        return information ? information->Title() : Top(dialogs);
    };
    std::string first = QXLanguage::Strings()->GetString(Text::ACTION_YES).value();
    std::string second = QXLanguage::Strings()->GetString(Text::ACTION_NO).value();
    dialogs.ShowPage(general_information, question(Text::ACTION_YES));
    dialogs.EnqueuePage(general_information, question(Text::ACTION_NO));
    Settle();
    EXPECT_EQ(top(), first);
    dialogs.ShowPage(rate_us);
    std::string order;
    for (int i = 0; i < 5 && !dialogs.Empty(); ++i) {
        Settle();
        order += top() + ", ";
        EXPECT_FALSE(menus.CurrentPage()->PageCanvasGroup()->interactable);
        dialogs.CloseCurrentPage();
        Settle();
    }
    EXPECT_EQ(order, "rate_us, " + first + ", " + second + ", ");
    EXPECT_TRUE(menus.CurrentPage()->PageCanvasGroup()->interactable);
}

TEST_F(PagesTest, TheLastRequestForAnOverlayWins)
{
    using enum OverlayPageIdentifier;
    auto& overlays = OverlaySystem::Instance();
    auto isThere = [&] { return GuiPageRegistry::IsLoaded(int32_t(purchase_blocker)); };
    overlays.ShowPage(purchase_blocker);
    game.loop.Frames(1);
    overlays.HidePage(purchase_blocker);
    game.loop.Frames(1);
    overlays.ShowPage(purchase_blocker);
    game.loop.Frames(60);
    EXPECT_TRUE(overlays.IsOpen(purchase_blocker));
    EXPECT_TRUE(GuiPageRegistry::GetGuiPageIfLoaded(int32_t(purchase_blocker))->IsShowing());

    overlays.HidePage(purchase_blocker);
    game.loop.Frames(60);
    EXPECT_FALSE(isThere());
    overlays.ShowPage(purchase_blocker);
    overlays.HidePage(purchase_blocker);
    game.loop.Frames(60);
    EXPECT_FALSE(isThere() || overlays.IsOpen(purchase_blocker));

    overlays.ShowPage(purchase_blocker);
    overlays.ShowPage(purchase_blocker);
    overlays.HidePage(purchase_blocker);
    game.loop.Frames(60);
    EXPECT_FALSE(isThere() || overlays.IsOpen(purchase_blocker));
}

TEST_F(PagesTest, TheBackKeyIsAnsweredByThePageInFront)
{
    menus.MoveToPage(MenuPageIdentifier::credits);
    Settle();
    Press(Key::Escape);
    EXPECT_EQ(Top(menus), "landing");

    menus.MoveToPage(MenuPageIdentifier::splash, true);
    Settle();
    Press(Key::Escape);
    ASSERT_EQ(Top(dialogs), "general_information");
    EXPECT_EQ(dialogs.CurrentPage()->GetBelow<DialogGeneralInformation>(true)->Title(),
              QXLanguage::Strings()->GetString(LanguageStringIdentifier::LEAVE_APPLICATION_TITLE));
    Press(Key::Escape); // its close button
    EXPECT_TRUE(dialogs.Empty());

    menus.CloseAllPages();
    Settle();
    GameFlow::Instance()->StartFreeRun();
    game.Until([] { return GameFlow::Instance()->RunInProgress(); });
    OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::ingameHUD);
    game.loop.Frames(60);
    auto& pause = *PauseSystem::Instance();
    Press(Key::Escape);
    EXPECT_TRUE(pause.IsPaused() && pause.ShowQuitButton());
    EXPECT_EQ(Top(menus), "pause");
    Press(Key::Escape);
    game.loop.Frames(60); // the countdown
    EXPECT_FALSE(pause.IsPaused());
    EXPECT_EQ(Top(menus), "");
}

TEST_F(PagesTest, APageWithoutASceneIsOneErrorAndNothingElse)
{
    menus.AddPage(12345, {}, nullptr, false);
    menus.AddPageBeforeCurrent(12346, {}, nullptr);
    menus.AddPageAtBase(12347, {}, nullptr);
    game.loop.Frames(30);
    for (auto* page : {"12345", "12346", "12347"}) game.loop.ExpectError(page);
    EXPECT_EQ(menus.PageCount(), 1);
    EXPECT_EQ(Top(menus), "landing");
    menus.MoveToPage(MenuPageIdentifier::credits);
    Settle();
    EXPECT_EQ(Top(menus), "credits");
}

TEST(DamagedPageTest, TheStackGoesOnWithoutIt)
{
    namespace fs = std::filesystem;
    TemporaryFolder content; // all that ships, with one broken file
    fs::create_directory(content.Path() / "scenes");
    for (auto folder : {"", "scenes"})
        for (auto& entry : fs::directory_iterator(fs::absolute("content") / folder))
            if (!fs::exists(content.Path() / folder / entry.path().filename()))
                fs::create_symlink(entry.path(), content.Path() / folder / entry.path().filename());
    fs::remove(content.Path() / "scenes/s_menu_credits.json");
    content.Write("scenes/s_menu_credits.json", "{ \"objects\": [ }");

    GameStart game({}, [&](EngineOptions& options) { options.content = content.Path(); });
    game.UntilMenu("landing");
    auto& menus = MenuSystem::Instance();
    menus.MoveToPage(MenuPageIdentifier::credits);
    game.loop.Frames(60);
    game.loop.ExpectError("s_menu_credits.json");
    game.loop.ExpectError("s_menu_credits came without its page");
    EXPECT_TRUE(menus.IsOpen());
    EXPECT_EQ(menus.CurrentPage()->Identifier(), "landing");
}

TEST_F(PagesTest, OpeningAndClosingLeavesNothingBehind)
{
    auto round = [&](int times) {
        for (int i = 0; i < times; ++i) {
            menus.MoveToPage(MenuPageIdentifier::credits);
            OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::purchase_blocker);
            dialogs.ShowPage(DialogPageIdentifier::rate_us);
            Settle();
            dialogs.CloseCurrentPage();
            OverlaySystem::Instance().HidePage(OverlayPageIdentifier::purchase_blocker);
            Settle();
            menus.MoveToPreviousPage();
            Settle();
        }
        game.loop.Frames(60);
        return std::pair(World::Get().objectCount, Scheduler::Get().Count());
    };
    auto first = round(3);
    EXPECT_EQ(round(300), first);
}

} // namespace
} // namespace Krell
