// PauseSystem: stops the run and shows the pause page.
//
// So far without the countdown before the run goes on.
#pragma once
#include "game/core/scene_singleton.h"

namespace Krell {

class PauseSystem : public SceneSingleton<PauseSystem> {
    TYPE(PauseSystem)
public:
    bool IsPaused() const { return m_paused; }
    bool CanQuit() const { return m_canQuit; } // whether the pause page offers to end the run
    void RequestPause(bool canQuit);
    void RequestUnpause();

    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_EndRunning(const Value&, const Value&);
    void Event_StartRunning();
    void SetPaused(bool paused);
    bool m_paused = false, m_canQuit = true;
};

} // namespace Krell
