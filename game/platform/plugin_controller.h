// QXPluginController: starts the platform systems and fires the lifecycle actions.
//
// So far: the actions, the saving on pause, and the notice that the game quits.
#pragma once
#include "game/core/scene_singleton.h"

namespace Krell {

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
