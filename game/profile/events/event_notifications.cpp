// The notifications of events: shortly before the end, and when there are prizes to collect.
#include "engine/app/time.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/language_string_identifier.h"
#include "game/platform/notification_manager.h"
#include "game/profile/events/event_texts.h"
#include "game/profile/events/events_controller.h"

namespace Krell {

using TextId = LanguageStringIdentifier;

std::vector<EventNotificationControl> EventNotificationControl::Defaults()
{
    using enum EventDefinition::Classification;
    std::vector<EventNotificationControl> rules(5);
    rules[0].m_classification = Daily;
    rules[0].m_sendStartNotification = true;
    rules[0].m_startTimeOffsetInHours = 9.5f;
    rules[1].m_classification = Global;
    rules[2].m_classification = Ranking;
    rules[2].m_sendFinishedNotification = true;
    rules[2].m_finishedTimeOffsetInHours = 0.2f; // the server waits for late runs before it gives the prizes
    rules[2].m_finishedMinLocalRestrictedTime = 10;
    rules[2].m_finishedMaxLocalRestrictedTime = 22;
    rules[3].m_classification = rules[4].m_classification = Progress;
    rules[3].m_miniProgress = true;
    rules[4].m_sendAboutToEndNotification = true;
    rules[4].m_aboutToEndTimeOffsetInHours = -1.5f;
    rules[4].m_aboutToEndMinLocalRestrictedTime = 9;
    rules[4].m_aboutToEndMaxLocalRestrictedTime = 21;
    return rules;
}

const EventNotificationControl* EventsController::GetNotificationControl(Classification kind, bool isMiniProgress) const
{
    auto rule = std::ranges::find_if(m_notificationControl, [=](auto& one) {
        return one.m_classification == kind &&
               (kind != Classification::Progress || one.m_miniProgress == isMiniProgress);
    });
    return rule == m_notificationControl.end() ? nullptr : &*rule;
}

bool EventsController::AllowNotification(DateTime firingTime) const
{
    if (!HasEverEnteredEvent()) return false;
    auto known = firingTime - Time::ToUtc(FirstEventPlayTime().WithKind(DateTime::Kind::Local));
    return known >= TimeSpan::FromHours(m_timeAfterFirstEventUntilNotificationsAllowed);
}

// Both are hours of the device's own day.
static bool IsWithin(float min, float max, DateTime firingTime)
{
    double hour = Time::ToLocal(firingTime).TimeOfDay().TotalHours();
    return !(min < max) || (hour >= min && hour <= max);
}

void EventDefinition::SetupNotifications(bool, bool entered) const
{
    auto controller = EventsController::Instance();
    auto profile = PlayerState::Instance();
    auto now = QXTime::GetCurrentTime().CurrentTime;
    auto* rule = controller ? controller->GetNotificationControl(m_classification, IsMiniProgress()) : nullptr;
    if (!rule || !profile || !entered || now > m_expiry) return;

    auto plan = [&](NotificationType type, float offset, float min, float max, auto&& text) {
        auto left = m_expiry.AddHours(offset) - now;
        auto time = Time::DeviceUtc() + left; // the device reminds by its own clock
        if (!profile->IsNotificationEnabled(type) || left <= TimeSpan() || !IsWithin(min, max, time) ||
            !controller->AllowNotification(time))
            return;
        NotificationManager::ScheduleNotification(text(), time, type, "EventId_" + ToText(m_eventId),
                                                  {{"action", "GoToPage"}, {"pageName", "events"}});
    };
    auto orElse = [](TextId own, TextId usual) { return own == TextId::None ? usual : own; };
    if (rule->m_sendAboutToEndNotification)
        plan(NotificationType::EventIsEnding, rule->m_aboutToEndTimeOffsetInHours,
             rule->m_aboutToEndMinLocalRestrictedTime, rule->m_aboutToEndMaxLocalRestrictedTime, [&] {
                 auto id = orElse(rule->m_aboutToEndNotificationTextId, TextId::NOTIFICATION_EVENT_FINISHING);
                 return TextOf(id, Title(), std::max(1, int(-rule->m_aboutToEndTimeOffsetInHours)));
             });
    if (rule->m_sendFinishedNotification)
        plan(NotificationType::CollectPrize, rule->m_finishedTimeOffsetInHours, rule->m_finishedMinLocalRestrictedTime,
             rule->m_finishedMaxLocalRestrictedTime, [&] {
                 auto id = orElse(rule->m_finishedNotificationTextId, TextId::NOTIFICATION_EVENT_COMPLETED);
                 return TextOf(id, Title());
             });
}

} // namespace Krell
