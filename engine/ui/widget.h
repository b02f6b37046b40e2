// Widgets: what a player operates. A widget is interactable only when its own flag and every canvas group above allow
// it. Its own flag alone makes it look disabled, so that a page that fades in keeps its colours.
#pragma once
#include "engine/objects/callback_list.h"
#include "engine/objects/component.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer_event.h"

namespace engine {

class Widget : public Component {
    TYPE(Widget)
public:
    bool interactable = true;
    Ref<Graphic> target; // tinted by the state; the first graphic on the object when not set
    Colour normalColour, pressedColour{0.8f, 0.8f, 0.8f}, disabledColour{0.75f, 0.75f, 0.75f, 0.55f};

    bool IsInteractable() const; // active, enabled, and allowed by all
    bool IsPressed() const { return m_pressed; }
    // As a click of the player, also when it is not interactable.
    virtual void Press() {}

    void OnDisable() override { m_pressed = false; }

    // For the event system and the canvas.
    void SetPressed(bool pressed) { m_pressed = pressed; }
    void TintTarget();

private:
    bool m_pressed = false;
};

class Button : public Widget {
    TYPE(Button)
public:
    CallbackList onClick; // code may add to it, remove from it and take it over

    void Press() override { onClick.Fire(); }
    void OnPointerDown(PointerEvent&) override {} // derived buttons call it before what they add
};

class Toggle;

// Of its toggles at most one is on.
class ToggleGroup : public Component {
    TYPE(ToggleGroup)
public:
    bool allowNone = false; // a tap may switch off the one that is on

    bool AnyOn() const;
    Ref<Toggle> On() const; // the one that is on
    void AllOff();          // also without allowNone

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> m_toggles;
};

class Toggle : public Widget {
    TYPE(Toggle)
public:
    Ref<ToggleGroup> group;
    Ref<SceneObject> mark, offMark; // shown while it is on, or off
    CallbackList onChanged;         // with the new value

    bool IsOn() const { return m_on; }
    void SetOn(bool on); // notifies when it changes, like a tap
    void SetOnSilently(bool on);
    void Notify() { onChanged.Fire(m_on); }

    void Press() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class ToggleGroup;
    void ShowMarks();
    bool m_on = false;
};

// A number by hand, from left to right.
class Slider : public Widget {
    TYPE(Slider)
public:
    float minimum = 0, maximum = 1;
    bool wholeNumbers = false;
    Ref<SceneObject> fill, handle; // rectangles: the one ends at the value, the other stands there
    CallbackList onChanged;        // with the new value

    float Value() const { return m_value; }
    void SetValue(float value); // cut to the limits; notifies when it changes

    void OnStart() override { ShowValue(); }
    void OnPointerDown(PointerEvent& event) override { Follow(event); }
    void OnDragBegin(PointerEvent&) override {}
    void OnDrag(PointerEvent& event) override { Follow(event); }

private:
    void Follow(const PointerEvent& event);
    void ShowValue();
    float m_value = 0;
};

} // namespace engine
