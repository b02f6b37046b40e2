#include "game/platform/notification_scheduler.h"
#include "engine/app/random.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/companions/sprite_drop_manager.h"
#include "game/profile/inventory/ticket_manager.h"
#include "game/profile/progression/feature_unlock_manager.h"
#include "game/store/vip_manager.h"

namespace Krell {

DESCRIBE(NotificationScheduler, SingletonComponent)
{
    MEMBERS(m_playReminderNotifications, m_garnetRingNotification, m_krellBoostNotification)
    PRIVATE_MEMBERS(Event_PlayerStateLoadComplete, Event_OnSpriteDropRefresh, Event_OnTicketsRefreshed,
                    Event_PlayersAgeSet, Event_PlayersAgeRangeSet)
}

using enum NotificationType;

void NotificationScheduler::OnStart()
{
    for (auto* event : {"PlayerStateLoadComplete", "OnSpriteDropRefresh", "OnTicketsRefreshed", "PlayersAgeSet",
                        "PlayersAgeRangeSet"})
        QXEventDispatch::RegisterInterest(event, this);
}

void NotificationScheduler::RefreshReminders()
{
    if (auto self = Instance())
        for (auto kind : {PlayReminder, GarnetRingReminder, FreeSpriteDrop, TicketsRefilled, KrellBoostReminder})
            self->Plan(kind);
}
void NotificationScheduler::SetNotificationEnabled(NotificationType kind, bool enabled)
{
    NotificationManager::SetNotificationEnabled(kind, enabled);
    if (auto self = Instance(); self && enabled) self->Plan(kind);
}
void NotificationScheduler::OnKrellBoostTimeAltered()
{
    auto self = Instance();
    if (!self) return;
    self->Plan(KrellBoostReminder);
    self->Plan(TicketsRefilled); // it brings them all
}
// Their time counts from here on; on the return, too, or who plays at the same hour each day is called while he runs.
void NotificationScheduler::OnPause(bool) { RefreshReminders(); }
void NotificationScheduler::Event_OnSpriteDropRefresh() { Plan(FreeSpriteDrop); }
void NotificationScheduler::Event_OnTicketsRefreshed() { Plan(TicketsRefilled); }

// --- the reminders ---------------------------------------------------------------------------------------------------

void NotificationScheduler::Plan(NotificationType kind)
{
    auto profile = PlayerState::Instance();
    NotificationManager::CancelNotifications(kind);
    if (!profile || !profile->IsNotificationEnabled(kind) || !NotificationManager::IsEnabled()) return;
    switch (kind) {
    case PlayReminder:
        for (auto& reminder : m_playReminderNotifications) PlanPlayReminder(kind, reminder);
        return;
    case GarnetRingReminder: return PlanPlayReminder(kind, m_garnetRingNotification);
    case FreeSpriteDrop: return PlanFreeSpriteDrop();
    case TicketsRefilled: return PlanTicketsRefilled();
    case KrellBoostReminder: return PlanKrellBoostReminder();
    default: return; // the events plan their own, the server sends the rest
    }
}

static void Schedule(NotificationType kind, LanguageStringIdentifier text, DateTime time, const char* page = nullptr)
{
    auto strings = QXLanguage::Strings();
    if (!strings) return;
    NotificationActions actions;
    if (page) actions = {{"action", "GoToPage"}, {"pageName", page}};
    NotificationManager::ScheduleNotification(strings->GetString(text).value_or(""), time, kind, {}, actions);
}

// Nobody is woken, by the device's own clock.
static constexpr int kMorning = 9, kEvening = 21;
static bool IsDay(DateTime local) { return local.Hour() >= kMorning && local.Hour() < kEvening; }

// What can wait in the evening and at night waits for the morning.
static DateTime ByDay(DateTime time, int morning = kMorning)
{
    auto local = Time::ToLocal(time);
    if (IsDay(local)) return time;
    auto day = (local.Hour() < kMorning ? local : local.AddDays(1)).Date();
    return Time::ToUtc(day.AddHours(morning));
}
// What would come too late then is told in the evening before, at eight.
static DateTime BeforeTheNight(DateTime time)
{
    auto local = Time::ToLocal(time);
    if (IsDay(local)) return time;
    auto day = (local.Hour() < kMorning ? local.AddDays(-1) : local).Date();
    return Time::ToUtc(day.AddHours(kEvening - 1));
}

static bool HasOpened(LanguageStringIdentifier feature)
{
    auto features = FeatureUnlockManager::Instance();
    return features && features->CheckFeatureUnlockStatus(PlayerState::Instance()->GetXPLevel(), feature);
}

// The last one of several stays in reserve.
static LanguageStringIdentifier Pick(const std::vector<LanguageStringIdentifier>& pool)
{
    return pool[size_t(Random::Int(0, std::max(1, int(pool.size()) - 1)))];
}

void NotificationScheduler::PlanPlayReminder(NotificationType kind, const PlayReminderNotification& reminder)
{
    auto& pool = reminder.m_notificationTextPool;
    if (reminder.m_enabled && !pool.empty())
        Schedule(kind, Pick(pool), ByDay(Time::DeviceUtc().AddDays(reminder.m_triggerAfterDays)));
}

// Never at once: whoever has just left knows of it.
void NotificationScheduler::PlanFreeSpriteDrop()
{
    using enum LanguageStringIdentifier;
    auto drops = SpriteDropManager::Instance();
    if (!drops || drops->IsSpriteDropReady() || !HasOpened(FEATURE_UNLOCK_SPRITES)) return;
    auto wait = std::max(drops->GetTimeUntilNextSpriteDrop(), TimeSpan::FromHours(1));
    Schedule(FreeSpriteDrop, NOTIFICATION_NEW_SPRITE_AVAILABLE, ByDay(Time::DeviceUtc() + wait), "sprite_drop");
}

// When all of them are back, and later than a companion, or both would often come in the same second.
void NotificationScheduler::PlanTicketsRefilled()
{
    using enum LanguageStringIdentifier;
    auto tickets = TicketManager::Instance();
    int missing = tickets ? tickets->CalcRefillTicketsNumber() : 0;
    if (missing <= 0 || !HasOpened(FEATURE_UNLOCK_EVENTS)) return;
    auto others = TimeSpan::FromSeconds(double(tickets->TicketRefreshTime()) * (missing - 1));
    auto wait = std::max(tickets->GetTimeUntilNextTicket() + others, TimeSpan::FromHours(2));
    Schedule(TicketsRefilled, NOTIFICATION_TICKETS_REFILLED, ByDay(Time::DeviceUtc() + wait, kMorning + 1), "events");
}

void NotificationScheduler::PlanKrellBoostReminder()
{
    auto vip = VipManager::Instance();
    auto& [isEnabled, minutesBefore, pool] = m_krellBoostNotification;
    if (!isEnabled || pool.empty() || !vip || !vip->IsVip()) return;
    auto now = Time::DeviceUtc();
    auto time = BeforeTheNight(now.AddSeconds(vip->GetRemainingVIPTimeInSeconds() - 60.0 * minutesBefore));
    if (time > now) Schedule(KrellBoostReminder, Pick(pool), time); // else he has been here later than that
}

} // namespace Krell
