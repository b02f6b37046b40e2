/*
 * Lets a number be chosen by pressing a button and dragging. The press reaches PointerDown, which
 * remembers the value and the finger's position. From then on OnFrame derives the value from the
 * distance to that position until no touch is left, and Redraw writes it and its neighbours into
 * the texts.
 */
#include "game/ui/widgets/scroll_list.h"
#include "engine/input/input.h"

namespace Velox::UI {

DESCRIBE(ExtendedButton, Button) { MEMBERS(m_pointerDown) }
DESCRIBE(ScrollList, Component)
{
    MEMBERS(m_movementScale, m_inactive, m_scroller, m_buttons, m_minValue, m_maxValue, SetDataLimits, ClampValue)
    PROPERTY(IsClicked, IsClicked, SetIsClicked)
    PROPERTY(CurrentValue, CurrentValue, SetCurrentValue)
    READONLY(ValueSet, ValueSet)
}

void ExtendedButton::OnPointerDown(PointerEvent& event)
{
    Button::OnPointerDown(event);
    m_pointerDown.Fire();
}

void ScrollList::OnEnable()
{
    m_valueSet = false;
    if (m_inactive) m_inactiveText = m_inactive->GetBelow<Text>(true);
    if (m_inactiveText) m_inactiveText->text = "--";
    // Gathered anew each time it is switched on, otherwise the same texts would be listed twice
    // and Redraw would count too far.
    m_activeText.clear();
    for (auto& button : m_buttons)
        if (auto text = button ? button->GetBelow<Text>(true) : nullptr) {
            m_activeText.push_back(text);
            text->text = "--";
        }
    m_button = Get<ExtendedButton>();
    if (m_button) m_button->m_pointerDown.Add(*this, &ScrollList::PointerDown);
}
void ScrollList::OnDisable()
{
    if (m_button) m_button->m_pointerDown.Remove(*this, &ScrollList::PointerDown);
}

std::optional<Vector2> ScrollList::TouchPosition()
{
    for (auto& touch : Input::Touches())
        if (!touch.IsOver()) return touch.position;
    return std::nullopt;
}

void ScrollList::PointerDown()
{
    m_valueSet = m_isClicked = true;
    m_touchedValue = m_currentValue;
    m_touchedPosition = TouchPosition().value_or(Vector2());
    Redraw();
}

void ScrollList::OnFrame()
{
    auto touch = TouchPosition();
    if (!touch)
        m_isClicked = false;
    else if (m_isClicked && touch->y != m_touchedPosition.y) {
        // Counted from the value at the press, not from the current one, so slow movements are not
        // lost to rounding. At 0.05 a pixel, 50 pixels up from 3 add 2.5, cut to 2, and give 5.
        SetCurrentValue(m_touchedValue + int((touch->y - m_touchedPosition.y) * m_movementScale));
        Redraw();
    }
    if (m_inactive) m_inactive->SetActive(!m_isClicked);
    if (m_scroller) m_scroller->SetActive(m_isClicked);
}

void ScrollList::SetDataLimits(int min, int max)
{
    m_minValue = min;
    // A maximum below the minimum is raised to it, since std::clamp requires ordered limits.
    m_maxValue = std::max(min, max);
    ClampValue();
}
void ScrollList::ClampValue()
{
    SetCurrentValue(m_currentValue);
    Redraw();
}

void ScrollList::Redraw()
{
    if (m_valueSet && m_inactiveText) m_inactiveText->text = std::to_string(m_currentValue);
    // The value stands in the middle text, smaller ones before it: five texts at 7 show 5 to 9,
    // and with a maximum of 8 the last stays blank.
    int value = m_currentValue - int(m_activeText.size()) / 2;
    for (auto& text : m_activeText) {
        if (text) text->text = value < m_minValue || value > m_maxValue ? "" : std::to_string(value);
        ++value;
    }
}

} // namespace Velox::UI
