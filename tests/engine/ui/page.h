// A headless engine with one canvas of 1000 x 1000 units and pixels, filled from a scene's text. Lower left is (0, 0).
#pragma once
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_tree.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text_field.h"
#include "engine/ui/widget.h"
#include "tests/engine/game_loop.h"

namespace engine {

class Page : public GameLoop {
public:
    explicit Page(const std::string& objects, EngineOptions options = Screen()) : GameLoop(std::move(options))
    {
        content.Write(
            "scenes/page.json",
            R"({ "objects": [ { "name": "Page", "components": [ { "type": "Canvas" }, { "type": "RayCaster" } ],
            "children": [ )" +
                objects + " ] } ] }");
        Scenes::Load("page");
        Frames(2);
    }
    static EngineOptions Screen()
    {
        EngineOptions options;
        options.device.screenWidth = options.device.screenHeight = 1000;
        return options;
    }
    SceneObject& Object(const std::string& path) { return *Objects::FindObject("/Page")->FindChild(path); }
    template<class T> T& Get(const std::string& path) { return *Object(path).Get<T>(); }
    const CanvasOutput& Output() { return CanvasTree::All().front()->Output(); }

    // Down at the first point, then one frame for each further one, up at the last.
    void Touch(std::initializer_list<Vector2> points)
    {
        auto phase = TouchPhase::Began;
        for (auto point : points) {
            Input::Feed(TouchEvent{0, point, phase});
            phase = TouchPhase::Moved;
            Frames(1);
        }
        Input::Feed(TouchEvent{0, *(points.end() - 1), TouchPhase::Ended});
        Frames(1);
    }
};

} // namespace engine
