#include "game/track/speed_descriptor.h"

namespace Velox::Utils {

DESCRIBE(SpeedDescriptor, Component)
{
    MEMBERS(m_overrideLevel, m_speeds)
    STATES(m_progress)
}

float SpeedDescriptor::GetNeededProgressForLevel(int level) const
{
    float needed = 0;
    for (int i = 0; i < level; ++i) needed += m_speeds.at(size_t(i)).m_Duration;
    return needed;
}

int SpeedDescriptor::GetLevelAtProgress(float progress, float& localProgress) const
{
    localProgress = progress;
    int level = 0;
    while (level < int(m_speeds.size()) - 1 && localProgress >= m_speeds[size_t(level)].m_Duration)
        localProgress -= m_speeds[size_t(level++)].m_Duration;
    return level;
}

float SpeedDescriptor::GetSpeedAtProgress(float progress) const
{
    float localProgress;
    auto& level = m_speeds.at(size_t(GetLevelAtProgress(progress, localProgress)));
    float share = level.m_ProgressCurve.Evaluate(level.m_Duration > 0 ? localProgress / level.m_Duration : 1);
    return level.m_minSpeed + share * (level.m_MaxSpeed - level.m_minSpeed);
}

void SpeedDescriptor::SetProgressToLevel(int level, bool fromStart)
{
    float start = GetNeededProgressForLevel(level);
    float duration = m_speeds.at(size_t(level)).m_Duration;
    m_progress = start + (fromStart || duration <= 0 ? 0 : std::fmod(std::max(0.f, m_progress - start), duration));
}

} // namespace Velox::Utils
