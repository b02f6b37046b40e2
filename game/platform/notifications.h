// QXNotifications: what the device shows in the game's name while nobody plays. The first use of it gets the device's
// service ready. Where there is none, as in a window, everything succeeds and nothing is shown.
//
// The game never schedules here: NotificationManager knows what the player allows.
#pragma once
#include "engine/base/date_time.h"
#include "game/core/build_configuration.h"
#include "game/core/scene_singleton.h"
#include <map>

namespace Ostrel {

using NotificationActions = std::map<std::string, std::string>; // "action": what opening it does, and the details

// The device's service. A platform that has one hands it to SetNativeBridge.
class IQXNotificationsNativeBridge {
public:
    using Text = const std::string&;
    virtual ~IQXNotificationsNativeBridge() = default;
    virtual void Initialise(Text owner /*gets the messages*/, bool enableAnalytics, bool showBadge,
                            bool cloudMessagingAutoInit) = 0;
    virtual void RegisterForNotifications() = 0; // asks the player, if the device has to
    virtual void ClearAllReceived() = 0;
    virtual void ScheduleLocalNotification(Text message, DateTime fireDate /*UTC*/,
                                           const std::optional<std::string>& id, Text category,
                                           const NotificationActions& actions) = 0;
    virtual bool CancelAllNotifications() = 0;
    virtual bool CancelNotification(Text category) = 0;
    virtual bool CancelNotification(Text category, Text id) = 0;
    virtual void ClearNotificationBadge() = 0;
    virtual bool IsPermissionGranted() = 0;
    virtual std::optional<NotificationActions> GetReceivedNotificationData() = 0; // of the one he opened
};

// No service.
class QXNotificationsNativeBridge : public IQXNotificationsNativeBridge {
public:
    void Initialise(Text, bool, bool, bool) override {}
    void RegisterForNotifications() override {}
    void ClearAllReceived() override {}
    void ScheduleLocalNotification(Text, DateTime, const std::optional<std::string>&, Text,
                                   const NotificationActions&) override
    {}
    bool CancelAllNotifications() override { return true; }
    bool CancelNotification(Text) override { return true; }
    bool CancelNotification(Text, Text) override { return true; }
    void ClearNotificationBadge() override {}
    bool IsPermissionGranted() override { return true; }
    std::optional<NotificationActions> GetReceivedNotificationData() override { return {}; }
};

class QXNotifications : public SceneSingleton<QXNotifications> {
    TYPE(QXNotifications)
public:
    static void SetNativeBridge(std::shared_ptr<IQXNotificationsNativeBridge> bridge); // before the first use
    static bool HasService(); // else nobody is asked what he wants to hear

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
    bool m_showNotificationBadge = false, m_isInitialised = false, m_isTokenOnItsWay = false;
};

// For the build of the Android side alone.
class QXNotificationsConfiguration : public SystemConfigurationAsset, public IGradleFileConfig {
    TYPE(QXNotificationsConfiguration)
public:
    std::string PathToGradleTemplateFile() const override { return m_gradleTemplateFileOverride; }
    std::string PathToGradleFile() const override { return m_gradleFileOverride; }
    std::string DefaultGradleTemplatePath() const override { return "/NativeAndroid~/build.2019gradle"; }
    void Validate() const override { ValidateGradleFiles(); }

private:
    std::string m_gradleTemplateFileOverride, m_gradleFileOverride;
};

} // namespace Ostrel
