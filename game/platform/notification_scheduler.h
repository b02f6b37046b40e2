// NotificationScheduler: plans what the device reminds the player of. Children and the kids' edition get no
// notifications; the others have no device that shows them yet.
#pragma once
#include "engine/app/session.h"
#include "engine/base/date_time.h"
#include "game/platform/compliance/age_limit_manager.h"
#include "game/platform/notification_type.h"
#include <map>
#include <vector>

namespace Krell {

struct NotificationScheduler {
    struct Notification {
        std::string text;
        DateTime time; // UTC
        NotificationType type{};
        std::string identifier;
        std::map<std::string, std::string> action; // what opening it does
    };
    static inline Session<std::vector<Notification>> Planned;

    // One of the same kind and identifier takes the place of the earlier one.
    static void ScheduleNotification(Notification notification)
    {
        if (AgeLimitManager::IsFeatureBlocked(FeatureAgeRangeGated::Notifications)) return;
        std::erase_if(*Planned, [&](auto& planned) {
            return planned.type == notification.type && planned.identifier == notification.identifier;
        });
        Planned->push_back(std::move(notification));
    }
    static void CancelNotifications(NotificationType type)
    {
        std::erase_if(*Planned, [=](auto& planned) { return planned.type == type; });
    }
    static void OnKrellBoostTimeAltered() {}
    static std::string GetDevicePushNotificationToken() { return ""; } // by which the server reaches the player: none
};

} // namespace Krell
