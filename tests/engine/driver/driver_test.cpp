#include "engine/bridge/stand_in.h"
#include "engine/driver/driver.h"
#include "tests/engine/game_loop.h"
#include <gmock/gmock.h>

namespace engine {
namespace {

enum class Mood { Calm, Cross };
ENUM(Mood, Calm, Cross)
struct Visit {
    std::string who;
    int seconds;
};
RECORD(Visit, who, seconds)

// Opens by a message of the native side, counts frames and remembers visits.
class Gate : public Component {
    TYPE(Gate)
public:
    void OnFrame() override { ++m_frames; }
    void Open(const std::string& who)
    {
        m_visits.push_back({who, 3});
        m_mood = Mood::Cross;
    }
    void OnPause(bool paused) override
    {
        if (!paused) m_away = Time::Real() - m_left;
        m_left = Time::Real();
    }
    Routine Wait() { co_await Seconds(99); }
    void OnStart() override { StartRoutine(Wait()); }
    double GetHalf() const { return m_frames / 2.0; }

    int m_frames = 0;
    double m_left = 0, m_away = 0;
    Mood m_mood = Mood::Calm;
    std::vector<Visit> m_visits;
    std::map<std::string, int> m_prices{{"apple", 2}};
    Ref<SceneObject> m_friend;
};
DESCRIBE(Gate, Component)
{
    MEMBERS(m_frames, m_away, m_mood, m_visits, m_prices, m_friend, Open)
    READONLY(Half, GetHalf)
}

class DriverTest : public testing::Test {
public:
    DriverTest()
    {
        Log::SetConsole(false);
        content.Write("scenes/yard.json", R"({"objects": [{"name": "Yard", "children": [
            {"name": "Tree"}, {"name": "Main gate", "components": [{"type": "Gate", "m_friend": "../Tree"}]}]}]})");
        EngineOptions options;
        options.content = content.Path();
        options.persistent = persistent.Path();
        options.seed = 1;
        options.firstScene = "yard";
        driver.emplace(std::move(options));
    }
    std::string Run(std::string_view line)
    {
        auto answer = driver->Run(line);
        return answer["ok"] == true ? answer["result"].dump() : "failed: " + answer["error"].get<std::string>();
    }
    TemporaryFolder content, persistent;
    std::optional<Driver> driver;
};

TEST_F(DriverTest, ReadsWhateverIsDeclared)
{
    EXPECT_EQ(Run("frames 3"), "3");
    EXPECT_EQ(Run("post \"Main gate\" Open Ada"), "null");
    EXPECT_EQ(Run("until Gate.m_mood = Cross within 1"), "4");

    const std::pair<const char*, const char*> cases[] = {
        {R"(read "Yard/Main gate:Gate.m_frames")", "4"},
        {R"(read "Main gate:Gate#1.Half")", "2.0"},
        {"read Gate.m_visits", R"([{"who":"Ada","seconds":3}])"},
        {"read Gate.m_visits.0.who", R"("Ada")"},
        {"read Gate.m_prices.apple", "2"},
        {"read Gate.m_friend", R"("Yard/Tree")"},
        {"read Gate.m_friend.name", R"("Tree")"},
        {"read Yard/Tree.activeInHierarchy", "true"},
        {"read Gate.m_visits.1", R"(failed: There is no "1" in [{"who":"Ada","seconds":3}])"},
        {"read Yard:Gate.m_frames", "failed: Yard has no Gate. It has:"},
        {"read Yard/Bush.name", "failed: Nothing is called Yard/Bush.name"},
        {"frames",
         "failed: Missing: COUNT. Usage: frames COUNT [SECONDS]: so many frames, of 1/60 s unless told. Answers "
         "with the frame's number"},
        {"jump", "failed: There is no command \"jump\". Try: help"},
    };
    for (auto& [command, answer] : cases) EXPECT_EQ(Run(command), answer) << command;
    EXPECT_THAT(Run("read Gate.m_frame"), testing::HasSubstr("has no member \"m_frame\". It has: enabled m_frames"));
    EXPECT_TRUE(driver->HasFailed());
}

TEST_F(DriverTest, TimeMovesOnlyAsToldAndAHangIsExplained)
{
    EXPECT_EQ(Run("seconds 2"), "120");
    EXPECT_EQ(Run("utc"), R"("2026-01-31T12:00:02.0000000Z")");
    EXPECT_EQ(Run("away 3600"), "122");
    EXPECT_EQ(Run("read Gate.m_frames"), "121") << "no frame while away";
    EXPECT_EQ(Run("until Gate.m_away > 3599 within 0"), "122");
    EXPECT_EQ(Run("zone -03:30"), R"("-03:30:00")");

    auto hang = Run("until scene attic within 0.5");
    EXPECT_THAT(hang, testing::HasSubstr("Not within 0.5 s. Waiting:"));
    EXPECT_THAT(hang, testing::HasSubstr("Gate::Wait on Yard/Main gate:Gate waits for scaled time"));
    EXPECT_EQ(Run("quit"), "null");
    EXPECT_EQ(Run("frames 1"), "failed: The game has quit.");
}

// As a finger would: what is hidden, covered or switched off says so instead of being pressed.
TEST_F(DriverTest, OperatesWhatAPlayerCouldOperate)
{
    content.Write("scenes/menu.json", R"({"objects": [{"name": "Menu", "components": [
        {"type": "Canvas"}, {"type": "RayCaster"}, {"type": "EventSystem"}], "children": [
        {"name": "Play", "rect": {"size": [300, 100]}, "components": [
            {"type": "Image"}, {"type": "Button", "onClick": [{"target": "../Page", "call": "SetActive", "value": true}]}],
         "children": [{"name": "Label", "rect": {"size": [300, 100]}, "components": [{"type": "Text", "text": "Play now"}]}]},
        {"name": "Page", "active": false, "rect": {"size": [1080, 1920]}, "components": [{"type": "Image"}]},
        {"name": "Play now", "active": false, "rect": {"size": [9, 9]}, "components": [{"type": "Button"}]},
        {"name": "Sound", "rect": {"size": [100, 100], "position": [0, 300]}, "components": [
            {"type": "Image"}, {"type": "Toggle", "interactable": false}]}]}]})");
    Scenes::Load("menu");
    Run("frames 2");
    EXPECT_EQ(Run("screen"), R"({"texts":[{"path":"Menu/Play/Label","text":"Play now"}],"widgets":[)"
                             R"({"path":"Menu/Play","type":"Button","place":[540,960]},)"
                             R"({"path":"Menu/Sound","type":"Toggle","place":[540,1260],"interactable":false,"on":false}]})");
    EXPECT_EQ(Run("press Menu/Sound"), "failed: Menu/Sound can't be operated: it is not interactable");
    EXPECT_THAT(Run("press Quit"),
                testing::HasSubstr("Nothing to operate is called \"Quit\". On the screen:\n  Menu/Play"));
    EXPECT_EQ(Run("until text now within 0"), Run("frames 0"));
    EXPECT_EQ(Run("press Play now"), R"("Menu/Play")");
    EXPECT_EQ(Run("read Menu/Page.activeInHierarchy"), "true");
    EXPECT_EQ(Run("press Play now"), "failed: Menu/Play can't be operated: Menu/Page covers it");
    EXPECT_THAT(Run("screen"), testing::HasSubstr(R"("texts":[])"));
    EXPECT_EQ(Run("press force Menu/Play"), R"("Menu/Play")");
}

const NativeStandIn s_bell("test.Bell", {{"Ring", [](int32_t times) { return times; }}});

TEST_F(DriverTest, TracesAndErrorsAreListed)
{
    Run("frames 1");
    Bridge::Class("test.Bell").Call("Ring", 2);
    Run("native answer test.Bell Ring \"no sound\"");
    EXPECT_EQ(Bridge::Class("test.Bell").Call<std::string>("Ring", 2), "no sound");
    Log::Error("The bell is cracked.");
    EXPECT_EQ(Run("native forget"), R"~(["test.Bell.Ring(2)","test.Bell.Ring(2)"])~");
    EXPECT_EQ(Run("until trace cracked within 0"), "1");
    EXPECT_EQ(Run("errors expect cracked"), R"("The bell is cracked.")");
    EXPECT_EQ(Run("errors"), "[]");
    Scenes::Unload("yard");
    Run("frames 1");
    EXPECT_EQ(Run("trace"), R"~(["1 scene alive yard","1 native test.Bell.Ring(2)",)~"
                            R"~("1 error The bell is cracked.","2 scene gone yard"])~");
}

} // namespace
} // namespace engine
