// Commands that read the screen and operate what stands on it.
#include "engine/device/device.h"
#include "engine/driver/conditions.h"
#include "engine/driver/screen.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "engine/ui/event_system.h"
#include "engine/ui/text_field.h"

namespace engine {

namespace {
Vector2 ReadPlace(Arguments& arguments, std::string_view x = "X", std::string_view y = "Y")
{
    float across = float(arguments.Number(x));
    return {across, float(arguments.Number(y))};
}

void Feed(Driver& driver, Vector2 position, TouchPhase phase)
{
    Input::Feed(TouchEvent{0, position, phase});
    driver.Step();
}

void Drag(Driver& driver, Vector2 from, Vector2 to, double seconds)
{
    int frames = std::max(1, int(std::lround(seconds * 60)));
    Feed(driver, from, TouchPhase::Began);
    for (int i = 1; i <= frames; ++i) Feed(driver, from + (to - from) * (float(i) / float(frames)), TouchPhase::Moved);
    Feed(driver, to, TouchPhase::Ended);
}

// --- what is there ---------------------------------------------------------------------------------------------------

Json Screen(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    arguments.End();
    Json texts = Json::array(), widgets = Json::array();
    for (auto& [object, text] : TextsOnScreen()) texts.push_back({{"path", object->Path()}, {"text", text}});
    for (auto& widget : WidgetsOnScreen()) {
        Json entry = {{"path", widget->Owner().Path()}, {"type", std::string(widget->GetType().Name())}};
        if (auto place = Pointers::CentreOf(widget->Owner())) entry["place"] = {int(place->x), int(place->y)};
        if (!widget->IsInteractable()) entry["interactable"] = false;
        if (auto* toggle = dynamic_cast<Toggle*>(widget.Get())) entry["on"] = toggle->IsOn();
        if (auto* slider = dynamic_cast<Slider*>(widget.Get())) entry["value"] = slider->Value();
        if (auto* field = dynamic_cast<TextField*>(widget.Get())) entry["text"] = field->GetText();
        widgets.push_back(std::move(entry));
    }
    return {{"texts", texts}, {"widgets", widgets}};
}

const ConditionKind s_text("text", [](Driver&, std::string wanted) {
    return Condition([wanted] {
        auto texts = TextsOnScreen();
        return std::any_of(texts.begin(), texts.end(),
                           [&](auto& seen) { return seen.text.find(wanted) != std::string::npos; });
    });
});

// --- operating it ----------------------------------------------------------------------------------------------------

Json Press(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    bool force = arguments.Take("force");
    auto widget = FindWidget(arguments.Rest());
    auto path = widget->Owner().Path();
    if (force) {
        widget->Press();
        driver.Step();
        return path;
    }
    auto place = PlaceToTouch(widget);
    Feed(driver, place, TouchPhase::Began);
    if (driver.IsRunning()) Feed(driver, place, TouchPhase::Ended);
    return path;
}

Json DragWidget(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    auto name = arguments.Word("PATH");
    auto distance = ReadPlace(arguments);
    double seconds = arguments.IsEmpty() ? 0.25 : arguments.Number("SECONDS");
    arguments.End();
    auto widget = FindWidget(name);
    auto place = PlaceToTouch(widget);
    Drag(driver, place, place + distance, seconds);
    return widget ? Json(widget->Owner().Path()) : Json();
}

Json Type(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    Input::FeedText(arguments.Rest());
    driver.Step();
    return nullptr;
}

Json PressGui(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    if (arguments.Take("press")) {
        auto text = arguments.Rest();
        if (!Gui::Press(text)) throw CommandError("No window has an enabled button \"" + text + "\".");
        driver.Step();
        return nullptr;
    }
    if (!arguments.Take("list")) arguments.Word("list or press TEXT");
    Json items = Json::array();
    for (auto& item : Gui::Items()) {
        if (item.text.empty()) continue;
        Json entry = {{"kind", std::string(NameOf(item.kind))}, {"text", item.text}};
        if (item.kind == GuiKind::Toggle) entry["on"] = item.on;
        if (!item.enabled) entry["enabled"] = false;
        items.push_back(std::move(entry));
    }
    return items;
}

// --- fingers, keys, tilt ---------------------------------------------------------------------------------------------

Json TouchScreen(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    auto word = arguments.Word("down, move or up");
    static constexpr std::pair<std::string_view, TouchPhase> phases[] = {{"down", TouchPhase::Began},
                                                                         {"move", TouchPhase::Moved},
                                                                         {"up", TouchPhase::Ended},
                                                                         {"cancel", TouchPhase::Cancelled}};
    auto* phase = std::find_if(std::begin(phases), std::end(phases), [&](auto& p) { return p.first == word; });
    if (phase == std::end(phases)) throw CommandError("A finger goes down, move, up or cancel, not " + word);
    int finger = arguments.Integer("FINGER");
    auto place = ReadPlace(arguments);
    arguments.End();
    Input::Feed(TouchEvent{finger, place, phase->second});
    return nullptr;
}

Json Tap(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    auto place = ReadPlace(arguments);
    arguments.End();
    Feed(driver, place, TouchPhase::Began);
    if (driver.IsRunning()) Feed(driver, place, TouchPhase::Ended);
    return nullptr;
}

Json Hold(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    auto place = ReadPlace(arguments);
    double seconds = arguments.Number("SECONDS");
    arguments.End();
    Drag(driver, place, place, seconds);
    return nullptr;
}

// From the middle of the screen towards a side, or between two places.
Json Swipe(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    static constexpr std::pair<std::string_view, Vector2> sides[] = {
        {"left", {-1, 0}}, {"right", {1, 0}}, {"up", {0, 1}}, {"down", {0, -1}}};
    Vector2 screen(float(Device().screenWidth), float(Device().screenHeight));
    for (auto& [side, direction] : sides)
        if (arguments.Take(side)) {
            arguments.End();
            Vector2 middle = screen / 2;
            Drag(driver, middle, middle + direction * (screen.x / 4), 0.1);
            return nullptr;
        }
    auto from = ReadPlace(arguments), to = ReadPlace(arguments, "TO-X", "TO-Y");
    double seconds = arguments.IsEmpty() ? 0.1 : arguments.Number("SECONDS");
    arguments.End();
    Drag(driver, from, to, seconds);
    return nullptr;
}

Json PressKey(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    bool down = arguments.Take("down"), up = !down && arguments.Take("up");
    auto name = arguments.Word("KEY");
    arguments.End();
    auto key = ValueOf<Key>(name);
    if (!key) throw CommandError("There is no key " + name + ". Escape is the back key.");
    if (!up) {
        Input::Feed(*key, true);
        driver.Step();
    }
    if (!down && driver.IsRunning()) {
        Input::Feed(*key, false);
        driver.Step();
    }
    return nullptr;
}

Json Tilt(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    auto tilt = ReadPlace(arguments);
    Input::FeedTilt({tilt.x, tilt.y, float(arguments.Number("Z"))});
    return nullptr;
}

const DriverCommand s_screenCommands[] = {
    {"screen", ": the texts and widgets that a player sees, with their paths", &Screen},
    {"press", "[force] PATH-OR-TEXT: taps a widget as a finger would; force presses it from code", &Press},
    {"drag", "PATH-OR-TEXT X Y [SECONDS]: pulls a widget by so many pixels", &DragWidget},
    {"type", "TEXT: on the keyboard", &Type},
    {"gui", "list | press TEXT: the windows of the developer tools", &PressGui},
    {"touch", "down | move | up | cancel FINGER X Y: seen in the next frame; pixels from the lower left corner",
     &TouchScreen},
    {"tap", "X Y", &Tap},
    {"hold", "X Y SECONDS", &Hold},
    {"swipe", "left | right | up | down, or X Y TO-X TO-Y [SECONDS]", &Swipe},
    {"key", "[down | up] KEY: Escape, Left, A, F8 ...", &PressKey},
    {"tilt", "X Y Z: the device's acceleration in units of gravity", &Tilt},
};
} // namespace

} // namespace engine
