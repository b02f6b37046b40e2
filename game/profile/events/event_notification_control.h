// EventNotificationControl: which notifications the events of one kind have, and at which hours of the day they may
// come.
#pragma once
#include "game/foundation/long_enumerations.h"
#include "game/profile/events/event_definition.h"

namespace Krell {

struct EventNotificationControl {
    EventDefinition::Classification m_classification{};
    bool m_miniProgress = false; // of progress events: for the short ones, or for the others

    // Hours. Offsets count from the event's expiry. Windows are hours of the device's day; none when the minimum isn't
    // below the maximum. Texts: None for the usual one.
    bool m_sendStartNotification = false; // so far nothing tells of a start
    float m_startTimeOffsetInHours = 0, m_startMinLocalRestrictedTime = 0, m_startMaxLocalRestrictedTime = 0;
    LanguageStringIdentifier m_startNotificationTextId{};

    bool m_sendAboutToEndNotification = false;
    float m_aboutToEndTimeOffsetInHours = 0, m_aboutToEndMinLocalRestrictedTime = 0,
          m_aboutToEndMaxLocalRestrictedTime = 0;
    LanguageStringIdentifier m_aboutToEndNotificationTextId{};

    bool m_sendFinishedNotification = false;
    float m_finishedTimeOffsetInHours = 0, m_finishedMinLocalRestrictedTime = 0, m_finishedMaxLocalRestrictedTime = 0;
    LanguageStringIdentifier m_finishedNotificationTextId{};

    static std::vector<EventNotificationControl> Defaults();
};
RECORD(EventNotificationControl, m_classification, m_miniProgress, m_sendStartNotification, m_startTimeOffsetInHours,
       m_startMinLocalRestrictedTime, m_startMaxLocalRestrictedTime, m_startNotificationTextId,
       m_sendAboutToEndNotification, m_aboutToEndTimeOffsetInHours, m_aboutToEndMinLocalRestrictedTime,
       m_aboutToEndMaxLocalRestrictedTime, m_aboutToEndNotificationTextId, m_sendFinishedNotification,
       m_finishedTimeOffsetInHours, m_finishedMinLocalRestrictedTime, m_finishedMaxLocalRestrictedTime,
       m_finishedNotificationTextId)

} // namespace Krell
