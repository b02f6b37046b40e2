#include "game/services/notification_manager.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

DESCRIBE(NotificationManager, SingletonComponent) { MEMBERS(Event_PlayerStateCreated) }

void NotificationManager::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateCreated", this); }
void NotificationManager::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

void NotificationManager::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    // Neither asked for nor granted yet: all switches are off.
    auto& profile = writer->PlayerState();
    for (auto& type : EnumOf<NotificationType>().Members())
        profile.SetNotificationEnabled(NotificationType(type.value), false);
    profile.SetInGameNotificationPromptShown(false);
    profile.SetDeviceNotificationPromptShown(false);
}

} // namespace Krell
