// Pointers on the canvas. A finger that goes down finds the topmost graphic that takes rays under an enabled ray
// caster. From there upwards the first object with a component that has OnPointerDown hears of it, the first widget
// takes the click, the first object with drag hooks takes the drag.
//
// A drag begins once the finger has moved as far as the threshold. A click is told when the finger goes up over the
// same widget, which may have shrunk or moved under it, and no drag has begun. Widgets that are not interactable take
// no clicks and let nothing through to what lies below them.
#pragma once
#include "engine/objects/component.h"
#include "engine/ui/pointer_event.h"

namespace engine {

class Widget;

class EventSystem : public Component {
    TYPE(EventSystem)
public:
    int dragThreshold = 10; // pixels; 0 makes every press on something that can be dragged a drag
    void OnEnable() override;
};

namespace Pointers {
// What a finger at this place would meet; none when nothing takes it.
Ref<SceneObject> Hit(Vector2 pixel);
Ref<Widget> WidgetAt(Vector2 pixel);
// The middle of an object's rectangle on the screen, and whether it stands on a canvas that is shown there at all.
std::optional<Vector2> CentreOf(const SceneObject& object);
int DragThreshold();
void Scroll(Vector2 pixel, float notches); // a mouse's wheel is turned there; up counts above 0
} // namespace Pointers

} // namespace engine
