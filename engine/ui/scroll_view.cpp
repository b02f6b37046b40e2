#include "engine/ui/scroll_view.h"
#include "engine/app/time.h"
#include "engine/log/guard.h"
#include "engine/ui/canvas.h"

namespace engine {

DESCRIBE(ScrollView, Component)
{
    MEMBERS(content, viewport, horizontal, vertical, elastic, deceleration, onChanged, StopMovement)
    PROPERTY(position, Position, SetPosition)
}

SceneObject& ScrollView::Viewport() const { return viewport ? *viewport : Owner(); }

Rect ScrollView::ContentInView() const
{
    auto& view = Viewport();
    if (!content || !content->GetRect()) return {};
    Rect rect = content->GetRect()->GetRect();
    // Turned contents don't scroll, so places and scales are enough; they stay exact for very long lists.
    for (auto object = content; object && object != &view; object = object->Parent()) {
        Vector3 scale = object->LocalScale(), at = object->LocalPosition();
        rect = {rect.x * scale.x + at.x, rect.y * scale.y + at.y, rect.width * scale.x, rect.height * scale.y};
    }
    return rect;
}

static float Gap(float contentMin, float contentMax, float viewMin, float viewMax, bool restAtMax)
{
    if (contentMax - contentMin <= viewMax - viewMin) return restAtMax ? viewMax - contentMax : viewMin - contentMin;
    if (contentMin > viewMin) return viewMin - contentMin;
    if (contentMax < viewMax) return viewMax - contentMax;
    return 0;
}

Vector2 ScrollView::Beyond(Rect c) const
{
    Rect v = Viewport().GetRect() ? Viewport().GetRect()->GetRect() : Rect();
    return {horizontal ? Gap(c.x, c.XMax(), v.x, v.XMax(), false) : 0,
            vertical ? Gap(c.y, c.YMax(), v.y, v.YMax(), true) : 0};
}

void ScrollView::MoveContent(Vector2 by)
{
    if (by == Vector2() || !content || !content->GetRect()) return;
    content->GetRect()->SetAnchoredPosition(content->GetRect()->AnchoredPosition() + by);
}

// --- positions ------------------------------------------------------------------------------------------------------

Vector2 ScrollView::Position() const
{
    if (!Viewport().GetRect()) return {0, 1};
    Rect c = ContentInView(), v = Viewport().GetRect()->GetRect();
    float hiddenX = c.width - v.width, hiddenY = c.height - v.height;
    return {hiddenX > 0.01f ? (v.x - c.x) / hiddenX : 0, hiddenY > 0.01f ? (v.y - c.y) / hiddenY : 1};
}

void ScrollView::Set(int axis, float position)
{
    if (!Viewport().GetRect()) return;
    Rect c = ContentInView(), v = Viewport().GetRect()->GetRect();
    float hidden = axis == 0 ? c.width - v.width : c.height - v.height;
    if (hidden <= 0.01f) return;
    if (axis == 0)
        MoveContent({v.x - position * hidden - c.x, 0});
    else
        MoveContent({0, v.y - position * hidden - c.y});
}
void ScrollView::SetHorizontalPosition(float position)
{
    m_velocity.x = 0;
    Set(0, position);
}
void ScrollView::SetVerticalPosition(float position)
{
    m_velocity.y = 0;
    Set(1, position);
}
void ScrollView::SetPosition(Vector2 position)
{
    SetHorizontalPosition(position.x);
    SetVerticalPosition(position.y);
}

// --- drags ----------------------------------------------------------------------------------------------------------

void ScrollView::OnDragBegin(PointerEvent& event)
{
    if (m_finger >= 0) return;
    m_finger = event.finger;
    m_start = ContentInView();
    m_last = {m_start.x, m_start.y};
    m_dragged = {};
}

void ScrollView::OnDrag(PointerEvent& event)
{
    if (event.finger != m_finger || !Viewport().GetRect()) return;
    auto canvas = Viewport().GetAbove<Canvas>();
    while (canvas && canvas->Owner().Parent() && canvas->Owner().Parent()->GetAbove<Canvas>())
        canvas = canvas->Owner().Parent()->GetAbove<Canvas>();
    m_dragged += event.delta / (canvas ? canvas->PixelsPerUnit() : 1);
    Rect view = Viewport().GetRect()->GetRect(), now = ContentInView(), wanted = m_start;
    wanted.x += horizontal ? m_dragged.x : 0;
    wanted.y += vertical ? m_dragged.y : 0;
    Vector2 gap = Beyond(wanted);
    wanted.x += gap.x;
    wanted.y += gap.y;
    if (elastic) {
        auto stretch = [](float over, float length) { // never more than the length of the view
            return over == 0
                       ? 0
                       : std::copysign((1 - 1 / (std::abs(over) * 0.55f / std::max(1.f, length) + 1)) * length, over);
        };
        wanted.x -= stretch(gap.x, view.width);
        wanted.y -= stretch(gap.y, view.height);
    }
    MoveContent({wanted.x - now.x, wanted.y - now.y});
}

void ScrollView::OnDragEnd(PointerEvent& event)
{
    if (event.finger == m_finger) m_finger = -1;
}

bool ScrollView::Turn(float notches)
{
    if (m_finger >= 0 || !Viewport().GetRect()) return false;
    Rect view = Viewport().GetRect()->GetRect(), now = ContentInView(), wanted = now;
    if (vertical)
        wanted.y -= notches * view.height / 8;
    else
        wanted.x += notches * view.width / 8;
    Vector2 step = Vector2(wanted.x, wanted.y) + Beyond(wanted) - Vector2(now.x, now.y);
    if (step.Length() < 0.01f) return false;
    m_velocity = {};
    MoveContent(step);
    return true;
}

void ScrollView::OnDisable()
{
    m_finger = -1;
    m_velocity = {};
}

// --- the frame ------------------------------------------------------------------------------------------------------

void ScrollView::OnAfterFrame()
{
    if (!content || !content->GetRect() || !Viewport().GetRect()) return;
    float seconds = std::min(Time::UnscaledDelta(), 0.1f);
    Rect now = ContentInView();
    if (m_finger >= 0) {
        if (seconds > 0) {
            Vector2 speed = (Vector2(now.x, now.y) - m_last) / seconds;
            m_velocity = Lerp(m_velocity, speed, seconds * 10);
        }
        m_last = {now.x, now.y};
    } else if (seconds > 0) {
        Vector2 gap = Beyond(now), step;
        for (int axis : {0, 1}) {
            float& speed = axis == 0 ? m_velocity.x : m_velocity.y;
            float& move = axis == 0 ? step.x : step.y;
            float over = axis == 0 ? gap.x : gap.y;
            if (over != 0) { // back to the end, quickly and without overshoot
                speed = 0;
                move = !elastic || std::abs(over) < 0.5f ? over : over * (1 - std::exp(-seconds * 14));
            } else if (speed != 0) {
                speed *= std::pow(deceleration, seconds);
                if (std::abs(speed) < 1) speed = 0;
                move = speed * seconds;
            }
        }
        if (step != Vector2()) {
            MoveContent(step);
            now.x += step.x;
            now.y += step.y;
        }
    }
    Rect view = Viewport().GetRect()->GetRect();
    if (now == m_toldContent && view == m_toldView) return;
    m_toldContent = now;
    m_toldView = view;
    onChanged.Fire(Position());
}

} // namespace engine
