// QXPluginController: starts the platform systems, and tells them when the game pauses, goes on and quits.
#pragma once
#include "game/core/scene_singleton.h"

namespace Krell {

// A system of a higher floor that the controller starts with the program, and tells when it is paused and resumed:
//
//     static const PluginSystem s_tracker([] { Tracker::Instance(); }, [](bool paused) { ... });
class PluginSystem {
public:
    PluginSystem(void (*start)(), void (*pause)(bool)) : m_start(start), m_pause(pause), m_next(s_first) { s_first = this; }
    static void StartAll();
    static void PauseAll(bool paused);

private:
    void (*m_start)();
    void (*m_pause)(bool);
    const PluginSystem* m_next;
    static inline constinit const PluginSystem* s_first = nullptr;
};

class QXPluginController : public SceneSingleton<QXPluginController> {
    TYPE(QXPluginController)
public:
    static Signal<>& OnGameApplicationQuit();

    void OnStart() override;
    void OnFrame() override;
    void OnPause(bool paused) override;
    void OnQuit() override;
};

} // namespace Krell
