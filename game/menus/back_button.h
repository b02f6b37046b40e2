// The back key: the first page that has an answer to it takes it.
#pragma once
#include "game/core/scene_singleton.h"

namespace Krell {

// On every page, and on whatever else answers the back key.
class AndroidBackButtonTrigger : public Component {
    TYPE(AndroidBackButtonTrigger)
public:
    bool Process(); // true when the press has been dealt with
    // Presses a button below the object that closes, cancels, refuses or agrees, in this order.
    static bool TryToClose(SceneObject& object);
    void OnCreate() override;
    void OnDestroy() override;

private:
    static void AskToLeave();
};

class AndroidBackButtonManager : public SceneSingleton<AndroidBackButtonManager> {
    TYPE(AndroidBackButtonManager)
public:
    static void Register(AndroidBackButtonTrigger& trigger);
    static void Unregister(AndroidBackButtonTrigger& trigger);
    void OnFrame() override;
};

} // namespace Krell
