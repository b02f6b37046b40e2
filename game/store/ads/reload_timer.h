// ReloadTimer: says when an advert should be loaded again: at once after one was shown and after a first failure, then
// 4, 8, 16, 32 and 64 seconds after each further one. In scaled time.
#pragma once
#include "game/store/ads/ad_provider.h"

namespace Krell {

class ReloadTimer : public AdvertPart {
public:
    explicit ReloadTimer(float scale = 1) : m_scale(scale) {}
    Signal<> Load; // it is time to

    void Enable(); // the first load comes after 4 s; at once when it was disabled before
    void Disable();
    void Reload(bool success); // how the last one ended
    void Reset() { m_retryAttempt = 0; }

private:
    static constexpr int RetryCap = 6;
    Routine LoadLater();

    const float m_scale;
    RoutineHandle m_wait;
    int m_retryAttempt = 1;
    bool m_isEnabled = false;
};

} // namespace Krell
