// Scenes and templates from files: what comes alive when, and what an author is told about mistakes.
#include "engine/content/resources.h"
#include "engine/content/scene_reader.h"
#include "engine/objects/callback_list.h"
#include "tests/engine/game_loop.h"

namespace engine {
namespace {

enum class Mood { Calm, Wild };
// The names registered here are the ones a file may use, and an error message lists them in this
// order.
ENUM(Mood, Calm, Wild)
struct Lamp {
    std::string name;
    float power = 1;
};
RECORD(Lamp, name, power)

class Panel : public Component {
    TYPE(Panel)
public:
    // Static fields outlive a single test, so a test that reads them has to clear them first.
    static inline std::vector<std::string> s_started;
    static inline int s_flags = 0;
    void OnStart() override
    {
        s_started.push_back(Owner().Name());
        // The third scene sets the flag that the first one's routine waits for, which shows when
        // routines go on relative to the starts.
        if (Owner().Name() == "s3") s_flags = 1;
        if (Owner().Name() == "s1") StartRoutine(WatchesTheThird());
    }
    Routine WatchesTheThird()
    {
        // As a local of the coroutine the condition lives in its frame, and so stays valid while
        // the routine is suspended.
        auto flagged = [] { return s_flags == 1; };
        co_await Until(flagged);
        s_started.push_back("signal");
    }
    // Called through m_onPress with the value given in the file; Reset is the counterpart without
    // a parameter.
    void Press(int times) { m_pressed += times; }
    void Reset() { m_pressed = 0; }
    int m_pressed = 0;
    float m_speed = 1;
    // One byte wide, so that a file can exceed its range with a number as small as 300.
    uint8_t m_small = 0;
    Mood m_mood = Mood::Calm;
    std::vector<Lamp> m_lamps;
    Ref<Panel> m_other;
    Ref<SceneObject> m_object;
    CallbackList m_onPress;
};
DESCRIBE(Panel, Component)
{
    // Files may set these fields and callbacks may name these methods. m_pressed is listed as a
    // state instead, so a file that sets it is told there is no such field.
    MEMBERS(m_speed, m_small, m_mood, m_lamps, m_other, m_object, m_onPress, Press, Reset)
    STATES(m_pressed)
}

std::string SceneWith(const std::string& components)
{
    // The text is pasted in unchecked, mistakes included. The places expected in messages, such as
    // /objects/0/components/0, depend on this shape.
    return R"({"objects": [{"name": "Root", "components": [)" + components + "]}]}";
}

TEST(SceneTest, TakesValuesFromTheTheme)
{
    GameLoop loop;
    // A value "$name" in a scene is looked up here and then read as if it stood in the field
    // itself, so an array can become a position.
    loop.content.Write("theme.json", R"({ "quick": 7.5, "home": [1, 2, 3] })");
    loop.content.Write("scenes/a.json", R"({"objects": [{"name": "Root", "position": "$home",
        "components": [{"type": "Panel", "m_speed": "$quick", "m_small": "$missing"}]}]})");
    Scenes::Load("a");
    loop.Frames(1);
    // The missing name is the only error: m_small is not also checked as a number, which would
    // report one mistake twice.
    loop.ExpectError("m_small: theme.json has no \"missing\""); // and no word about what the field expects
    auto panel = Objects::FindFirst<Panel>();
    EXPECT_EQ(panel->m_speed, 7.5f);
    EXPECT_EQ(panel->Owner().LocalPosition(), Vector3(1, 2, 3));
}

TEST(SceneTest, AllLoadsOfOneFrameComeAliveBeforeAnyRoutineGoesOn)
{
    GameLoop loop;
    // Left over from other tests otherwise, as both are static.
    Panel::s_started.clear();
    Panel::s_flags = 0;
    std::vector<std::string> expected;
    for (int i = 1; i <= 9; ++i) {
        std::string name = "s" + std::to_string(i);
        loop.content.Write("scenes/" + name + ".json",
                           R"({"objects": [{"name": ")" + name + R"(", "components": [{"type": "Panel"}]}]})");
        Scenes::Load(name);
        expected.push_back(name);
    }
    // The flag is set while s3 starts, yet "signal" must come after s9. If routines ran between
    // the scenes, it would stand before s4.
    expected.push_back("signal");
    // Load only asks for the scene; its components start in the next frame.
    EXPECT_TRUE(Panel::s_started.empty());
    loop.Frames(1);
    EXPECT_EQ(Panel::s_started, expected);
}

TEST(SceneTest, ASceneCanBeReplacedByItselfWithinOneFrame)
{
    GameLoop loop;
    loop.content.Write("scenes/page.json", SceneWith(R"({"type": "Panel"})"));
    Scenes::Load("page");
    loop.Frames(1);
    auto first = Objects::FindFirst<Panel>();
    ASSERT_TRUE(first);
    // Unloading and loading the same name must not cancel each other out. The old panel stays
    // usable until the frame ends, and the new one takes its place.
    Scenes::Unload("page");
    Scenes::Load("page");
    EXPECT_TRUE(first) << "works to the end of the frame";
    loop.Frames(1);
    loop.Frames(1);
    // A Ref turns false once its object is gone, so this shows that the panel found now is a new
    // one.
    EXPECT_FALSE(first);
    EXPECT_EQ(Objects::FindAll<Panel>().size(), 1u);
    EXPECT_FALSE(Scenes::Load("nowhere"));
    loop.ExpectError("nowhere");
}

class Parting : public Component {
    TYPE(Parting)
public:
    void OnDestroy() override
    {
        // Without a test's action the function is empty, and calling an empty std::function
        // throws.
        if (does) does(*this);
    }
    static inline std::function<void(Parting&)> does;
};
DESCRIBE(Parting, Component) {}

// Puts trouble into the middle of an unload: a listener that throws, a listener that adds others,
// a component that loads scenes, and a child that moves away from its dying parent. The unload has
// to be completed all the same.
TEST(SceneTest, WhatGoesMayLoadFailAndLeaveThingsBehind)
{
    GameLoop loop;
    loop.content.Write("scenes/page.json", R"({"objects": [{"name": "Root", "components": [{"type": "Parting"}],
        "children": [{"name": "Saved", "components": [{"type": "Parting"}]}]}]})");
    loop.content.Write("scenes/next.json", SceneWith(R"({"type": "Panel"})"));
    auto page = Scenes::Load("page");
    loop.Frames(1);
    // The exception must end up as an error in the log and neither stop the destruction nor keep
    // later listeners from being told.
    Objects::OnDestroyed([](uint64_t) { throw std::runtime_error("a listener's own trouble"); });
    // Adds fifty listeners while the list is being gone through, which can move its storage. The
    // counter is kept in the lambda, so this happens only on the first call.
    Objects::OnDestroyed([more = 50](uint64_t) mutable {
        for (; more > 0; --more) Objects::OnDestroyed([](uint64_t) {});
    });
    Ref<SceneObject> saved = Objects::FindObject("/Root/Saved");
    auto& haven = SceneObject::Create("haven");
    // The haven has to outlive the page, or the child moved to it would go as well.
    Scenes::KeepAcrossLoads(haven);
    int told = 0;
    // Runs inside OnDestroy. Root is told before its children, so it can still hand Saved to the
    // haven, and Saved's own OnDestroy is then not called.
    Parting::does = [&](Parting& parting) {
        ++told;
        for (int i = 0; i < 20; ++i) Scenes::Load("next");
        if (parting.Owner().Name() == "Root") saved->SetParent(&haven);
    };
    // Objects made by code in a scene belong to it, and a copy belongs to the scene of its
    // original; both go with the page.
    auto& own = SceneObject::Create("of the page", *page);
    Ref<SceneObject> copy = &Copy(own), ownRef = &own;
    Scenes::Unload(page);
    loop.Frames(1);
    // The action refers to locals of this test, and Saved, still alive in the haven, would run it
    // again when the engine is shut down.
    Parting::does = nullptr;
    EXPECT_EQ(told, 1) << "the child was taken away in time";
    EXPECT_FALSE(copy || ownRef) << "made in the page, gone with the page";
    // The throwing listener is expected to fill the log. Only its own messages are removed, so
    // that others stay in the list.
    std::erase_if(loop.errors, [](auto& error) { return error.find("own trouble") != error.npos; });
    loop.Frames(1);
    // One OnDestroy asked for twenty scenes with one panel each. Had Saved been told too, there
    // would be forty.
    EXPECT_EQ(Objects::FindAll<Panel>().size(), 20u);
    // Shutting down destroys what is left and so wakes the throwing listener once more, hence the
    // second clearing.
    loop.engine.reset();
    std::erase_if(loop.errors, [](auto& error) { return error.find("own trouble") != error.npos; });
}

TEST(SceneTest, FieldsReferencesCallbacksAndTemplates)
{
    GameLoop loop;
    // "Label:Panel" means the Panel on the child Label, looked up from the object that holds the
    // reference.
    loop.content.Write("resources/Widgets/Counter.template.json", R"({"objects": [
        {"name": "Counter", "rect": {"size": [30, 10]}, "components": [{"type": "Panel", "m_other": "Label:Panel"}],
         "children": [{"name": "Label", "components": [{"type": "Panel", "m_speed": 2}]}]}]})");
    // A path with a leading slash starts at the top of the scene, one without it at the object
    // itself. "set" changes single objects in the copy: Label's speed goes from the template's 2
    // to 7, and Label is switched off.
    loop.content.Write("scenes/page.json", R"({"objects": [
        {"name": "Root", "layer": "UI", "rect": {"size": [200, 100]}, "components": [
            {"type": "Panel", "m_mood": "Wild", "m_lamps": [{"name": "a", "power": 0.5}],
             "m_other": "/Root/Rings:Panel", "m_object": "Rings/Label",
             "m_onPress": [{"target": "/Root/Rings:Panel", "call": "Press", "value": 3}]}],
         "children": [{"name": "Rings", "template": "Widgets/Counter",
                       "set": {"Label:Panel": {"m_speed": 7}, "Label": {"active": false}}},
                      {"name": "Box", "children": [{"name": "Lid"}]}]}]})");
    Scenes::Load("page");
    loop.Frames(1);
    auto root = Objects::FindObject("Root");
    ASSERT_TRUE(root);
    auto panel = root->Get<Panel>();
    auto rings = root->FindChild("Rings");
    EXPECT_EQ(panel->m_mood, Mood::Wild);
    EXPECT_EQ(panel->m_lamps.at(0).power, 0.5f);
    EXPECT_EQ(panel->m_other, rings->Get<Panel>());
    // The reference was written in the template but must lead to the label in the same copy, not
    // to the one in the template.
    EXPECT_EQ(rings->Get<Panel>()->m_other, rings->Child(0)->Get<Panel>()) << "the copy's own label";
    EXPECT_EQ(rings->Child(0)->Get<Panel>()->m_speed, 7);
    EXPECT_FALSE(rings->Child(0)->IsActive());
    // Neither Box nor Lid names a layer, so UI, which is number 1, comes from Root two levels
    // above.
    EXPECT_EQ(root->FindChild("Box/Lid")->Layer(), 1) << "inherited all the way down";
    panel->m_onPress.Fire();
    EXPECT_EQ(rings->Get<Panel>()->m_pressed, 3);
    // Root, Rings and Label make three. Label is inactive, so the argument has to include inactive
    // objects.
    EXPECT_EQ(Objects::FindAll<Panel>(true).size(), 3u) << "templates are never found";
}

TEST(SceneTest, ACopyStandsInItsPlaceWhateverIsSetBelowIt)
{
    GameLoop loop;
    loop.content.Write("resources/Button.template.json", R"({"objects": [{"name": "Button", "rect": {"size": [10, 10]},
        "children": [{"name": "Label", "rect": {}}]}]})");
    loop.content.Write("scenes/a.json", R"({"objects": [{"name": "Page", "position": [100, 0, 0], "rect": {},
        "children": [{"name": "Bought", "template": "Button", "rect": {"position": [7, 0]},
                      "set": {"Label": {"rect": {"position": [1, 0]}}}}]}]})");
    Scenes::Load("a");
    loop.Frames(1);
    // Measured from the page, so that its own place at 100 does not matter. The label's 1 adds to
    // the button's 7, and setting it must not undo the position given to the copy.
    EXPECT_EQ(Objects::FindObject("Page/Bought")->Position().x, Objects::FindObject("Page")->Position().x + 7);
    EXPECT_EQ(Objects::FindObject("Page/Bought/Label")->Position().x, Objects::FindObject("Page")->Position().x + 8);
}

TEST(SceneTest, MistakesAreToldWithFileAndPlace)
{
    GameLoop loop;
    // Place and message are only parts of the expected text, so the wording around them may change
    // freely.
    struct Case {
        const char *components, *place, *message;
    } cases[] = {
        {R"({"type": "Pane"})", "/objects/0/components/0", "no component type \"Pane\""},
        {R"({"type": "Panel", "m_sped": 1})", "/objects/0/components/0",
         "has no field \"m_sped\" (it has: m_speed, m_small"},
        {R"({"type": "Panel", "m_pressed": 1})", "/objects/0/components/0", "has no field \"m_pressed\""},
        {R"({"type": "Panel", "m_small": 2.7})", "/components/0/m_small", "whole number"},
        {R"({"type": "Panel", "m_small": -1})", "/components/0/m_small", "whole number"},
        {R"({"type": "Panel", "m_small": 300})", "/components/0/m_small", "whole number"},
        {R"({"type": "Panel", "m_mood": "Mild"})", "/components/0/m_mood", "one of Calm, Wild"},
        {R"({"type": "Panel", "m_speed": 1, "m_speed": 2})", "page.json", "\"m_speed\" is given twice"},
        {R"({"type": "Panel", "m_other": "Nowhere"})", "/components/0/m_other", "no object \"Nowhere\""},
        {R"({"type": "Panel", "m_onPress": [{"target": ":Panel", "call": "Smash"}]})", "/m_onPress/0",
         "no method \"Smash\""},
        {R"({"type": "Panel", "m_onPress": [{"target": ":Panel", "call": "Reset", "value": 1}]})", "/m_onPress/0",
         "with one parameter"},
    };
    for (auto& c : cases) {
        // Adds the components to a failure's output, as the cases share the same checks.
        SCOPED_TRACE(c.components);
        loop.content.Write("scenes/page.json", SceneWith(c.components));
        std::vector<std::string> problems;
        auto file = loop.content.Path() / "scenes/page.json";
        // File and reader are used directly, without Scenes::Load, so nothing comes alive. Some
        // mistakes, such as a field given twice, are found while the file is read, the rest by
        // SceneReader; both lists are joined for the count.
        auto json = ReadJsonFile(file, problems);
        SceneReader reader(file.string());
        // A file that cannot be read has no content to go through, and its problem is already in
        // the list.
        if (json) reader.ReadObjects(*json);
        problems.insert(problems.end(), reader.problems.begin(), reader.problems.end());
        // Exactly one: a mistake must not lead to further messages. Stopping here also protects
        // the access to problems[0] below.
        ASSERT_EQ(problems.size(), 1u);
        EXPECT_NE(problems[0].find(c.place), std::string::npos) << problems[0];
        EXPECT_NE(problems[0].find(c.message), std::string::npos) << problems[0];
    }
    loop.content.Write(
        "scenes/page.json",
        R"({"objects": [{"name": "R", "layer": "X", "tag": "Y", "colour": 1, "components": [{"type": "Z"}]}]})");
    // The unknown layer, tag, field and component type make four, so the first one found must not
    // end the check.
    EXPECT_EQ(Content::Check().size(), 4u) << "all mistakes of a file at once";
}

TEST(SceneTest, ABrokenThemeIsToldOnce)
{
    GameLoop loop;
    // The colon after "speed" is missing, so the theme has no values at all.
    loop.content.Write("theme.json", R"({ "speed" 7 })");
    loop.content.Write("scenes/a.json", SceneWith(R"({"type": "Panel", "m_speed": "$speed", "m_small": "$small"})"));
    Scenes::Load("a");
    loop.Frames(1);
    // Two fields ask the theme for values, but only the parse error is told, and neither name is
    // reported as missing. The panel is made nevertheless.
    loop.ExpectError("theme.json: parse error");
    EXPECT_TRUE(Objects::FindFirst<Panel>());
}

TEST(ResourcesTest, AFileIsLoadedOnceWhateverItIsAskedFor)
{
    GameLoop loop;
    loop.content.Write("resources/motto.asset.json", R"({"type": "TextAsset", "text": "On!"})");
    // The file holds a TextAsset, so asking for a curve gives nothing, however often it is tried.
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(Resources::Load<CurveAsset>("motto"));
    auto motto = Resources::Load<TextAsset>("motto");
    ASSERT_TRUE(motto);
    EXPECT_EQ(motto->text, "On!");
    EXPECT_EQ(Resources::Load<TextAsset>("motto"), motto);
    // Requests with the wrong type share the entry of the right one, so four calls with the same
    // path leave one.
    EXPECT_EQ(Resources::Loaded().size(), 1u);
}

TEST(ResourcesTest, PathsStayInside)
{
    // The path is judged as written: "a/../b" would end up inside the folder, but any step upwards
    // is refused. Backslashes, empty parts and "./" are refused as well.
    for (auto* path : {"", "/etc/passwd", "../x", "a/../b", "a\\b", "a//b", "./a"})
        EXPECT_FALSE(Resources::IsSafePath(path)) << path;
    EXPECT_TRUE(Resources::IsSafePath("zones/Zone1_data"));
}

} // namespace
} // namespace engine
