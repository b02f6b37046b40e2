/*
 * Spaces out advert loads: a reported result either fires Load at once or starts a wait that
 * doubles with the attempt count.
 */
#include "game/store/ads/reload_timer.h"

namespace Krell {

DESCRIBE(ReloadTimer, Object) {}

void ReloadTimer::Enable()
{
    m_isEnabled = true;
    Reload(false);
}
void ReloadTimer::Disable()
{
    m_isEnabled = false;
    m_retryAttempt = 0;
    Routines::Stop(m_wait);
}

void ReloadTimer::Reload(bool success)
{
    Routines::Stop(m_wait);
    if (!m_isEnabled) return;
    if (!success && m_retryAttempt > 0) {
        m_wait = StartRoutine(LoadLater());
        return;
    }
    // Counted before firing, so a listener that reports failure straight away gets the wait.
    m_retryAttempt = success ? 0 : 1;
    Load.Fire();
}

Routine ReloadTimer::LoadLater()
{
    co_await Seconds(m_scale * float(2 << m_retryAttempt));
    Load.Fire();
    UpdateTimeInterval();
}

} // namespace Krell
