// The developers' windows, pressed by their texts, in the scene that ships.
#include "engine/base/format.h"
#include "engine/gui/gui.h"
#include "engine/render/mesh_renderer.h"
#include "engine/ui/event_system.h"
#include "engine/ui/widget.h"
#include "game/devtools/debug_drawing.h"
#include "game/devtools/log_console.h"
#include "game/devtools/profiler_console.h"
#include "game/machines/finite_state_machine.h"
#include "game/run/input/simple_gesture_monitor.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

class GestureReader : public Component {
    TYPE(GestureReader)
public:
    void OnInput() override { m_seen += SimpleGestureMonitor::Instance().GestureDetected(); }
    int m_seen = 0;
};
DESCRIBE(GestureReader, Component) {}

struct DeveloperToolsTest : testing::Test {
    GameLoop loop{[] {
        auto options = GameOptions(std::filesystem::current_path() / "content");
        options.firstScene = "s_developer";
        return options;
    }()};
    Ref<QXLogHandler> handler;
    Ref<QXLogConsole> console;
    Ref<QXProfilerDataManager> data;
    Ref<QXProfilerConsole> profiler;

    DeveloperToolsTest()
    {
        loop.Frames(2);
        handler = Objects::FindFirst<QXLogHandler>();
        console = handler->Get<QXLogConsole>();
        data = handler->Get<QXProfilerDataManager>();
        profiler = handler->Get<QXProfilerConsole>();
    }
    void Receive(const std::string& text, LogType type, int times = 1)
    {
        for (int i = 0; i < times; ++i) handler->LogMessageReceiveThreaded(text, "", type);
        loop.Frames(1);
    }
    static const GuiItem* Find(std::string_view text)
    {
        auto item = std::ranges::find(Gui::Items(), text, &GuiItem::text);
        return item == Gui::Items().end() ? nullptr : &*item;
    }
    void Press(std::string_view text)
    {
        EXPECT_TRUE(Gui::Press(text)) << text;
        loop.Frames(2);
    }
    static std::vector<std::string> PageButtons() // and the arrows
    {
        std::vector<std::string> texts;
        for (auto& item : Gui::Items())
            if ((item.kind == GuiKind::Button || item.kind == GuiKind::Toggle) && item.style == "button" &&
                (item.text.find_first_not_of("0123456789") == item.text.npos || item.text.find_first_of("<>|") == 0))
                texts.push_back(item.text + (item.on ? "*" : ""));
        return texts;
    }
};

TEST_F(DeveloperToolsTest, ImportantMessagesOpenTheConsoleOneByOne)
{
    EXPECT_TRUE(Gui::Items().empty());
    Receive("lost", LogType::Exception, 3);
    ASSERT_TRUE(Find("lost"));
    EXPECT_TRUE(std::ranges::any_of(Gui::Items(), [](auto& i) { return i.style == "importantmessagewindow"; }));
    Press("<b>Next (2 important log remaining)</b>");
    Press("<b>Next (1 important log remaining)</b>");
    EXPECT_TRUE(Find("Back"));
    Press("Hide"); // the message stays, and nothing behind it can be touched
    EXPECT_FALSE(Find("QX Log Console"));
    EXPECT_TRUE(Find("Open in console"));
    EXPECT_EQ(Pointers::Hit({540, 960})->Name(), "Windows");
    Press("Exit");
    loop.Frames(1);
    EXPECT_TRUE(Gui::Items().empty());
    EXPECT_FALSE(Pointers::Hit({540, 960}));
}

TEST_F(DeveloperToolsTest, TheConsoleTurnsItsPages)
{
    Receive("entry", LogType::Log, 2500);
    console->Action_ConsoleShow();
    loop.Frames(2);
    using Texts = std::vector<std::string>;
    EXPECT_EQ(PageButtons(), (Texts{"1*", "2", "3", "4", "5", "6", "7", "8", "9", "10", ">", ">|"}));
    Press(">");
    EXPECT_EQ(PageButtons(),
              (Texts{"|<", "<", "11*", "12", "13", "14", "15", "16", "17", "18", "19", "20", ">", ">|"}));
    Press("<");
    EXPECT_EQ(PageButtons()[9], "10*");
    Press(">|");
    EXPECT_EQ(PageButtons(), (Texts{"|<", "<", "21", "22", "23", "24", "25*"}));
    console->ClearAllLogTypes();
    loop.Frames(1);
    EXPECT_TRUE(PageButtons().empty());
    Receive("too many", LogType::Log, handler->GetEstimatedLogMessagesCount() * 2 + 1); // the oldest have gone
    loop.Frames(1);
    Press(">|");
    EXPECT_EQ(PageButtons().back(), "50*");
}

TEST_F(DeveloperToolsTest, AFingerOnAWindowDoesNotMoveTheRunner)
{
    SceneObject::Create("Input").Add<InputController>();
    auto& runner = SceneObject::Create("Runner").Add<GestureReader>();
    auto swipes = [&] {
        runner.m_seen = 0;
        for (auto phase : {TouchPhase::Began, TouchPhase::Moved, TouchPhase::Ended}) {
            Input::Feed(TouchEvent{0, {540, phase == TouchPhase::Began ? 960.f : 400.f}, phase});
            loop.Frames(1);
        }
        loop.Frames(2);
        return runner.m_seen;
    };
    EXPECT_EQ(swipes(), 1);
    console->Action_ConsoleShow();
    loop.Frames(2);
    EXPECT_EQ(swipes(), 0);
    console->Action_ConsoleHide();
    loop.Frames(2);
    EXPECT_EQ(swipes(), 1);
}

TEST_F(DeveloperToolsTest, AnIgnoredTextIsOnlyCounted)
{
    Receive("again", LogType::Warning, 5);
    console->Action_ConsoleShow();
    loop.Frames(2);
    Press("again");
    Press("Ignore All Logs Of This Type");
    EXPECT_EQ(std::ranges::count(Gui::Items(), "again", &GuiItem::text), 1);
    EXPECT_TRUE(Find("Ignored\n5"));
    Receive("again", LogType::Warning);
    loop.Frames(1);
    EXPECT_TRUE(Find("Ignored\n6"));

    Press("Settings");
    Press("Warning");
    Press("Apply filter");
    Press("Settings");
    EXPECT_FALSE(Find("again"));
}

TEST_F(DeveloperToolsTest, TheProfilerOpensInItsCorner)
{
    for (auto& group : data->GroupList()) group->ToggleVisible(false);
    loop.Frames(60, 0.015625);
    EXPECT_EQ(data->GetProfilerSnapshot(),
              Format("QXProfiler snapshot - frame {0}\nFPS:64 | CPU:15.6ms | GPU:NA\n---\n\n", Time::Frame()));
    data->StartGroupProfiling(true);
    profiler->OpenProfiler();
    loop.Frames(5);
    auto window = std::ranges::find(Gui::Items(), GuiKind::Window, &GuiItem::kind);
    ASSERT_NE(window, Gui::Items().end());
    float scale = 2.325f;
    EXPECT_NEAR(window->rect.x / scale, 232.26f, 0.01f);
    EXPECT_NEAR((1920 - window->rect.YMax()) / scale, 578.06f, 0.01f);
    EXPECT_NEAR(window->rect.width / scale, 232.26f, 0.01f);
    EXPECT_NEAR(window->rect.height / scale, 247.74f, 0.01f);
    auto text = data->GetProfilerSnapshot();
    EXPECT_NE(text.find(Format("Scene Object Count: {0}\n", Objects::Count())), text.npos) << text;
    EXPECT_THAT(text, testing::ContainsRegex("Strings building: [0-9.]+ ms")); // longer on a busy machine
    auto machine = FiniteStateMachine::Create("Lamp"); // comes while the profiler is open
    loop.Frames(5);
    EXPECT_THAT(data->GetProfilerSnapshot(), testing::ContainsRegex("State machines\nFSM: Lamp: [0-9.]+ ms\n"));

    EXPECT_FALSE(Pointers::Hit({100, 100}));
    Press("Settings");
    loop.Frames(1);
    EXPECT_EQ(Pointers::Hit({100, 100})->Name(), "Profiler Area");
    for (auto* colour : {"Orange", "Red"}) Press(Format("Values color: <color={0}>{0}</color>", colour));
    Press("Groups");
    Press("<b>Memory</b>");
    EXPECT_EQ(data->GetProfilerSnapshot().find("Scene Object Count"), std::string::npos);
    Press("Close");
    loop.Frames(1);
    EXPECT_TRUE(Gui::Items().empty());
    EXPECT_FALSE(Pointers::Hit({100, 100}));
    EXPECT_TRUE(std::ranges::none_of(data->GroupList(), &QXProfilerGroup::IsActive));
}

TEST_F(DeveloperToolsTest, TheProfilerStaysInHand)
{
    profiler->OpenProfiler();
    loop.Frames(2);
    Press("Settings");
    auto slider = std::ranges::find(Gui::Items(), GuiKind::Slider, &GuiItem::kind)->rect; // scales itself, too
    Input::Feed(TouchEvent{0, {slider.x + slider.width * 0.9f, slider.Centre().y}, TouchPhase::Began});
    loop.Frames(10);
    for (int i = 0; i < 3; ++i, loop.Frames(1)) EXPECT_TRUE(Find("[<color=Orange>1.4</color>]"));
    Input::Feed(TouchEvent{0, slider.Centre(), TouchPhase::Cancelled});

    // Nothing of it is shown, and it takes all fingers: its button leads back.
    for (auto* text :
         {"Force block inputs: <color=Orange><b>Off</b></color>", "Window", "Hide", "Settings", "Hide Header"})
        Press(text);
    EXPECT_TRUE(Gui::Items().empty());
    EXPECT_EQ(Pointers::Hit({540, 960})->Name(), "Profiler Area");
    auto button = Objects::FindObject("/Developer Buttons/Buttons/Profiler");
    EXPECT_EQ(Pointers::Hit(button->GetAbove<Canvas>()->ToPixels(button->Position())), button);
    button->Get<Button>()->Press();
    loop.Frames(2);
    EXPECT_TRUE(Find("Show header"));
}

TEST(ProfilerNames, AreThoseOfTheEngine)
{
    std::pair<QXProfilerMarker, const char*> cases[] = {
        {QXProfilerMarker::None, ""},
        {QXProfilerMarker::PlayerLoop, "PlayerLoop"},
        {QXProfilerMarker::GfxPresentFrame, "Gfx.PresentFrame"},
        {QXProfilerMarker::PhysicsSimulate, "Physics.Simulate"},
        {QXProfilerMarker::UpdateScriptRunBehaviourUpdate, "Update.ScriptRunBehaviourUpdate"},
        {QXProfilerMarker::GCAllocatedInFrame, "GC Allocated In Frame"},
        {QXProfilerMarker::SetPassCallsCount, "SetPass Calls Count"},
        {QXProfilerMarker::AnimationClipCount, "AnimationClip Count"}};
    for (auto [marker, name] : cases) EXPECT_EQ(QXProfilerMarkerConverter::GetName(marker), name);

    using namespace QXProfilerUtils;
    std::pair<int64_t, const char*> bytes[] = {
        {512, "512 B"}, {1536, "1.5 KiB"}, {1 << 20, "1.0 MiB"}, {1ll << 31, "2.0 GiB"}};
    for (auto [value, text] : bytes) EXPECT_EQ(FormatBytes(value), text);
    std::pair<int64_t, const char*> counts[] = {
        {9999, "9,999"}, {12345, "12.35k"}, {123456, "123.5k"}, {1234567, "1.23M"}, {123456789, "123.5M"}};
    for (auto [value, text] : counts) EXPECT_EQ(FormatCount(value), text);
}

TEST(SplineSceneTest, ItsTravellerGoesRoundAndItsKnotsCanBeShown)
{
    GameLoop loop{[] {
        auto options = GameOptions(std::filesystem::current_path() / "content");
        options.firstScene = "s_developer_spline";
        return options;
    }()};
    loop.Frames(2);
    auto traveller = Objects::FindObject("/Jorrin");
    auto areKnotsShown = [] { return bool(Objects::FindObject("/Knots")); };
    Vector3 start = traveller->Position();
    float farthest = 0;
    double seconds = 0;
    for (; seconds < 60 && (farthest < 4 || Distance(traveller->Position(), start) > 0.1f); seconds += 1 / 60.0) {
        loop.Frames(1);
        farthest = std::max(farthest, Distance(traveller->Position(), start));
    }
    EXPECT_LT(seconds, 20);
    auto press = [](const char* button) { Objects::FindObject(button)->Get<Button>()->Press(); };
    EXPECT_FALSE(areKnotsShown());
    press("/Buttons/Column/Show");
    EXPECT_TRUE(areKnotsShown());
    press("/Buttons/Column/Hide");
    EXPECT_FALSE(areKnotsShown());
    press("/Buttons/Column/Colour");
    EXPECT_EQ(traveller->GetBelow<MeshRenderer>()->material->colour, Colour(Colour32(0xff, 0x2d, 0x87)));
}

TEST(DebugArrowTest, ItsHeadPointsBackFromTheTip)
{
    auto tip = Vector3(0, 0, 1);
    EXPECT_LT(Distance(tip + DebugArrow::HeadStroke(tip, 0.25f, 35), {-0.1434f, 0, 0.7952f}), 1e-4f);
    EXPECT_NEAR(DebugArrow::HeadStroke({}, 0.25f, 35).Length(), 0.25f, 1e-6f);
}

} // namespace
} // namespace Krell
