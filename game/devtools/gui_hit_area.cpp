#include "game/devtools/gui_hit_area.h"
#include "engine/gui/gui.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer_event.h"
#include "game/run/input/simple_gesture_monitor.h"

namespace Krell {

DESCRIBE(GuiHitArea, HitArea)
{
    ORDER(-99) // between the gestures and whoever reads them
    MEMBERS(m_everywhere)
}

bool GuiHitArea::IsHit(Vector2 point) const
{
    if (m_everywhere) return true;
    auto canvas = GetAbove<Canvas>();
    if (!canvas || Gui::Items().empty()) return false;
    Vector2 pixel = canvas->ToPixels(Owner().PointToWorld({point.x, point.y, 0}));
    return std::ranges::any_of(Gui::Items(), [&](auto& item) { // an area is only a place for others
        return item.kind != GuiKind::Area && item.kind != GuiKind::DragStrip && item.rect.Contains(pixel);
    });
}

void GuiHitArea::OnPointerDown(PointerEvent& event) { m_fingers.push_back(event.finger); }

void GuiHitArea::OnInput()
{
    if (m_fingers.empty()) return;
    SimpleGestureMonitor::Instance().ResetGestureFlags(); // it watches all fingers, wherever they are
    std::erase_if(m_fingers, [](int finger) {
        auto touch = std::ranges::find(Input::Touches(), finger, &Touch::finger);
        return touch == Input::Touches().end() || touch->IsOver();
    });
}

} // namespace Krell
