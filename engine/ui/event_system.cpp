#include "engine/ui/event_system.h"
#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "engine/input/input.h"
#include "engine/log/guard.h"
#include "engine/ui/canvas_tree.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text_field.h"
#include "engine/ui/widget.h"

namespace engine {

DESCRIBE(EventSystem, Component) { MEMBERS(dragThreshold) }

namespace {
struct Pointer {
    PointerEvent event;
    Ref<Widget> widget;    // takes the click if it comes to one
    Vector3 held;          // where the finger went down on it, in its own space
    Ref<SceneObject> drag; // takes the drag
    bool dragging = false, over = false;
    bool scrolled = false; // another finger has dragged what the widget lies in
};
struct PointerState {
    std::vector<Pointer> pointers;
    Ref<EventSystem> system;
};
Session<PointerState> s_state;

Ref<SceneObject> FindHandler(Ref<SceneObject> object, Hook hook)
{
    for (; object; object = object->Parent())
        for (auto& component : object->Components())
            if (component->IsActiveAndEnabled() && component->Overrides(hook)) return object;
    return nullptr;
}

void Tell(const Ref<SceneObject>& object, Hook hook, void (Component::*call)(PointerEvent&), PointerEvent& event)
{
    if (!object) return;
    for (auto& component : object->GetAll<Component>())
        if (component && component->IsActiveAndEnabled() && component->Overrides(hook))
            Guard(component->GetType().Name(), [&] { (component.Get()->*call)(event); });
}

const Canvas* CanvasThatShows(const SceneObject& object)
{
    for (auto* tree : CanvasTree::All())
        for (auto& node : tree->Nodes())
            if (node.object == &object && node.shown) return &tree->Root();
    return nullptr;
}

void Press(const Touch& touch)
{
    Pointer pointer;
    pointer.event = {touch.finger, touch.position, {}, touch.position, Pointers::Hit(touch.position)};
    auto pressed = pointer.event.pressed;
    auto widget = pressed ? pressed->GetAbove<Widget>() : nullptr;
    TextField::LeaveUnless(widget);
    pointer.drag = FindHandler(pressed, HookDrag);
    if (auto view = pointer.drag ? pointer.drag->Get<ScrollView>() : nullptr) view->StopMovement();
    if (widget && widget->IsInteractable()) {
        pointer.widget = widget;
        if (auto* canvas = CanvasThatShows(widget->Owner()))
            pointer.held = widget->Owner().PointToLocal(canvas->ToWorld(touch.position));
        widget->SetPressed(true);
    }
    size_t index = s_state->pointers.size();
    s_state->pointers.push_back(pointer);
    Tell(FindHandler(pressed, HookPointer), HookPointer, &Component::OnPointerDown, s_state->pointers[index].event);
}

void LetGo(Pointer& pointer)
{
    if (pointer.widget) pointer.widget->SetPressed(false);
    pointer.widget = nullptr;
}

// Who still swipes when a dialog comes presses none of its buttons. Thumbs wander a little when they tap.
constexpr float kSwipe = 3; // drag thresholds: 6 mm

// Who holds a button in the list that another finger scrolls presses it only where it still lies under his own.
void NoteScrolling(const Pointer& dragging)
{
    for (auto& other : s_state->pointers)
        if (other.event.finger != dragging.event.finger && other.widget && dragging.drag)
            other.scrolled |= other.widget->Owner().IsBelow(*dragging.drag);
}

void Move(Pointer& pointer, const Touch& touch)
{
    pointer.event.position = touch.position;
    pointer.event.delta = touch.delta;
    float way = Distance(touch.position, pointer.event.pressPosition);
    if (way > kSwipe * float(Pointers::DragThreshold())) LetGo(pointer);
    if (touch.delta == Vector2() || !pointer.drag) return;
    if (!pointer.dragging) {
        if (way < float(Pointers::DragThreshold())) return;
        pointer.dragging = true;
        LetGo(pointer);
        Tell(pointer.drag, HookDrag, &Component::OnDragBegin, pointer.event);
    }
    NoteScrolling(pointer);
    Tell(pointer.drag, HookDrag, &Component::OnDrag, pointer.event);
}

// A button gives way under a finger, or rolls on with its list, and the finger may stand beside it by now: so the point
// of it that was held counts.
bool IsStillOver(const Widget& widget, const Pointer& pointer)
{
    if (pointer.scrolled) return Pointers::WidgetAt(pointer.event.position) == &widget;
    auto* canvas = CanvasThatShows(widget.Owner());
    if (!canvas) return false;
    Vector2 moved = pointer.event.position - pointer.event.pressPosition;
    return Pointers::WidgetAt(canvas->ToPixels(widget.Owner().PointToWorld(pointer.held)) + moved) == &widget;
}

void Release(Pointer& pointer, bool cancelled)
{
    if (pointer.dragging) Tell(pointer.drag, HookDrag, &Component::OnDragEnd, pointer.event);
    auto widget = pointer.widget;
    LetGo(pointer);
    pointer.over = true;
    if (cancelled || !widget || !widget->IsInteractable()) return;
    if (IsStillOver(*widget, pointer)) Guard(widget->GetType().Name(), [&] { widget->Press(); });
}

void Route()
{
    for (auto& touch : Input::Touches()) {
        if (touch.phase == TouchPhase::Began) {
            Press(touch);
            continue;
        }
        for (size_t i = 0; i < s_state->pointers.size(); ++i) {
            // A copy: handlers may press widgets that look at pointers.
            Pointer pointer = s_state->pointers[i];
            if (pointer.event.finger != touch.finger || pointer.over) continue;
            Move(pointer, touch);
            if (touch.IsOver()) Release(pointer, touch.phase == TouchPhase::Cancelled);
            s_state->pointers[i] = pointer;
        }
    }
    std::erase_if(s_state->pointers, [](auto& pointer) { return pointer.over; });
}

const FramePart s_eventParts[] = {
    {Phase::Pointer, "pointers", &Route},
    {Phase::Pointer, "text fields", &TextField::TakeInput, 1},
};
} // namespace

void EventSystem::OnEnable() { s_state->system = this; }

namespace Pointers {

Ref<SceneObject> Hit(Vector2 pixel)
{
    auto& trees = CanvasTree::All();
    for (size_t i = trees.size(); i-- > 0;)
        if (auto* node = trees[i]->Hit(pixel)) return node->object;
    return nullptr;
}

Ref<Widget> WidgetAt(Vector2 pixel)
{
    auto hit = Hit(pixel);
    return hit ? hit->GetAbove<Widget>() : nullptr;
}

std::optional<Vector2> CentreOf(const SceneObject& object)
{
    auto* canvas = CanvasThatShows(object);
    if (!canvas || !object.GetRect()) return std::nullopt;
    Vector2 centre = object.GetRect()->GetRect().Centre();
    return canvas->ToPixels(object.PointToWorld({centre.x, centre.y, 0}));
}

int DragThreshold() { return s_state->system ? s_state->system->dragThreshold : 10; }

void Scroll(Vector2 pixel, float notches)
{
    for (auto object = Hit(pixel); object; object = object->Parent())
        if (auto view = object->Get<ScrollView>(); view && view->IsActiveAndEnabled() && view->Turn(notches)) return;
}

} // namespace Pointers

} // namespace engine
