#include "game/devtools/gui_hit_area.h"
#include "engine/gui/gui.h"
#include "engine/ui/canvas.h"

namespace Krell {

DESCRIBE(GuiHitArea, HitArea) {}

bool GuiHitArea::IsHit(Vector2 point) const
{
    auto canvas = GetAbove<Canvas>();
    if (!canvas || Gui::Items().empty()) return false;
    Vector2 pixel = canvas->ToPixels(Owner().PointToWorld({point.x, point.y, 0}));
    return std::ranges::any_of(Gui::Items(), [&](auto& item) { // an area is only a place for others
        return item.kind != GuiKind::Area && item.kind != GuiKind::DragStrip && item.rect.Contains(pixel);
    });
}

} // namespace Krell
