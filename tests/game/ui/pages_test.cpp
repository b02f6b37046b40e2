// Pages open, close and come back in the order that players expect, in the game as it ships.
#include "engine/app/app.h"
#include "engine/input/input.h"
#include "engine/objects/world.h"
#include "engine/routines/scheduler.h"
#include "engine/ui/graphic.h"
#include "engine/ui/widget.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/menus/dialogs/dialog_general_information.h"
#include "game/profile/progression/mission_manager.h"
#include "game/profile/state/player_state.h"
#include "game/run/game_flow.h"
#include "game/run/pause_system.h"
#include "game/ui/general_information_helper.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_registry.h"
#include "game/ui/transitions.h"
#include "game/util/names.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

class OpenedPages : public Component {
    TYPE(OpenedPages)
public:
    void OnShow() { ++count; }
    int count = 0;
};
DESCRIBE(OpenedPages, Component) { MEMBERS(OnShow) }

struct PagesTest : testing::Test {
    PagesTest() { game.UntilMenu("landing"); }

    static std::string Top(const PageStackSystem& stack)
    {
        auto page = stack.CurrentPage();
        return page && stack.IsOpen() ? page->Identifier() : "";
    }
    void Settle()
    {
        game.Until(
            [] { return !DialogSystem::Instance().IsTransitioning() && !MenuSystem::Instance().IsTransitioning(); });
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
        GeneralInformationProperties properties;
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

TEST_F(PagesTest, WhoNeedsNoDataHearsOfAPageThatOpens)
{
    auto& opened = menus.CurrentPage()->Owner().Add<OpenedPages>();
    menus.MoveToPage(MenuPageIdentifier::credits);
    Settle();
    menus.MoveToPreviousPage();
    Settle();
    EXPECT_EQ(opened.count, 1);
}

// Whatever else is going on, each message is read once, and the older one first.
TEST_F(PagesTest, NoMessageIsLost)
{
    using Text = LanguageStringIdentifier;
    using Helper = DialogGeneralInformationHelper;
    auto tell = [](Text title) { Helper::DisplayOkDialog(title, Text::ACTION_OK, false); };
    auto read = [&] {
        std::string order;
        for (int i = 0; i < 9 && !dialogs.Empty(); ++i) {
            Settle();
            auto page = dialogs.CurrentPage();
            auto information = page ? page->GetBelow<DialogGeneralInformation>(true) : nullptr;
            order += (information ? information->Title() : Top(dialogs)) + " ";
            dialogs.CloseCurrentPage();
            Settle();
        }
        return order;
    };
    auto text = [](Text id) { return QXLanguage::Strings()->GetString(id).value() + " "; };
    std::string yes = text(Text::ACTION_YES), no = text(Text::ACTION_NO), ok = text(Text::ACTION_OK);

    tell(Text::ACTION_YES);
    tell(Text::ACTION_NO);
    Settle();
    tell(Text::ACTION_OK);
    EXPECT_EQ(read(), yes + ok + no) << "right after the one that is open";

    tell(Text::ACTION_YES);
    Settle();
    dialogs.ShowPage(DialogPageIdentifier::rate_us);
    Settle();
    tell(Text::ACTION_NO);
    EXPECT_EQ(read(), "rate_us " + no + yes);

    dialogs.ShowPage(DialogPageIdentifier::rate_us);
    Settle();
    tell(Text::ACTION_YES); // waits until rate_us has closed
    tell(Text::ACTION_NO);
    EXPECT_EQ(read(), yes + no + "rate_us ");

    // An action that was asked about tells how it went.
    Helper::DisplayProperties question;
    question.m_titleID = Text::ACTION_YES;
    int confirmed = 0;
    question.m_confirmationCallback = [&] {
        ++confirmed;
        tell(Text::ACTION_NO);
    };
    Helper::OpenDialogGeneralInformation(question, false);
    Settle();
    for (auto& button : dialogs.CurrentPage()->Owner().GetAllBelow<Button>())
        if (button->Owner().Name() == "Button_okay") button->Press();
    Settle();
    EXPECT_EQ(read(), no);

    dialogs.ShowPage(DialogPageIdentifier::general_information); // without anything to say
    Settle();
    auto information = dialogs.CurrentPage()->GetBelow<DialogGeneralInformation>(true);
    EXPECT_EQ(information->Title(), "");
    information->Confirm();
    EXPECT_EQ(confirmed, 1);
}

TEST_F(PagesTest, ADialogThatFollowsAnotherIsInFrontOfTheScrim)
{
    auto& scrim = OverlaySystem::Instance();
    auto next = dialogs.OnSystemClosed.Add([&] { dialogs.ShowPage(DialogPageIdentifier::tickets); });
    for (auto& listener : Objects::FindAll<DialogSystemListener>()) { // they hear of it after this one
        listener->SetEnabled(false);
        listener->SetEnabled(true);
    }
    dialogs.ShowPage(DialogPageIdentifier::rate_us);
    Settle();
    dialogs.CloseCurrentPage();
    Settle();
    next.Cut();
    EXPECT_EQ(Top(dialogs), "tickets");
    game.loop.Frames(60);
    EXPECT_TRUE(scrim.IsOpen(OverlayPageIdentifier::dialog_background));
}

TEST_F(PagesTest, APageThatWasOvertakenIsUnloaded)
{
    menus.MoveToPage(MenuPageIdentifier::credits);
    game.loop.Frames(2);
    menus.MoveToPage(MenuPageIdentifier::settings);
    Settle();
    EXPECT_EQ(Top(menus), "settings");
    menus.CloseAllPages();
    Settle();
    game.loop.Frames(10);
    EXPECT_FALSE(GuiPageRegistry::IsLoaded(int32_t(MenuPageIdentifier::credits)));
}

TEST_F(PagesTest, AnOverlayCanBeShownAgainHoweverItWasHidden)
{
    using enum OverlayPageIdentifier;
    auto& overlays = OverlaySystem::Instance();
    auto page = [] { return GuiPageRegistry::GetGuiPageIfLoaded<OverlayPage>(int32_t(menu_background)); };
    auto expectSeen = [&] {
        game.loop.Frames(60);
        ASSERT_TRUE(page());
        EXPECT_TRUE(overlays.IsOpen(menu_background) && page()->IsShowing());
        EXPECT_TRUE(page()->Owner().FindChild("Content")->IsActive());
    };
    overlays.ShowPage(menu_background);
    expectSeen();
    overlays.HidePage(menu_background);
    game.loop.Frames(2);
    overlays.ShowPage(page()); // while it fades
    expectSeen();
    for (int frames : {60, 2}) {
        page()->Hide(); // by an authored button
        game.loop.Frames(frames);
        EXPECT_FALSE(overlays.IsOpen(menu_background));
        overlays.ShowPage(menu_background);
        expectSeen();
    }
}

TEST_F(PagesTest, NothingCanBeTappedDuringAPurchase)
{
    auto press = [&] {
        Input::Feed(TouchEvent{0, {540, 960}, TouchPhase::Began});
        game.loop.Frames(2);
        Input::Feed(TouchEvent{0, {540, 960}, TouchPhase::Ended});
        game.loop.Frames(2);
    };
    int taps = 0;
    auto& canvas = SceneObject::Create("canvas");
    canvas.MakeRect().SetAnchors({0, 0}, {1, 1});
    canvas.Add<Canvas>().camera = GuiPageCamera::GetCameraFromTag("Dialog Camera");
    canvas.Add<RayCaster>();
    auto& area = SceneObject::Create("area", &canvas);
    area.MakeRect().SetSize({200, 200});
    area.Add<HitArea>();
    auto tapped = area.Add<Button>().onClick.Add([&] { ++taps; });
    canvas.SetLayerBelow(App::LayerByName(LayerNames::DialogUI));
    game.loop.Frames(2);
    press();
    EXPECT_EQ(taps, 1);
    OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::purchase_blocker);
    game.loop.Frames(30);
    press();
    EXPECT_EQ(taps, 1);
    OverlaySystem::Instance().HidePage(OverlayPageIdentifier::purchase_blocker);
    game.loop.Frames(30);
    press();
    EXPECT_EQ(taps, 2);
}

TEST_F(PagesTest, TheBannerTakesTheHeightThatItIsGiven)
{
    using enum OverlayPageIdentifier;
    OverlaySystem::Instance().ShowPage(banner, OverlayBannerParameters{192});
    game.loop.Frames(30);
    auto page = GuiPageRegistry::GetGuiPageIfLoaded<OverlayBanner>(int32_t(banner));
    ASSERT_TRUE(page);
    EXPECT_NEAR(page->Owner().FindChild("Content/Background")->GetRect()->Height(), 192, 1);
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
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(
        {.m_negativeButtonEnabled = false, .m_closeButtonEnabled = false}, false);
    Settle();
    Press(Key::Escape); // the one that there is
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
    game.loop.Frames(int(pause.UnpauseDuration() * 60) + 2);
    EXPECT_FALSE(pause.IsPaused());
    EXPECT_EQ(Top(menus), "");
}

// The first mission brings a level: all that may come between two runs comes here.
TEST_F(PagesTest, EnterLeadsFromRunToRunAndNeitherPaysNorAnswers)
{
    Press(Key::Enter);
    ASSERT_TRUE(game.Until([] { return GameFlow::Instance()->RunInProgress(); }, 30));
    PauseSystem::Instance()->RequestPause(true);
    ASSERT_TRUE(game.UntilMenu("pause"));
    Settle();
    Press(Key::Enter);
    EXPECT_EQ(Top(menus), "");
    auto& missions = *MissionManager::Instance();
    auto mission = missions.GetCurrentMission(true);
    mission->SetComplete(false);
    missions.Completed(*mission);

    ASSERT_TRUE(game.Until([&] { return Top(dialogs) == "revive"; }, 60)); // nobody steers
    Settle();
    int rings = PlayerState::Instance()->GetGarnetRings();
    Press(Key::Enter);
    EXPECT_EQ(Top(dialogs), "revive");
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), rings);
    game.PressInDialog("Decline");
    ASSERT_TRUE(game.UntilMenu("results"));

    DialogGeneralInformationHelper::OpenDialogGeneralInformation({}, false); // two answers
    Settle();
    Press(Key::Enter);
    EXPECT_EQ(Top(dialogs), "general_information");
    Press(Key::Escape);
    DialogGeneralInformationHelper::OpenDialogGeneralInformation({.m_negativeButtonEnabled = false}, false);
    Settle();
    Press(Key::Enter);
    EXPECT_TRUE(dialogs.Empty());

    OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::purchase_blocker);
    game.loop.Frames(30);
    Press(Key::Enter);
    OverlaySystem::Instance().HidePage(OverlayPageIdentifier::purchase_blocker);
    game.loop.Frames(30);

    std::vector<std::string> seen{Top(menus)};
    for (int i = 0; i < 60 && seen.back() != "landing"; ++i) {
        Press(Key::Enter);
        game.loop.Frames(30);
        auto page = dialogs.IsOpen() ? Top(dialogs) : Top(menus);
        if (page != seen.back()) seen.push_back(page);
    }
    EXPECT_EQ(seen, (std::vector<std::string>{"results", "mission_prize", "progressLadder", "level_up_interstitial",
                                              "multiplierup", "progressLadder", "landing"}));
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

TEST_F(PagesTest, ABloomIsHeldAtItsBrightest)
{
    auto& bloom = *MenuBloomTransition::Instance();
    auto alpha = [&] { return bloom.Get<CanvasGroup>()->alpha; };
    bloom.StartTransition(0.2f, true);
    game.loop.Frames(30);
    float held = alpha();
    bloom.FinishTransition();
    for (int frame = 0; frame < 30; ++frame) {
        game.loop.Frames(1);
        EXPECT_LE(alpha(), held);
    }
    EXPECT_EQ(alpha(), 0);
}

TEST_F(PagesTest, APageThatFailsOrIsDestroyedHoldsNobodyUp)
{
    std::vector<Connection> listeners;
    auto fail = [] { throw std::runtime_error("a faulty screen"); };
    listeners.push_back(dialogs.OnSystemClosed.Add(fail)); // before the page below listens
    menus.MoveToPage(MenuPageIdentifier::credits, [&](GuiPage& page) {
        for (auto* list : {&page.m_onShow, &page.m_onShowComplete, &page.m_onHide, &page.m_onHideComplete})
            listeners.push_back(list->Add(fail));
        listeners.push_back(page.OnPageTransitionDelayElapsed.Add([fail](GuiPage&) { fail(); }));
        fail();
    });
    Settle();
    EXPECT_EQ(Top(menus), "credits");
    menus.MoveToPreviousPage();
    Settle();
    EXPECT_EQ(Top(menus), "landing");
    for (int i = 0; i < 6; ++i) game.loop.ExpectError("a faulty screen");

    for (int frames : {0, 60}) { // while it closes, and while it is open
        dialogs.ShowPage(DialogPageIdentifier::rate_us);
        Settle();
        if (frames == 0) dialogs.CloseCurrentPage();
        game.loop.Frames(frames);
        Destroy(dialogs.CurrentPage()->Owner());
        game.loop.Frames(3);
        game.loop.ExpectError("a faulty screen");
        EXPECT_TRUE(dialogs.Empty() && !dialogs.IsTransitioning());
    }
    EXPECT_TRUE(menus.CurrentPage()->PageCanvasGroup()->interactable);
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
