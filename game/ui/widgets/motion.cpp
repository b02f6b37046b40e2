#include "game/ui/widgets/motion.h"
#include "engine/ui/widget.h"
#include "game/foundation/game_clock.h"

namespace Krell {

DESCRIBE(PressMotion, Component) { MEMBERS(m_pressedScale) }
DESCRIBE(EntranceMotion, Component) { MEMBERS(m_offset, m_fromScale, m_delay, m_duration) }

void PressMotion::OnCreate() { m_scale = Owner().LocalScale(); }

void PressMotion::OnFrame()
{
    auto widget = Get<engine::Widget>();
    float target = widget && widget->IsPressed() ? m_pressedScale : 1;
    if (m_share == target && m_speed == 0) return;
    constexpr float kStiffness = 900, kDamping = 34, kStep = 1 / 240.0f;
    for (float left = TimeDelta::Independent(); left > 0; left -= kStep) {
        m_speed += ((target - m_share) * kStiffness - m_speed * kDamping) * kStep;
        m_share += m_speed * kStep;
    }
    if (std::abs(target - m_share) < 0.001f && std::abs(m_speed) < 0.02f) {
        m_share = target;
        m_speed = 0;
    }
    Owner().SetLocalScale(m_scale * m_share);
}

void PressMotion::Rest()
{
    m_share = 1;
    m_speed = 0;
    Owner().SetLocalScale(m_scale);
}

void EntranceMotion::OnCreate()
{
    m_scale = Owner().LocalScale();
    if (auto* rect = Owner().GetRect()) m_place = rect->AnchoredPosition();
}

void EntranceMotion::OnEnable()
{
    m_time = 0;
    Show(0);
}

void EntranceMotion::OnFrame()
{
    float end = m_delay + m_duration;
    if (m_time >= end) return;
    m_time += TimeDelta::Independent();
    Show(m_duration > 0 ? Clamp01((m_time - m_delay) / m_duration) : float(m_time >= end));
}

// Quick at first, then settling; a growing object goes a little too far on the way.
void EntranceMotion::Show(float share)
{
    float left = 1 - share, settled = 1 - left * left * left;
    constexpr float kOvershoot = 1.4f;
    float grown = 1 - left * left * (left * (kOvershoot + 1) - kOvershoot);
    if (auto* rect = Owner().GetRect()) rect->SetAnchoredPosition(m_place + m_offset * (1 - settled));
    Owner().SetLocalScale(m_scale * (m_fromScale + (1 - m_fromScale) * grown));
}

} // namespace Krell
