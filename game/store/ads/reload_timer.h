// ReloadTimer: says when an advert should be loaded again: at once after one was shown and after a first failure, then
// 4, 8, 16, 32 and 64 seconds after each further one. In scaled time.
#pragma once
#include "engine/base/signal.h"
#include "game/namespaces.h"

namespace Krell {

class ReloadTimer : public Object {
    TYPE(ReloadTimer)
public:
    explicit ReloadTimer(float scale = 1) : m_scale(scale) {}
    Signal<> Load; // it is time to

    void Enable(); // the first load comes after 4 s; at once when it was disabled before
    void Disable();
    void Reload(bool success); // how the last one ended
    void Reset() { m_retryAttempt = 0; }
    void UpdateTimeInterval() { m_retryAttempt = std::min(m_retryAttempt + 1, LoadDelayCount - 1); }
    int RetryAttempt() const { return m_retryAttempt; }
    static constexpr int LoadDelayCount = 6; // 2, 4, 8 ... seconds

private:
    Routine LoadLater();

    const float m_scale;
    RoutineHandle m_wait;
    int m_retryAttempt = 1;
    bool m_isEnabled = false;
};

} // namespace Krell
