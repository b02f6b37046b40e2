// FrameTime: 60 frames a second in menus, and in the run what the device can do.
#pragma once
#include "game/core/scene_singleton.h"

namespace Krell {

class FrameTime : public SceneSingleton<FrameTime> {
    TYPE(FrameTime)
public:
    void ResetTargetFrameRates();
    void DebugOverrideTargetFrameRates(int frameRate); // the physics step stays
    static void ApplyTargetFrameRate(int frameRate);

    void OnCreate() override;

private:
    void Event_MenuSystemOpened() { ApplyTargetFrameRate(m_menuFrameRate); }
    void Event_MenuSystemClosed() { ApplyTargetFrameRate(m_gameFrameRate); }
    int m_gameFrameRate = 60, m_menuFrameRate = 60;
};

} // namespace Krell
