// NotificationManager: which notifications a new profile allows. NotificationScheduler plans them.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class NotificationManager : public SceneSingleton<NotificationManager> {
    TYPE(NotificationManager)
public:
    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
};

} // namespace Krell
