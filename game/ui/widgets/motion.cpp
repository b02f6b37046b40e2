#include "game/ui/widgets/motion.h"
#include "engine/base/number.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/text_of.h"
#include <numbers>

namespace Krell {

DESCRIBE(PressMotion, Component) { MEMBERS(m_pressedScale) }
DESCRIBE(EntranceMotion, Component) { MEMBERS(m_offset, m_fromScale, m_delay, m_duration) }
DESCRIBE(IdleMotion, Component) { MEMBERS(m_turn, m_sway, m_swayPause) }
DESCRIBE(BreathingMotion, Component) { MEMBERS(m_depth, m_seconds) }
DESCRIBE(CountUpMotion, Component) { MEMBERS(m_duration) }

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

void IdleMotion::OnFrame()
{
    m_time += TimeDelta::Independent();
    constexpr float kBout = 0.7f, kSwings = 3; // seconds of one bout, and how often it swings
    float inBout = std::fmod(m_time, kBout + m_swayPause) / kBout;
    float sway = inBout < 1 ? std::sin(inBout * kSwings * 2 * std::numbers::pi_v<float>) * (1 - inBout) : 0;
    float angle = std::fmod(m_time * m_turn, 360.0f) + m_sway * sway;
    if (angle != Owner().LocalEulerAngles().z) Owner().SetLocalEulerAngles({0, 0, angle});
}

void BreathingMotion::OnFrame()
{
    m_time = std::fmod(m_time + TimeDelta::Independent(), m_seconds);
    float full = m_depth * (1 - std::cos(m_time / m_seconds * 2 * std::numbers::pi_v<float>)) / 2;
    Owner().SetLocalScale({m_scale.x * (1 - full / 3), m_scale.y * (1 + full), m_scale.z});
}

void CountUpMotion::OnEnable()
{
    auto text = Get<engine::Text>();
    std::string digits = text ? text->text : "";
    std::erase_if(digits, [](char sign) { return sign < '0' || sign > '9'; });
    m_number = Parse<int64_t>(digits).value_or(0);
    if (!text || NumberText(m_number) != text->text) m_number = 0; // a name, or a number with a unit
    m_time = 0;
    if (m_number > 1) Show(0);
}
void CountUpMotion::OnFrame()
{
    if (m_number <= 1 || m_time >= m_duration) return;
    m_time += TimeDelta::Independent();
    Show(std::min(1.0f, m_time / m_duration));
}
void CountUpMotion::OnDisable()
{
    if (m_number > 1) Show(1);
}
void CountUpMotion::Show(float share)
{
    float left = 1 - share;
    if (auto text = Get<engine::Text>())
        text->text = NumberText(share < 1 ? int64_t(double(m_number) * (1 - left * left)) : m_number);
}

} // namespace Krell
