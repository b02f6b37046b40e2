#include "engine/ui/safe_area.h"
#include "engine/device/device.h"
#include "engine/ui/canvas.h"

namespace engine {

DESCRIBE(SafeArea, Component) {}

void SafeArea::OnCreate()
{
    auto& rect = Owner().MakeRect();
    m_authoredMin = rect.OffsetMin();
    m_authoredMax = rect.OffsetMax();
}

void SafeArea::Fit()
{
    auto canvas = GetAbove<Canvas>();
    if (!canvas) return;
    auto& device = Device();
    float units = 1 / canvas->PixelsPerUnit();
    auto& rect = *Owner().GetRect();
    Vector2 min = m_authoredMin, max = m_authoredMax;
    if (rect.AnchorMin().x != rect.AnchorMax().x) {
        min.x += device.safeLeft * units;
        max.x -= device.safeRight * units;
    }
    if (rect.AnchorMin().y != rect.AnchorMax().y) {
        min.y += device.safeBottom * units;
        max.y -= device.safeTop * units;
    }
    if (min != rect.OffsetMin() || max != rect.OffsetMax()) rect.SetOffsets(min, max);
}

} // namespace engine
