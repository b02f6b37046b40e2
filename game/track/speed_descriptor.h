// SpeedDescriptor: how a run gets faster and harder. An ordered list of levels, each lasting some seconds of progress
// and leading from one speed to another; the level is also what the choice of track pieces goes by.
#pragma once
#include "engine/maths/curve.h"
#include "game/namespaces.h"

namespace Velox::Utils {
REFLECTED_NAMESPACE("Velox.Utils")

class SpeedDescriptor : public Component {
    TYPE(SpeedDescriptor)
public:
    struct SpeedHolder {
        Curve m_ProgressCurve;                // over 0 to 1
        float m_minSpeed = 0, m_MaxSpeed = 0; // units a second
        float m_Duration = 1;                 // seconds of progress
    };

    void IncreaseProgress(float amount) { m_progress += amount; }
    void ResetProgress() { m_progress = 0; }
    float GetProgress() const { return m_progress; }
    float GetNeededProgressForLevel(int level) const; // where it starts
    float GetMaxProgress() const { return GetNeededProgressForLevel(int(m_speeds.size())); }

    // The last level has no end: its local progress goes on beyond its duration.
    int GetProgressLevelWithExtraProgress(float extra, float& localProgress) const
    {
        return GetLevelAtProgress(m_progress + extra, localProgress);
    }
    int GetProgressLevel(float& localProgress) const { return GetProgressLevelWithExtraProgress(0, localProgress); }
    float GetSpeed() const { return GetSpeedAtProgress(m_progress); }
    float GetSpeedAtProgress(float progress) const;     // there must be a level
    void SetProgressToLevel(int level, bool fromStart); // else as far into it as into the present one

    int m_overrideLevel = -1; // what the developer tools pin the progress to; -1: nothing
    std::vector<SpeedHolder> m_speeds;
    float m_progress = 0; // seconds

private:
    int GetLevelAtProgress(float progress, float& localProgress) const;
};
RECORD(SpeedDescriptor::SpeedHolder, m_ProgressCurve, m_minSpeed, m_MaxSpeed, m_Duration)

} // namespace Velox::Utils
