// QXNotifications: what the device shows in the game's name while nobody plays. The first use of it gets the device's
// service ready; there is none on this platform: everything succeeds and nothing is shown.
//
// The game never schedules here: NotificationManager knows what the player allows.
#pragma once
#include "engine/base/date_time.h"
#include "game/core/configuration.h"
#include "game/core/scene_singleton.h"
#include <map>

namespace Ostrel {

using NotificationActions = std::map<std::string, std::string>; // "action": what opening it does, and the details

// The device's service. A platform that has one derives from it and hands it to SetNativeBridge.
class IQXNotificationsNativeBridge {
public:
    virtual ~IQXNotificationsNativeBridge() = default;
    virtual void Initialise(const std::string& /*owner: the object that gets the messages*/, bool /*enableAnalytics*/,
                            bool /*showBadge*/, bool /*cloudMessagingAutoInit*/)
    {}
    virtual void RegisterForNotifications() {} // asks the player, if the device has to
    virtual void ClearAllReceived() {}
    virtual void ScheduleLocalNotification(const std::string& /*message*/, DateTime /*fireDate, UTC*/,
                                           const std::optional<std::string>& /*id*/, const std::string& /*category*/,
                                           const NotificationActions& /*actions*/)
    {}
    virtual bool CancelAllNotifications() { return true; }
    virtual bool CancelNotification(const std::string& /*category*/) { return true; }
    virtual bool CancelNotification(const std::string& /*category*/, const std::string& /*id*/) { return true; }
    virtual void ClearNotificationBadge() {}
    virtual bool IsPermissionGranted() { return true; }
    virtual std::optional<NotificationActions> GetReceivedNotificationData() { return {}; } // of the one he opened
};

class QXNotifications : public SceneSingleton<QXNotifications> {
    TYPE(QXNotifications)
public:
    static void SetNativeBridge(std::shared_ptr<IQXNotificationsNativeBridge> bridge); // before the first use

    static void RegisterForNotifications();
    static void ScheduleLocalNotification(const std::string& message, DateTime fireDate,
                                          const std::optional<std::string>& id, const std::string& category,
                                          const NotificationActions& actions);
    static bool CancelAllNotifications();
    static bool CancelNotification(const std::string& category);
    static bool CancelNotification(const std::string& category, const std::string& id);
    static void ClearNotificationBadge();
    static void ClearAllReceived();
    static bool IsPermissionGranted();
    static std::optional<NotificationActions> GetReceivedNotificationData();

    // The address by which a server reaches this device; empty until the device has told it.
    static std::string GetPushToken();
    static std::string CachedPushToken() { return Instance() ? Instance()->m_cachedPushToken : ""; }
    static std::string NotificationSoundiOS() { return Instance() ? Instance()->m_notificationSoundiOS : ""; }
    static Signal<const std::string&>& OnReceivedPushToken();

private:
    static IQXNotificationsNativeBridge& Bridge();
    void Native_ReceivedPushToken(const std::string& token);

    std::string m_notificationSoundiOS, m_cachedPushToken;
    bool m_enableAnalyticsOnInitialise = false, m_enableCloudMessagingAutoInitOnInitialise = true;
    bool m_showNotificationBadge = false, m_isInitialised = false;
};

// For the build of the Android side alone.
class QXNotificationsConfiguration : public SystemConfigurationAsset {
    TYPE(QXNotificationsConfiguration)
public:
    static constexpr const char* DefaultGradleTemplatePath = "/NativeAndroid~/build.2019gradle";
    const std::string& PathToGradleTemplateFile() const { return m_gradleTemplateFileOverride; }
    const std::string& PathToGradleFile() const { return m_gradleFileOverride; }
    void Validate() const override;

private:
    std::string m_gradleTemplateFileOverride, m_gradleFileOverride;
};

} // namespace Ostrel
