// NotificationScheduler: the reminders whose time the game knows. It plans them anew whenever the profile is loaded and
// whenever something changes that they depend on; NotificationManager drops what the player doesn't want.
//
// The source stands with those who know tickets, companions and VIP: game/services/notification_scheduler.cpp.
#pragma once
#include "game/foundation/long_enumerations.h"
#include "game/platform/notification_manager.h"

namespace Krell {

struct PlayReminderNotification {
    bool m_enabled = true;
    int m_triggerAfterDays = 3; // without a run
    std::vector<Localisation::LanguageStringIdentifier> m_notificationTextPool;
};
RECORD(PlayReminderNotification, m_enabled, m_triggerAfterDays, m_notificationTextPool)

struct KrellBoostNotification {
    bool m_enabled = true;
    int m_krellBoostTimeLeftReminderInMinutes = 60;
    std::vector<Localisation::LanguageStringIdentifier> m_notificationTextPool;
};
RECORD(KrellBoostNotification, m_enabled, m_krellBoostTimeLeftReminderInMinutes, m_notificationTextPool)

class NotificationScheduler : public SceneSingleton<NotificationScheduler> {
    TYPE(NotificationScheduler)
public:
    static void RefreshReminders();
    static void SetNotificationEnabled(NotificationType kind, bool enabled); // the switches of the settings page
    static void OnKrellBoostTimeAltered();

    void OnStart() override;
    void OnPause(bool paused) override;

private:
    void Plan(NotificationType kind);
    void PlanPlayReminder(NotificationType kind, const PlayReminderNotification& reminder);
    void PlanTicketsRefilled();
    void PlanFreeSpriteDrop();
    void PlanKrellBoostReminder();

    void Event_PlayerStateLoadComplete(PlayerState*) { RefreshReminders(); }
    void Event_OnSpriteDropRefresh();
    void Event_OnTicketsRefreshed();
    void Event_PlayersAgeSet(PlayerStateWriter*) { RefreshReminders(); }
    void Event_PlayersAgeRangeSet(PlayerStateWriter*) { RefreshReminders(); }

    std::vector<PlayReminderNotification> m_playReminderNotifications;
    PlayReminderNotification m_garnetRingNotification;
    KrellBoostNotification m_krellBoostNotification;
};

} // namespace Krell
