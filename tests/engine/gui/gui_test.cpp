// The immediate-mode GUI as a test, a driver and a finger see it.
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "tests/engine/game_loop.h"

namespace engine {
namespace {

class Tool : public Component {
    TYPE(Tool)
public:
    void OnGui() override
    {
        s_fresh =
            Gui::IsEnabled() && !Gui::HasChanged() && Gui::Scale() == Vector2(1, 1) && Gui::Skin().label.fontSize == 14;
        Gui::SetScale({2, 2});
        Gui::Skin().label.fontSize = 20;
        m_place = Gui::Window(
            0, m_place,
            [&] {
                Gui::BeginRow();
                if (Gui::Button("Add")) ++m_count;
                m_on = Gui::Toggle(m_on, "Names");
                Gui::EndRow();
                m_tab = Gui::Toolbar(m_tab, {"One", "Two"});
                m_level = Gui::Slider(m_level, 0, 10);
                m_scroll = Gui::BeginScroll(m_scroll);
                for (int i = 0; i < 40; ++i)
                    if (Gui::Button("Entry " + std::to_string(i))) m_entry = i;
                Gui::EndScroll();
                Gui::SetEnabled(false);
                if (Gui::Button("Off")) ++m_count;
                Gui::SetEnabled(true);
                if (Gui::Button(m_changing)) ++m_count;
                if (Gui::Button("Close")) SetEnabled(false);
                Gui::DragWindow();
            },
            "Tool");
    }
    static inline bool s_fresh;
    Rect m_place{10, 20, 200, 300};
    Vector2 m_scroll;
    int m_count = 0, m_tab = 0, m_entry = -1;
    float m_level = 5;
    std::string m_changing = "3 more";
    bool m_on = false;
};
DESCRIBE(Tool, Component) {}

class Curtain : public Component {
    TYPE(Curtain)
public:
    void OnGui() override
    {
        Gui::BeginArea({0, 0, 1080, 1920}, &Gui::Skin().textArea);
        Gui::EndArea();
    }
};
DESCRIBE(Curtain, Component) {}

struct GuiTest : testing::Test {
    GameLoop loop; // 1080 x 1920
    Tool& tool = SceneObject::Create("tool").Add<Tool>();
    GuiTest() { loop.Frames(3); }
    const GuiItem& Find(const std::string& text)
    {
        for (auto& item : Gui::Items())
            if (item.text == text) return item;
        throw std::out_of_range("no control says " + text);
    }
    void Touch(Vector2 from, Vector2 by = {})
    {
        auto feed = [&](Vector2 at, TouchPhase phase) {
            Input::Feed(TouchEvent{0, at, phase});
            loop.Frames(1);
        };
        feed(from, TouchPhase::Began);
        if (by != Vector2()) feed(from + by, TouchPhase::Moved);
        feed(from + by, TouchPhase::Ended);
        loop.Frames(1);
    }
};

TEST_F(GuiTest, ControlsAnswerToFingers)
{
    EXPECT_TRUE(Tool::s_fresh);
    EXPECT_EQ(Find("Tool").rect, Rect(20, 1920 - 40 - 600, 400, 600)); // twice as large, from the upper left corner
    Touch(Find("Add").rect.Centre());
    EXPECT_EQ(tool.m_count, 1);
    Touch(Find("Names").rect.Centre());
    EXPECT_TRUE(tool.m_on && Find("Names").on);
    Touch(Find("Two").rect.Centre());
    EXPECT_EQ(tool.m_tab, 1);
    Touch(Find("Off").rect.Centre());
    EXPECT_EQ(tool.m_count, 1);

    Vector2 entry = Find("Entry 0").rect.Centre();
    Touch(entry, {0, 4});
    EXPECT_EQ(tool.m_entry, 0);
    Touch(entry, {0, 60}); // scrolls instead
    EXPECT_EQ(tool.m_entry, 0);
    EXPECT_NEAR(tool.m_scroll.y, 30, 0.01f);

    for (auto& item : Gui::Items())
        if (item.kind == GuiKind::Slider) {
            Rect rect = item.rect;
            Touch({rect.x + rect.width * 0.2f, rect.Centre().y});
            break;
        }
    EXPECT_NEAR(tool.m_level, 2, 0.05f);

    Rect title = Find("Tool").rect;
    Touch({title.Centre().x, title.YMax() - 6}, {50, -30});
    EXPECT_NEAR(tool.m_place.x, 35, 0.01f);
    EXPECT_NEAR(tool.m_place.y, 35, 0.01f);
}

TEST_F(GuiTest, AFingerMeansTheControlOnWhichItWentDown)
{
    struct {
        const char* becomes;
        int framesBefore, presses;
    } cases[] = {{"4 more", 0, 1}, {"4 more", 3, 1}, {"Delete all", 0, 0}, {"Delete all", 3, 0}};
    for (auto& c : cases) {
        tool.m_changing = "3 more";
        tool.m_count = 0;
        loop.Frames(2);
        Vector2 place = Find("3 more").rect.Centre();
        Input::Feed(TouchEvent{0, place, TouchPhase::Began});
        loop.Frames(1);
        tool.m_changing = c.becomes;
        loop.Frames(c.framesBefore);
        Input::Feed(TouchEvent{0, place, TouchPhase::Ended});
        loop.Frames(2);
        EXPECT_EQ(tool.m_count, c.presses) << c.becomes << c.framesBefore;
    }
}

TEST_F(GuiTest, AFingerReachesNothingBehindAnotherWindow)
{
    SceneObject::Create("curtain").Add<Curtain>();
    loop.Frames(2);
    Touch(Find("Add").rect.Centre());
    EXPECT_EQ(tool.m_count, 0);
}

TEST_F(GuiTest, PressesByTextAndEndsWithItsComponent)
{
    EXPECT_FALSE(Gui::Press("Nobody"));
    EXPECT_FALSE(Gui::Press("Off"));
    EXPECT_TRUE(Gui::Press("Entry 39")); // out of sight, but there
    loop.Frames(2);
    EXPECT_EQ(tool.m_entry, 39);
    EXPECT_TRUE(Gui::Press("Close"));
    loop.Frames(2);
    EXPECT_TRUE(Gui::Items().empty());
}

} // namespace
} // namespace engine
