// FramePlan: when the next frame begins. It keeps a beat of its own and not a distance from the last frame: sleeps end
// late, and added up that would slip behind the screen's beat and show a frame twice every few seconds.
#pragma once
#include <algorithm>
#include <cmath>

namespace engine {

class FramePlan {
public:
    explicit FramePlan(double now) : m_due(now) {}

    // Of a frame. Sixty a second are some more where the screen couldn't show them evenly: 75, or 72 of its 144.
    static double Length(int target, double screenRate)
    {
        if (target < 60 || screenRate < 60) return 1.0 / std::clamp(target, 1, 60);
        return 1 / std::max(60.0, screenRate / std::floor(screenRate / 60 + 0.05));
    }

    // How long to sleep before the frame. All in seconds.
    double Wait(double now, double frame)
    {
        if (m_due - now > frame * 0.1) return m_due - now;
        m_due = std::min(m_due, now); // the screen is a little quicker than the plan
        return 0;
    }
    void Begin(double now, double frame) { m_due = std::max(m_due, now - frame / 2) + frame; }

private:
    double m_due;
};

} // namespace engine
