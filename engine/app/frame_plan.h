// FramePlan: when the next frame begins. It keeps a beat of its own and not a distance from the last frame: sleeps end
// late, and added up that would slip behind the screen's beat and show a frame twice every few seconds.
#pragma once
#include <algorithm>

namespace engine {

class FramePlan {
public:
    explicit FramePlan(double now) : m_due(now) {}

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
