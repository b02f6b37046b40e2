#include "game/platform/notifications.h"

namespace Ostrel {

DESCRIBE(QXNotifications, SingletonComponent)
{
    MEMBERS(m_notificationSoundiOS, m_enableAnalyticsOnInitialise, m_enableCloudMessagingAutoInitOnInitialise,
            m_showNotificationBadge)
    PRIVATE_MEMBERS(Native_ReceivedPushToken)
}
DESCRIBE(QXNotificationsConfiguration, SystemConfigurationAsset, IGradleFileConfig)
{
    MEMBERS(m_gradleTemplateFileOverride, m_gradleFileOverride)
}

static Session<std::shared_ptr<IQXNotificationsNativeBridge>> s_nativeBridge;
static Session<Signal<const std::string&>> s_receivedPushToken;

void QXNotifications::SetNativeBridge(std::shared_ptr<IQXNotificationsNativeBridge> bridge)
{
    *s_nativeBridge = bridge;
}
bool QXNotifications::HasService() { return *s_nativeBridge != nullptr; }
Signal<const std::string&>& QXNotifications::OnReceivedPushToken() { return *s_receivedPushToken; }

IQXNotificationsNativeBridge& QXNotifications::Bridge()
{
    static QXNotificationsNativeBridge s_none;
    if (!HasService()) return s_none;
    if (auto self = Instance(); self && !std::exchange(self->m_isInitialised, true))
        (*s_nativeBridge)
            ->Initialise(self->Owner().Name(), self->m_enableAnalyticsOnInitialise, self->m_showNotificationBadge,
                         self->m_enableCloudMessagingAutoInitOnInitialise);
    return **s_nativeBridge;
}

void QXNotifications::RegisterForNotifications() { Bridge().RegisterForNotifications(); }
void QXNotifications::ScheduleLocalNotification(const std::string& message, DateTime fireDate,
                                                const std::optional<std::string>& id, const std::string& category,
                                                const NotificationActions& actions)
{
    RegisterForNotifications();
    Bridge().ScheduleLocalNotification(message, fireDate, id, category, actions);
}
bool QXNotifications::CancelAllNotifications() { return Bridge().CancelAllNotifications(); }
bool QXNotifications::CancelNotification(const std::string& category) { return Bridge().CancelNotification(category); }
bool QXNotifications::CancelNotification(const std::string& category, const std::string& id)
{
    return Bridge().CancelNotification(category, id);
}
void QXNotifications::ClearNotificationBadge() { Bridge().ClearNotificationBadge(); }
void QXNotifications::ClearAllReceived() { Bridge().ClearAllReceived(); }
bool QXNotifications::IsPermissionGranted() { return Bridge().IsPermissionGranted(); }
std::optional<NotificationActions> QXNotifications::GetReceivedNotificationData()
{
    return Bridge().GetReceivedNotificationData();
}

std::string QXNotifications::GetPushToken()
{
    auto self = Instance();
    if (self && self->m_cachedPushToken.empty() && !std::exchange(self->m_isTokenOnItsWay, true))
        RegisterForNotifications();
    return CachedPushToken();
}
void QXNotifications::Native_ReceivedPushToken(const std::string& token)
{
    m_cachedPushToken = token;
    s_receivedPushToken->Fire(token);
}

} // namespace Ostrel
