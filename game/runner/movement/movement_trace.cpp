#include "game/runner/movement/movement_trace.h"
#include "engine/base/format.h"

namespace Krell {

void MovementTrace::Add(const Step& step)
{
    if (m_steps.size() < kKept)
        m_steps.push_back(step);
    else
        m_steps[m_next] = step;
    m_next = (m_next + 1) % kKept;
}

const MovementTrace::Step& MovementTrace::FromLast(size_t back) const
{
    return m_steps.at((m_next + kKept - 1 - back) % kKept);
}

std::string MovementTrace::ToText(size_t count) const
{
    std::string text;
    for (size_t back = std::min(count, Size()); back-- > 0;) text += FromLast(back).ToText() + "\n";
    return text;
}

std::string MovementTrace::Step::ToText() const
{
    static constexpr const char* lanes[] = {"Left", "Middle", "Right"};
    char text[200];
    std::snprintf(text, sizeof text, "frame %6u  z %8.2f  x %5.2f  y %6.2f  %+5.2f  %-20.*s %s", unsigned(frame),
                  position.z, position.x, position.y, height, int(state.size()), state.data(), lanes[lane]);
    std::string line = text;
    if (target != lane) line += std::string(">") + lanes[target];
    std::snprintf(text, sizeof text, "  speed %.1f", speed);
    line += text;
    if (changingLanes) line += "  changing";
    if (rolling) line += "  rolling";
    if (overGap) line += "  gap";
    if (!laneValid) line += "  nothing below";
    return line;
}

} // namespace Krell
