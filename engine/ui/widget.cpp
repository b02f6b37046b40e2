/*
 * Works out whether a widget may be used and how it is tinted, and keeps the state of toggles and
 * sliders. A toggle is in its group's list from OnEnable() to OnDisable(), and SetOn() asks that
 * list which other one to switch off. A slider turns a pointer position into a value and the value
 * into anchors. State and looks are set before listeners are told.
 */
#include "engine/ui/widget.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_tree.h"

namespace engine {

DESCRIBE(Widget, Component) { MEMBERS(interactable, target, normalColour, pressedColour, disabledColour, Press) }
DESCRIBE(Button, Widget) { MEMBERS(onClick) }
DESCRIBE(ToggleGroup, Component) { MEMBERS(allowNone, AllOff) }
DESCRIBE(Toggle, Widget)
{
    MEMBER_AS(on, m_on)
    WRITTEN_BY(on, SetOn)
    MEMBERS(group, mark, offMark, onChanged, Notify)
}
DESCRIBE(Slider, Widget)
{
    MEMBER_AS(value, m_value)
    WRITTEN_BY(value, SetValue)
    MEMBERS(minimum, maximum, wholeNumbers, fill, handle, onChanged)
}

// --- widget ---------------------------------------------------------------------------------------------------------

bool Widget::IsInteractable() const
{
    if (!interactable || !IsActiveAndEnabled()) return false;
    // The walk begins at the own object, and a group that is disabled forbids nothing.
    for (auto object = Ref<SceneObject>(&Owner()); object; object = object->Parent())
        for (auto& component : object->Components())
            if (auto* group = detail::CastObject<CanvasGroup>(*component);
                group && group->IsEnabled() && !group->interactable)
                return false;
    return true;
}

void Widget::TintTarget()
{
    auto graphic = target ? target : Get<Graphic>();
    if (graphic) graphic->tint = !interactable ? disabledColour : m_pressed ? pressedColour : normalColour;
}

// --- toggle ---------------------------------------------------------------------------------------------------------

bool ToggleGroup::AnyOn() const { return bool(On()); }

Ref<Toggle> ToggleGroup::On() const
{
    for (auto& toggle : m_toggles)
        if (toggle && toggle->IsOn()) return toggle;
    return nullptr;
}

void ToggleGroup::AllOff()
{
    auto toggles = m_toggles; // listeners may switch some off
    for (auto& toggle : toggles) {
        if (!toggle || !toggle->IsOn()) continue;
        toggle->SetOnSilently(false);
        toggle->Notify();
    }
}

void Toggle::SetOnSilently(bool on)
{
    m_on = on;
    if (WasCreated()) ShowMarks();
}

void Toggle::SetOn(bool on)
{
    if (on == m_on) return;
    // A toggle that isn't active isn't in the list; OnEnable() settles its place in the group.
    if (group && IsActiveAndEnabled()) {
        if (!on && !group->allowNone) return; // one of the group stays on
        // Asked before the own flag changes, or On() might find this toggle.
        auto before = group->On();
        SetOnSilently(on);
        // Both flags are right before the first listener runs. With A on and B tapped: B on, A
        // off, A notifies, B notifies.
        if (on && before) {
            before->SetOnSilently(false);
            before->Notify();
        }
    } else
        SetOnSilently(on);
    Notify();
}

void Toggle::Press() { SetOn(!m_on); }

void Toggle::OnEnable()
{
    ShowMarks();
    if (!group) return;
    // Asked before joining, so that this toggle doesn't give way to itself.
    auto before = group->On();
    if (before && m_on) SetOnSilently(false); // the one that was there first
    group->m_toggles.push_back(this);
}

void Toggle::OnDisable()
{
    Widget::OnDisable();
    // m_on stays as it is, so a toggle that comes back may find another one on and give way.
    if (group) std::erase_if(group->m_toggles, [this](auto& t) { return !t || t == this; });
}

void Toggle::ShowMarks()
{
    if (mark) mark->SetActive(m_on);
    if (offMark) offMark->SetActive(!m_on);
}

// --- slider ---------------------------------------------------------------------------------------------------------

void Slider::SetValue(float value)
{
    // std::clamp needs its limits in order; with a maximum below the minimum, the minimum is
    // taken.
    value = std::clamp(value, minimum, std::max(minimum, maximum));
    if (wholeNumbers) value = std::round(value);
    // Compared after rounding: with whole numbers a drag from 3.2 to 3.4 notifies nobody.
    if (value == m_value) return;
    m_value = value;
    ShowValue();
    onChanged.Fire(m_value);
}

void Slider::Follow(const PointerEvent& event)
{
    if (!IsInteractable()) return;
    // The canvas node of this object turns pixels into its space. A rectangle that begins at -100
    // and is 200 wide, with the point at 50, gives 150 / 200 = 0.75, so 7.5 between 0 and 10.
    for (auto* tree : CanvasTree::All())
        for (auto& node : tree->Nodes()) {
            if (node.object != &Owner()) continue;
            auto point = node.FromPixels(event.position);
            Rect rect = Owner().GetRect()->GetRect();
            if (point && rect.width > 0)
                SetValue(minimum + (maximum - minimum) * Clamp01((point->x - rect.x) / rect.width));
            return;
        }
}

void Slider::ShowValue()
{
    float share = maximum > minimum ? Clamp01((m_value - minimum) / (maximum - minimum)) : 0;
    if (auto* rect = fill ? fill->GetRect() : nullptr) {
        rect->SetAnchors({0, rect->AnchorMin().y}, {share, rect->AnchorMax().y});
    }
    if (auto* rect = handle ? handle->GetRect() : nullptr)
        rect->SetAnchors({share, rect->AnchorMin().y}, {share, rect->AnchorMax().y});
}

} // namespace engine
