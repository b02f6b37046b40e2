// TimeScaler: the engine's time scale is the product of four factors. It is applied after each frame's updates and at
// once when Game or Pause is written.
#pragma once
#include "game/core/scene_singleton.h"

namespace Krell {

class TimeScaler : public SceneSingleton<TimeScaler> {
    TYPE(TimeScaler)
public:
    static float Game();
    static void SetGame(float factor);
    static float Pause(); // 0 while the run is paused
    static void SetPause(float factor);
    static float System(); // as authored; 1 while there is no scaler

    void FreezeGame() { m_gamePlayScale = 0; } // these two count from the end of the frame
    void UnfreezeGame() { m_gamePlayScale = 1; }

    void OnEnable() override;
    void OnAfterFrame() override { SetTimeScale(); }

private:
    void SetTimeScale();
    float m_systemScale = 1, m_gamePlayScale = 1;
};

} // namespace Krell
