// The kinds of notification a player can switch on and off. A value is also the bit of its flag in the profile.
#pragma once
#include "game/namespaces.h"

namespace Krell {

enum class NotificationType : int32_t {
    PlayReminder,
    TicketsRefilled,
    FreeSpriteDrop,
    EventIsEnding,
    CollectPrize,
    PushNotifications,
    GarnetRingReminder,
    KrellBoostReminder
};
ENUM(NotificationType, PlayReminder, TicketsRefilled, FreeSpriteDrop, EventIsEnding, CollectPrize, PushNotifications,
     GarnetRingReminder, KrellBoostReminder)

} // namespace Krell
