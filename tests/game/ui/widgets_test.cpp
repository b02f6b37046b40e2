// Small widgets of pages, and the helpers of scroll views.
#include "engine/input/input.h"
#include "engine/ui/event_system.h"
#include "game/menus/dialogs/confirmation_button.h"
#include "game/menus/dialogs/dialog_general_information.h"
#include "game/ui/page_systems.h"
#include "game/ui/widgets/motion.h"
#include "game/ui/widgets/page_widgets.h"
#include "game/ui/widgets/scroll_helpers.h"
#include "game/ui/widgets/text_displays.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

void Set(Component& component, const char* field, const Value& value)
{
    ASSERT_TRUE(component.GetType().FindField(field)->Set(component, value)) << field;
}

TEST(WidgetsTest, FrameRateShowsInItsColour)
{
    struct {
        double rate;
        const char* text;
        Colour colour;
    } cases[] = {
        {25, "25.00 FPS", {1, 235 / 255.f, 4 / 255.f}}, {8, "8.00 FPS", {1, 0, 0}}, {60, "60.00 FPS", {1, 1, 1}}};
    GameLoop loop;
    for (auto& c : cases) {
        auto& label = SceneObject::Create("rate").Add<Text>();
        label.Owner().Add<Velox::UI::FPSText>();
        loop.Frames(int(c.rate) + 2, 1 / c.rate);
        EXPECT_EQ(label.text, c.text);
        EXPECT_EQ(label.colour, c.colour);
    }
}

TEST(WidgetsTest, OnlyNumbersRunUpAndGroupedOnesToo)
{
    GameStart game;
    game.UntilMenu("landing");
    for (std::string written : {"7", "1,234,567", "Korvo 3", "x2,000", ""}) {
        auto& object = SceneObject::Create("prize");
        auto& label = object.Add<Text>();
        label.text = written;
        object.Add<CountUpMotion>();
        game.loop.Frames(2);
        EXPECT_EQ(label.text != written, written == "7" || written == "1,234,567") << label.text;
        game.loop.Frames(60);
        EXPECT_EQ(label.text, written);
    }
}

TEST(WidgetsTest, AButtonAsksBeforeItActs)
{
    GameStart game;
    game.UntilMenu("landing");
    auto& dialogs = DialogSystem::Instance();
    int presses = 0;
    auto& object = SceneObject::Create("Delete");
    auto& button = object.Add<Button>();
    auto connection = button.onClick.Add([&] { ++presses; });
    object.Add<ConfirmationButton>();
    game.loop.Frames(1);
    for (bool yes : {false, true}) {
        button.Press();
        EXPECT_EQ(presses, 0);
        ASSERT_TRUE(game.Until([&] { return dialogs.IsOpen(); }));
        auto question = dialogs.CurrentPage()->GetBelow<DialogGeneralInformation>(true);
        yes ? question->Confirm() : question->Decline();
        dialogs.CloseAllPages();
        ASSERT_TRUE(game.Until([&] { return dialogs.Empty(); }));
    }
    EXPECT_EQ(presses, 1);
}

// A list 300 high with ten entries of 100.
struct ScrollHelpersTest : testing::Test {
    ScrollHelpersTest()
    {
        auto& canvas = SceneObject::Create("canvas");
        canvas.MakeRect();
        canvas.Add<Canvas>();
        auto& list = SceneObject::Create("list", &canvas);
        list.MakeRect().SetSize({200, 300});
        content = &SceneObject::Create("content", &list);
        auto& rect = content->MakeRect();
        rect.SetAnchors({0.5f, 1}, {0.5f, 1});
        rect.SetPivot({0.5f, 1});
        rect.SetSize({200, 1000});
        for (int i = 0; i < 10; ++i) {
            auto& entry = SceneObject::Create("entry", content.Get());
            auto& place = entry.MakeRect();
            place.SetAnchors({0.5f, 1}, {0.5f, 1});
            place.SetSize({200, 100});
            place.SetAnchoredPosition({0, -50 - float(i) * 100});
            SceneObject::Create("inside", &entry).MakeRect();
        }
        scroll = &list.Add<ScrollView>();
        scroll->content = content;
        scroll->elastic = false;
    }
    std::string Visible() const
    {
        std::string visible;
        for (auto& entry : content->Children()) visible += entry->Children()[0]->IsActiveSelf() ? "x" : ".";
        return visible;
    }
    GameLoop loop;
    Ref<SceneObject> content;
    Ref<ScrollView> scroll;
};

TEST_F(ScrollHelpersTest, WhatIsOutOfSightIsSwitchedOff)
{
    auto& optimiser = scroll->Owner().Add<ScrollRectOptimiser>();
    loop.Frames(3);
    EXPECT_EQ(Visible(), "xxxx......"); // touching counts
    scroll->SetVerticalPosition(0);
    loop.Frames(3);
    EXPECT_EQ(Visible(), "......xxxx");
    content->Children()[0]->Children()[0]->SetActive(true);
    optimiser.SetDirtySkipAFrame();
    loop.Frames(1);
    EXPECT_EQ(Visible(), "x.....xxxx");
    loop.Frames(1);
    EXPECT_EQ(Visible(), "......xxxx");
}

TEST_F(ScrollHelpersTest, AListThatIsLaidOutAfterwardsIsSeenAtOnce)
{
    auto& optimiser = scroll->Owner().Add<ScrollRectOptimiser>();
    auto layOut = [&](float first) {
        for (size_t i = 0; i < 10; ++i)
            content->Children()[i]->GetRect()->SetAnchoredPosition({0, first - float(i) * 100});
    };
    layOut(-5000);
    loop.Frames(1);
    layOut(-50);
    loop.Frames(2);
    EXPECT_EQ(Visible(), "xxxx......");
    optimiser.SetEnabled(false);
    layOut(-5000);
    optimiser.SetEnabled(true);
    loop.Frames(1);
    layOut(-50);
    loop.Frames(2);
    EXPECT_EQ(Visible(), "xxxx......");
}

TEST_F(ScrollHelpersTest, AnEntryIsCentredByItsMiddle)
{
    auto& focus = scroll->Owner().Add<UIScrollRectFocus>();
    Set(focus, "m_vertical", true);
    Set(focus, "m_mode", UIScrollRectFocus::Mode::CentreSelected);
    loop.Frames(2);
    auto& entry = *content->Children()[5];
    for (float pivot : {0.5f, 1.f}) {
        scroll->SetVerticalPosition(1);
        entry.GetRect()->SetPivot({0.5f, pivot});
        entry.GetRect()->SetAnchoredPosition({0, -600 + 100 * pivot});
        focus.SetSelectedItem(&entry, true);
        loop.Frames(3);
        EXPECT_NEAR(scroll->Position().y, 1 - 400 / 700.f, 2e-3f) << "pivot " << pivot;
    }
}

TEST_F(ScrollHelpersTest, AnEntryIsScrolledIntoViewUntilThePlayerScrolls)
{
    auto& focus = scroll->Owner().Add<UIScrollRectFocus>();
    Set(focus, "m_vertical", true);
    auto entry = [&](int index) { return content->Children()[size_t(index)].get(); };
    loop.Frames(2);
    focus.SetSelectedItem(entry(1), true);
    EXPECT_EQ(scroll->Position().y, 1) << "it was in view";
    focus.SetSelectedItem(entry(9), true);
    EXPECT_NEAR(scroll->Position().y, 0, 1e-3f);
    loop.Frames(3);
    focus.SetSelectedItem(entry(0), false);
    loop.Frames(30);
    float onTheWay = scroll->Position().y;
    EXPECT_GT(onTheWay, 0.3f);
    scroll->SetVerticalPosition(0.5f);
    loop.Frames(30);
    EXPECT_NEAR(scroll->Position().y, 0.5f, 1e-3f);
}

// A window made taller and lower again left the player's own level of the ladder below the edge.
TEST_F(ScrollHelpersTest, AnEntryStaysInViewWhenTheListChangesItsSize)
{
    auto& focus = scroll->Owner().Add<UIScrollRectFocus>();
    Set(focus, "m_vertical", true);
    loop.Frames(2);
    focus.SetSelectedItem(content->Children()[9].get(), true);
    loop.Frames(5);
    for (float height : {800, 300}) {
        scroll->Owner().GetRect()->SetSize({200, height});
        loop.Frames(60);
        EXPECT_NEAR(scroll->Position().y, 0, 1e-3f) << height;
    }
    scroll->SetVerticalPosition(0.5f);
    loop.Frames(2);
    scroll->Owner().GetRect()->SetSize({200, 400});
    loop.Frames(60);
    EXPECT_GT(scroll->Position().y, 0.3f) << "the player has scrolled away from it";
}

TEST_F(ScrollHelpersTest, APullThatIsHeldRefreshes)
{
    auto& pull = scroll->Owner().Add<PullDownRefresh>();
    int refreshes = 0;
    CallbackList list;
    list.Add([&] { ++refreshes; }).Keep();
    auto* onRefresh = pull.GetType().FindField("m_onRefresh");
    static_cast<CallbackList*>(onRefresh->At(&pull))->Swap(list);
    scroll->SetEnabled(false); // it would let the content go
    PointerEvent event;
    for (bool held : {false, true}) {
        content->GetRect()->SetAnchoredPosition({0, -120});
        for (int i = 0; i < 30; ++i) {
            if (!held || i == 0) pull.OnDrag(event);
            loop.Frames(1);
        }
        EXPECT_EQ(pull.EnoughScrolledForRefresh, held);
        pull.OnDragEnd(event);
        EXPECT_EQ(refreshes, held);
        EXPECT_FALSE(pull.EnoughScrolledForRefresh);
    }
}

} // namespace
} // namespace Krell
