// ScrollList: a number that is chosen by pressing it and dragging up or down. Its neighbours show while the finger is
// down; until the first press it shows "--".
#pragma once
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/ui/namespaces.h"

namespace Velox::UI {

// Also tells when a finger goes down on it.
class ExtendedButton : public Button {
    TYPE(ExtendedButton)
public:
    CallbackList m_pointerDown;
    void OnPointerDown(PointerEvent& event) override;
};

class ScrollList : public Component {
    TYPE(ScrollList)
public:
    bool IsClicked() const { return m_isClicked; } // a finger drags it
    void SetIsClicked(bool clicked) { m_isClicked = clicked; }
    bool ValueSet() const { return m_valueSet; } // pressed at least once since it was switched on
    int CurrentValue() const { return m_currentValue; }
    void SetCurrentValue(int value)
    {
        m_currentValue = std::clamp(value, m_minValue, m_maxValue);
    } // shown with the next change
    void SetDataLimits(int min, int max);
    void ClampValue();

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void PointerDown();
    void Redraw();
    static std::optional<Vector2> TouchPosition();

    float m_movementScale = 0.05f;           // change of the value for each pixel
    Ref<SceneObject> m_inactive, m_scroller; // shown while nothing is dragged, and while something is
    std::vector<Ref<SceneObject>> m_buttons; // their texts show the value and its neighbours
    int m_minValue = 1, m_maxValue = 10;

    Ref<ExtendedButton> m_button;
    Ref<Text> m_inactiveText;
    std::vector<Ref<Text>> m_activeText;
    int m_currentValue = 0, m_touchedValue = 0;
    Vector2 m_touchedPosition;
    bool m_isClicked = false, m_valueSet = false;
};

} // namespace Velox::UI
