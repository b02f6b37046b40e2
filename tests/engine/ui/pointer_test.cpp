// Who hears of a finger: the topmost, what is allowed to, and drags in place of clicks.
#include "tests/engine/ui/page.h"

namespace engine {
namespace {

std::string s_heard;

// Writes down what reaches its object.
class Ear : public Component {
    TYPE(Ear)
public:
    void Click() { Hear("click"); }
    void Hear(const char* what) { s_heard += (s_heard.empty() ? "" : ", ") + Owner().Name() + " " + what; }
};
class DragEar : public Ear {
    TYPE(DragEar)
public:
    void OnDragBegin(PointerEvent&) override { Hear("begin"); }
    void OnDrag(PointerEvent& event) override { Hear(event.delta.x > 0 ? "right" : "left"); }
    void OnDragEnd(PointerEvent&) override { Hear("end"); }
};
class DownEar : public Ear {
    TYPE(DownEar)
public:
    void OnPointerDown(PointerEvent&) override { Hear("down"); }
};
class GivesWay : public Component {
    TYPE(GivesWay)
public:
    void OnPointerDown(PointerEvent&) override { Owner().SetLocalScale({0.7f, 0.7f, 1}); }
};
DESCRIBE(Ear, Component) { MEMBERS(Click) }
DESCRIBE(DragEar, Ear) {}
DESCRIBE(DownEar, Ear) {}
DESCRIBE(GivesWay, Component) {}

// Two buttons that overlap in the middle, both in a panel that can be dragged.
const char* const kPanel = R"({ "name": "Panel", "rect": { "anchorMin": [0,0], "anchorMax": [1,1] },
    "components": [ { "type": "CanvasGroup" }, { "type": "DragEar" }, { "type": "Image" } ],
    "children": [
      { "name": "Low", "rect": { "position": [-100, 0], "size": [300, 300] }, "components": [
        { "type": "Image" }, { "type": "Ear" }, { "type": "Button", "onClick": [ { "target": ":Ear", "call": "Click" } ] } ] },
      { "name": "High", "rect": { "position": [100, 0], "size": [300, 300] }, "components": [
        { "type": "CanvasGroup" }, { "type": "RayCaster" }, { "type": "Image" }, { "type": "DownEar" },
        { "type": "Button", "onClick": [ { "target": ":Ear", "call": "Click" } ] } ],
        "children": [ { "name": "Label", "rect": { "size": [50, 50] }, "components": [ { "type": "Image" } ] } ] } ] })";

TEST(PointerTest, FindsWhoIsMeant)
{
    struct Case {
        const char* name;
        void (*prepare)(Page&);
        std::vector<Vector2> touch;
        const char* heard;
    };
    const Vector2 low(300, 500), both(500, 500), high(600, 500), label(610, 510);
    auto nothing = [](Page&) {};
    const Case cases[] = {
        {"a click", nothing, {low}, "Low click"},
        {"the topmost alone", nothing, {both}, "High down, High click"},
        {"through a label to the button around it", nothing, {label}, "High down, High click"},
        {"small moves stay a click", nothing, {low, low + Vector2(9, 0)}, "Low click"},
        {"a drag is no click",
         nothing,
         {low, low + Vector2(10, 0), low},
         "Panel begin, Panel right, Panel left, Panel end"},
        {"nor is a swipe where nothing can be dragged",
         [](Page& p) { p.Object("Panel").Get<DragEar>()->SetEnabled(false); },
         {low, low + Vector2(31, 0)},
         ""},
        {"the edge of one that shrinks under the finger",
         [](Page& p) { p.Object("Panel/Low").Add<GivesWay>(); },
         {{251, 500}},
         "Low click"},
        {"beside one that reaches so far",
         [](Page& p) { p.Get<Image>("Panel/Low").reach = 10; },
         {{241, 500}},
         "Low click"},
        {"beside its reach", [](Page& p) { p.Get<Image>("Panel/Low").reach = 10; }, {{239, 500}}, ""},
        {"up over another one",
         nothing,
         {{359, 500}, {355, 500}, {351, 500}, {349, 500}},
         "Panel begin, Panel left, Panel end"},
        {"own flag", [](Page& p) { p.Get<Button>("Panel/High").interactable = false; }, {both}, "High down"},
        {"a group above", [](Page& p) { p.Get<CanvasGroup>("Panel").interactable = false; }, {low}, ""},
        {"a ray caster that is off",
         [](Page& p) { p.Get<RayCaster>("Panel/High").SetEnabled(false); },
         {both},
         "Low click"},
        {"no ray target", [](Page& p) { p.Get<Image>("Panel/High").rayTarget = false; }, {both}, "Low click"},
        {"switched off", [](Page& p) { p.Object("Panel/High").SetActive(false); }, {both}, "Low click"},
        {"order of the children", [](Page& p) { p.Object("Panel/Low").SetSiblingIndex(1); }, {both}, "Low click"},
        {"turned and moved",
         [](Page& p) {
             p.Object("Panel/Low").SetLocalEulerAngles({0, 0, 45});
             p.Object("Panel/High").SetActive(false);
         },
         {{400, 690}},
         "Low click"},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.name);
        Page page(kPanel);
        c.prepare(page);
        s_heard.clear();
        auto phase = TouchPhase::Began;
        for (auto point : c.touch) {
            Input::Feed(TouchEvent{0, point, phase});
            phase = TouchPhase::Moved;
            page.Frames(1);
        }
        Input::Feed(TouchEvent{0, c.touch.back(), TouchPhase::Ended});
        page.Frames(1);
        EXPECT_EQ(s_heard, c.heard);
    }
}

TEST(PointerTest, ATapWithinOneFrameStillClicksAndACancelledOneDoesNot)
{
    Page page(kPanel);
    s_heard.clear();
    Input::Feed(TouchEvent{0, {300, 500}, TouchPhase::Began});
    Input::Feed(TouchEvent{0, {300, 500}, TouchPhase::Ended});
    page.Frames(3);
    EXPECT_EQ(std::exchange(s_heard, ""), "Low click");
    Input::Feed(TouchEvent{0, {300, 500}, TouchPhase::Began});
    page.Frames(1);
    Input::CancelTouches();
    page.Frames(2);
    EXPECT_EQ(s_heard, "");
}

// A tap on a list that still rolls counts. Who rests one thumb on "Buy" and scrolls with the other means none.
TEST(PointerTest, AButtonThatLeavesTheFingerIsPressedUnlessAnotherFingerScrolls)
{
    for (bool byAnother : {false, true}) {
        SCOPED_TRACE(byAnother);
        Page page(kPanel);
        s_heard.clear();
        Input::Feed(TouchEvent{0, {300, 500}, TouchPhase::Began});
        if (byAnother) Input::Feed(TouchEvent{1, {900, 900}, TouchPhase::Began});
        page.Frames(1);
        if (byAnother) Input::Feed(TouchEvent{1, {920, 900}, TouchPhase::Moved});
        page.Object("Panel/Low").GetRect()->SetAnchoredPosition({-100, 320});
        page.Frames(1);
        Input::Feed(TouchEvent{0, {300, 500}, TouchPhase::Ended});
        page.Frames(1);
        EXPECT_EQ(s_heard, byAnother ? "Panel begin, Panel right" : "Low click");
    }
}

TEST(PointerTest, AClickListCanBeTakenOver)
{
    Page page(kPanel);
    s_heard.clear();
    auto& button = page.Get<Button>("Panel/Low");
    int heard = 0;
    auto before = button.onClick.Add([&] { ++heard; });
    CallbackList taken;
    taken.Swap(button.onClick);
    auto guard = button.onClick.Add([&] { s_heard += "sure? "; });
    page.Touch({{300, 500}});
    EXPECT_EQ(s_heard, "sure? ");
    EXPECT_EQ(heard, 0);
    taken.Fire();
    before.Cut(); // finds its list where it is now
    taken.Fire();
    EXPECT_EQ(s_heard, "sure? , Low click, Low click");
    EXPECT_EQ(heard, 1);
}

TEST(PointerTest, OneToggleOfAGroupIsOn)
{
    Page page(R"(
      { "name": "Group", "rect": {}, "components": [ { "type": "ToggleGroup" } ] },
      { "name": "A", "rect": { "position": [-200, 0] }, "components": [ { "type": "Image" }, { "type": "Toggle", "group": "../Group", "on": true } ] },
      { "name": "B", "rect": { "position": [200, 0] }, "components": [ { "type": "Image" }, { "type": "Toggle", "group": "../Group" } ] })");
    auto &a = page.Get<Toggle>("A"), &b = page.Get<Toggle>("B");
    std::string told;
    auto hearA = a.onChanged.Add([&](const Value& on) { told += *on.As<bool>() ? "A" : "a"; });
    auto hearB = b.onChanged.Add([&](const Value& on) { told += *on.As<bool>() ? "B" : "b"; });
    page.Touch({{700, 500}});
    EXPECT_TRUE(!a.IsOn() && b.IsOn());
    page.Touch({{700, 500}});                                      // the last one stays on
    EXPECT_TRUE(b.GetType().FindField("on")->Set(a, Value(true))); // a write by name notifies like a tap
    page.Get<ToggleGroup>("Group").AllOff();
    EXPECT_FALSE(page.Get<ToggleGroup>("Group").AnyOn());
    EXPECT_EQ(told, "aBbAa");
}

TEST(PointerTest, ATextFieldTakesWhatIsTyped)
{
    Page page(
        R"({ "name": "Name", "rect": {}, "components": [ { "type": "Image" }, { "type": "TextField", "text": "Ann", "characterLimit": 5 } ],
                   "children": [ { "name": "Label", "rect": {}, "components": [ { "type": "Text" } ] } ] })");
    auto& field = page.Get<TextField>("Name");
    field.validate = [](char32_t c) { return c == '-' ? U'\0' : c; };
    int ended = 0;
    auto hear = field.onEndEdit.Add([&] { ++ended; });
    Input::FeedText("zz");
    page.Touch({{500, 500}});
    Input::FeedText("-é\n!?");
    page.Frames(1);
    EXPECT_EQ(field.GetText(), "Anné!");
    for (Key key : {Key::Backspace, Key::Backspace, Key::Enter}) {
        Input::Feed(key, true);
        Input::Feed(key, false);
        page.Frames(1);
        EXPECT_FALSE(Input::WentDown(Key::Enter)) << "it was the field's";
        page.Frames(1);
    }
    EXPECT_EQ(field.GetText(), "Ann");
    EXPECT_EQ(page.Get<Text>("Name/Label").text, "Ann");
    field.Activate();
    Input::FeedText("ab"); // all in one slow frame; the key is held down
    for (bool down : {true, true, false}) Input::Feed(Key::Backspace, down);
    Input::FeedText("c");
    page.Frames(3);
    EXPECT_EQ(field.GetText(), "Annc");
    field.SetText("Ann");
    Input::FeedText("e");
    Input::Feed(Key::Escape, true);
    page.Frames(1);
    EXPECT_FALSE(Input::WentDown(Key::Escape));
    EXPECT_TRUE(field.WasCancelled());
    EXPECT_EQ(field.GetText(), "Ann");
    EXPECT_EQ(ended, 2);

    field.characterLimit = 0;
    field.SetText(std::string(300, 'a') + "é");
    field.Activate();
    auto& seen = page.Get<Text>("Name/Label").text;
    EXPECT_TRUE(seen.ends_with("aé|") && seen.size() < 200) << "the end of a long line stays in sight: " << seen;
}

} // namespace
} // namespace engine
