// NotificationManager: what the player allows the device to tell him. All notifications of the game pass here, and the
// address for those that the server sends.
//
// The game asks him first (the dialog `notification_prompt`), then the device does, once ever. Before that, and for
// those whose age closes notifications, nothing is planned. The kids' edition has none at all.
//
// The profile knows his answers, so the source stands on a higher floor: game/services/notification_manager.cpp.
#pragma once
#include "game/platform/notification_type.h"
#include "game/platform/notifications.h"

namespace Krell {

class PlayerState;
class PlayerStateWriter;
class QXPropertyList;

class NotificationManager : public SceneSingleton<NotificationManager> {
    TYPE(NotificationManager)
public:
    static bool IsEnabled(); // the device was asked and allows them

    // --- his answers
    static bool TryEnableNotificationScheduling();                  // true when the dialog that asks him is on its way
    static void NotificationResult(bool confirmed);                 // of that dialog
    static void UserRegisteredNotificationSettings(bool isAllowed); // of the device's own question
    // The switch of one kind. NotificationScheduler's also plans what belongs to it.
    static void SetNotificationEnabled(NotificationType kind, bool enabled);

    // --- planning. `fireDate` is UTC; one of the same kind and id takes the place of the earlier one.
    static void ScheduleNotification(const std::string& message, DateTime fireDate, NotificationType kind,
                                     const std::optional<std::string>& id = {},
                                     const NotificationActions& actions = {});
    static void CancelNotifications(NotificationType kind);
    static void CancelNotification(NotificationType kind, const std::string& id);
    static void CancelAllNotifications();

    // --- for what the server sends; empty as long as he gets nothing
    static std::string GetDevicePushNotificationToken();
    static bool IsDevicePushNotificationTokenAvailable(); // or he is a child: the server may know it from before

    void OnStart() override;
    void OnPause(bool paused) override;
    void OnDestroy() override;

private:
    static bool WasPrompted() { return Instance() && Instance()->m_promptedForNotifications; }
    void TryPromptForNotifications();
    static void HandleReceivedNotifications(bool isColdStart);

    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    void Event_PlayerStateMigrated(PlayerStateWriter* writer, PlayerState* profile, int version);
    void Event_LegalAccessGranted();
    void Event_OnPropertyStoreSave(QXPropertyList* list);
    void Event_OnPropertyStoreLoad(QXPropertyList* list);

    bool m_promptedForNotifications = false; // the device was asked; it never asks again
};

} // namespace Krell
